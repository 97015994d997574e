/*
 * Handles the touches at a Rummy 500 table and shows the player what can be done now. Messages
 * enter through HandleMsgSub(): a new view gets its click handlers, and outside a rebuild Fresh()
 * then derives buttons, advice, open pile and pointing finger from the game data. A click changes
 * the selection in that data or sends a request through Rummy500NetSystem. The hints, kept per
 * hand, serve the hint button, the finger and the discard of a last card. Most methods use the
 * view unchecked and rely on the check in HandleMsgSub().
 */
#include "games/rummy500/controls.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/game_common_btn.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "games/rummy500/entries.h"
#include "games/rummy500/net_system.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "table/presence.h"
#include "table/turn_line.h"
#include "table/tutorial.h"

namespace cr {
namespace {

// Two card places, each with the node to switch and the image for the face. With one card given
// the second place is hidden; what goes beyond two is not drawn.
struct JokerCards {
    std::array<Node*, 2> cards;
    std::array<Image*, 2> faces;
    void Show(const R500Cards& shown) const {
        for (size_t i = 0; i < cards.size(); ++i) {
            cards[i]->SetActive(i < shown.size());
            if (i >= shown.size()) continue;
            const GinVodiData card(shown[i]);
            faces[i]->SetSprite(GinVodiData::GetPokerSprite(card.mSuit, card.mRank));
        }
    }
};
const ViewNodes<JokerCards> kJokers("rummy500_view", "jokerChose_tr",
                                    {{"jokerChoseBg/rows/joker{}", &JokerCards::cards},
                                     {"jokerChoseBg/rows/joker{}/Card", &JokerCards::faces}});
// The path names one row, but Find() is given each row in turn, so the rows must be built alike.
// Here the card node bears the face itself, hence the same path for both fields.
const ViewNodes<JokerCards> kStandFor("rummy500_view", "jokerChose_tr/jokerChoseBg/rows/chose_0",
                                      {{"row/card{}", &JokerCards::cards}, {"row/card{}", &JokerCards::faces}});

void Bind(const Ref<Node>& button, Action click) {
    if (button) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
}
// Assigning onClick replaces the former handler, so FreshPile() can bind the same card again at
// each refresh.
void Listen(Node* ob, Action click) {
    if (ob) EventListener::get(ob)->onClick = std::move(click);
}
void Toast(std::string_view key) {
    TipsMessage::Open(Localization::GetStr(key), 3);
}

}  // namespace

std::span<const eMsg> Rummy500BtnListenerSystem::Hears() const {
    static constexpr eMsg kBus[] = {
        eMsg::eGameViewCreate, eMsg::eGameViewClose, eMsg::eFreshPlayer,        eMsg::eFreshUI,
        eMsg::eFreshTurn,      eMsg::eRebuildDelay,  eMsg::eRefTrusteeshipState};
    return kBus;
}

// A new turn shuts the pile and the joker choice, as both offer moves of the turn before. During a
// rebuild Fresh() is left out; the next message heard after it draws the table.
bool Rummy500BtnListenerSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (!mData.mView || id == eMsg::eGameViewClose) return false;
    if (id == eMsg::eGameViewCreate) BindTable();
    if (id == eMsg::eFreshPlayer) FreshHost();
    if (id == eMsg::eFreshTurn) {
        ClosePile();
        ShowNode(mData.mView->mNodes.jokerChose_tr, false);
    }
    if (!mData.IsRebuild()) Fresh();
    return false;
}

