#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_outside.h"
#include "lobby/money_check.h"
#include "lobby/role_info.h"
#include "net/heart.h"
#include "net/net_error_code.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/rummy13/results/pool_result.h"
#include "rummy/rummy13/results/round_list.h"
#include "rummy/rummy13/stages.h"
#include "rummy/table/rebuild.h"
#include "rummy/table/tutorial.h"

/// What the table's server says. The round's messages change the state, then start their stage, then tell the bus.
namespace cr {
namespace {

using enum eMsgId;

bool IsSelf(std::string_view role) {
    return RoleInfo::Instance()->isSelfId(role);
}

/// The own head as the lobby knows it: it may have changed since the table's server heard of it.
template <class M>
void TakeOwnHead(M& info) {
    if (const auto* login = RoleInfo::Instance()->mLoginRsp()) *info.mutable_headinfo() = login->playeinfo().headinfo();
}

/// None for a place that no table has: views count heads by it.
WarpPlayerPtr MakeSeat(const gin::game::GamePlayer& player) {
    constexpr int kSeats = 6;
    if (player.pos() < 0 || player.pos() >= kSeats) {
        LogError("{} sits at place {}", player.info().roleid(), player.pos());
        return nullptr;
    }
    auto seat = std::make_shared<WarpPlayer>(player);
    if (IsSelf(seat->GetRoleId())) TakeOwnHead(*seat->mGamePlayer->mutable_info());
    return seat;
}

void Toast(std::string_view key) {
    TipsMessage::Open(Localization::GetStr(key), 5);
}

}  // namespace

struct Gin13Rummy::Messages {
    template <class M>
    using Got = std::shared_ptr<M>;

    static void Add(Gin13Rummy& t, eMsgId id, NetMgr::Handler handler) {
        NetMgr::Instance()->RegistHandle(id, handler);
        t.mMsgCallBacks_.emplace_back(id, std::move(handler));
    }
    template <class M>
    static void On(Gin13Rummy& t, eMsgId id, void (*handle)(Gin13Rummy&, const Got<M>&)) {
        Add(t, id, [&t, id, handle](const S2CMsgData& data) {
            auto message = std::make_shared<M>();
            if (!data.Read(*message)) return LogError("the table's {} is damaged", MsgName(id));
            handle(t, message);
        });
    }
    /// The message says all by its coming, or the handler wants its error.
    static void On(Gin13Rummy& t, eMsgId id, void (*handle)(Gin13Rummy&, const S2CMsgData&)) {
        Add(t, id, [&t, handle](const S2CMsgData& data) { handle(t, data); });
    }

    // --- The table and its players

    static void Enter(Gin13Rummy& t, const S2CMsgData& data) {
        if (data.errorCode) {
            GameLobby::Instance()->AddEnterLobbyAction("gin13EnterError", [code = data.errorCode] {
                TipsMessage::Open(NetErrorCode::GetNetErrorStr(code), 5);
            });
            return t.QuitGame();
        }
        gin::game::EnterGameRsp answer;
        if (!data.Read(answer)) return LogError("the table is damaged");
        if (t.mWeb) t.mWeb->AddHeart<GameHeart>();
        // After a lost link, the server tells the running round anew.
        t.mEnterNewGameAction = false;
        t.ClearGameData();
        RebuildWarpPlayer(t, answer.players());
        t.EnterGameAction();
        if (Tutorial::IsInTutorial()) t.Tell(eMsg::eRefreshTutorial);
    }

    static void AddOrFreshPlayer(Gin13Rummy& t, const gin::game::GamePlayer& player) {
        const WarpPlayerPtr seat = MakeSeat(player);
        if (!seat) return;
        const int i = t.mWarpPlayers_.Find([&](auto& p) { return p->GetRoleId() == seat->GetRoleId(); });
        if (i < 0)
            t.mWarpPlayers_.AddUnique(seat);
        else
            t.mWarpPlayers_.Set(i, seat);
    }

    template <class Players>
    static void RebuildWarpPlayer(Gin13Rummy& t, const Players& players) {
        t.mWarpPlayers_.Clear();
        for (auto& player : players) AddOrFreshPlayer(t, player);
        LogInfo("拥有玩家………………{}", t.mWarpPlayers_.Count());
        t.Tell(eMsg::eFreshPlayer);
    }

