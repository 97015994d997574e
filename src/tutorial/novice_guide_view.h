#pragma once
#include <map>
#include <vector>

#include "core/event_listener.h"
#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace cr {

struct GuideLocalData;

/// Lies over the table for a whole lesson: says what to do, in the guide's speech bubble or on a panel at the edge,
/// points at it, and has the way out.
class noviceGuide_view : public UIBase, public IMsg {
public:
    static constexpr const char* kPile = "secondView_tr/Table_tr";  ///< where discards land, at the rummy tables

    struct Nodes {
        Ref<Node> guideEvent_tr, TipsNode_tr, tipsSureBtn_tr, GuideTipsNode_tr, guideTips_tr, guider_tr, finger_tr,
            arrow_tr, btnLeave_tr, noviceGuideLeaveView_tr, btnPopContinue_tr, btnPopClose_tr;
        Ref<Text> tipsBtnLabel_txt, content_txt, guideTips_txt;
    };

    void ShowTips(const GuideLocalData& step, float seconds);
    void HideTips(const GuideLocalData& step, float seconds);

    // What is pointed at may move: finger and arrows follow it. Each replaces the last.
    void PickCardAnimationBegin(Node* target);
    void NormalClickAnimationBegin(Node* target, bool isFinger, Vec2 offset);
    void VodiCardAnimationBegin(Node* card);
    void MoveCardAnimationBegin(Node* card, Node* to);
    void GroupCardAnimationBegin(const std::vector<Ref<Node>>& cards);
    void RefreshTutorialArrowWhenGroupCard(Node* card);  ///< taken, or put back
    void CheckAndCloseAllTween();

    EventListener::Objects GetOwnButtons() const;

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnRelease() override;
    ViewType GetViewType() const override { return ViewType::Pop; }
    bool IsFullScreenView() const override { return false; }
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    enum ePoint { eTopLeft, eTop, eBottom, eCenter };
    /// In the finger's space.
    Vec3 GetPoint(const Node* target, ePoint point) const;
    void SetTipsData(const GuideLocalData& step);
    void Tap(Node* target, Vec2 offset, ePoint point = eTop);
    void Drag(Node* card, Node* to, ePoint end, float seconds);
    void Bounce(Node* arrow, Node* target, ePoint point);
    void SetFinger(bool isPressed);
    void AskToLeave();
    void Stay();
    void Leave();

    Nodes mNodes;
    Tween mPointing;
    std::map<Ref<Node>, Ref<Node>> _groupCardArrowDic;  ///< of each card
};

}  // namespace cr
