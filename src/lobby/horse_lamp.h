#pragma once
#include <deque>
#include <string>

#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/text.h"

namespace cr {

/// The strip on which the server's broadcasts run past, one after another.
struct HorseLampTips {
    static void Open(std::string line);
    static void WaitWhileShown(Node* result);  ///< nothing runs over what the player looks at now
};

class horseLamp_view : public UIBase {
public:
    void Open();  ///< takes in the lines that wait
    void EndAni();

    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnShow(const Args& args) override;
    void OnUpdate() override;

private:
    struct Space;
    const Space* FindSpace() const;
    void Show(bool on);
    void Begin(const std::string& line);
    void Place(float run);

    struct Nodes {
        Ref<Node> strip, window;
        Ref<Text> line;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::deque<std::string> mHorseQueue;  ///< the first one runs
    bool isBegin = false, mIsStarted = false, mIsFromLeft = false;
    const Space* mSpace = nullptr;  ///< where the first line began: elsewhere it begins anew
    float mRun = 0, mWay = 0;       ///< of the first line: how far it is, and how far it goes
};

}  // namespace cr