void Rummy500BtnListenerSystem::BindTable() {
    auto& n = mData.mView->mNodes;
    Listen(n.pilecard_tr.Get(), {this, &Rummy500BtnListenerSystem::OnClickPack});
    if (n.disArea_img) Listen(n.disArea_img->GetNode(), {this, &Rummy500BtnListenerSystem::OnClickPile});
    Bind(n.hintBtn_tr, {this, &Rummy500BtnListenerSystem::OnClickHint});
    Bind(n.sortBtn_tr, {this, &Rummy500BtnListenerSystem::OnClickSort});
    // Slots run up to and including kNew, so targets needs kNew + 1 entries.
    for (int slot = 0; slot <= R500Lay::kNew; ++slot)
        Listen(n.targets[static_cast<size_t>(slot)].Get(), WhileHere([this, slot] { OnClickMeld(slot); }));
    // The sound belongs to the player's own closing; ClosePile() itself is silent, since turns and
    // refreshes call it as well.
    const Action closePile = WhileHere([this] {
        PlaySound(kCloseSound);
        ClosePile();
    });
    BackKey::Set(n.discardPile_tr.Get(), closePile, {n.pileShade, n.pileClose});
    BackKey::Hides(n.jokerChose_tr.Get(), {n.jokerShade, n.jokerClose});
    Bind(n.trusteCancel_tr, &Presence::Tell);
    Bind(n.btnBack_tr, WhileHere([this] { Go(WayOut::eLeave, [] { TableWeb::Leave(true); }); }));
    Bind(n.BtnSwitchTable_tr, WhileHere([this] { Go(WayOut::eSwitch, [] { Tell(eMsg::eSwitchTable); }); }));
    // Neither a match nor a private game offers another table.
    ShowNode(n.BtnSwitchTable_tr,
             !mData.mIsMatch && GameChoice::Get().ePrivateGameState == ePrivateGameState::NoPrivate);
    Bind(n.btnPointDetail_tr, [] { UIManager::Instance()->OpenView("rummy500Detail_view"); });
    ShowNode(n.btnPointDetail_tr, mData.mIsMatch);
    Bind(n.invite_tr, [] { GameCommonBtn::InviteFriends(); });
    Bind(n.start_tr, [] {
        gin::game::PrivateGameBegin begin;
        begin.set_game_id(GinEntryUtil::GetNowGameId());
        TableWeb::Send(eMsgId::CMD_C2S_GAME_PRIVATE_GAME_BEGIN, begin);
    });
    FreshHost();
}

// The host's panel goes as soon as a round is announced, running or settled. Starting takes two:
// with CountPlaying() at 1 the button is disabled, at 2 it works.
void Rummy500BtnListenerSystem::FreshHost() {
    auto& n = mData.mView->mNodes;
    const bool isHost = GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateMaster;
    ShowNode(n.host_tr, isHost && !mData.mIsAnnounced && !mData.mGameBeginData && !mData.mSettleData);
    if (n.start_tr)
        ButtonWarp::Get(n.start_tr.Get(), kClick)
            ->SetBtnState(mData.CountPlaying() > 1 ? ButtonWarp::eNormal : ButtonWarp::eDisable);
}

// --- What can be done now

