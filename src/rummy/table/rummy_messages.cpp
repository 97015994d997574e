/*
 * Turns the server messages that both rummy games share into changes of RummyGame's state, and
 * then tells the views through Tell. RegistSharedMessages ties each command to a static handler,
 * which gets either the parsed message or the raw data with its error code. The player's own cards
 * go through mHand, whose answers decide what the views hear. State is written before the Tell
 * that concerns it, as many of these messages carry no data and leave the views to read the game.
 * While a round is rebuilt, isRebuild() mutes greetings and logs.
 */
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/global_game_util.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "rummy/table/hand_order.h"
#include "rummy/table/no_cards.h"
#include "rummy/table/rummy_game.h"
#include "table/table_web.h"
#include "table/tutorial.h"

/// What the servers of the 13- and the 10-card game say alike.
namespace cr {
namespace {

using enum eMsgId;

/// None for a place that no table has: views count heads by it.
WarpPlayerPtr MakeSeat(const gin::game::GamePlayer& player) {
    if (!RummyGame::IsSeat(player.pos())) {
        LogError("{} sits at place {}", player.info().roleid(), player.pos());
        return nullptr;
    }
    auto seat = std::make_shared<WarpPlayer>(player);
    // Asked first, because mutable_headinfo() would create an empty head where the server has sent
    // none.
    if (player.info().has_headinfo()) TableMessages::CutName(seat->mGamePlayer->mutable_info()->mutable_headinfo());
    return seat;
}

}  // namespace

bool RummyGame::IsSelf(std::string_view role) {
    return RoleInfo::Instance()->isSelfId(role);
}

// Replaces the head that the table's server sent by the one from the login answer. Without a login
// answer the server's head stays.
void RummyGame::TakeOwnHead(gin::common::PlayerHeadInfo* head) {
    if (const auto* login = RoleInfo::Instance()->mLoginRsp()) *head = login->playeinfo().headinfo();
}

// Players are matched by role id, so a second message about the same player replaces the seat
// where it stands instead of adding another. The new seat is built from the message alone: nothing
// here carries over marks that were set on the old one, such as mActionState or mInitGold.
void RummyGame::AddOrFreshPlayer(const gin::game::GamePlayer& player) {
    const WarpPlayerPtr seat = MakeSeat(player);
    if (!seat) return;
    if (IsSelf(seat->GetRoleId())) TakeOwnHead(seat->mGamePlayer->mutable_info()->mutable_headinfo());
    const int i = mWarpPlayers_.Find([&](auto& p) { return p->GetRoleId() == seat->GetRoleId(); });
    if (i < 0)
        mWarpPlayers_.AddUnique(seat);
    else
        mWarpPlayers_.Set(i, seat);
}

void RummyGame::TakeDeal(const Record<gin::game::Begin>& begin) {
    mEnterNewGameAction = true;
    mBeginInfo_ = begin;
    if (!mHand.GetCards().empty()) LogError("这里cards的数量可能有问题");
    std::vector<CardValue> cards(begin->cards().begin(), begin->cards().end());
    // Deal is called in either case, with an empty list in place of a hand that IsGinHand rejects.
    if (!IsGinHand(cards)) cards.clear();
    mHand.Deal(std::move(cards), Engine::Get().GetRandom(), GetWildRank());
}

// Nested in RummyGame, so that the handlers may use its private members. They keep no state here
// and get the game as their first argument.
struct RummyGame::SharedMessages {
    template <class M>
    using Got = std::shared_ptr<M>;

    // --- The table and its players

    static void Enter(RummyGame& t, const S2CMsgData& data) {
        gin::game::EnterGameRsp answer;
        // An answer that ReadEnter rejects leaves the table as it was, since nothing has been
        // cleared yet.
        if (!TableMessages::ReadEnter(data, answer)) return;
        // After a lost link, the server tells the running round anew.
        t.mEnterNewGameAction = false;
        // The old round is cleared before the seats are built from the answer, and EnterGameAction
        // comes last, so it starts with the new players.
        t.ClearGameData();
        t.RebuildWarpPlayer(answer.players());
        t.EnterGameAction();
        if (Tutorial::IsInTutorial()) t.Tell(eMsg::eRefreshTutorial);
    }

    static void RivalEnter(RummyGame& t, const Got<gin::game::RivalEnter>& m) {
        const std::string& role = m->player().info().roleid();
        // Must be asked before the player is added; afterwards a newcomer can't be told from a
        // player who was already seated.
        const bool isNew = !t.GetPlayerById(role);
        t.AddOrFreshPlayer(m->player());
        if (!t.isRebuild()) LogWarning("{}加入游戏", t.GetPlayerName(role));
        t.Tell(eMsg::eFreshPlayer);
        if (!isNew || t.isRebuild()) return;
        // Bubbles of many at once would cover the table.
        constexpr double kQuiet = 3;
        const double now = Engine::Get().GetRealTime();
        // A silent arrival doesn't move mGreeted. After a greeting at second 100, an arrival at
        // 102 gets none, and one at 103 is greeted again.
        if (now - t.mGreeted < kQuiet) return;
        t.mGreeted = now;
        TableMessages::SendPlayerEnter(m->player());
    }

