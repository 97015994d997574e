#pragma once
#include <array>
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "net/answers.h"
#include "rewards/dial_item.h"

namespace gin::role {
class ReturnRewardRoulette;
class ReturnRoulettelNum;
}  // namespace gin::role

namespace cr {

class Wheel;

/// The wheel of fortune: once a day, for who has done its tasks. What happens next is decided by mState alone; the
/// animations in dial_stage.cpp only show it.
class dial_view : public UIBase, public IMsg {
public:
    static bool IsAllTaskFinish();
    void ShowWayToTable() { mNodes.playNow->SetActive(true); }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnRelease() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    enum eState { eOpening, eReady, eAsking, eSpinning, eResult, eCollecting, eLeaving };

    // The tasks, and what stands on the rings
    void InitData();
    void ShowTasks(Node* rows, int first);
    void ShowRings();
    static int TaskFinishCount(int index);

    // A spin, what it brought, and the way to the player's gold
    void AskForSpin();
    void ResponseRewardIndex(const gin::role::ReturnRoulettelNum& answer);
    void SetDialWorkData();
    void InitDialResult();
    void CheckResultItemState();
    void Combine(int gold, int times, eAxis along);
    void InitLastSpinResultData();
    void OfferCollect();
    void OnClickCollectReward();
    void ResponseGainReward(const gin::role::ReturnRewardRoulette& answer);
    diaRewardItem::Data ReadInner(int row) const;
    diaRewardItem* CreateDialResultItem(int key, const diaRewardItem::Data& data, int slot);
    void Drop(int key);

    // dial_stage.cpp
    void SetStage(bool isOpen);
    void BeginAnimation();
    void EndAnimation(bool isShort);
    void DialWorkMaskAnimation();
    void PlayHeadTutorial(Vec2 from, Action then);
    void InitSettlementNode();
    void BindRules();
    void ShowRules(bool on);
    void OnClickRulesItem(int item);
    void OnClickClosePage();
    void OnClickPlayNow();

    struct Nodes {
        Ref<Node> title, spin, wheel, tasksLeft, tasksRight, results, settlement, rules;
        std::array<Ref<Node>, 2> curtains;
        Ref<Node> hint;
        Ref<Node> outerTasks, innerTasks;
        Ref<Node> foot, footOpen, footClosed, ground, lock, timeLeft, time;
        Ref<Text> needs;  ///< which level
        Ref<Node> buttons, back, playNow, showRules, collect, workMask, hand;
        Ref<Node> light, stars, gold;
        Ref<Image> head;
        Ref<Node> rulesGround, closeRules;
        std::array<Ref<Node>, 4> ruleButtons, ruleContents;
        std::array<Ref<Text>, 4> ruleTexts;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    eState mState = eOpening;
    std::vector<int> _lastRewardList;  ///< rows of the rings: outer, inner, and both again after an extra spin
    std::array<Ref<diaRewardItem>, 3> dialResultDic;
    bool isRotateAgain = false, isUnlock = false;
    int64_t mGoldBefore = 0;
    int mCurRulesIndex = -1;
    float _beginPosY = 0;
    Ref<Wheel> mWheel;
    Tween mPatience;
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
