// What the player owns, and how it changes.
#include <charconv>

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/rewards.h"

namespace cr {
namespace {

/// The change runs between a snapshot of the player and the news of it.
template <class F>
void ChangePlayer(GameLobby& lobby, F change) {
    // A full copy, made before the change, so that listeners can compare old and new values.
    // mLoginRsp itself stays the same object and is changed in place.
    lobby.mlastLoginRsp = std::make_shared<gin::role::LoginRsp>(*lobby.mLoginRsp);
    auto& player = lobby.GetPlayer();
    const int before = player.gold();
    change(player);
    // Only a loss of gold can open the offer; an equal or higher amount withdraws it. Gems play no
    // part.
    if (player.gold() < before)
        Rewards::Get().OpenBroke();
    else
        Rewards::Get().ForgetBroke();
    // Told last, when both the snapshot and the new values are in place for whoever reads them.
    Tell(eMsg::eRefreshHeadInfo);
    Tell(eMsg::eRefreshLobbyItemBetInfo);
    Tell(eMsg::eRefOlRewardBtnState);
}

void UpdateMoney(GameLobby& lobby, gin::role::UpdatePlayerMoney& push) {
    ChangePlayer(lobby, [&](gin::common::PlayerInfo& player) {
        // The push carries new balances, not differences, so the same push twice does no harm to
        // the amounts.
        player.set_gold(push.gold());
        player.set_gem(push.gem());
    });
}

void RefreshHeadInfo(GameLobby& lobby, gin::role::RefreshPlayerInfo& push) {
    ChangePlayer(lobby, [&](gin::common::PlayerInfo& player) {
        player.set_exp(push.exp());
        player.set_gold(push.gold());
        player.set_gem(push.gem());
        player.set_winmax(push.winmax());
        player.set_win(push.win());
        player.set_lost(push.lost());
        player.set_chat(push.chat());
        player.set_room_time(push.roomtime());
        // The one field that keeps its old value when the push leaves it out; the others are
        // overwritten each time.
        if (push.has_annexs()) *player.mutable_annexs() = push.annexs();
    });
}

/// Heard here, since the settings may have closed meanwhile.
void TurnNotifications(GameLobby& lobby, gin::common::RetBoolMsg& answer) {
    if (lobby.mNotificationAsks <= 0) return;  // an answer that came twice would switch it back
    // A refusal is an answer too, so it also uses up one request.
    --lobby.mNotificationAsks;
    if (!answer.success()) return TipsMessage::Open(Localization::GetStr("SETTINGS_NOT_SAVED"), 5);
    // The answer does not name the new state, so each success flips it: two granted requests end
    // where they began.
    lobby.IsNotification = !lobby.IsNotification;
}

}  // namespace

void AddAccountHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROLE_UPDATE_MONEY, UpdateMoney);
    h.On(eMsgId::CMD_S2C_ROLE_REFRESH_PLAYER_INFO, RefreshHeadInfo);
    h.On(eMsgId::CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET, TurnNotifications);
}

float GameLobby::GetGemNum() const {
    return ChangeNumTwo(GetPlayer().gem());
}

float GameLobby::ChangeNumTwo(int64_t num) {
    // The whole-number division cuts off the last digit instead of rounding: 12349 becomes 1234
    // and then 12.34.
    return static_cast<float>(num / 10) / 100;
}

}  // namespace cr
