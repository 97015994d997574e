/*
 * Runs the season page inside the player's view: own standing, four reward boxes, the list of
 * leaders and the panel that explains the ladder. OnCreate finds the nodes, registers for two
 * answers and paints the standing at once; the leaders wait for Ask and its answer, the box states
 * for SetBoxes. A tap on a box goes through Claim to the server, and only OnClaimed marks it as
 * taken. _finishState is what the boxes are painted from and what decides whether a claim may be
 * sent or an award shown.
 */
#include "profile/season_page.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/sounds.h"
#include "core/ui_render_util.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/widgets.h"
#include "lobby/award.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "profile/role_view.h"

namespace cr {
namespace {

using enum eSeasonRewardState;

// Found anew on each fill, since the list may hand FillRow a different row node every time.
struct LeaderRow {
    Text* place;
    Image* head;
    Text* name;
    Image* tier;
    Text *stars, *gold, *gems;
};
const ViewNodes<LeaderRow> kLeaderRow("roleinfo_view_v2", "ViewNode_tr/seasonNode_tr/seasonRankItem_tr",
                                      {{"rankIndexLabel", &LeaderRow::place},
                                       {"headImg", &LeaderRow::head},
                                       {"nameLabel", &LeaderRow::name},
                                       {"rankImg", &LeaderRow::tier},
                                       {"stars", &LeaderRow::stars},
                                       {"coins", &LeaderRow::gold},
                                       {"gems", &LeaderRow::gems}});

struct LadderNodes {
    Node *all, *mask, *close;
    std::array<Node*, SeasonManager::kTiers> tiers;
};
// The ladder hangs from the root of the view and not under this page, so it is looked up from
// there.
const ViewNodes<LadderNodes> kLadder("roleinfo_view_v2",
                                     {{"rewardRulesNode_tr", &LadderNodes::all},
                                      {"rewardRulesNode_tr/rewardRulesMask_tr", &LadderNodes::mask},
                                      {"rewardRulesNode_tr/panel_tr/btnCloseRules_tr", &LadderNodes::close},
                                      {"rewardRulesNode_tr/panel_tr/ruleContent_tr/tier_{}", &LadderNodes::tiers}});

struct TierNodes {
    Text* name;
    std::array<Text*, SeasonManager::kStars> points;
};
// The paths are written for tier_0, but ShowRules uses them on every tier, so all four must have
// the same children.
const ViewNodes<TierNodes> kTier("roleinfo_view_v2", "rewardRulesNode_tr/panel_tr/ruleContent_tr/tier_0",
                                 {{"label", &TierNodes::name}, {"singleRulesItem_{}/label", &TierNodes::points}});

/// Three bits a box, of which only two values say something.
eSeasonRewardState GetState(int boxes, int index) {
    // With boxes = 17, box 0 reads 17 & 7 = 1 and waits to be claimed, box 1 reads 17 >> 3 & 7 = 2
    // and is taken, and box 2 reads 0 and is not reached.
    const int value = boxes >> (3 * index) & 7;
    return value == 1 ? eNoGain : value == 2 ? eGained : eNoReach;
}

void FillRow(Node* node, const gin::common::SeasonRankItemData& data) {
    const LeaderRow row = kLeaderRow.Find(node);
    const auto* season = SeasonManager::Instance();
    const auto& rewards = XLuaMgr::Instance()->season_rank_award;
    const int tier = season->GetRank(data.seasonlev()), stars = season->GetStarsNum(data.seasonlev());
    ShowText(row.place, std::to_string(data.rankindex()));
    AvatorSetUtil::Instance()->SetImage(row.head, data.headinfo().icon(), data.headinfo().avator(), false);
    ShowAside(row.name, PlayerName(data.headinfo().name(), 40));
    row.tier->SetSprite(SeasonManager::GetSprite(tier));
    // Beyond the ladder's end, what counts is how far.
    const bool isAtEnd = tier == SeasonManager::kTiers - 1 && stars == SeasonManager::kStars;
    // Widened before the subtraction, so that the difference can't overflow an int. If the last
    // row ends at 5000, a score of 5200 there shows "+200", while 5000 itself still shows "x5".
    // The mark U+200E keeps the plus sign in front of the digits where text runs from right to
    // left.
    const int64_t beyond = int64_t{data.seasonscore()} - season->GetNextRankIntegral(data.seasonlev());
    ShowAside(row.stars, isAtEnd && beyond > 0 ? "\u200e+" + Amount(beyond) : fmt::format("x{}", stars));
    // A negative value from the table is shown as 0, here and for the gems.
    ShowAside(row.gold, Amount(std::max(0, rewards.GetInt(data.rankindex(), "reward_gold"))));
    ShowAside(row.gems, Amount(std::max(0, rewards.GetInt(data.rankindex(), "reward_gem"))));
}

}  // namespace

const ViewNodes<SeasonPage::Nodes> SeasonPage::kNodes("roleinfo_view_v2", "ViewNode_tr/seasonNode_tr",
                                                      {{"seasonRankHead_tr", &Nodes::head},
                                                       {"seasonInfoBg_img", &Nodes::ground},
                                                       {"rank_txt", &Nodes::name},
                                                       {"seasonTime_txt", &Nodes::time},
                                                       {"seasonPos_txt", &Nodes::number},
                                                       {"expSlider_tr", &Nodes::bar},
                                                       {"expLabel_txt", &Nodes::points},
                                                       {"rewardsNode_tr/awardItem_{}", &Nodes::boxes},
                                                       {"rewardsNode_tr/awardItem_{}/icon", &Nodes::boxIcons},
                                                       {"rewardsNode_tr/awardItem_{}/gainedSign", &Nodes::takenMarks},
                                                       {"myRank_txt", &Nodes::place},
                                                       {"noRank_txt", &Nodes::nobody},
                                                       {"rankListNode", &Nodes::list},
                                                       {"seasonRankItem_tr", &Nodes::row}});

void SeasonPage::OnCreate() {
    mNodes = kNodes.Find(GetNode());
    // The page sits at ViewNode_tr/seasonNode_tr, so the root of the view is two parents up.
    // Moving the page in the prefab breaks this, and the same step in ShowRules.
    Node* view = GetNode()->GetParent()->GetParent();
    const LadderNodes ladder = kLadder.Find(view);
    for (int i = 0; i < kBoxes; ++i) EventListener::get(mNodes.boxes[i].Get())->onClick = [this, i] { Claim(i); };
    ButtonWarp::Get(mNodes.head.Get(), kClick)->SetClickFunc({this, &SeasonPage::ShowRules});
    // Undoes what ShowRules does: hides the ladder and brings back the card. The mask and the
    // close button share this one action.
    const Action back = [view = Ref(view), ladder = Ref(ladder.all)] {
        PlaySound(kCloseSound);
        ShowNode(ladder, false);
        view->Get<roleinfo_view_v2>()->ShowCard(true);
    };
    BackKey::Set(ladder.all, back, {ladder.mask, ladder.close});
    // The filler reads _rankListInfo without a check, so the list must have no rows until
    // OnRanking has stored an answer.
    mNodes.list->Setup(mNodes.row.Get(), [this](Node* row, int i) { FillRow(row, _rankListInfo->allranklist(i)); });
    mAnswers.On(eMsgId::CMD_S2C_ROLE_PULL_SEASON_TOP_RANK, this, &SeasonPage::OnRanking);
    mAnswers.On(eMsgId::CMD_S2C_ROLE_GET_SEASON_BOX_REWARD, this, &SeasonPage::OnClaimed);
    ShowStanding();
    // An empty message gives the boxes a look until the owner of the page passes in the real
    // states.
    SetBoxes({});
}

void SeasonPage::Ask() {
    // One stored answer serves for the life of the page. Until it arrives, each call sends the
    // question again, so a lost answer is made good by the next call.
    if (_rankListInfo) return;
    gin::role::SeasonRankDataC2S ask;
    ask.set_role(GameLobby::Instance()->GetPlayer().roleid());
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_PULL_SEASON_TOP_RANK, ask);
}