    // Serves both leaving and being kicked. For the player's own role the game ends here with a
    // box; a rival keeps the seat, marked as left and failed, with the lost points in mMisc for
    // the views.
    static void LeaveOrKick(RummyGame& t, const Got<gin::game::LeaveTable>& m) {
        if (IsSelf(m->id())) {
            t.QuitGame();
            return TableMessages::OpenBox("TIPS_PRIVATE_TABLE_5", "TIPS_PRIVATE_TABLE_6", "SHARED_18");
        }
        const auto player = t.GetPlayerById(m->id());
        if (!player) return LogError("在当前的player当中没有对应的玩家X：{}", m->id());
        player->mActionState(ePlayerActionState::eLeaveTable);
        player->mWinState = ePlayerWinState::eFail;
        player->mMisc = m->lost_point();
        if (!t.isRebuild()) LogWarning("{}退出游戏", player->mGamePlayer->info().headinfo().name());
        t.Tell(eMsg::ePlayerLevelGame, m->id());
    }

    // The views are told even when no seat has this role. For a known player the state is stored
    // first.
    static void Trusteeship(RummyGame& t, const Got<gin::game::S2CChangeTrusteeShip>& m) {
        if (const auto player = t.GetPlayerById(m->roleid()))
            player->mGamePlayer->mutable_info()->set_trusteeship(m->state());
        t.Tell(eMsg::eRefTrusteeshipState, *m);
    }

    // The player's own gold belongs to the lobby's account, a rival's to the seat at this table. A
    // change for an unknown role is dropped without a log.
    static void Gold(RummyGame& t, const Got<gin::game::GoldCoinChange>& m) {
        if (IsSelf(m->role())) {
            if (t.isRebuild()) return;  // the account has gone on since
            GameLobby::Instance()->GetPlayer().set_gold(m->gold());
            return t.Tell(eMsg::eBuyGoldSuc);
        }
        const auto player = t.GetPlayerById(m->role());
        if (!player) return;
        player->mGamePlayer->mutable_info()->set_gold(m->gold());
        player->mInitGold = true;
        t.Tell(eMsg::eFreshPlayer);
    }

    // --- A round, in its order

    static void Turn(RummyGame& t, const Got<gin::game::Turn>& m) {
        t.mTurn_ = m;
        // The hand's answer is kept until eFreshTurn has been told, so that the views learn of the
        // new turn before they are asked to show the cards afresh.
        const bool isCorrected = t.mHand.Turn(IsSelf(m->id()));
        t.mHand.mRemainCard = m->pilenum();
        // RoundInfo is brought up to date before the views hear of the turn. Its isDiscard starts
        // each turn as false, and Discard or ForceDiscard sets it.
        RoundInfo::Get()->isMyTurn = t.mIsMyTurn();
        RoundInfo::Get()->isDiscard = false;
        t.Tell(eMsg::eFreshTurn);
        if (isCorrected) t.Tell(eMsg::eFreshCards);
        if (t.mIsMyTurn()) t.Tell(eMsg::eRefreshTutorial);
    }

    // Takes the raw data because a refusal comes as an error code: then the hand takes the pick
    // back, and the views are refreshed before the error is shown.
    static void Pick(RummyGame& t, const S2CMsgData& data) {
        if (data.errorCode) {
            // The card goes back, and the player may pick again.
            t.ShowPick(t.mHand.PickRefused());
            t.Tell(eMsg::ePickCard);  // there is none
            t.Tell(eMsg::eFreshCards);
            return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
        }
        auto answer = std::make_shared<gin::game::PickCardRsp>();
        if (!data.Read(*answer)) return LogError("the picked card is damaged");
        const auto pick = t.mHand.PickAnswered(answer->card());
        // The stock's count is set before OnPicked and ShowPick, so both already find the new
        // number.
        t.mHand.mRemainCard = answer->oddcard();
        t.OnPicked();
        t.ShowPick(pick);
    }

    // The message is kept in the game because eRivalPickCard carries no data; whoever hears it
    // reads the pick from there. RivalDiscard works alike.
    static void RivalPick(RummyGame& t, const Got<gin::game::RivalPick>& m) {
        t.mRivalPickCard_ = m;
        t.mHand.mRemainCard = m->oddcard();
        t.Tell(eMsg::eRivalPickCard);
    }

