#pragma once
#include <deque>
#include <string>
#include <string_view>

#include "core/singleton.h"

namespace cr {

class tips_msg;
class Text;

/// Short texts that slide in from the top, one at a time. It outlives log-out, as the top view does.
class TipsMessage : public Singleton<TipsMessage> {
public:
    /// From the game thread. A text that waits already, or is being shown, is not queued again.
    static void Open(std::string_view content, float time = 5);
    /// In place of all others, and of itself: whoever is refused twice is told twice.
    static void Answer(std::string_view content, float time = 5);
    /// It is no longer true.
    static void Withdraw(std::string_view content);
    static bool IsHas(std::string_view content);
    static bool IsShown() { return !Instance()->contentItemQueue.empty(); }
    static void ClearTips();

    void ReleaseIns() override {}

private:
    friend Singleton;
    friend tips_msg;
    TipsMessage() = default;
    void CreateTipsMessage();

    struct MsgTipsItem {
        std::string _content;
        float _time;
    };
    std::deque<MsgTipsItem> contentItemQueue;  ///< the first is being shown
    Ref<tips_msg> tipsMsg;
};

/// Shows them.
class tips_msg : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;
    void OnClickClose();
    bool IsBusy() const { return mState != eNone; }

private:
    void Begin();
    void Say(std::string_view words);
    void End();
    enum eState { eNone, eComing, eWaiting, eGoing, eDone } mState = eNone;
    float waitTime = 0;
    float transHeight = 0;
    Ref<Node> viewNode, groundNode, closeNode;
    Ref<Text> content_txt;
};

}  // namespace cr
