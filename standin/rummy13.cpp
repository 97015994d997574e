#include "standin/rummy13.h"

#include "contracts/game_rummy.pb.h"
#include "rummy/cards/hand_groups.h"
#include "rummy/cards/pack.h"
#include "standin/hand_search.h"

namespace cr::standin {
namespace {

using enum eMsgId;

constexpr int kCards = 13;
constexpr int kTurn = 20, kDeclare = 10;  // seconds
constexpr int kNextRound = 8;             // seconds that the result is shown
constexpr int kFirstDrop = 20, kDrop = 40, kMostPoints = 80, kPoolEnd = 101;
constexpr int kShare = 5;  // per cent

// What clients need to show things in peace.
constexpr double kDealing = 6, kShowing = 3.2, kPaying = 1.5, kChipsFly = 6.5, kPoolPause = 2.5;

class Rummy13 : public Table {
public:
    enum eMode { ePoints = 2, ePool = 5, eTournament = 100 };
    explicit Rummy13(eMode mode) : mMode(mode) {}

private:
    // As clients count them.
    enum eState { eNormal = 0, eDropped = 1, eWillDrop = 2, eLeft = 3, eDeclaring = 4, eDeclared = 5 };
    struct Player {
        int seat = 0;
        std::string role;
        gin::common::PlayerHeadInfo head;
        std::vector<CardValue> cards;
        std::vector<CardGroup> groups;  // as the client laid them last
        eState state = eNormal;
        bool hasPicked = false;  // ever in this round
        int points = 0;
        int64_t paid = 0, money = 0;
        bool IsIn() const { return state == eNormal || state == eWillDrop; }
    };

    void BeginRound() override;
    void OnFrame(int seat, const Frame& frame) override;
    void OnThought(int seat) override;
    void OnTimeUp(int seat) override;
    int OnLeave(int seat) override;
    void OnLeft() override;
    void OnArrive(int seat) override;
    bool IsJoinable() const override { return mMode != ePool || mPoolPoints.empty(); }
    void Tell(Truth& truth) const override;

    std::vector<CardValue> Deal(bool isLucky);
    void NextTurn();
    void Pick(Player& p, bool fromPile, const Frame* ask = nullptr);
    void Discard(Player& p, CardValue card, const Frame* ask = nullptr);
    void Drop(Player& p, const Frame* ask = nullptr);
    bool Show(Player& p, CardValue card, const std::vector<CardGroup>& groups);
    void BeginDeclaring();
    void Declare(Player& p, const std::vector<CardGroup>& groups, const Frame* ask = nullptr);
    void LookWhoDeclares();
    void Over(Player& winner);
    void EndPool(const Player& winner);
    gin::game::AllPoolPoint GetPoolPoints() const;

    Player* FindPlayer(int seat);
    bool IsTurn(const Player& p) const { return mTurn >= 0 && &mPlayers[mTurn] == &p && !mWinner; }
    int64_t CountIn() const { return std::ranges::count_if(mPlayers, &Player::IsIn); }
    void Lose(Player& p, int points);
    int GetPoints(const std::vector<CardGroup>& groups) const;
    static bool AreCards(const std::vector<CardGroup>& groups, std::vector<CardValue> cards);
    std::vector<CardGroup> GetGroups(const Player& p) const;
    /// To one who asked, or whom the table played for.
    void Reply(const Player& p, const Frame* ask, eMsgId id, const google::protobuf::Message& message) {
        ask ? Answer(p.seat, *ask, id, message) : Send(p.seat, id, message);
    }

