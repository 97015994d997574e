/*
 * Shows how far the hand is from being declared, and adds the assistant switch, the extra parts of
 * the view and the tournament clock. Each time the groups are calculated, Gin13ObjectiveModel
 * reads them from Gin13Rummy and either refreshes its marks or slides the panel out for a moment.
 * Gin13AssistantModel stores whether the panel stays open, which the goals read when a view starts
 * and which the switch applies at once to the running view.
 */
#include "rummy/rummy13/objective.h"

#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "core/animation_holder.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/click_log.h"
#include "lobby/contests.h"
#include "lobby/count_down.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "table/tutorial.h"

namespace cr {
namespace {

// Both are keys in the store of the device, so a changed spelling would lose what players have
// saved. The first is used as it is, the second is put behind the player's id.
constexpr const char *kAssist = "ASSISTANTPREFS", *kAssistTold = "ASSITANTPOP";

using Nodes = Gin13ObjectiveModel::Nodes;
const ViewNodes<Nodes> kNodes("game_view",
                              {
                                  {"firstView_tr/OutBtns_tr/Helper_tr", &Nodes::Helper_tr},
                                  {"firstView_tr/OutBtns_tr/Helper1_tr", &Nodes::Helper1_tr},
                                  {"firstView_tr/OutBtns_tr/Helper1_tr/HelpGreen_img", &Nodes::HelpGreen_img},
                                  {"firstView_tr/OutBtns_tr/Helper1_tr/HelpGray_img", &Nodes::HelpGray_img},
                                  {"firstView_tr/OutBtns_tr/Helper1_tr/HelpPure_img", &Nodes::HelpPure_img},
                                  {"firstView_tr/OutBtns_tr/Helper1_tr/HelpSeq_img", &Nodes::HelpSeq_img},
                                  {"firstView_tr/OutBtns_tr/Helper1_tr/HelpScore_img", &Nodes::HelpScore_img},
                                  {"firstView_tr/OutBtns_tr/Helper1_tr/HelpRightBtn_tr", &Nodes::HelpRightBtn_tr},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/HelpPure_txt", &Nodes::HelpPure_txt},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/HelpSeq_txt", &Nodes::HelpSeq_txt},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/HelpScore_txt", &Nodes::HelpScore_txt},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/HelpLeftBtn_tr", &Nodes::HelpLeftBtn_tr},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/HelpScoreTog_img", &Nodes::HelpScoreTog_img},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/HelpSeqTog_img", &Nodes::HelpSeqTog_img},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/HelpPureTog_img", &Nodes::HelpPureTog_img},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/TogGreen_img", &Nodes::TogGreen_img},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/TogGray_img", &Nodes::TogGray_img},
                              });

/// What only the 13-card games show.
struct OwnParts {
    // The size has to match the number of names listed for this member in kOwnParts.
    std::array<Node*, 3> all;
    Text* countDown;
};
// Each of the three names takes the place of {} in the path, which gives
// firstView_tr/TableInfoRoot_tr for the first.
const ViewNodes<OwnParts> kOwnParts(
    "game_view",
    {{"firstView_tr/{}", &OwnParts::all, {"TableInfoRoot_tr", "OutBtns_tr/Helper1_tr", "OutBtns_tr/Helper_tr"}},
     {"firstView_tr/countdown_txt", &OwnParts::countDown}});

Store& GetStore() {
    return Engine::Get().GetStore();
}

}  // namespace

// --- The goals

void Gin13ObjectiveModel::OnInit(game_view& view) {
    kNodes.Find(view.GetNode(), mNodes);
    auto& n = mNodes;
    // The start state is set without animation, so a new view does not begin with a sliding panel.
    Open(Tutorial::IsInTutorial() || Gin13AssistantModel::HasAssist(), false);
    // The left button lies in the open panel and folds it; the right one lies on the folded bar
    // and opens it.
    if (n.HelpLeftBtn_tr) ButtonWarp::Get(n.HelpLeftBtn_tr.Get(), kClick)->SetClickFunc([this] { Click(false); });
    if (n.HelpRightBtn_tr) ButtonWarp::Get(n.HelpRightBtn_tr.Get(), kClick)->SetClickFunc([this] { Click(true); });
    FreshDisplay();
}

// Only two messages are subscribed to, so whatever is not eHideObjective means newly calculated
// groups.
void Gin13ObjectiveModel::OnMsg(eMsg id, const Extra&) {
    if (id == eMsg::eHideObjective) return Open(false, true);
    FreshHelp();
}