    static void RivalEnter(Gin13Rummy& t, const Got<gin::game::RivalEnter>& m) {
        AddOrFreshPlayer(t, m->player());
        if (!t.mIsRebuild_) LogWarning("{}加入游戏", m->player().info().headinfo().name());
        t.Tell(eMsg::eFreshPlayer);
    }

    static void PlayerPos(Gin13Rummy& t, const Got<gin::game::GamePlayerPos>& m) {
        const auto self = t.mSelfPlayer();
        if (!self) return;
        gin::game::GamePlayer player = *self->mGamePlayer;
        player.set_pos(m->pos());
        if (MakeSeat(player)) self->mGamePlayer->set_pos(m->pos());
    }

    static void LeaveOrKick(Gin13Rummy& t, const Got<gin::game::LeaveTable>& m) {
        if (IsSelf(m->id())) {
            t.QuitGame();
            return OpenBox("TIPS_PRIVATE_TABLE_5", "TIPS_PRIVATE_TABLE_6", "SHARED_18");
        }
        const auto player = t.GetPlayerById(m->id());
        if (!player) return LogError("在当前的player当中没有对应的玩家X：{}", m->id());
        player->mActionState(ePlayerActionState::eLeaveTable);
        player->mWinState = ePlayerWinState::eFail;
        player->mMisc = m->lost_point();
        if (!t.mIsRebuild_) LogWarning("{}退出游戏", player->mGamePlayer->info().headinfo().name());
        t.Tell(eMsg::ePlayerLevelGame, m->id());
    }

    static void SwitchTable(Gin13Rummy& t, const S2CMsgData& data) {
        if (GlobalGameUtil::SwitchTableErrorHandle(static_cast<int>(data.ms), data.errorCode)) return;
        gin::game::SwitchTableRsp answer;
        if (!data.Read(answer)) return LogError("the other table is damaged");
        if (GinEntryUtil::mMatchInfo) GinEntryUtil::mMatchInfo->set_gameid(answer.gameid());
        RebuildWarpPlayer(t, answer.game_data().players());
        t.EnterNewGame();
    }

    static void SwitchTableNoMoney(Gin13Rummy&, const Got<gin::game::SwitchTableMoneystat>& m) {
        if (m->moneystat() == 0) Toast("EXIT_tips_4");
    }

    static void Trusteeship(Gin13Rummy& t, const Got<gin::game::S2CChangeTrusteeShip>& m) {
        if (const auto player = t.GetPlayerById(m->roleid()))
            player->mGamePlayer->mutable_info()->set_trusteeship(m->state());
        t.Tell(eMsg::eRefTrusteeshipState, *m);
    }

    static void Gold(Gin13Rummy& t, const Got<gin::game::GoldCoinChange>& m) {
        if (!IsSelf(m->role())) return;
        GameLobby::Instance()->GetPlayer().set_gold(m->gold());
        t.Tell(eMsg::eBuyGoldSuc, 0);
    }

    static void Chat(Gin13Rummy& t, const Got<gin::game::RoomChat>& m) {
        constexpr size_t kLines = 30;
        if (t.mChats_.size() >= kLines) t.mChats_.erase(t.mChats_.begin());
        t.mChats_.push_back(m);
        t.Tell(eMsg::eShowGameChatPop, *m);
        const auto player = t.GetPlayerById(m->id());
        if (m->messagecontext().empty() || !player) return;
        t.Tell(eMsg::eRadioTableMsg,
               globalChatDataItem{m->id(), player->mGamePlayer->info().headinfo().name(), m->messagecontext()});
        if (const auto& add = LobbyOutside::Get().AddGameChat) add();
    }

    static void Emoji(Gin13Rummy& t, const Got<gin::game::DynamicChat>& m) { t.Tell(eMsg::eGameEmoji, *m); }

    static void Season(Gin13Rummy&, const Got<gin::game::SeasonInfoUpdateData>& m) {
        const auto &last = m->lastitem(), &now = m->nowitem();
        if (last.index() == now.index() && last.inttergralscore() == now.inttergralscore()) return;
        if (const auto& update = LobbyOutside::Get().RankUpdate) update(*m);
    }

    // --- A round, in its order