    const eMode mMode;
    std::vector<Player> mPlayers;  // of this round, by seats
    std::vector<CardValue> mStock, mPile, mDropped;
    int mWild = 0;
    bool mIsDealing = false;
    int mTurn = -1;  // whose it is
    Player* mWinner = nullptr;
    std::string mBanker;  // who won the round before
    std::map<std::string, int> mPoolPoints;
    std::optional<gin::game::Over> mLast;
};

Rummy13::Player* Rummy13::FindPlayer(int seat) {
    const auto p = std::ranges::find_if(mPlayers, [&](auto& p) { return p.seat == seat && p.state != eLeft; });
    return p == mPlayers.end() || !IsRunning() ? nullptr : &*p;
}

// --- The round

/// The lucky hand can be shown with whatever card comes next.
std::vector<CardValue> Rummy13::Deal(bool isLucky) {
    std::vector<CardValue> hand;
    if (isLucky)
        for (auto [suit, first, size] : {std::array{1, 1, 3}, {2, 10, 4}, {3, 7, 3}, {4, 3, 3}})
            for (int rank = first; rank < first + size; ++rank) {
                const auto card =
                    std::ranges::find(mStock, GinVodiUtil::SuitRank2Value(suit, rank), GinVodiUtil::RemoveStack);
                if (card == mStock.end()) continue;
                hand.push_back(*card);
                mStock.erase(card);
            }
    while (hand.size() < kCards) {
        hand.push_back(mStock.back());
        mStock.pop_back();
    }
    return hand;
}

void Rummy13::BeginRound() {
    const int seats = static_cast<int>(GetSeats().size());
    if (mMode == ePool && mPoolPoints.empty()) {
        for (int i = 0; i < seats; ++i) {
            if (!IsPlaying(i)) continue;
            PayIn(i, GetDetail().point2glod());
            mPoolPoints[GetSeats()[i].Role()] = 0;
            gin::game::GoldCoinChange change;
            change.set_role(GetSeats()[i].Role());
            change.set_gold(static_cast<int32_t>(GetMoney(i)));
            Send(i, CMD_S2C_GAME_GOLD_COIN_CHANGE, change);
        }
        GetDetail().set_jackpot(static_cast<int32_t>(GetPot() - GetPot() * kShare / 100));
    }

    mStock = ShuffledPacks(GetRandom());
    mPile.clear();
    mDropped.clear();
    mPlayers.clear();
    mWinner = nullptr;
    mIsDealing = true;
    mWild = 1 + Below(13);
    std::erase(mStock, GinVodiUtil::SuitRank2Value(GinVodiData::Club, mWild));  // lies beside the stock
    for (int i = 0; i < seats; ++i) {
        if (!IsPlaying(i)) continue;
        Player& p = mPlayers.emplace_back();
        p.seat = i;
        p.role = GetSeats()[i].Role();
        p.head = GetSeats()[i].player.headinfo();
    }
    for (Player& p : mPlayers)
        if (TakeLuck(p.seat)) p.cards = Deal(true);
    for (Player& p : mPlayers)
        if (p.cards.empty()) p.cards = Deal(false);
    mPile.push_back(mStock.back());
    mStock.pop_back();

    mTurn = Below(static_cast<int>(mPlayers.size()));
    const auto banker = std::ranges::find(mPlayers, mBanker, &Player::role);
    if (banker != mPlayers.end()) mTurn = static_cast<int>(banker - mPlayers.begin());
    gin::game::Begin begin;
    begin.set_gameid(GetId());
    begin.set_joker(mWild);
    begin.set_turn(kTurn);
    begin.set_declareturn(kDeclare);
    begin.set_nextround(kNextRound);
    begin.set_bankerid(mPlayers[mTurn].role);
    begin.set_firstcardid(mPile.back());
    begin.set_jackpot(GetDetail().jackpot());
    begin.set_round(GetRound());
    SendWatchers(CMD_S2C_GAME_BEGIN, begin);
    for (const Player& p : mPlayers) {
        begin.mutable_cards()->Assign(p.cards.begin(), p.cards.end());
        Send(p.seat, CMD_S2C_GAME_BEGIN, begin);
    }
    After(Pace(kDealing), [this, round = GetRound()] {
        if (IsRunning() && GetRound() == round) NextTurn();
    });
}

void Rummy13::NextTurn() {
    mIsDealing = false;
    for (;;) {
        if (CountIn() == 1) return Over(*std::ranges::find_if(mPlayers, &Player::IsIn));
        do mTurn = (mTurn + 1) % static_cast<int>(mPlayers.size());
        while (!mPlayers[mTurn].IsIn());
        if (mPlayers[mTurn].state != eWillDrop) break;
        Drop(mPlayers[mTurn]);
    }
    if (mStock.empty()) {  // the pile is turned over, its top card stays
        mStock.assign(mPile.begin(), mPile.end() - 1);
        mPile.erase(mPile.begin(), mPile.end() - 1);
        std::ranges::shuffle(mStock, GetRandom());
    }
    const Player& p = mPlayers[mTurn];
    gin::game::Turn turn;
    turn.set_turn(kTurn);
    turn.set_id(p.role);
    turn.set_upcard(mPile.back());
    turn.set_pilenum(static_cast<int>(mStock.size()));
    turn.set_pilecard(-1);
    SendAll(CMD_S2C_GAME_TURN, turn, p.seat);
    turn.set_pilecard(mStock.back());
    Send(p.seat, CMD_S2C_GAME_TURN, turn);
    Ask(p.seat, kTurn);
}

void Rummy13::Pick(Player& p, bool fromPile, const Frame* ask) {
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
    seen.set_card(fromPile ? card : -1);
    seen.set_oddcard(picked.oddcard());
    SendAll(CMD_S2C_GAME_RIVAL_PICK, seen, p.seat);
}

void Rummy13::Discard(Player& p, CardValue card, const Frame* ask) {
    std::erase(p.cards, card);
    mPile.push_back(card);
    mDropped.push_back(card);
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
    NextTurn();
}

/// The next turn is for the caller.
void Rummy13::Drop(Player& p, const Frame* ask) {
    Stop(p.seat);
    p.state = eDropped;
    Lose(p, p.hasPicked ? kDrop : kFirstDrop);
    gin::game::DropCurRoundRsp answer;
    answer.set_dropstate(eDropped);
    answer.set_lostmoney(p.points);
    Reply(p, ask, CMD_S2C_GAME_DROP_CUR_ROUND, answer);
    gin::game::RivalDroped seen;
    seen.set_id(p.role);
    seen.set_lostmoney(p.points);
    SendAll(CMD_S2C_GAME_RIVAL_DROPED, seen, p.seat);
}

// --- The end of a round

bool Rummy13::Show(Player& p, CardValue card, const std::vector<CardGroup>& groups) {
    std::vector<CardValue> rest = p.cards;
    if (!std::erase(rest, card) || !AreCards(groups, rest) || !GinVodiGroups::AsSent(groups, mWild).CanShow())
        return false;
    Stop(p.seat);
    p.cards = std::move(rest);
    p.groups = groups;
    p.state = eDeclared;
    mPile.push_back(card);
    mWinner = &p;
    gin::game::RivalDeclareShowTime show;
    show.set_id(p.role);
    show.set_declarecard(card);
    SendAll(CMD_S2C_GAME_RIVAL_SHOWTIME, show);
    After(Pace(kShowing), [this] {
        if (IsRunning()) BeginDeclaring();
    });
    return true;
}

void Rummy13::BeginDeclaring() {
    SendAll(CMD_S2C_GAME_DECLARE_TURN, gin::game::DeclareTurn());
    for (Player& p : mPlayers) {
        if (!p.IsIn()) continue;
        p.state = eDeclaring;
        Ask(p.seat, kDeclare + 1);  // their clock may run late
    }
    LookWhoDeclares();
}

void Rummy13::Declare(Player& p, const std::vector<CardGroup>& groups, const Frame* ask) {
    Stop(p.seat);
    if (AreCards(groups, p.cards)) p.groups = groups;
    p.groups = GetGroups(p);
    p.state = eDeclared;
    Lose(p, GetPoints(p.groups));
    gin::game::DeclareRsp answer;
    answer.set_succeed(true);
    answer.set_winner(mWinner->role);
    for (const Player& other : mPlayers) {
        if (other.state != eDeclared || &other == mWinner) continue;
        auto& declared = *answer.add_declares();
        declared.set_id(other.role);
        declared.set_misc(other.points);
    }
    Reply(p, ask, CMD_S2C_GAME_DECLARE, answer);
    gin::game::RivalDeclare seen;
    seen.set_id(p.role);
    seen.set_misc(p.points);
    SendAll(CMD_S2C_GAME_RIVAL_DECLARE, seen, p.seat);
    LookWhoDeclares();
}

void Rummy13::LookWhoDeclares() {
    if (std::ranges::count(mPlayers, eDeclaring, &Player::state) || CountIn()) return;
    After(Pace(kPaying), [this] {
        if (IsRunning()) Over(*mWinner);
    });
}

void Rummy13::Over(Player& winner) {
    const int64_t commission = mMode == ePool ? 0 : KeepShare(kShare);
    const int64_t won = mMode == ePool ? 0 : GetPot();
    PayOut(winner.role, won);
    gin::game::Over over;
    over.set_gameid(GetId());
    over.set_totalwin(static_cast<int32_t>(won));
    over.set_commistion(static_cast<int32_t>(commission));
    over.set_wildjocker(mWild);
    over.set_winerid(winner.role);
    for (Player& p : mPlayers) {
        const bool isWinner = &p == &winner;
        p.money = p.state != eLeft ? GetMoney(p.seat) : p.money + isWinner * won;
        CountGame(p.role, isWinner, won);
        auto& settle = *over.add_settles();
        settle.set_id(p.role);
        settle.set_gold(static_cast<int32_t>(mMode == ePool ? p.points : isWinner ? won : -p.paid));
        settle.set_totalmoney(static_cast<int32_t>(p.money));
        *settle.mutable_headinfo() = p.head;
        const auto groups = GetGroups(p);
        WriteGroups(groups, settle.mutable_groups());
        settle.set_winstate(isWinner ? 0 : 1);
        settle.set_misc(p.points);
        settle.set_actionstate(p.state);
        if (mMode == ePool) settle.set_poolpoint(mPoolPoints[p.role] += p.points);
    }
    mLast = over;
    mBanker = winner.role;
    SendAll(CMD_S2C_GAME_OVER, over);
    if (mMode == ePool) return EndPool(winner);
    if (mMode == eTournament) return Finish();
    EndRound(kChipsFly + kNextRound);
}

/// Who has 101 points is out; the last one takes the pool.
void Rummy13::EndPool(const Player& winner) {
    auto isOut = [&](const Player& p) { return p.state == eLeft || mPoolPoints[p.role] >= kPoolEnd; };
    const bool isLast = std::ranges::count_if(mPlayers, isOut) + 1 == std::ssize(mPlayers);
    if (isLast) KeepShare(kShare);
    const int64_t won = isLast ? GetPot() : 0;
    PayOut(winner.role, won);
    SendAll(CMD_S2C_GAME_ALL_POOL_POINT, GetPoolPoints());
    for (const Player& p : mPlayers) {
        if (p.state == eLeft) continue;
        gin::game::PoolUpdate update;
        update.set_point(mPoolPoints[p.role]);
        update.set_big_settle(isLast || isOut(p));
        update.set_winer_id(isLast ? winner.role : "");
        update.set_winmoney(static_cast<int32_t>(won));
        Send(p.seat, CMD_S2C_GAME_POOL_UPDATE, update);
        if (isOut(p)) SetDone(p.seat);
    }
    isLast ? Finish() : EndRound(kPoolPause + kNextRound);
}

gin::game::AllPoolPoint Rummy13::GetPoolPoints() const {
    gin::game::AllPoolPoint all;
    for (auto& [role, points] : mPoolPoints) {
        auto& item = *all.add_list();
        item.set_role_id(role);
        item.set_pool_point(points);
    }
    return all;
}

void Rummy13::Lose(Player& p, int points) {
    p.points = points;
    if (mMode != ePool) p.paid = PayIn(p.seat, int64_t{points} * GetDetail().point2glod());
}

int Rummy13::GetPoints(const std::vector<CardGroup>& groups) const {
    return std::min(GinVodiGroups::AsSent(groups, mWild).InvalidNum(), kMostPoints);
}

bool Rummy13::AreCards(const std::vector<CardGroup>& groups, std::vector<CardValue> cards) {
    std::vector<CardValue> sent;
    for (const CardGroup& group : groups) sent.insert(sent.end(), group.begin(), group.end());
    std::ranges::sort(sent);
    std::ranges::sort(cards);
    return sent == cards;
}

/// The client's groups with what has gone taken out, and what has come at the end.
std::vector<CardGroup> Rummy13::GetGroups(const Player& p) const {
    std::vector<CardValue> left = p.cards;
    std::vector<CardGroup> groups = p.groups.empty() ? HandSearch(p.cards, mWild).Find().groups : p.groups;
    for (CardGroup& group : groups) std::erase_if(group, [&](CardValue card) { return !std::erase(left, card); });
    if (!left.empty()) groups.push_back(left);
    std::erase_if(groups, &CardGroup::empty);
    return groups;
}

// --- People

void Rummy13::OnFrame(int seat, const Frame& frame) {
    auto refuse = [&](eMsgId id, const google::protobuf::Message& message) {
        Answer(seat, frame, id, message, eNotAllowed);
    };
    Player* p = FindPlayer(seat);
    const bool isTurn = p && IsAsked(seat) && IsTurn(*p);
    const bool hasPicked = p && p->cards.size() > kCards;
    switch (frame.id) {
        case CMD_C2S_GAME_PICK: {
            gin::game::PickCard pick;
            const bool fromPile = frame.Read(pick) && pick.picktype() == 1;
            if (!isTurn || hasPicked || (fromPile && GinVodiData(mPile.back(), mWild).IsJoker()))
                return refuse(CMD_S2C_GAME_PICK, gin::game::PickCardRsp());
            return Pick(*p, fromPile, &frame);
        }
        case CMD_C2S_GAME_DISCARD: {
            gin::game::DiscardCard discard;
            if (!frame.Read(discard) || !isTurn || !hasPicked || !std::ranges::count(p->cards, discard.discard()))
                return refuse(CMD_S2C_GAME_DISCARD, gin::game::DiscardCardRsp());
            p->groups = ReadGroups(discard.groups());
            return Discard(*p, discard.discard(), &frame);
        }
        case CMD_C2S_GAME_DECLARE: {
            gin::game::Declare declare;
            if (frame.Read(declare) && p) {
                const auto groups = ReadGroups(declare.groups());
                if (p->state == eDeclaring) return Declare(*p, groups, &frame);
                if (isTurn && hasPicked && Show(*p, declare.declare(), groups)) return;
            }
            return refuse(CMD_S2C_GAME_DECLARE, gin::game::DeclareRsp());
        }
        case CMD_C2S_GAME_UPLOAD_CARD: {
            gin::game::UploadCard upload;
            if (frame.Read(upload) && p && (!upload.has_round() || upload.round() == GetRound()))
                p->groups = ReadGroups(upload.groups());
            return;
        }
        case CMD_C2S_GAME_DROP_CUR_ROUND: {
            gin::game::DropCurRoundRsp answer;
            if (!p || !p->IsIn() || mWinner) return refuse(CMD_S2C_GAME_DROP_CUR_ROUND, answer);
            if (isTurn && !hasPicked) {
                Drop(*p, &frame);
                return NextTurn();
            }
            p->state = p->state == eWillDrop ? eNormal : eWillDrop;
            answer.set_dropstate(p->state);
            answer.set_lostmoney(p->hasPicked ? kDrop : kFirstDrop);
            return Answer(seat, frame, CMD_S2C_GAME_DROP_CUR_ROUND, answer);
        }
        case CMD_C2S_GAME_GET_ALL_DROP_CARD: {
            gin::game::AllDropCard all;
            all.mutable_dropcard()->mutable_cards()->Assign(mDropped.begin(), mDropped.end());
            return Answer(seat, frame, CMD_S2C_GAME_RET_ALL_DROP_CARD, all);
        }
        case CMD_C2S_GAME_PRE_ROUND_HISTORY: {
            gin::game::PreRoundHistoryRsp answer;
            answer.set_havedata(mLast.has_value());
            *answer.mutable_gameover() = mLast.value_or(gin::game::Over());
            return Answer(seat, frame, CMD_S2C_GAME_PRE_ROUND_HISTORY, answer);
        }
        default:
            return;
    }
}

/// The card that is missed least goes.
void Rummy13::OnTimeUp(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return;
    if (p->state == eDeclaring) return Declare(*p, GetGroups(*p));
    if (p->cards.size() == kCards) Pick(*p, false);
    Discard(*p, HandSearch(p->cards, mWild).Find().discard);
}

/// Plays as people do. The search sees everything, and would win after three turns.
void Rummy13::OnThought(int seat) {
    constexpr int kSeesTheEnd = 20, kIsDistracted = 50;  // per cent of turns
    Player* p = FindPlayer(seat);
    if (!p) return;
    const auto now = HandSearch(p->cards, mWild).Find();
    if (p->state == eDeclaring) return Declare(*p, now.groups);
    if (p->cards.size() > kCards) {
        if (!now.cost && Below(100) < kSeesTheEnd && Show(*p, now.discard, now.groups)) return;
        const bool isDistracted = Below(100) < kIsDistracted;
        const CardGroup& loose = now.groups.back();
        return Discard(*p, isDistracted ? loose[Below(static_cast<int>(loose.size()))] : now.discard);
    }
    constexpr int kHopeless = 130;
    if (!p->hasPicked && now.cost > kHopeless && Below(2)) {
        Drop(*p);
        return NextTurn();
    }
    const CardValue top = mPile.back();
    bool wantsTop = false;
    if (!GinVodiData(top, mWild).IsJoker() && Below(5)) {
        std::vector<CardValue> with = p->cards;
        with.push_back(top);
        const auto then = HandSearch(with, mWild).Find();
        wantsTop = then.discard != top && then.cost + 8 < now.cost;
    }
    Pick(*p, wantsTop);
    Ask(seat, kTurn);
}

int Rummy13::OnLeave(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return 0;
    if (p->IsIn() || p->state == eDeclaring)
        Lose(*p, mWinner ? GetPoints(GetGroups(*p)) : p->hasPicked ? kDrop : kFirstDrop);
    p->money = GetMoney(seat);
    p->state = eLeft;
    return p->points;
}

void Rummy13::OnLeft() {
    if (!IsRunning()) return;
    if (mWinner) return LookWhoDeclares();
    if (CountIn() == 1) return Over(*std::ranges::find_if(mPlayers, &Player::IsIn));
    if (!mIsDealing && !mPlayers[mTurn].IsIn()) NextTurn();
}

void Rummy13::OnArrive(int seat) {
    if (!mPoolPoints.empty()) SendOnce(seat, CMD_S2C_GAME_ALL_POOL_POINT, GetPoolPoints());
    const Player* p = FindPlayer(seat);
    if (!p || p->groups.empty()) return;
    gin::game::ForceUpdateCard order;
    WriteGroups(GetGroups(*p), order.mutable_groups());
    SendOnce(seat, CMD_S2C_GAME_FORCE_UPDATE_CARD, order);
}

void Rummy13::Tell(Truth& truth) const {
    for (const Player& p : mPlayers) truth.cards[p.role] = p.cards;
    truth.stock = mStock;
    truth.pile = mPile;
}

}  // namespace

Game MakeRummy13(int gameType) {
    Game game;
    game.make = [gameType] { return std::make_unique<Rummy13>(static_cast<Rummy13::eMode>(gameType)); };
    game.seats = 6;
    game.stakes = MakeStakes(gameType == Rummy13::ePool ? 1 : kMostPoints);
    if (gameType != Rummy13::eTournament) return game;
    game.seats = 2;
    game.seatGap = 3;  // face to face
    game.money = eChips;
    game.stakes.resize(1);
    return game;
}

}  // namespace cr::standin