    static void Discard(RummyGame& t, const S2CMsgData& data) {
        if (data.errorCode) {
            if (t.mHand.DiscardRefused()) t.Tell(eMsg::eFreshCards);
            return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
        }
        gin::game::DiscardCardRsp answer;
        if (!data.Read(answer)) return LogError("the discarded card is damaged");
        // DiscardAnswered decides whether the animation is asked for; eDiscardCard follows in
        // either case.
        if (t.mHand.DiscardAnswered(answer.card())) t.Tell(eMsg::eDiscardAni);
        t.Tell(eMsg::eDiscardCard);
        RoundInfo::Get()->isDiscard = true;
        Tutorial::TriggerTutorial();
    }

    // Here the server has chosen the card, so there is no error code to look at, and the views get
    // eForceDiscard in place of eDiscardCard.
    static void ForceDiscard(RummyGame& t, const Got<gin::game::ForceDiscard>& m) {
        t.mHand.ForceDiscard(m->card());
        RoundInfo::Get()->isDiscard = true;
        t.Tell(eMsg::eForceDiscard);
    }

    static void RivalDiscard(RummyGame& t, const Got<gin::game::RivalDiscard>& m) {
        t.mRivalDiscard_ = m;
        t.Tell(eMsg::eRivalDisCard);
    }

    // Flattens the groups into one list in their order: {5, 6, 7} and {9, 9} become 5, 6, 7, 9, 9.
    // An empty list isn't told, so it can't replace the order on show.
    static void SavedOrder(RummyGame& t, const Got<gin::game::ForceUpdateCard>& m) {
        CardList cards;
        for (auto& group : m->groups())
            for (CardValue card : group.cards()) cards.emplace_back(card, t.GetWildRank());
        if (!cards.empty()) t.Tell(eMsg::eUpdateCardSequence, cards);
    }

    static void NoCard(RummyGame&, const S2CMsgData&) { NoCardsMessageBox::Instance()->Show(); }

    static void Replay(RummyGame& t, const S2CMsgData& data) {
        auto* order = ReBuildCardSequence::Instance();
        // Asks for the game anew instead of keeping t, because the order object is a singleton and
        // can outlive this table.
        order->SetUpdateSequenceAction([](const CardList& cards) {
            auto* game = Get();
            if (!game) return;
            // Set just around SetCards, so that code reached from it can tell a restored order
            // from other changes of the hand.
            game->mIsRestoring = true;
            game->SetCards(cards);
            game->mIsRestoring = false;
        });
        if (auto* web = TableWeb::Now())
            ReBuildGameUtil::ReBuildGame(data, web->GetReplay(), t.mName + "rummy", t.isWatcher(), {order});
    }
};

// On takes handlers of both shapes, for a parsed message and for raw data. Commands whose errors
// need an answer, such as pick and discard, must keep the raw shape.
void RummyGame::RegistSharedMessages() {
    using M = SharedMessages;
    mMessages.AddShared(*this, mName);
    On(CMD_S2C_GAME_ENTER, &M::Enter);
    On(CMD_S2C_GAME_RIVAL_ENTER, &M::RivalEnter);
    On(CMD_S2C_GAME_RIVAL_LEAVE, &M::LeaveOrKick);
    On(CMD_S2C_GAME_RIVAL_KICK, &M::LeaveOrKick);
    On(CMD_S2C_GAME_CHANGE_TRUSTEESHIP, &M::Trusteeship);
    On(CMD_S2C_GAME_GOLD_COIN_CHANGE, &M::Gold);
    On(CMD_S2C_GAME_TURN, &M::Turn);
    On(CMD_S2C_GAME_PICK, &M::Pick);
    On(CMD_S2C_GAME_RIVAL_PICK, &M::RivalPick);
    On(CMD_S2C_GAME_DISCARD, &M::Discard);
    On(CMD_S2C_GAME_FORCE_DISCARD, &M::ForceDiscard);
    On(CMD_S2C_GAME_RIVAL_DISCARD, &M::RivalDiscard);
    On(CMD_S2C_GAME_FORCE_UPDATE_CARD, &M::SavedOrder);
    On(CMD_S2C_GAME_NO_CARD, &M::NoCard);
    On(CMD_S2C_GAME_PLAY, &M::Replay);
}

// The seats come first, so that EnterNewGame already finds the players of the new table.
void RummyGame::TakeOtherTable(const gin::game::SwitchTableRsp& table) {
    RebuildWarpPlayer(table.game_data().players());
    EnterNewGame();
}

void RummyGame::KeepChat(const std::shared_ptr<gin::game::RoomChat>& chat) {
    // Makes room before adding: with a limit of 3 and 3 lines kept, the oldest goes and the new
    // one is the third. The limit must be at least 1, as there is nothing to erase from an empty
    // list.
    if (mChats_.size() >= mChatLines) mChats_.erase(mChats_.begin());
    mChats_.push_back(chat);
}

}  // namespace cr