    static void NotifyBegin(Gin13Rummy& t, const Got<gin::game::NotifyBegin>& m) {
        t.EnterNewGame();
        t.mNotifyBeginData_ = m;
        for (auto& player : m->players()) AddOrFreshPlayer(t, player);
        t.Tell(eMsg::eNotifyGameBegin);
        t.Tell(eMsg::eFreshPlayer);
    }

    static void Begin(Gin13Rummy& t, const Got<gin::game::Begin>& m) {
        t.mEnterNewGameAction = true;
        t.mBeginInfo_ = m;
        t.mCurrentJoker_ = GinVodiData::mDefalutJokerV = m->joker();
        t.mDeclareTime_ = m->declareturn();
        if (GinEntryUtil::mMatchInfo) GinEntryUtil::mMatchInfo->mutable_game_detail()->set_jackpot(m->jackpot());

        if (!t.mHand.GetCards().empty()) LogError("这里cards的数量可能有问题");
        std::vector<CardValue> cards(m->cards().begin(), m->cards().end());
        if (!IsGinHand(cards)) cards.clear();
        t.mHand.Deal(std::move(cards), Engine::Get().GetRandom());
        t.CalcStrategy();
        t.Tell(eMsg::eStartGame);
        t.Tell(eMsg::eBucklePoolGold);
        t.PlayStage(Gin13GameStageMgr::eDealingCard);
        if (t.isWatcher()) t.Tell(eMsg::eObserver);
    }

    static void Turn(Gin13Rummy& t, const Got<gin::game::Turn>& m) {
        t.mTurn_ = m;
        const bool isCorrected = t.mHand.Turn(IsSelf(m->id()));
        t.mHand.mRemainCard = m->pilenum();
        RoundInfo::Get()->isMyTurn = t.mIsMyTurn();
        RoundInfo::Get()->isDiscard = false;
        t.Tell(eMsg::eFreshTurn);
        if (isCorrected) t.Tell(eMsg::eFreshCards);
        if (t.mIsMyTurn()) t.Tell(eMsg::eRefreshTutorial);
    }

    static void Pick(Gin13Rummy& t, const S2CMsgData& data) {
        if (data.errorCode) {
            // The card goes back, and the player may pick again.
            t.ShowPick(t.mHand.PickRefused());
            t.Tell(eMsg::eFreshCards);
            return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
        }
        auto answer = std::make_shared<gin::game::PickCardRsp>();
        if (!data.Read(*answer)) return LogError("the picked card is damaged");
        const auto pick = t.mHand.PickAnswered(answer->card());
        t.mHand.mRemainCard = answer->oddcard();
        t.ShowPick(pick);
    }

    static void RivalPick(Gin13Rummy& t, const Got<gin::game::RivalPick>& m) {
        t.mRivalPickCard_ = m;
        t.mHand.mRemainCard = m->oddcard();
        t.Tell(eMsg::eRivalPickCard);
    }

    static void Discard(Gin13Rummy& t, const S2CMsgData& data) {
        if (data.errorCode) {
            if (t.mHand.DiscardRefused()) t.Tell(eMsg::eFreshCards);
            return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
        }
        gin::game::DiscardCardRsp answer;
        if (!data.Read(answer)) return LogError("the discarded card is damaged");
        if (t.mHand.DiscardAnswered(answer.card())) t.Tell(eMsg::eDiscardAni);
        t.Tell(eMsg::eDiscardCard);
        RoundInfo::Get()->isDiscard = true;
        Tutorial::TriggerTutorial();
    }

    static void ForceDiscard(Gin13Rummy& t, const Got<gin::game::ForceDiscard>& m) {
        t.mHand.ForceDiscard(m->card());
        RoundInfo::Get()->isDiscard = true;
        t.Tell(eMsg::eForceDiscard);
    }

    static void RivalDiscard(Gin13Rummy& t, const Got<gin::game::RivalDiscard>& m) {
        t.mRivalDiscard_ = m;
        t.Tell(eMsg::eRivalDisCard);
    }

    static void AllDropCard(Gin13Rummy& t, const Got<gin::game::AllDropCard>& m) {
        t.mAllDropCard_ = m;
        t.Tell(eMsg::eFreshAllDropCard);
    }

