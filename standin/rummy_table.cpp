/*
 * Plays the part of a round that both card games share, driven by requests from clients and by a
 * game class that supplies the rest. Deal fills the hands, the stock and the pile, SendBegin shows
 * them, and BeginTurn asks the player at mTurn. From then on OnFrame checks a pick or a discard
 * before it reaches Pick or Discard, and Discard ends in NextTurn. The back of mStock and mPile is
 * the top card. A hand holds mCards cards between turns and one more after a pick, and HasPicked
 * goes by that count alone.
 */
#include "standin/rummy_table.h"

namespace cr::standin {

using enum eMsgId;

// The pointer leads into mPlayers, so it holds only until the next Deal clears them. Null can also
// mean that no round is running, even if the seat has a hand.
RummyTable::Player* RummyTable::FindPlayer(int seat) {
    const auto p = std::ranges::find_if(mPlayers, [&](auto& p) { return p.seat == seat && p.state != eLeft; });
    return p == mPlayers.end() || !IsRunning() ? nullptr : &*p;
}

// The pack must hold mCards for each player, one card for the pile and one more for the first
// BeginTurn: with two players and 13 cards, at least 28.
void RummyTable::Deal(std::vector<CardValue> pack, std::span<const CardValue> lucky) {
    mIsDealing = true;
    mPile.clear();
    mDropped.clear();
    mPlayers.clear();
    for (int i = 0; i < static_cast<int>(GetSeats().size()); ++i) {
        if (!IsPlaying(i)) continue;
        Player& p = mPlayers.emplace_back();
        p.seat = i;
        p.role = GetSeats()[i].Role();
        p.head = GetSeats()[i].player.headinfo();
        if (!TakeLuck(i)) continue;
        for (CardValue value : lucky) {
            // The pack's cards are compared without their stack, so any copy of a lucky card will
            // do. The hand gets the pack's own value, and erasing it there keeps the card from
            // being dealt twice.
            const auto card = std::ranges::find(pack, value, GinVodiUtil::RemoveStack);
            if (card == pack.end()) continue;
            p.cards.push_back(*card);
            pack.erase(card);
        }
    }
    auto take = [&] {
        const CardValue card = pack.back();
        pack.pop_back();
        return card;
    };
    // Comes after the lucky hand, which can so choose from the full pack and is only filled up
    // here.
    for (Player& p : mPlayers)
        while (std::ssize(p.cards) < mCards) p.cards.push_back(take());
    mPile.push_back(take());
    mStock = std::move(pack);
    // mTurn is an index into mPlayers, not a seat: with seats 0, 2 and 3 playing, a dealer in seat
    // 2 gives 1.
    const auto dealer = std::ranges::find(mPlayers, mDealer, &Player::role);
    mTurn = dealer != mPlayers.end() ? static_cast<int>(dealer - mPlayers.begin())
                                     : Below(static_cast<int>(mPlayers.size()));
}

void RummyTable::SendBegin(gin::game::Begin begin) {
    begin.set_turn(mTurnSeconds);
    begin.set_bankerid(mPlayers[mTurn].role);
    begin.set_firstcardid(mPile.back());
    SendHands(std::move(begin), mPlayers);
}

void RummyTable::BeginTurn() {
    mIsDealing = false;
    const Player& p = mPlayers[mTurn];
    gin::game::Turn turn;
    turn.set_turn(mTurnSeconds);
    turn.set_id(p.role);
    turn.set_upcard(mPile.back());
    turn.set_pilenum(static_cast<int>(mStock.size()));
    // The others get -1 in place of the stock's top card. The real one is set only after their
    // copy has gone, since both sends use the same message.
    turn.set_pilecard(-1);
    SendAll(CMD_S2C_GAME_TURN, turn, p.seat);
    turn.set_pilecard(mStock.back());
    Send(p.seat, CMD_S2C_GAME_TURN, turn);
    Ask(p.seat, mTurnSeconds);
}

void RummyTable::Pick(Player& p, bool fromPile, const Frame* ask) {
    // The chosen stack must have a card, as back and pop_back do not check.
    auto& from = fromPile ? mPile : mStock;
    const CardValue card = from.back();
    from.pop_back();
    p.cards.push_back(card);
    p.hasPicked = true;
    gin::game::PickCardRsp picked;
    picked.set_card(card);
    picked.set_oddcard(static_cast<int>(mStock.size()));
    Reply(p, ask, CMD_S2C_GAME_PICK, picked);
    gin::game::RivalPick seen;
    seen.set_id(p.role);
    // A card from the pile lay open before, so the others may see it; one from the stock stays
    // hidden as -1.
    seen.set_card(fromPile ? card : -1);
    seen.set_oddcard(picked.oddcard());
    SendAll(CMD_S2C_GAME_RIVAL_PICK, seen, p.seat);
}

void RummyTable::Discard(Player& p, CardValue card, const Frame* ask) {
    ++p.turns;
    // Erases by value, which takes a single card because no two cards in play are equal.
    std::erase(p.cards, card);
    mPile.push_back(card);
    mDropped.push_back(card);
    // Without a request the table plays for the player, whose client must be told which card it
    // has lost.
    if (ask) {
        gin::game::DiscardCardRsp answer;
        answer.set_card(card);
        Answer(p.seat, *ask, CMD_S2C_GAME_DISCARD, answer);
    } else {
        gin::game::ForceDiscard forced;
        forced.set_card(card);
        Send(p.seat, CMD_S2C_GAME_FORCE_DISCARD, forced);
    }
    gin::game::RivalDiscard seen;
    seen.set_id(p.role);
    seen.set_card(card);
    SendAll(CMD_S2C_GAME_RIVAL_DISCARD, seen, p.seat);
    Stop(p.seat);
    // Last, so that the game decides what follows with the hand, the pile and the turn count
    // already final.
    NextTurn();
}

bool RummyTable::AreCards(const std::vector<CardGroup>& groups, std::vector<CardValue> cards) {
    std::vector<CardValue> sent;
    for (const CardGroup& group : groups) sent.insert(sent.end(), group.begin(), group.end());
    // Sorting makes order and grouping irrelevant, but not counts: {3, 4}, {5} matches the cards
    // 5, 3, 4, while a card sent twice does not.
    std::ranges::sort(sent);
    std::ranges::sort(cards);
    return sent == cards;
}

std::vector<CardGroup> RummyTable::GetGroups(const Player& p) const {
    std::vector<CardValue> left = p.cards;
    std::vector<CardGroup> groups = p.groups.empty() ? Arrange(p.cards) : p.groups;
    // std::erase returns how many cards it took from left, so a card stays in its group only if
    // the hand has it and no earlier place has used it. The hand 1, 2, 3 with the groups {1, 2},
    // {4} gives {1, 2}, {3}.
    for (CardGroup& group : groups) std::erase_if(group, [&](CardValue card) { return !std::erase(left, card); });
    if (!left.empty()) groups.push_back(left);
    std::erase_if(groups, &CardGroup::empty);
    return groups;
}

void RummyTable::OnFrame(int seat, const Frame& frame) {
    auto refuse = [&](eMsgId id, const google::protobuf::Message& message) {
        Answer(seat, frame, id, message, eNotYourTurn);
    };
    Player* p = FindPlayer(seat);
    // False for a null p as well, so the checks below may use *p once isTurn has been tested.
    const bool isTurn = p && IsTurn(*p);
    switch (frame.id) {
        case CMD_C2S_GAME_PICK: {
            gin::game::PickCard pick;
            const bool fromPile = frame.Read(pick) && pick.picktype() == 1;
            if (!isTurn || HasPicked(*p) || (fromPile && !MayTakeTop()))
                return refuse(CMD_S2C_GAME_PICK, gin::game::PickCardRsp());
            return Pick(*p, fromPile, &frame);
        }
        case CMD_C2S_GAME_DISCARD: {
            gin::game::DiscardCard discard;
            if (!frame.Read(discard) || !isTurn || !HasPicked(*p) || !std::ranges::count(p->cards, discard.discard()))
                return refuse(CMD_S2C_GAME_DISCARD, gin::game::DiscardCardRsp());
            // May still contain the discarded card; GetGroups takes it out when the groups are
            // used.
            p->groups = ReadGroups(discard.groups());
            return Discard(*p, discard.discard(), &frame);
        }
        case CMD_C2S_GAME_UPLOAD_CARD: {
            gin::game::UploadCard upload;
            // Those who have dropped or finished declaring can no longer change how their hand
            // lies.
            const bool mayArrange = p && (p->IsIn() || p->state == eDeclaring);
            if (!frame.Read(upload) || !mayArrange || (upload.has_round() && upload.round() != GetRound())) return;
            p->groups = ReadGroups(upload.groups());
            // Later, and in the turns of others, clients also tell what the table did for the absent.
            if (isTurn && !HasPicked(*p)) SetBusy(seat);
            return;
        }
        default:
            return OnAsk(seat, p, frame);
    }
}

void RummyTable::OnArrive(int seat) {
    const Player* p = FindPlayer(seat);
    // A client that has laid no groups has no order to restore. For others, GetGroups works in
    // what the table has played in their absence.
    if (!p || p->groups.empty()) return;
    gin::game::ForceUpdateCard order;
    WriteGroups(GetGroups(*p), order.mutable_groups());
    SendOnce(seat, CMD_S2C_GAME_FORCE_UPDATE_CARD, order);
}

void RummyTable::Tell(Truth& truth) const {
    for (const Player& p : mPlayers) {
        truth.cards[p.role] = p.cards;
        truth.Add(p.role, {{"state", p.state}, {"picked", p.hasPicked}});
        if (p.state == eLeft || GetSeats()[p.seat].isSimple) continue;
        const auto groups = GetGroups(p);
        truth.Add(p.role, {{"sent", !p.groups.empty()}, {"points", GetPoints(groups)}});
        for (CardGroup group : groups) {
            // The role goes in front as a number, so that each meld names its owner. A role that
            // does not begin with a number makes std::stoi throw.
            group.insert(group.begin(), std::stoi(p.role));
            truth.melds.push_back(std::move(group));
        }
    }
    truth.stock = mStock;
    truth.pile = mPile;
}

}  // namespace cr::standin
