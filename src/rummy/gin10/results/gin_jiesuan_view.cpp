/*
 * Plays the end of a round as one timed sequence. InitData copies the round's flags and points,
 * binds the nodes, builds the card items, writes the opening texts and starts Show, which awaits
 * the stages in turn: both hands, layoffs, points, the bonus. It ends in GoOn, in ShowResult or in
 * a message to the tutorial. The stages share mSides, picked through Of, Winner and Loser, and
 * mIsHurried, which turns later calls of Pause into waits of 0. Closing by hand takes the same two
 * exits; both go through ReleaseData, which stops the routine so that nothing follows twice.
 */
#include "rummy/gin10/results/gin_jiesuan_view.h"

#include <algorithm>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/event_listener.h"
#include "core/localization.h"
#include "core/small_widgets.h"
#include "engine/canvas.h"
#include "engine/log.h"
#include "engine/routine.h"
#include "lobby/game_lobby.h"
#include "lobby/horse_lamp.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rummy/gin10/results/verdict.h"
#include "table/jackpot.h"
#include "table/result_cards.h"
#include "table/share_link.h"
#include "table/tutorial.h"

namespace cr {
namespace {

// In seconds: a card's way into its area, a layoff's flight into the meld, and its flight on to
// the row.
constexpr float mSingleCardAniTime = .225f, mFlyFirstTime = .6f, mFlySecondTime = .375f;
// Cards lie at .6 of their size, so all places are reckoned with the scaled width.
constexpr float mCardScaleShowRate = .6f, mCardWidth = GinVodiMono::CARDWIDTH * mCardScaleShowRate;
// The two distances span different things: 20 lies between the edges of neighbouring melds, 40
// between the middles of neighbouring cards.
constexpr float mGroupDistance = 20, mCardDistance = 40;
constexpr float pointFirAniTime = .375f, pointSecAniTime = .375f, pointThrAniTime = .75f, pointFlyOffest = 100;
constexpr Vec2 mMergePointPos{-465, -40};
constexpr float kFadeIn = .3f;
// Six cards are down before the next group starts: the sixth waits 5 * .04 s and flies .225 s,
// .425 s in all. In a longer group the last cards still fly when the wait of .45 s is over.
constexpr float kStagger = .04f, kMeldTime = .45f;  ///< a meld comes whole, its cards close behind one another
constexpr int mSinRoundSurTime = 5;

// Adds the component when the node has none, so the template need not carry it.
OpacityGroup* GetOpacity(Node* n) {
    return n->GetOrAdd<OpacityGroup>();
}

}  // namespace

const ViewNodes<ginJiesuanView::Nodes> ginJiesuanView::kNodes("ginJiesuanView",
                                                              {{"felt_img", &Nodes::felt},
                                                               {"btnClose", &Nodes::close},
                                                               {"btnShare", &Nodes::share},
                                                               {"contentNode/tieCardArea", &Nodes::layoffs},
                                                               {"title_img/title_txt", &Nodes::title},
                                                               {"verdict/reason_txt", &Nodes::reason},
                                                               {"verdict/worth_txt", &Nodes::worth},
                                                               {"ginEffectNode/ginWinNode", &Nodes::gin},
                                                               {"ginEffectNode/ginLostNode", &Nodes::undercut},
                                                               {"JackpotNode", &Nodes::jackpot},
                                                               {"nextRoundNode", &Nodes::next},
                                                               {"nextRoundNode/title1/label", &Nodes::seconds}});

// Builds one player's paths from two names. "my" and "ownHeadNode" give "contentNode/myGroupArea",
// "chipPointNode/myJieSuanPoint/label" and "playerInfoNode/ownHeadNode/gin_sbar/value", so both
// halves of the template have to be named alike.
ViewNodes<ginJiesuanView::Side> ginJiesuanView::SideNodes(const std::string& cards, const std::string& head) {
    const std::string area = "contentNode/" + cards, bubble = "chipPointNode/" + cards + "JieSuanPoint",
                      player = "playerInfoNode/" + head;
    return {"ginJiesuanView",
            {{area + "GroupArea", &Side::mMeldArea},
             {area + "NotGroupArea", &Side::mDeadwoodArea},
             {bubble, &Side::mChipPoint},
             {bubble + "/label", &Side::mChipPoints},
             {player + "/mask/headImage", &Side::mHead},
             {player + "/winnerHat", &Side::mWinnerMark},
             {player + "/sign_lost", &Side::mLoserMark},
             {player + "/gin_sbar", &Side::mScore},
             {player + "/gin_sbar/value", &Side::mScorePoints}}};
}
// The order must match mSides: Of uses its bool as the index, so the opponent is 0 and the own
// player 1.
const std::array<ViewNodes<ginJiesuanView::Side>, 2> ginJiesuanView::kSides{SideNodes("op", "opHeadNode"),
                                                                            SideNodes("my", "ownHeadNode")};

// The order counts. Flags and points come before InitShow, which asks for Winner and Loser;
// BindCom comes before InitJieSuanCardsData, which clones cards into the meld area. Show is
// started last because it reads all of this.
void ginJiesuanView::InitData(const ginJiesuanData& round) {
    HorseLampTips::WaitWhileShown(GetNode());
    mIns = this;
    // From here on the table can end the show: HandleMsg answers this message with ReleaseData.
    MsgMgr::Instance()->Regist(eMsg::eGameViewClose, this);
    mIsJieSuan = round.isOwnJiesuan;
    mIsWin = round.isOwnWin;
    mIsGin = round.isGin;
    mIsRoundEnd = round.isGameOver;
    // Copied now, as the jackpot is shown only at the end of Show. While the game has no result,
    // the value stays 0.
    if (auto* table = IGinResults::Get(); table && table->mCurGinJiesuanResultData)
        mTotalChipValue = table->mCurGinJiesuanResultData->jackpot;
    BindCom();
    Of(true).mPointValue = round.ownRoundPoint;
    Of(true).mTotalPointValue = round.ownTotalPoint;
    Of(false).mPointValue = round.opRoundPoint;
    Of(false).mTotalPointValue = round.opTotalPoint;
    InitJieSuanCardsData(round);
    InitShow(round);
    StartRoutine(Show());
}

void ginJiesuanView::BindCom() {
    mNodes = kNodes.Find(GetNode());
    for (size_t i = 0; i < mSides.size(); ++i) kSides[i].Find(GetNode(), mSides[i]);
    Of(true).mPointOrgPos = {-459.5f, -172};
    Of(true).mPointTargetPos = {561, -115};
    Of(false).mPointOrgPos = {-459.5f, 105.5f};
    Of(false).mPointTargetPos = {561, 42};
    if (auto* curves = Get<AnimationCurveRepositor>()) mCurves = curves->mCurves;
    // Pads the list with null curves, so that the three fixed indices exist whatever the
    // repository holds: 0 shapes the layoffs' growth, 1 the own points' arc, 2 the opponent's.
    // Users of a curve test it for null.
    mCurves.resize(3);
    Of(true).mPointAniCurve = mCurves[1];
    Of(false).mPointAniCurve = mCurves[2];
    ShowNode(mNodes.close, !Tutorial::IsInTutorial());  // a lesson has a way out of its own
    // The back key and the button share one handler, so both leave the board by the same exit.
    BackKey::Set(GetNode(), {this, &ginJiesuanView::OnClickClose}, {mNodes.close});
    ShareLink::Bind(mNodes.share.Get());
    if (Tutorial::IsInTutorial()) ShowNode(mNodes.share, false);  // that way out may lie on it
    // A touch does not cut short a wait that has begun; it acts from the next Pause on, and on the
    // layoffs that have not started.
    if (mNodes.felt) EventListener::get(mNodes.felt.Get())->onClick = [this] { mIsHurried = true; };
}

// Turns the card lists into items, then pairs each layoff. The defender's deadwood card and a
// hidden copy in the declarer's meld get the same mFixCardIndex, and FixCardAni later finds both
// ends of the flight by that number.
void ginJiesuanView::InitJieSuanCardsData(const ginJiesuanData& round) {
    auto items = [](const CardList& cards) {
        std::vector<JieSuanCardItem> all;
        for (auto& card : cards) all.push_back({GinVodiMono::GetSingleCard(card)});
        return all;
    };
    for (bool isSelf : {true, false}) {
        for (auto& meld : isSelf ? round.ownMeldGroupsDataList : round.opMeldGroupsDataList)
            Of(isSelf).mMeldGroup.push_back(items(meld));
        Of(isSelf).mDeadwoodGroup = items(isSelf ? round.ownDeadwoodGroupDataList : round.opDeadwoodGroupDataList);
    }
    // Layoffs go from the player who did not knock to the one who did, hence the opposite flags.
    auto& melds = Of(mIsJieSuan).mMeldGroup;
    auto& deadwood = Of(!mIsJieSuan).mDeadwoodGroup;
    for (auto& fix : round.fixGroupDataList) {
        // The first deadwood card of that value is taken. Items without a widget are passed over,
        // since their value cannot be read.
        auto card =
            std::ranges::find_if(deadwood, [&](auto& c) { return c.mIns && c.mIns->value == fix._data.mValue; });
        // The group index comes with the round's data and is checked before it is used: with three
        // melds, 0 to 2 pass and 9 is logged and skipped.
        if (card == deadwood.end() || fix._groupIndex < 0 || fix._groupIndex >= std::ssize(melds)) {
            LogError("beginItem is null");
            continue;
        }
        if (card->mFixCardIndex >= 0) continue;  // told twice
        // Counted up for accepted layoffs alone, so the numbers run from 0 to mFixCount - 1
        // without gaps, and FixCardAni can simply count through them.
        card->mFixCardIndex = mFixCount++;
        auto& meld = melds[static_cast<size_t>(fix._groupIndex)];
        Node* copy = card->mIns->GetNode()->Clone(Of(mIsJieSuan).mMeldArea.Get());
        // At scale 0 the copy is invisible, yet GetMeldPlaces counts it, so the meld is laid out
        // with a gap where the card will land.
        copy->SetLocalScale(0);
        copy->SetLocalRotation(Quat(1, 0, 0, 0));  // the card still leans, as it was held
        // A _dir of 0 puts the copy at the front: a 3 joining 4, 5, 6 makes 3, 4, 5, 6. Any other
        // value appends it.
        meld.insert(fix._dir ? meld.end() : meld.begin(), {copy->Get<GinVodiMono>(), card->mFixCardIndex, true});
    }
}

/// The winner's score is still that of before the round.
void ginJiesuanView::InitShow(const ginJiesuanData& round) {
    auto show = [](Side& side, bool isWinner, const gin::common::PlayerHeadInfo& head) {
        AvatorSetUtil::Instance()->SetImage(side.mHead.Get(), head.icon(), head.avator(), false);
        ShowNode(side.mWinnerMark, isWinner);
        ShowNode(side.mLoserMark, !isWinner);
    };
    show(Of(true), mIsWin, GameLobby::Instance()->GetPlayer().headinfo());
    // This general name stays in the verdict if the loop finds no opponent at the table.
    std::string rival = Localization::GetStr("GV_RIVAL");
    // Takes the first player who has not left, has data and is not the own one, then stops.
    if (auto* game = IGameData::Get())
        for (auto& player : game->mWarpPlayers())
            if (player->mActionState() != ePlayerActionState::eLeaveTable && player->mGamePlayer &&
                !RoleInfo::Instance()->isSelfId(player->GetRoleId())) {
                const auto& head = player->mGamePlayer->info().headinfo();
                show(Of(false), !mIsWin, head);
                rival = GameLobby::ShowpPlayerName(head.name(), true);
                break;
            }
    const GinVerdict verdict = GinVerdict::Of(round, rival);
    ShowRoundTitle(mNodes.title.Get(), mIsWin, "JS_LOST");
    ShowText(mNodes.reason, verdict.reason);
    ShowText(mNodes.worth, verdict.worth);
    // The winner's total already contains the gain, so it is taken out here and put back by
    // ShowTotal. With a total of 40 and a gain of 22 the board opens at 18; a gain of 47 would
    // give -7 and is shown as 0. The loser's total needs no such step.
    ShowText(Winner().mScorePoints, std::to_string(std::max(0, Winner().mTotalPointValue - round.GetGain())));
    ShowText(Loser().mScorePoints, std::to_string(Loser().mTotalPointValue));
}

// --- Where cards lie: around the middle of their area

std::vector<Vec2> ginJiesuanView::GetMeldPlaces(const std::vector<std::vector<JieSuanCardItem>>& groups) {
    // Returns one middle per item, in the order of the groups, built from 0 rightwards and then
    // shifted by half the whole width. With W as the card width, groups of 3 and 4 end at W + 80
    // and 2W + 220, so everything moves left by W + 110.
    std::vector<Vec2> places;
    float x = mCardWidth / 2, end = 0;
    for (auto& group : groups) {
        for (size_t i = 0; i < group.size(); ++i) places.emplace_back(x + mCardDistance * static_cast<float>(i), 0);
        // An empty group still takes the width of one card. The max keeps the unsigned size from
        // wrapping round below zero.
        const float last = x + mCardDistance * static_cast<float>(std::max<size_t>(group.size(), 1) - 1);
        end = last + mCardWidth / 2;
        x = end + mGroupDistance + mCardWidth / 2;
    }
    for (Vec2& place : places) place.x -= end / 2;
    return places;
}

// Spreads cards at the usual step, or closer when the area is too narrow. Ten cards need 360 plus
// a card's width; in an area of 270 plus that width the step becomes 30. Without an area the usual
// step is kept.
ginJiesuanView::Row ginJiesuanView::GetRow(int cards, const Node* area) {
    const float gaps = static_cast<float>(std::max(cards - 1, 0)), width = gaps * mCardDistance + mCardWidth;
    const float room = area ? area->GetSize().x : width;
    // Fewer than two cards leave no gaps, and the division below would be by zero.
    if (room >= width || cards < 2) return {width, mCardDistance};
    return {room, (room - mCardWidth) / gaps};
}

// Gives the middle of a card, measured from the middle of the row: three cards at step 40 lie at
// -40, 0 and 40.
Vec2 ginJiesuanView::Row::At(int card) const {
    return {static_cast<float>(card) * mStep + mCardWidth / 2 - mWidth / 2, 0};
}

// --- The show

Routine ginJiesuanView::Show() {
    co_await Seconds(kFadeIn);  // cards on a faint board would be faint
    // The player who knocked shows first, the defender second.
    co_await InitShowArea(mIsJieSuan);
    co_await InitShowArea(!mIsJieSuan);
    // Needs both hands on the table: it clones the defender's deadwood cards and flies them to the
    // places InitShowArea gave the copies.
    co_await FixCardAni();
    co_await ChipPointAni();
    if (mIsGin) co_await GinEffectAni();
    if (!mIsRoundEnd || !mIsWin)
        PlaySound(mIsWin ? eSound::eWon : eSound::eLost);  // the result page greets the winner of the whole game
    if (!mIsRoundEnd) {
        co_await NextRoundSurplusAni();
        LogWarning("ginJiesuanEffect invoke enter new game");
        GoOn();
        co_return;
    }
    if (!Tutorial::IsInTutorial()) {  // a lesson is played for no jackpot
        // The jackpot is played when the loser ends the game without a single point.
        if (Loser().mTotalPointValue < 1) co_await JackpotAni();
        ShowResult();
        co_return;
    }
    // The show ends here without an exit of its own; the tutorial's answer reaches HandleMsg,
    // which calls ShowResult. Registering comes before telling, so even an immediate answer is
    // heard.
    MsgMgr::Instance()->Regist(eMsg::eTutorialTriggerToLocal, this);
    Tell(eMsg::eTutorialTriggerFromLocal);
}

// Sends one card to its place, bringing position, size and rotation to rest together after the
// delay. The caller has checked mIns.
void ginJiesuanView::Place(const JieSuanCardItem& card, Node* area, Vec2 to, bool isSelf, float delay) {
    Node* n = card.mIns->GetNode();
    n->SetParent(area);
    // The opponent's cards get a common starting point here, while the own ones fly from wherever
    // they are.
    if (!isSelf) {
        n->SetLocalPosition({300, 500, 0});
        card.mIns->SetScaleRotateOri();
    }
    Sequence flight;
    flight.Interval(delay);
    flight.Append(MoveLocalTo(n, Vec3(to, 0), mSingleCardAniTime));
    flight.Join(ScaleTo(n, Vec3(mCardScaleShowRate), mSingleCardAniTime));
    flight.Join(RotateShortTo(n, Vec3(0), mSingleCardAniTime));
    SingleAnimation::Get(n)->ShowAni(flight);
}

/// A player's melds, then the cards outside them.
Routine ginJiesuanView::InitShowArea(bool isSelf) {
    Side& side = Of(isSelf);
    if (!side.mMeldArea || !side.mDeadwoodArea) {
        LogError("isSelf :{}", isSelf ? "True" : "False");
        co_return;
    }
    // Places are counted across all groups, so every item must use up one, even an item without a
    // widget; otherwise the cards after it would slip into the wrong place.
    const std::vector<Vec2> places = GetMeldPlaces(side.mMeldGroup);
    size_t place = 0;
    for (auto& group : side.mMeldGroup) {
        int order = 0;
        PlaySound(eSound::eCardDealt);
        for (auto& card : group) {
            const Vec2 to = places[place++];
            if (!card.mIns) continue;
            // Copies were put into the area before any real card. Moving each to the end when its
            // turn comes keeps the children in the order of the meld. They are still invisible and
            // so are placed without a flight, and they use no step of the stagger.
            if (card.mIsCopy) {
                card.mIns->GetNode()->SetAsLast();
                card.mIns->GetNode()->SetLocalPosition(Vec3(to, 0));
                continue;
            }
            Place(card, side.mMeldArea.Get(), to, isSelf, kStagger * static_cast<float>(order++));
        }
        co_await Pause(kMeldTime);
    }
    const Row row = GetRow(static_cast<int>(side.mDeadwoodGroup.size()), side.mDeadwoodArea.Get());
    if (side.mDeadwoodGroup.empty()) co_return;
    PlaySound(eSound::eCardDealt);
    for (int i = 0; i < std::ssize(side.mDeadwoodGroup); ++i) {
        auto& card = side.mDeadwoodGroup[static_cast<size_t>(i)];
        if (card.mIns) Place(card, side.mDeadwoodArea.Get(), row.At(i), isSelf, kStagger * static_cast<float>(i));
    }
    co_await Pause(kMeldTime);
}

/// What the defender lays off flies into its meld, shows itself there, and goes on to a row of its own.
Routine ginJiesuanView::FixCardAni() {
    // Without both areas the layoffs are not shown, and Show goes on to the points.
    Node *melds = Of(mIsJieSuan).mMeldArea.Get(), *rest = mNodes.layoffs.Get();
    if (!melds || !rest) co_return;
    // Sized for all layoffs at once, so a card that has arrived need not move when the next one
    // comes.
    const Row row = GetRow(mFixCount, rest);
    auto fly = [this](Node* card, Vec2 to, float seconds, Action then) {
        // The target is 1.5, yet cards at rest in the row are expected at .6, so the curve has to
        // lead the scale back by its end.
        Tween growth = ScaleTo(card, Vec3(1.5f), seconds);
        if (mCurves[0]) growth.SetEase(mCurves[0]);
        SingleAnimation::Get(card)->ShowAni(
            Sequence().Append(MoveLocalTo(card, Vec3(to, 0), seconds)).Join(growth).Call(then));
    };
    for (int i = 0; i < mFixCount; ++i) {
        auto isIt = [i](auto& card) { return card.mFixCardIndex == i && card.mIns; };
        auto& deadwood = Of(!mIsJieSuan).mDeadwoodGroup;
        const auto begin = std::ranges::find_if(deadwood, isIt);
        Ref<GinVodiMono> middle;
        for (auto& group : Of(mIsJieSuan).mMeldGroup)
            for (auto& card : group)
                if (isIt(card)) middle = card.mIns;
        if (begin == deadwood.end() || !middle) {
            LogError("midItem is null");
            continue;
        }
        // A clone makes the journey, while the original stays among the deadwood, greyed, to show
        // where it came from.
        Ref flying(begin->mIns->GetNode()->Clone(begin->mIns->GetNode()->GetParent()));
        begin->mIns->SetBackGray();
        flying->SetParent(melds);
        // Takes the copy's position among the children, so the flying card overlaps its neighbours
        // just as the copy will.
        flying->SetSiblingIndex(middle->GetNode()->GetSiblingIndex());
        // Runs when the first flight ends, or directly when hurried. It reveals the copy, which
        // from then on stands for the card in the meld.
        const auto land = [middle] {
            middle->GetNode()->SetLocalScale(mCardScaleShowRate);
            middle->SetBackGray();
        };
        // Skips the stop in the meld and does not wait, so all remaining layoffs set out for the
        // row together.
        if (mIsHurried) {
            land();
            flying->SetParent(rest);
            fly(flying.Get(), row.At(i), mFlySecondTime, {});
            continue;
        }
        PlaySound(eSound::eCardThrown);
        fly(flying.Get(), Vec2(middle->GetNode()->GetLocalPosition()), mFlyFirstTime, land);
        co_await Seconds(mFlyFirstTime);
        // The clone may have gone during the wait, so its reference is tested again.
        if (!flying) continue;
        SingleAnimation::Get(flying.Get())->ClearAni(true);  // a slow frame may not have landed it yet
        flying->SetParent(rest);
        PlaySound(eSound::eCardTaken);
        fly(flying.Get(), row.At(i), mFlySecondTime, {});
        co_await Pause(mFlySecondTime);
    }
}

/// Both players' points meet, and the difference goes to the winner.
Routine ginJiesuanView::ChipPointAni() {
    // Each bubble grows from nothing while sliding 40 to the left. If one is missing the stage
    // ends here, which is why the lines below use both without a test.
    for (Side* side : {&Of(true), &Of(false)}) {
        Node* bubble = side->mChipPoint.Get();
        if (!bubble) co_return;
        bubble->SetActive(true);
        bubble->SetLocalPosition(Vec3(side->mPointOrgPos, 0));
        bubble->SetLocalScale(0);
        ShowText(side->mChipPoints, std::to_string(side->mPointValue));
        MoveLocalTo(bubble, Vec3(side->mPointOrgPos - Vec2(40, 0), 0), pointFirAniTime);
        ScaleTo(bubble, Vec3(1), pointFirAniTime);
    }
    co_await Pause(pointFirAniTime + .1f);
    for (Side* side : {&Of(true), &Of(false)})
        MoveLocalTo(side->mChipPoint.Get(), Vec3(mMergePointPos, 0), pointSecAniTime);
    co_await Pause(pointSecAniTime);

    Node* bubble = Winner().mChipPoint.Get();
    Loser().mChipPoint->SetActive(false);
    // The winner holds the lower points, so the difference is taken from the loser's: 24 - 2 shows
    // 22. The bonus is not part of it.
    ShowText(Winner().mChipPoints, std::to_string(Loser().mPointValue - Winner().mPointValue));
    const Vec2 to = Winner().mPointTargetPos;
    // Moves in a straight line from the meeting point to the target and adds the curve's height,
    // times 100, to y. Without a curve the line stays straight. The function keeps a plain pointer
    // to the bubble, so the tween is given the bubble as its owner.
    ValueTo(0, 1, pointThrAniTime,
            [bubble, to, arc = Winner().mPointAniCurve](float t) {
                bubble->SetLocalPosition(
                    Vec3(glm::mix(mMergePointPos, to, t) + Vec2(0, arc ? arc->At(t) * pointFlyOffest : 0), 0));
            })
        .SetEase(eEase::eInQuad)
        .SetOwner(bubble);
    co_await Pause(pointThrAniTime);
    for (Side& side : mSides) {
        ShowNode(side.mWinnerMark, false);
        ShowNode(side.mLoserMark, false);
    }
    bubble->SetActive(false);
    // With gin the score stops short of the total, 15 out of 40, and GinEffectAni adds the last
    // 25.
    ShowTotal(Winner(), Winner().mTotalPointValue - (mIsGin ? ginJiesuanData::kGinBonus : 0));
}

// Sets the scale back to 1 before the punch: a second call may interrupt the first punch midway,
// and the next would otherwise start from a wrong size.
void ginJiesuanView::ShowTotal(const Side& side, int points) {
    ShowText(side.mScorePoints, std::to_string(points));
    if (Node* score = side.mScore.Get()) {
        score->SetLocalScale(1);
        SingleAnimation::Get(score)->ShowAni(PunchScale(score, Vec3(.25f), .4f, 4), true);
    }
}

/// The bonus goes to the winner: who went gin, or who had less than the one who knocked.
Routine ginJiesuanView::GinEffectAni() {
    // True when the one who knocked also won, whichever player that is. mIsGin alone does not
    // tell, as it is set for an undercut as well.
    const bool hasDeclarerWon = mIsWin == mIsJieSuan;
    ShowNode(mNodes.gin, hasDeclarerWon);
    ShowNode(mNodes.undercut, !hasDeclarerWon);
    if (!hasDeclarerWon) PlaySound(eSound::eUndercut);
    if (Node* word = (hasDeclarerWon ? mNodes.gin : mNodes.undercut).Get()) {
        Sequence flight;
        flight.Append(ScaleTo(word, Vec3(2), .1875f).SetEase(eEase::eInQuad)).Interval(.15f);
        flight.Append(MoveLocalTo(word, Vec3(Winner().mPointTargetPos, 0), .75f));
        flight.Join(ScaleTo(word, Vec3(0), .75f).SetEase(eEase::eInQuad));
        SingleAnimation::Get(word)->ShowAni(flight);
    }
    // The length of the flight above: .1875 + .15 + .75. The score changes as the word arrives.
    co_await Pause(1.0875f);
    ShowTotal(Winner(), Winner().mTotalPointValue);
}

Routine ginJiesuanView::JackpotAni() {
    Routine panel = ShowJackpot(mNodes.jackpot, mIsWin, mTotalChipValue, {Of(false).mPointTargetPos});
    co_await std::move(panel);
}

// --- What comes next

Routine ginJiesuanView::NextRoundSurplusAni() {
    // Counts down to the next round in 5.5 s: half a second for the fade, then five of one second.
    // It waits with Seconds and not Pause, so a touch on the table leaves time to look at the
    // score.
    Node* panel = mNodes.next.Get();
    ShowText(mNodes.seconds, std::to_string(mSinRoundSurTime));
    if (panel) {
        panel->SetActive(true);
        GetOpacity(panel)->SetAlpha(0);
        FadeTo(GetOpacity(panel), 1, .5f);
    }
    co_await Seconds(.5f);
    // The label starts at 5 during the fade and then shows 4, 3, 2, 1, 0, each for a second.
    for (int left = mSinRoundSurTime; left-- > 0;) {
        ShowText(mNodes.seconds, std::to_string(left));
        co_await Seconds(1);
    }
}

// Runs on every way out and must bear being run again, for the board can be closed by hand after
// Show has already gone on. Stopping the routines keeps a countdown from starting a round after
// that. The tutorial's message is unregistered even if no lesson registered it.
void ginJiesuanView::ReleaseData() {
    StopAllRoutines();
    for (eMsg id : {eMsg::eTutorialTriggerToLocal, eMsg::eGameViewClose}) MsgMgr::Instance()->UnRegist(id, this);
    if (auto* table = IGinResults::Get()) table->mCurGinRoundJiesuanData = nullptr;
}

// Releases first, so the finished round is cleared before EnterNewGame runs. Without a table the
// message is still sent.
void ginJiesuanView::GoOn() {
    ReleaseData();
    auto* table = IGinResults::Get();
    if (table && table->mCurGinJiesuanResultData) return;  // the rival has left: that page is being read
    if (table) table->EnterNewGame();
    Tell(eMsg::eGin10GameBegin);
}

void ginJiesuanView::ShowResult() {
    ReleaseData();
    Tell(eMsg::eShowGinJiesuanResultView);
}

// Two messages are ever registered: the table's closing, which releases without telling anyone,
// and the tutorial's answer, which opens the result.
bool ginJiesuanView::HandleMsg(int, eMsg id, const Extra&) {
    id == eMsg::eGameViewClose ? ReleaseData() : ShowResult();
    return false;
}

// Leaves at once from any stage, skipping whatever is left of the show, the jackpot included.
void ginJiesuanView::OnClickClose() {
    LogWarning("ginJiesuanView onclickclose invoke enter new game");
    PlaySound(eSound::eClose);
    mIsRoundEnd ? ShowResult() : GoOn();
}

}  // namespace cr