    static void SavedOrder(Gin13Rummy& t, const Got<gin::game::ForceUpdateCard>& m) {
        CardList cards;
        for (auto& group : m->groups())
            for (CardValue card : group.cards()) cards.emplace_back(card);
        if (!cards.empty()) t.Tell(eMsg::eUpdateCardSequence, cards);
    }

    static void SetLost(const WarpPlayerPtr& player, ePlayerActionState state, int points) {
        player->mActionState(state);
        player->mMisc = player->mLostPoint = points;
    }

    static void ShowDrop(Gin13Rummy& t, const std::string& role, int points) {
        const auto player = t.GetPlayerById(role);
        if (!player) return LogError("在当前的player当中没有对应的玩家X：{}", role);
        SetLost(player, ePlayerActionState::eDroped, points);
        t.Tell(eMsg::ePlayerDroped, role);
        t.Tell(eMsg::eFreshPlayer);
    }

    static void Drop(Gin13Rummy& t, const Got<gin::game::DropCurRoundRsp>& m) {
        t.mDropData_ = m;
        if (m->dropstate() == 1) ShowDrop(t, RoleInfo::Instance()->mSelfId(), m->lostmoney());
        t.Tell(eMsg::eDrop);
    }

    static void RivalDrop(Gin13Rummy& t, const Got<gin::game::RivalDroped>& m) { ShowDrop(t, m->id(), m->lostmoney()); }

    // --- Its end

    static void SetWinner(Gin13Rummy& t, const std::string& role) {
        t.mWiner_ = role;
        for (auto& player : t.mWarpPlayers_)
            player->mWinState = player->GetRoleId() == role ? ePlayerWinState::eWin : ePlayerWinState::eFail;
    }

    static void ShowTime(Gin13Rummy& t, const Got<gin::game::RivalDeclareShowTime>& m) {
        t.mDeclareShowData_ = m;
        SetWinner(t, m->id());
        GlobalData::Instance()->GetSingleData<DeclareInfo>(eDeclareInfo)->mThrowCardInHand =
            IsSelf(m->id()) && t.mHand.Shown(m->declarecard());
        t.Tell(eMsg::eThrowCardEffect);
        t.PlayStage(Gin13GameStageMgr::eThrowCard);
    }

    static void DeclareTurn(Gin13Rummy& t, const S2CMsgData&) {
        for (auto& player : t.mWarpPlayers_) {
            const auto state = player->mActionState();
            if (player->GetRoleId() == t.mWiner_)
                player->mActionState(ePlayerActionState::eDeclared);
            else if (state != ePlayerActionState::eLeaveTable && state != ePlayerActionState::eDroped)
                player->mActionState(ePlayerActionState::eDeclaring);
        }
        t.PlayStage(Gin13GameStageMgr::eDeclare);
        t.Tell(eMsg::eDeclaringTime);
    }

    static void RivalDeclare(Gin13Rummy& t, const Got<gin::game::RivalDeclare>& m) {
        const auto player = t.GetPlayerById(m->id());
        if (!player) return LogError("在当前的player当中没有对应的玩家X：{}", m->id());
        SetLost(player, ePlayerActionState::eDeclared, m->misc());
        t.Tell(eMsg::eRivalDeclared, m->id());
    }

    static void Declare(Gin13Rummy& t, const S2CMsgData& data) {
        // A refused show leaves the hand as it is.
        if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
        gin::game::DeclareRsp answer;
        if (!data.Read(answer)) return LogError("the declaration is damaged");
        SetWinner(t, answer.winner());
        if (const auto self = t.mSelfPlayer()) self->mActionState(ePlayerActionState::eDeclared);
        for (auto& declare : answer.declares())
            if (const auto player = t.GetPlayerById(declare.id())) player->mMisc = player->mLostPoint = declare.misc();
        t.Tell(eMsg::eGameDeclarCallBack);
    }

    static void Over(Gin13Rummy& t, const Got<gin::game::Over>& m) {
        if (!t.mInGame_) return;
        t.mGameOverData_ = m;
        for (auto& settle : *m->mutable_settles()) {
            if (!IsSelf(settle.id())) continue;
            TakeOwnHead(settle);
            if (const auto self = t.mSelfPlayer()) self->mGamePlayer->mutable_info()->set_gold(settle.totalmoney());
        }
        PoolPointData::Get()->SetPoint(*m);
        SetWinner(t, m->winerid());
        t.PlayStage(Gin13GameStageMgr::eEndEffect);
        t.Tell(eMsg::eGameOverCallback);
    }