void SeasonPage::ShowStanding() {
    const auto* season = SeasonManager::Instance();
    const auto& own = season->GetMySeasonInfo();
    const int tier = season->GetRank(own.seasonlev()), stars = season->GetStarsNum(own.seasonlev());
    const int next = season->GetNextRankIntegral(own.seasonlev());
    LogWarning("_starNum ={}||seasonLev ={}||seasonId = {}", stars, own.seasonlev(), own.seasonid());
    SeasonManager::ShowHead(mNodes.head.Get(), tier, stars);
    mNodes.ground->SetSprite(fmt::format("ui_atlas/roleinfo/season_bg{}", tier + 1));
    ShowText(mNodes.name, SeasonManager::GetName(tier) + " " + SeasonManager::GetStars(stars));
    // The bar measures the whole score against the end of the current row, not the progress since
    // its floor: 300 of 400 fills .75. The casts keep the fraction that integers would drop.
    mNodes.bar->SetValue(static_cast<float>(own.score()) / static_cast<float>(next));
    ShowText(mNodes.points, fmt::format("{}/{}", Amount(own.score()), Amount(next)));
    ShowText(mNodes.time, OneLine(own.timedescript(), 60));
    ShowText(mNodes.number, fmt::format("S{}", own.seasonid()));
}

void SeasonPage::OnRanking(const gin::role::SeasonRankDataS2C& answer) {
    // Kept as a copy and stored before the list learns its count, because rows are filled from it,
    // also later on when the list asks for them.
    _rankListInfo = std::make_shared<gin::role::SeasonRankDataS2C>(answer);
    mNodes.list->SetCount(answer.allranklist_size());
    mNodes.list->Refresh();
    ShowNode(mNodes.nobody, answer.allranklist().empty());
    // A rank below 1 means that the player has no place, and shows as "--".
    ShowText(mNodes.place,
             Localization::Format("SEASON_PLACE", answer.myrank() < 1 ? "--" : std::to_string(answer.myrank())));
}