// A lesson can forbid the click, and then nothing happens at all. Only opening is logged, not
// folding.
void Gin13ObjectiveModel::Click(bool open) {
    if (!Tutorial::MayClick()) return;
    Tutorial::TriggerTutorial();
    if (open) LogClick(GeneralDataPoint::Objective);
    Open(open, true);
}

// The panel slides in x between mPosHide and mPosShow and keeps its y, while the bar scales the
// opposite way. mIsOpen is set even if the nodes are missing, so FreshHelp still knows the state.
void Gin13ObjectiveModel::Open(bool open, bool animate) {
    mIsOpen = open;
    Node *panel = mNodes.Helper_tr.Get(), *bar = mNodes.Helper1_tr.Get();
    if (!panel || !bar) return;
    const Vec2 place{open ? mPosShow : mPosHide, panel->GetAnchoredPosition().y};
    const float size = open ? 0 : 1;
    if (!animate) {
        // Running animations are cleared first, as they would otherwise go on and move the panel
        // and the bar away from the values set here.
        SingleAnimation::Get(panel)->ClearAni();
        SingleAnimation::Get(bar)->ClearAni();
        panel->SetAnchoredPosition(place);
        bar->SetLocalScale(size);
        return;
    }
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, place, .3f));
    SingleAnimation::Get(bar)->ShowAni(ScaleTo(bar, Vec3(size), .2f).SetEase(eEase::eOutBounce));
}

Gin13ObjectiveModel::Goals Gin13ObjectiveModel::GetGoals() {
    const GinVodiGroups& groups = Gin13Rummy::Instance()->mGroups();
    // The card count keeps an empty hand from meeting the last goal, where 0 >= 0 would be true.
    return {groups.HasPure(), groups.Has2Runs(), groups.TotalCardNum() > 0 && groups.SucValue() >= groups.InvalidNum()};
}

void Gin13ObjectiveModel::FreshHelp() {
    // While the panel shows itself, updates are left to the running sequence, which refreshes at
    // its end. mShown_ stays untouched meanwhile, so a goal reached in that time still counts as
    // new at the next calculation.
    if (mTween_.IsAlive()) return;
    if (mIsOpen) return FreshDisplay();
    // Only a step from unmet to met opens the panel: from pure alone to pure and second it does,
    // the other way round it doesn't. A lost goal is remembered as lost, so reaching it again
    // opens the panel again.
    const Goals now = GetGoals(), before = std::exchange(mShown_, now);
    // After a rebuild the goals are taken over as already shown, so the panel does not pop up for
    // what was reached earlier.
    if (Gin13Rummy::Instance()->isRebuild()) return FreshDisplay();
    if ((now.pure && !before.pure) || (now.second && !before.second) || (now.score && !before.score))
        popShow();
    else
        FreshDisplay();
}

/// It comes with the old state, so that the new tick is seen.
void Gin13ObjectiveModel::popShow() {
    Open(true, true);
    // The slide takes 0.3 s, so at 0.6 s the panel stands still when its ticks change. It folds at
    // 2.1 s, and at 2.4 s, when it is out of sight, the marks are brought up to date.
    mTween_ = Sequence()
                  .Interval(.6f)
                  .Call([this] { FreshDisplay(); })
                  .Interval(1.5f)
                  .Call([this] { Open(false, true); })
                  .Interval(.3f)
                  .Call([this] { FreshDisplay(); })
                  .SetOwner(mView->GetNode());
}

void Gin13ObjectiveModel::FreshDisplay() const {
    auto& n = mNodes;
    const Goals goals = GetGoals();
    // The pictures for met and unmet are taken from sample images in the view, so their look is
    // changed there and not here. Missing nodes are skipped.
    auto copy = [](const Ref<Image>& to, const Ref<Image>& from) {
        if (to && from) to->SetSprite(from->GetSprite());
    };
    auto show = [&](bool met, const Ref<Text>& text, const char* yes, const char* no, const Ref<Image>& tick,
                    const Ref<Image>& icon) {
        if (text) text->SetText(Localization::GetStr(met ? yes : no));
        copy(tick, met ? n.TogGreen_img : n.TogGray_img);
        copy(icon, met ? n.HelpGreen_img : n.HelpGray_img);
    };
    show(goals.pure, n.HelpPure_txt, "GV_15", "GV_3", n.HelpPureTog_img, n.HelpPure_img);
    show(goals.second, n.HelpSeq_txt, "GV_16", "GV_4", n.HelpSeqTog_img, n.HelpSeq_img);
    show(goals.score, n.HelpScore_txt, "GV_17", "GV_5", n.HelpScoreTog_img, n.HelpScore_img);
}