    static void NextRound(Gin13Rummy& t, const Got<gin::game::PrepareNextRound>& m) {
        auto* lobby = GameLobby::Instance();
        if (lobby->ePrivateGameState == ePrivateGameState::PrivateMaster && lobby->PrivateRoomTime() <= 0) {
            t.SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
            t.QuitGame();
            return OpenBox("TIPS_PRIVATE_TABLE_3", "TIPS_PRIVATE_TABLE_4", "SHARED_5");
        }
        RebuildWarpPlayer(t, m->players());
        t.EnterNewGame();
    }

    static void PoolPoints(Gin13Rummy& t, const Got<gin::game::AllPoolPoint>& m) {
        PoolPointData::Get()->SetPoint(*m);
        t.Tell(eMsg::eFreshPlayer);
    }

    /// The last one at the table has won the pool.
    static void PoolResult(Gin13Rummy& t, const Got<gin::game::PoolUpdate>& m) {
        t.mCurPoolCoreResultData = m;
        if (m->big_settle() && t.GetPlayerCount() <= 1) poolJiesuanResult_view::OpenView();
    }

    static void PreRound(Gin13Rummy&, const Got<gin::game::PreRoundHistoryRsp>& m) {
        if (!m->havedata()) return Toast("TIPS_PJ_007");
        jiesuan_view::OpenView({.mCloseDestory = true, .mOverData = {m, &m->gameover()}});
    }

    static void NoCard(Gin13Rummy&, const S2CMsgData&) { Toast("FINISH_TIPS"); }

    static void Replay(Gin13Rummy& t, const S2CMsgData& data) {
        const NormalFilter normal;
        const WatcherFilter watcher(normal);
        const bool isWatcher = t.isWatcher();
        auto* order = ReBuildCardSequence::Instance();
        order->SetUpdateSequenceAction([](const CardList& cards) {
            if (mIsInGame()) Instance()->SetCards(cards);
        });
        ReBuildGameUtil::ReBuildGame(data, t.mStopSendMsg, t.mIsRebuild_, "gin13rumm",
                                     isWatcher ? static_cast<const IRebuildFilter&>(watcher) : normal, {order});
    }

    // --- The ways out that the server knows

    static void Quit(Gin13Rummy& t, const S2CMsgData&) { t.QuitGame(); }

    static void TrusteeshipQuit(Gin13Rummy& t, const S2CMsgData&) {
        t.QuitGame();
        OpenBox("OVERTIME_tips_1", "OVERTIME_tips_2", "SHARED_1");
    }

    static void MatchTimeOut(Gin13Rummy& t, const S2CMsgData&) {
        GameLobby::Instance()->AddEnterLobbyAction("match_time_out", [] { Toast("LOBBY_22"); });
        t.SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
        t.QuitGame();
    }

    static void DismissTable(Gin13Rummy& t, const S2CMsgData&) {
        t.QuitGame();
        OpenBox("SHARED_22", "PRIX_TIPS_20", "PRIX_TIPS_21",
                [] { UIManager::Instance()->OpenView("dailyPrix_view1"); });
    }

    static void HostLeft(Gin13Rummy& t, const S2CMsgData&) {
        t.SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
        t.QuitGame();
        OpenBox("TIPS_PRIVATE_TABLE_1", "TIPS_PRIVATE_TABLE_2", "SHARED_18");
    }

    static void NoMoney(Gin13Rummy& t, const S2CMsgData&) {
        t.QuitGame();
        if (!GameLobby::Instance()->BrokeHelp()) OpenTipsWhenMoneyLess(eMoneyEnum::eGold, "TIPS_LACK_GOLD_2", true);
    }