void Rummy500BtnListenerSystem::Fresh() {
    auto& n = mData.mView->mNodes;
    const bool canPlay = mData.CanPlay(), isPlaying = mData.mGameBeginData && !mData.IsWatcher();
    if (n.remaincard_txt) n.remaincard_txt->SetText(std::to_string(mData.mTableRemainCardsNum));
    ShowNode(n.pilecard_tr, mData.mGameBeginData != nullptr);
    if (n.pickCardAreaTip_img) rummy500_view::Pulse(n.pickCardAreaTip_img->GetNode(), mData.CanPick());
    if (n.discardHigh_img) rummy500_view::Pulse(n.discardHigh_img->GetNode(), mData.CanDiscard());
    const R500Board shown = mData.GetShown();
    // The pile's area outlasts the round as long as cards lie in it.
    if (n.disArea_img) n.disArea_img->GetNode()->SetActive(mData.mGameBeginData || !shown.pile.empty());
    if (n.discardarea_txt) n.discardarea_txt->GetNode()->SetActive(shown.pile.empty());
    if (n.empty_txt)
        n.empty_txt->GetNode()->SetActive(mData.mGameBeginData && shown.melds.empty() && mData.GetTargets().empty());

    // Hints are sought again only when the hand differs, because Fresh() runs often and a new
    // search sets the hint button back to its first proposal. Clearing the key outside the
    // player's own play forces a search next time even for the same hand, as the melds may have
    // changed meanwhile.
    if (!canPlay) mHintsFor.clear();
    if (canPlay && mHintsFor != mData.GetBoard().hand) {
        mHintsFor = mData.GetBoard().hand;
        mHints = mData.GetHints();
        mHintIndex = 0;
    }
    // mHints may still hold what an earlier turn found, so it counts only together with canPlay.
    const bool hasHint = canPlay && !mHints.empty();
    if (n.hintBtn_tr)
        ButtonWarp::Get(n.hintBtn_tr.Get(), kClick)->SetBtnState(hasHint ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    if (n.sortBtn_tr) {
        ButtonWarp::Get(n.sortBtn_tr.Get(), kClick)
            ->SetBtnState(isPlaying ? ButtonWarp::eNormal : ButtonWarp::eDisable);
        // Names the order that a click would bring, not the present one.
        ShowText(n.sortLabel, Localization::GetStr(mData.mIsSortedBySuit ? "R500_BY_RANK" : "R500_BY_SUIT"));
    }
    if (n.BtnSwitchTable_tr)  // between rounds a seat is kept
        ButtonWarp::Get(n.BtnSwitchTable_tr.Get(), kClick)
            ->SetBtnState(mData.mGameBeginData || mData.IsWatcher() ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    if (auto* line = TurnLine::Get(n.card_tips_tr.Get())) line->Say(GetAdvice());
    FreshPile();
    // Has to follow the search for hints, since the finger's place depends on mHints.
    ShowFinger();
    // The last card can go nowhere else. Should the server refuse it, the player decides.
    if (!mData.IsMyTurn()) mHasThrown = false;
    // The exchange stands last, so the one try of a turn is used up only when the other conditions
    // hold.
    if (canPlay && mHints.empty() && mHintsFor.size() == 1 && !mData.mSelectCard && !std::exchange(mHasThrown, true)) {
        // Discard() is given no card, so the selection has to name it.
        mData.mSelected = mHintsFor;
        Rummy500NetSystem::Discard(mData);
    }
}

// The first case that fits wins, so the order matters: a result comes before the turn, being
// played for before waiting, picking before playing. If the selection fits a meld and may also be
// discarded, the text is R500_EITHER; with just one of the two it is R500_LAY or R500_DISCARD.
std::string Rummy500BtnListenerSystem::GetAdvice() const {
    const auto text = [](std::string_view key) { return Localization::GetStr(key); };
    if (mData.mSettleData) return mData.mIsMatch ? text("TIPS_PJ_015") : "";  // for four the banner says it
    if (!mData.mGameBeginData || mData.mTurnRoleId.empty()) return "";
    if (mData.IsPlayedFor()) return text("TURN_AUTO");
    if (!mData.IsMyTurn()) {
        const auto* player = mData.Find(mData.mTurnRoleId);
        return player ? Localization::Format("R500_WAIT", player->Info().headinfo().name()) : "";
    }
    if (mData.CanPick()) return text(mData.mWorth.empty() ? "R500_TAKE" : "R500_TAKE_LIT");
    if (!mData.CanPlay()) return "";
    // While mSelectCard is set, its text takes the place of the advice on laying and discarding.
    if (mData.mSelectCard) return text("R500_MUST");
    const bool fits = !mData.GetTargets().empty();
    if (mData.CanDiscard()) return text(fits ? "R500_EITHER" : "R500_DISCARD");
    if (fits) return text("R500_LAY");
    return text(mData.mSelected.empty() ? "R500_PLAY" : "R500_NO_FIT");
}

/// Points to what comes next, until the player has seen a round to its end.
void Rummy500BtnListenerSystem::ShowFinger() {
    Node* finger = mData.mView->mNodes.finger_tr.Get();
    if (!finger) return;
    const auto at = Rummy500Data::IsFirstGame() && !Tutorial::IsInTutorial() ? GetNextTouch() : std::nullopt;
    if (at) {
        finger->SetPosition(at->at);
        finger->SetLocalEuler({0, 0, at->turn});
    }
    // The place is renewed at each call, but the pulse is touched just when the finger appears or
    // goes; otherwise each refresh would start it afresh.
    if (finger->IsSelfActive() == at.has_value()) return;
    finger->SetActive(at.has_value());
    // The pulse may have been stopped anywhere between 1 and .82.
    finger->SetLocalScale(1);
    auto* tap = SingleAnimation::Get(finger);
    if (at)
        tap->ShowAni(ScaleTo(finger, Vec3(.82f), .45f).SetEase(eEase::eInOutSine).SetLoops(-1, eLoop::eYoyo));
    else
        tap->ClearAni();
}

/// From where it hides no words. Whoever has chosen cards is shown where they go, and is left alone while there is
/// something better to do with them.
std::optional<Rummy500BtnListenerSystem::Touch> Rummy500BtnListenerSystem::GetNextTouch() const {
    constexpr float kFromRight = 45, kFromLeft = -45;
    const auto& n = mData.mView->mNodes;
    // Turns a share of the node's rectangle into a world position. With x from -50 and a width of
    // 100, a share of .8 gives 30. A missing node gives no touch.
    const auto at = [](const Node* node, Vec2 part, float turn = 0) {
        const Rect r = node ? node->GetRect() : Rect();
        return node ? std::optional(Touch{node->ToWorld({r.x + r.w * part.x, r.y + r.h * part.y, 0}), turn})
                    : std::nullopt;
    };
    if (mData.CanPick()) return at(n.pilecard_tr.Get(), {.8f, .06f}, kFromRight);
    if (!mData.CanPlay()) return {};
    if (const auto targets = mData.GetTargets(); !targets.empty())
        return at(n.targets[static_cast<size_t>(targets[0])].Get(), {.5f, .3f});
    if (!mData.mSelected.empty())
        return mHints.empty() && mData.CanDiscard() ? at(n.discard_tr.Get(), {.9f, .5f}) : std::nullopt;
    if (!mHints.empty()) return at(n.hintBtn_tr.Get(), {.06f, .4f}, kFromLeft);
    if (!n.HandCards_tr) return {};
    // A card to spare: the last one that is no joker, where the next does not cover it.
    const auto& hand = mData.GetBoard().hand;
    // Searched from the end of the hand, where a suit of zero marks a joker. A hand of nothing but
    // jokers gets no finger.
    const auto spare =
        std::find_if(hand.rbegin(), hand.rend(), [](CardValue card) { return GinVodiUtil::GetSuit(card); });
    if (spare == hand.rend()) return {};
    const float step = R500HandStep(hand.size());
    // Counted in steps from the middle of the fan: of 7 cards the last is at 3, the one before it
    // at 2, the first at -3.
    const float fromMiddle = static_cast<float>(hand.size() - 1) / 2 - static_cast<float>(spare - hand.rbegin());
    // The next card covers the right part, so the finger aims at the middle of the strip left
    // free. If a card took an angle of .12 and the step were .04, that would be (.12 - .04) / 2 =
    // .04 to the left of the card's middle.
    const float angle = fromMiddle * step - (R500CardWidth / R500HandRadius - step) / 2;
    // The fan lies on a circle around HandCards_tr with angles counted from straight up, hence the
    // sine for x and the cosine for y.
    return Touch{n.HandCards_tr->ToWorld({R500HandRadius * std::sin(angle), R500HandRadius * std::cos(angle), 0})};
}

// --- Touches

void Rummy500BtnListenerSystem::OnClickPack() {
    if (mData.CanPick()) return Rummy500NetSystem::PickStock(mData);
    // The toast tells a wrong moment within the player's turn from someone else's turn; while
    // IsAsking() holds, the click is passed over in silence.
    if (!mData.IsAsking()) Toast(mData.IsMyTurn() ? "TIPS_PJ_003" : "TIPS_PJ_001");
}

// One area serves two moves: when discarding is possible the selection goes there, when picking is
// possible the pile opens. Otherwise a toast tells whether the turn, mSelectCard or something else
// stands in the way.
void Rummy500BtnListenerSystem::OnClickPile() {
    if (mData.CanDiscard()) return Rummy500NetSystem::Discard(mData);
    if (mData.CanPick()) {
        OpenPile();
        return Tutorial::TriggerTutorial();
    }
    if (mData.IsAsking()) return;
    Toast(!mData.IsMyTurn() ? "TIPS_PJ_001" : mData.mSelectCard ? "R500_MUST" : "TIPS_PJ_018");
}

void Rummy500BtnListenerSystem::OnClickHint() {
    if (!Tutorial::MayClick() || !mData.CanPlay() || mHints.empty()) return;
    // Repeated clicks go round: with 3 hints the indexes are 0, 1, 2 and 0 again. Selecting leaves
    // the hand as it is, so the refresh that follows keeps the list and the index.
    mData.mSelected = mHints[mHintIndex++ % mHints.size()];
    Tell(eMsg::eFreshUI);
    Tutorial::TriggerTutorial();
}

void Rummy500BtnListenerSystem::OnClickSort() {
    // Sorting is possible out of turn as well, but not outside a round or while IsAsking() holds.
    if (!mData.mGameBeginData || mData.IsAsking()) return;
    mData.Sort();
    Rummy500NetSystem::TellOrder(mData);
    Tell(eMsg::eFreshUI);
}

/// Where the jokers could stand in several places, the player chooses.
void Rummy500BtnListenerSystem::OnClickMeld(int slot) {
    const auto fit = mData.GetFit(slot);
    if (!fit) return;
    std::vector<R500Cards> places;
    const RummySeleData selection(mData.mSelected);
    for (auto& place : fit.GetPlaces(selection))
        if (!place.empty()) places.push_back(place);
    // Empty places have been dropped by now. With none left the cards are laid without a place,
    // with one there is nothing to choose, so the panel opens from two on.
    if (places.size() < 2) {
        Rummy500NetSystem::Lay(mData, slot, places.empty() ? R500Cards() : places[0]);
        return Tutorial::TriggerTutorial();
    }
    const auto& n = mData.mView->mNodes;
    ShowNode(n.jokerChose_tr, true);
    R500Cards jokers = selection.mJokers;
    // With one joker selected and two cards to a place, the list grows to 2 by a default value, so
    // the jokers' row has as many cards as the rows of places.
    jokers.resize(places[0].size());  // another may fill a gap
    kJokers.Find(n.jokerChose_tr.Get()).Show(jokers);
    for (size_t i = 0; i < n.jokerRows.size(); ++i) {
        Node* row = n.jokerRows[i].Get();
        if (!row) continue;
        row->SetActive(i < places.size());
        if (i >= places.size()) continue;
        kStandFor.Find(row).Show(places[i]);
        // The place is copied into the handler, because the list of places ends with this call.
        Bind(row, WhileHere([this, slot, place = places[i]] {
                 ShowNode(mData.mView->mNodes.jokerChose_tr, false);
                 Rummy500NetSystem::Lay(mData, slot, place);
             }));
    }
}

// --- The open pile

void Rummy500BtnListenerSystem::OpenPile() {
    auto& n = mData.mView->mNodes;
    if (!n.discardPile_tr || !n.discardbg_tr || mData.GetBoard().pile.empty()) return;
    // FreshPile() returns at once while the panel is inactive, so it is switched on first. The
    // cleared mPileShown then differs from the pile, which makes it build the cards.
    n.discardPile_tr->SetActive(true);
    mPileShown.clear();
    FreshPile();
}

// May be called when no pile is open. The nodes and mPileShown are emptied together, since both
// are read with the same index.
void Rummy500BtnListenerSystem::ClosePile() {
    auto& n = mData.mView->mNodes;
    ShowNode(n.discardPile_tr, false);
    for (auto& card : std::exchange(mPileCards, {}))
        if (card) card->Destroy();
    mPileShown.clear();
}

/// In one or two lines, the oldest first. Those worth taking stand out, and only they can be touched.
void Rummy500BtnListenerSystem::FreshPile() {
    constexpr float kScale = .92f, kStep = 82, kBetweenLines = 148, kRaised = 9;
    constexpr float kAroundCards = 314, kNarrowest = 900, kWidest = 1230;  // of the panel
    constexpr size_t kLine = 22;
    auto& n = mData.mView->mNodes;
    if (!n.discardPile_tr || !n.discardPile_tr->IsSelfActive()) return;
    // When picking is over, whether by a pick or by the turn's end, an open pile closes itself at
    // the next refresh.
    if (!mData.CanPick()) return ClosePile();
    const auto& pile = mData.GetBoard().pile;
    if (n.pileTitle)
        n.pileTitle->SetText(Localization::GetStr(mData.mWorth.empty() ? "R500_PILE_NONE" : "R500_PILE_TAKE"));
    // Nodes are made anew only for a changed pile; otherwise a refresh just places and colours
    // those that are there.
    if (mPileShown != pile) {
        for (auto& card : std::exchange(mPileCards, {}))
            if (card) card->Destroy();
        mPileShown = pile;
        for (CardValue value : pile) {
            Node* card = Engine::Get().GetAssets().Make("prefab/ui/rummy500_card", n.discardbg_tr.Get());
            if (!card) return;
            card->SetLocalScale(kScale);
            CardObjects::InitCard(card, "Card", value);
            mPileCards.emplace_back(card);
        }
    }
    // From 12 cards on there are two lines, as kLine / 2 is 11. The division rounds up: 15 cards
    // make a first line of 8 and a second of 7.
    const size_t lines = pile.size() > kLine / 2 ? 2 : 1, line = (pile.size() + lines - 1) / lines;
    // With 8 in a line, 82 * 10 = 820 is raised to the narrowest 900; the second line makes the
    // height 314 + 148 = 462.
    n.pilePanel->SetSize({std::clamp(kStep * static_cast<float>(line + 2), kNarrowest, kWidest),
                          kAroundCards + kBetweenLines * static_cast<float>(lines - 1)});
    const Rect room = n.discardbg_tr->GetRect();
    // Cards move closer together when a line would not fit into the room less 120. The floor of 1
    // keeps a single card from dividing by zero.
    const float step = std::min(kStep, (room.w - 120) / std::max(1.f, static_cast<float>(line) - 1));
    for (size_t i = 0; i < mPileCards.size(); ++i) {
        Node* card = mPileCards[i].Get();
        if (!card) continue;
        const bool isWorth = mData.mWorth.contains(mPileShown[i]);
        // Centred for a full line, so a shorter second line starts below the first card: with 8 in
        // a line, column 0 lies at -3.5 steps. Two lines lie 74 above and 74 below the middle.
        const float x = (static_cast<float>(i % line) - static_cast<float>(line - 1) / 2) * step;
        const float y = (static_cast<float>(lines - 1) / 2 - static_cast<float>(i / line)) * kBetweenLines;
        card->SetLocalPosition({x, room.Center().y + y + (isWorth ? kRaised : 0), 0});
        const R500CardParts parts = R500CardParts::Find(card);
        parts.face->SetColor(isWorth ? Color::White() : R500Dim);
        parts.isNew->GetNode()->SetActive(isWorth);
        if (isWorth)
            Listen(card, WhileHere([this, value = mPileShown[i]] { Rummy500NetSystem::PickPile(mData, value); }));
    }
}

// Reaches the system through the current data. A closed pile gives null, and of equal cards the
// first is found. The node stays the pile's own: a rebuilt or closed pile destroys it, so it
// should not be kept.
Node* Rummy500BtnListenerSystem::FindOpenCard(CardValue card) {
    const auto data = Rummy500Data::Get();
    if (data)
        for (auto& system : data->mSystems)
            if (auto* self = dynamic_cast<Rummy500BtnListenerSystem*>(system.get()))
                for (size_t i = 0; i < self->mPileCards.size(); ++i)
                    if (self->mPileShown[i] == card) return self->mPileCards[i].Get();
    return nullptr;
}

// --- The ways out

/// A match's entry is lost until it is won, a round costs the points that each of the others gets. The table's own
/// stake counts: the lobby may have another in mind by now.
static LeavingPrice GetPrice() {
    const auto data = Rummy500Data::Get();
    const auto match = GinEntryUtil::mMatchInfo();
    if (!data || !match) return {};
    const int64_t stake = match->game_detail().point2glod();
    const bool isPlaying = data->mGameBeginData && !data->IsWatcher();
    // A match has its entry at stake while the player is in a round or once there are scores,
    // until mBigSettleData arrives. isPaid is set even when the sum is 0.
    if (data->mIsMatch)
        return {.sum = !data->mBigSettleData && (isPlaying || data->mHasScores) ? stake : 0, .isPaid = true};
    // Widened to 64 bits before the multiplication. With 40 points, 4 players and a stake of 5,
    // leaving would cost 40 * 3 * 5 = 600; with nobody else playing it costs nothing.
    const int64_t points = int64_t{singleValue::GetInt("RUMMY500_LEAVE_POINT")} * std::max(0, data->CountPlaying() - 1);
    return {isPlaying ? points * stake : 0};
}

void Rummy500BtnListenerSystem::Go(WayOut::eWay way, Action go) {
    if (mData.mView) mData.mView->CloseMenu();
    // The price goes along as a function, not as a sum, so it can be worked out from the state at
    // the time of the call.
    WayOut::Ask(way, GetPrice, std::move(go));
}

}  // namespace cr
