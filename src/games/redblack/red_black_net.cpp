#include "games/redblack/red_black_net.h"

#include "contracts/game_redblack.pb.h"
#include "contracts/game_table.pb.h"
#include "core/game_common_btn.h"
#include "engine/store.h"
#include "games/redblack/stages.h"
#include "lobby/game_lobby.h"
#include "lobby/view_inputs.h"
#include "table/table_web.h"

namespace cr {
namespace {

using enum eMsgId;
using gin::game::Statenotify;

}  // namespace

/// Each asks for the round of now: a message may begin the next one.
struct RedBlackFightNetSystem::Messages {
    using Net = RedBlackFightNetSystem;
    template <class M>
    using Got = std::shared_ptr<M>;

    /// A new table on the same connection; the player stays where they are.
    static void NextRound() {
        if (auto* web = TableWeb::Now()) web->Renew();
    }

    /// The word that ends a round may be lost: then the first one of the next round does.
    static void BeginAnew() {
        const auto data = RedBlackFightData::Get();
        if (data->mBetEndTime || data->mSettle) NextRound();
    }

    static void Turn(Net&, const Got<Statenotify>& m) {
        if (m->status() == Statenotify::GameNextRound) return NextRound();
        if (m->status() != Statenotify::GamePlayerBet) return;
        if (RedBlackFightData::Get()->mBetEndTime != m->betendtime()) {  // else said twice
            BeginAnew();
            RedBlackFightData::Get()->mBetEndTime = m->betendtime();
            Tell(eMsg::ePlayStage, RedBlackFightStages::eRoundBegin);
        }
        TakeAccount();  // the heads are as old as the round; a face may have been paid since
    }
    static void TakeAccount() {
        if (RedBlackFightData::Get()->TakeAccount()) Tell(eMsg::eFreshPlayer);
    }

    /// The first one is the answer to who may enter. While bets are open, it only renews what is shown.
    static void Show(Net&, const S2CMsgData& message) {
        auto m = std::make_shared<gin::game::BeginGameShow>();
        if (!message.Read(*m)) return LogError("a round's show is damaged");
        if (TableWeb::IsHere() && !TableWeb::Now()->LetIn(message)) return;
        const auto data = RedBlackFightData::Get();
        if (data->mSettle || GameLobby::Instance()->ServerTime() * 1000 >= data->mBetEndTime) BeginAnew();
        RedBlackFightData::mShowData = m;
        FreshPlayersAndCoins();
    }
    static void FreshPlayersAndCoins() {
        const auto data = RedBlackFightData::Get();
        data->TakeShow();
        Tell(eMsg::eFreshPlayer);
        LogWarning("Blue Rate is :{}", data->mBlueWinRate);
        Tell(eMsg::eFreshUI, 0);
    }

    static void Raise(Net&, const Got<gin::game::TotalInfoPerSecond>& m) {
        const auto data = RedBlackFightData::Get();
        if (data->mSettle) return;  // late: the result has counted them
        data->TakeBets(*m);
        Tell(eMsg::eRBFreshGolds);
        Tell(eMsg::eRBEachBet);
    }

    static void Settle(Net&, const Got<gin::game::BlackRedSettle>& m) {
        const auto data = RedBlackFightData::Get();
        if (data->mSettle) return;  // said twice
        data->TakeSettle(m);
        if (TableWeb::IsRebuild() && data->TakeWin()) Tell(eMsg::eFreshPlayer);  // the account has it already
        Tell(eMsg::eRBSettlement);
    }

    static void PlayerList(Net&, const Got<gin::game::BlackRedOtherPlayerList>& m) {
        RedBlackFightData::Get()->TakeList(*m);
        Tell(eMsg::eRBPlayerListBack);
    }

    /// Two taps on a head are two answers, but one profile.
    static void Profile(Net&, const Got<gin::common::PlayerInfo>& m) {
        if (!Node::FindInScene("UGUI/Root/roleinfo_view_v2")) GameCommonBtn::ShowRoleInfo(RoleDisplayInfo::Of(*m));
    }

    /// Only a refusal comes here.
    static void Enter(Net&, const S2CMsgData& data) {
        gin::game::EnterGameRsp none;
        if (data.errorCode) TableMessages::ReadEnter(data, none);
    }

    static void Removed(Net&, const S2CMsgData&) {
        if (TableWeb::IsRebuild()) return;  // the player is back
        GameLobby::Instance()->AddEnterLobbyAction(
            "rbquit", [] { TableMessages::OpenBox("SHARED_22", "TIPS_BET_REDANDBLUE_2", "SHARED_18"); });
        TableWeb::Leave(true);
    }

    static void ReEnter(Net&, const Got<gin::game::BlackRedReEnter>& m) {
        auto& store = Engine::Get().GetStore();
        store.SetText("redbluegameid", std::to_string(m->gamestatus().gameid()));
        store.SetText("redblueround", std::to_string(m->gamestatus().gameround()));
    }
};

std::span<const eMsg> RedBlackFightNetSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eHeadCreateDown, eMsg::eRefreshHeadInfo, eMsg::eRBShowWinGolds};
    return kBus;
}

void RedBlackFightNetSystem::RegistMsg() {
    SystemBase::RegistMsg();
    mMessages.AddShared(*this, "rbfight");
    using M = Messages;
    mMessages.On(*this, CMD_S2C_GAME_BLACKRED_TURN, &M::Turn);
    mMessages.On(*this, CMD_S2C_GAME_BLACKRED_SHOW, &M::Show);
    mMessages.On(*this, CMD_S2C_GAME_BLACKRED_RAISE, &M::Raise);
    mMessages.On(*this, CMD_S2C_GAME_BLACKRED_SETTLE, &M::Settle);
    mMessages.On(*this, CMD_S2C_GAME_BLACKRED_RESPLAYERLIST, &M::PlayerList);
    mMessages.On(*this, CMD_S2C_GAME_BLACKRED_RE_ENTER, &M::ReEnter);
    mMessages.On(*this, CMD_S2C_GAME_BLACKRED_REFRESH_ROUND, &M::ReEnter);
    mMessages.On(*this, CMD_S2C_RESP_PLAYER, &M::Profile);
    mMessages.On(*this, CMD_S2C_GAME_ENTER, &M::Enter);
    mMessages.On(*this, CMD_S2C_GAME_QUIT, &M::Removed);
}

void RedBlackFightNetSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    mMessages.End();
}

/// The heads of a new round show the players of the last one until the server has told the new ones.
bool RedBlackFightNetSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (id == eMsg::eHeadCreateDown && RedBlackFightData::mShowData) Messages::FreshPlayersAndCoins();
    if (id == eMsg::eRBShowWinGolds) RedBlackFightData::Get()->TakeWin();  // the heads show it next
    if (id == eMsg::eRefreshHeadInfo) Messages::TakeAccount();
    return false;
}

std::string RedBlackFightNetSystem::GetPlayerName(std::string_view roleId) const {
    const RBHeadData* head = RedBlackFightData::Get()->GetHeadData(std::string(roleId));
    return head ? head->mPlayerName : "";
}

}  // namespace cr