// --- The boxes

void SeasonPage::SetBoxes(const gin::common::SeasonRewardInfo& boxes) {
    for (int i = 0; i < kBoxes; ++i) {
        _finishState[i] = GetState(boxes.boxreward(), i);
        ShowBox(i);
    }
}

void SeasonPage::ShowBox(int index) {
    // The same icon is painted again whenever its state changes, so colour, gray, animation and
    // scale are all set anew in every case and nothing is left from the state before. Taken boxes
    // are darkened, unreached ones grayed, waiting ones pulse.
    Node* icon = mNodes.boxIcons[index]->GetNode();
    const eSeasonRewardState state = _finishState[index];
    ShowNode(mNodes.takenMarks[index], state == eGained);
    mNodes.boxIcons[index]->SetColor(state == eGained ? Color{.5f, .5f, .5f} : Color{});
    UIRenderUtil::GrayAll(icon, state == eNoReach);
    SingleAnimation::Get(icon)->ClearAni();
    // Comes after ClearAni: a pulse stopped halfway may leave the icon at an odd size, and the
    // next one should start from 1.
    icon->SetLocalScale(Vec3(1));
    if (state == eNoGain)
        SingleAnimation::Get(icon)->ShowAni(
            PunchScale(icon, Vec3(.3f, .3f, .3f), 3.5f, 3, .5f).SetEase(eEase::eInQuad).SetLoops(-1));
}

void SeasonPage::Claim(int index) {
    constexpr double kPatience = 5;  // for the answer
    const double now = Engine::Get().GetRealTime();
    // The state stays eNoGain until the server answers, so the time limit is what holds back
    // repeated taps. A claim sent at 100 blocks this box until 105; the other boxes have limits of
    // their own.
    if (_finishState[index] != eNoGain || now < mClaimed[index]) return;
    mClaimed[index] = now + kPatience;
    PlaySound(eSound::eGoldCollected);
    gin::common::SeasonNeedIndex claim;
    claim.set_rewardindex(index);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_SEASON_BOX_REWARD, claim);
}

void SeasonPage::OnClaimed(const gin::common::SeasonGotStatus& answer) {
    const int index = answer.rewardindex();
    if (!answer.getstatus()) {  // perhaps it was opened before, and that answer was lost
        gin::role::CommonRole ask;
        ask.set_role(GameLobby::Instance()->GetPlayer().roleid());
        // This page registers nothing for the season data; new states can enter it only through
        // SetBoxes.
        return GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_SEASON_DATA, ask);
    }
    // The index comes from the server and must fit the array. The check of the state drops a
    // second answer for the same box, as after a claim repeated when the wait ran out, so the
    // award shows once.
    if (index < 0 || index >= kBoxes || _finishState[index] != eNoGain) return;
    _finishState[index] = eGained;
    ShowBox(index);
    ShowAward(answer.rewardtype(), answer.goldnum(), true);
    // The red point stays while another box waits. This box was set to eGained above, so it no
    // longer counts; boxes not yet reached don't count either.
    if (std::ranges::find(_finishState, eNoGain) != _finishState.end()) return;
    // Cleared before the message goes out, so that whoever redraws on it reads the new value.
    Rewards::Get().mRedPointFreshs[eRedPointEnum::eSeasonRewards] = false;
    Tell(eMsg::eFreshRedPoint);
}

// --- The ladder

void SeasonPage::ShowRules() {
    Node* view = GetNode()->GetParent()->GetParent();
    const auto* season = SeasonManager::Instance();
    const LadderNodes ladder = kLadder.Find(view);
    for (int i = 0; i < SeasonManager::kTiers; ++i) {
        const TierNodes tier = kTier.Find(ladder.tiers[i]);
        ShowText(tier.name, SeasonManager::GetName(i));
        for (int star = 0; star < SeasonManager::kStars; ++star) {
            // Tier 1 with star 2 is row 7, shown from the end of row 6 to the end of row 7. Row 19
            // is the last and has no upper end, so it shows its floor and a "+".
            const int row = i * SeasonManager::kStars + star;
            const bool isLast = row == SeasonManager::kTiers * SeasonManager::kStars - 1;
            ShowText(tier.points[star],
                     Amount(season->GetFloor(row)) + (isLast ? "+" : "-" + Amount(season->GetNextRankIntegral(row))));
        }
    }
    ShowNode(ladder.all, true);
    // The card makes room for the ladder; the back action set in OnCreate must show it again.
    view->Get<roleinfo_view_v2>()->ShowCard(false);
}

}  // namespace cr