    static void Maintenance(Gin13Rummy& t, const S2CMsgData& data) {
        gin::game::MaintenanceInfo info;
        if (!data.Read(info)) LogError("the maintenance notice is damaged");
        GlobalGameUtil::ServerMaintainHandle(static_cast<int>(data.ms), data.errorCode, info.maintenancemsg(),
                                             [&t] { t.QuitGame(); });
    }
};

void Gin13Rummy::RegistMsgEvents() {
    UnregistMsgEvents();
    const auto on = [this](eMsgId id, auto handle) { Messages::On(*this, id, handle); };

    on(CMD_S2C_GAME_ENTER, &Messages::Enter);
    on(CMD_S2C_GAME_RIVAL_ENTER, &Messages::RivalEnter);
    on(CMD_S2C_GAME_PLAYER_POS, &Messages::PlayerPos);
    on(CMD_S2C_GAME_RIVAL_LEAVE, &Messages::LeaveOrKick);
    on(CMD_S2C_GAME_RIVAL_KICK, &Messages::LeaveOrKick);
    on(CMD_S2C_GAME_SWITCH_TABLE, &Messages::SwitchTable);
    on(CMD_S2C_GAME_SWITCH_TABLE_NO_MONEY, &Messages::SwitchTableNoMoney);
    on(CMD_S2C_GAME_CHANGE_TRUSTEESHIP, &Messages::Trusteeship);
    on(CMD_S2C_GAME_GOLD_COIN_CHANGE, &Messages::Gold);
    on(CMD_S2C_GAME_CHAT, &Messages::Chat);
    on(CMD_S2C_GAME_DYNAMIC_CHAT, &Messages::Emoji);
    on(CMD_S2C_GAME_SEASON_INFO, &Messages::Season);

    on(CMD_S2C_GAME_NOTIFY_BEGIN, &Messages::NotifyBegin);
    on(CMD_S2C_GAME_BEGIN, &Messages::Begin);
    on(CMD_S2C_GAME_TURN, &Messages::Turn);
    on(CMD_S2C_GAME_PICK, &Messages::Pick);
    on(CMD_S2C_GAME_RIVAL_PICK, &Messages::RivalPick);
    on(CMD_S2C_GAME_DISCARD, &Messages::Discard);
    on(CMD_S2C_GAME_FORCE_DISCARD, &Messages::ForceDiscard);
    on(CMD_S2C_GAME_RIVAL_DISCARD, &Messages::RivalDiscard);
    on(CMD_S2C_GAME_RET_ALL_DROP_CARD, &Messages::AllDropCard);
    on(CMD_S2C_GAME_FORCE_UPDATE_CARD, &Messages::SavedOrder);
    on(CMD_S2C_GAME_DROP_CUR_ROUND, &Messages::Drop);
    on(CMD_S2C_GAME_RIVAL_DROPED, &Messages::RivalDrop);
    on(CMD_S2C_GAME_RIVAL_SHOWTIME, &Messages::ShowTime);
    on(CMD_S2C_GAME_DECLARE_TURN, &Messages::DeclareTurn);
    on(CMD_S2C_GAME_RIVAL_DECLARE, &Messages::RivalDeclare);
    on(CMD_S2C_GAME_DECLARE, &Messages::Declare);
    on(CMD_S2C_GAME_OVER, &Messages::Over);
    on(CMD_S2C_GAME_NO_CARD, &Messages::NoCard);
    on(CMD_S2C_GAME_POOL_UPDATE, &Messages::PoolResult);
    on(CMD_S2C_GAME_PRE_ROUND_HISTORY, &Messages::PreRound);
    on(CMD_S2C_GAME_ALL_POOL_POINT, &Messages::PoolPoints);
    on(CMD_S2C_GAME_PREPARE_NEXT_ROUND, &Messages::NextRound);
    on(CMD_S2C_GAME_PLAY, &Messages::Replay);

    on(CMD_S2C_GAME_QUIT, &Messages::Quit);
    on(CMD_S2C_GAME_TRUSTEESHIP_QUIT, &Messages::TrusteeshipQuit);
    on(CMD_S2C_GAME_MATCH_TIMEOUT, &Messages::MatchTimeOut);
    on(CMD_S2C_GAME_DISMISS_TABLE, &Messages::DismissTable);
    on(CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE, &Messages::HostLeft);
    on(CMD_S2C_GAME_NO_ENOUGH_MONEY, &Messages::NoMoney);
    on(CMD_S2C_GAME_MAINTENANCE, &Messages::Maintenance);
}

void Gin13Rummy::UnregistMsgEvents() {
    for (auto& [id, handler] : std::exchange(mMsgCallBacks_, {})) NetMgr::Instance()->UnRegistHandle(id, handler);
}

}  // namespace cr
