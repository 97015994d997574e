#pragma once
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/tween.h"

namespace cr {

class Wheel;

/// A spin that the server offers now and then. What it brings was decided before; the player sets it going.
class luckSpin_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    void InitShow(int outerDisk, int innerDisk);
    void PlayHeadTutorial();
    void SetDialWorkData();
    void SendNetMsg();
    void OnClickClosePage();

    struct Nodes {
        Ref<Node> close, wheel, hand, hint;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    Ref<Wheel> mWheel;
    Tween _tutorialTween;
    int _outResultIndex = -1, _inResultIndex = -1;
    float _beginPosY = 0;
    bool mIsSpun = false;
};

}  // namespace cr