// --- The assistant

bool Gin13AssistantModel::HasAssist() {
    // Only a stored 1 counts as on.
    return GetStore().GetInt(kAssist) == 1;
}

void Gin13AssistantModel::Init(game_view& view) {
    if (Node* n = view.mNodes.switchAssist_tr.Get()) {
        n->GetParent()->SetActive(true);
        n->GetOrAdd<SwitchBtn>()->Init(
            HasAssist,
            [view = Ref(&view)](bool on) {
                // The setting is stored first, so it is kept even if the view has gone by the time
                // the switch is used. True is stored as 1, the value HasAssist looks for.
                GetStore().SetInt(kAssist, on);
                if (auto* goals = view ? view->GetFunctionModel<Gin13ObjectiveModel>() : nullptr) goals->Open(on, true);
            },
            static_cast<int>(GeneralDataPoint::Assist), 2);
    }
    GetAssitPopItem(view);
}

void Gin13AssistantModel::GetAssitPopItem(game_view& view) {
    // With the player's id in the key, a second player on the same device gets the bubble too.
    const std::string told = RoleInfo::Instance()->mSelfId() + kAssistTold;
    Node* menu = view.mNodes.Down_tr.Get();
    // No bubble without a menu to hang it on, during a lesson, for a player who has been told, or
    // below level 2.
    if (!menu || Tutorial::IsInTutorial() || GetStore().GetInt(told) == 1 ||
        LevelFormula::TranslateExp2Lv(GameLobby::Instance()->GetPlayer().exp()) < 2)
        return;
    Node* bubble = Engine::Get().GetAssets().Make("prefab/ui/assistpop", menu->GetParent());
    if (!bubble) return;
    bubble->SetSiblingIndex(menu->GetSiblingIndex());  // the open menu lies over it
    bubble->SetLocalScale(0);
    if (auto* text = bubble->GetInChildren<Text>()) text->SetText(Localization::GetStr("TIPS_PJ_008"));
    // The bubble is marked as told only after it has closed, 8.6 s in all (3 + 0.3 + 5 + 0.3). If
    // the table is left earlier, it comes again next time. The key is captured by value because
    // this method has long returned by then.
    Sequence()
        .Interval(3)
        .Append(ScaleTo(bubble, Vec3(1), .3f).SetEase(eEase::eOutBounce))
        .Interval(5)
        .Append(ScaleTo(bubble, Vec3(0), .3f).SetEase(eEase::eOutBounce))
        .Call([told] { GetStore().SetInt(told, 1); })
        .SetOwner(bubble);
}

// --- What a table shows

void Gin13ViewOpt::Init(game_view& view) {
    for (Node* part : kOwnParts.Find(view.GetNode()).all) ShowNode(part, true);
}

void countdownModel::Init(game_view& view) {
    Text* text = kOwnParts.Find(view.GetNode()).countDown;
    if (!text) return;
    // Without markup the color tags in the line below would be shown as text.
    text->SetMarkup(true);
    auto fresh = [text] {
        // Without a tournament the time left is 0, and the return below then comes before PSinfo
        // is read again.
        const int64_t left = Contests::Get().PSinfo ? SecondsUntil(Contests::Get().PSinfo->endsec()) : 0;
        auto show = [text](int64_t s) {
            text->SetText(fmt::format("{}<color=#F2201BFF>{:02}:{:02}:{:02}</color>",
                                      Localization::GetStr("PRIX_OTHER_3"), s / 3600, s % 3600 / 60, s % 60));
        };
        if (left <= 0) return show(0);
        // The clock is visible for the last three minutes only: at 181 s it is hidden, at 180 s it
        // shows 00:03:00. In any state but 2 the text stays as it was.
        text->GetNode()->SetActive(left < 181);
        if (Contests::Get().PSinfo->state() == 2) show(left);
    };
    // Not on the text itself, which is hidden most of the time.
    Sequence().Interval(.1f).Call(fresh).SetLoops(-1).SetOwner(view.GetNode());
}

}  // namespace cr
