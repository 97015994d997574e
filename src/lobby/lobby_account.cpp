// What the player owns: money, stakes that it allows, purchases.
#include <charconv>

#include "boot/platform_bridges.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

/// The change runs between a snapshot of the player and the news of it.
template <class F>
void ChangePlayer(GameLobby& lobby, F change) {
    lobby.mlastLoginRsp = std::make_shared<gin::role::LoginRsp>(*lobby.mLoginRsp);
    auto& player = lobby.GetPlayer();
    const int before = player.gold();
    change(player);
    if (player.gold() < before) lobby.OpenBroke();
    for (eMsg id : {eMsg::eRefreshHeadInfo, eMsg::eRefreshLobbyItemBetInfo, eMsg::eRefOlRewardBtnState}) Post(id);
}

void UpdateMoney(GameLobby& lobby, gin::role::UpdatePlayerMoney& push) {
    ChangePlayer(lobby, [&](gin::common::PlayerInfo& player) {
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
        if (push.has_annexs()) *player.mutable_annexs() = push.annexs();
    });
}

void GetChipsData(GameLobby& lobby, gin::role::RoomChipControlRes& table) {
    lobby.UpdataGameChipsControl(table);
}

void GameSeverBackToken(GameLobby&, gin::role::ResultBuyToken& answer) {
    RoomHooks::Get().shop.buy(answer.token(), answer.produceid());
}

/// The number in "gold_7" or "diamond_7"; without one the purchase is none of ours.
bool IsGoods(std::string_view product) {
    for (std::string_view kind : {"gold_", "diamond_"})
        if (product.starts_with(kind)) product.remove_prefix(kind.size());
    int number = 0;
    auto [end, error] = std::from_chars(product.data(), product.data() + product.size(), number);
    return error == std::errc() && end == product.data() + product.size();
}

void ShowCredit(const gin::role::ResultRecharge& charge) {
    const bool gold = charge.product_type() == "gold";
    if (!gold && charge.product_type() != "diamond") return;
    TipsMessage::Open(Localization::Format(gold ? "TIPS_STORE_1" : "TIPS_STORE_2", Amount(charge.amount())));
    Post(gold ? eMsg::eFreshStoreWhenRechargeGold : eMsg::eFreshStoreWhenRechargeGem, charge.amount());
}

void ChargeCallBack(GameLobby&, const S2CMsgData& data) {
    if (data.errorCode) return GlobalGameUtil::PrintMsgError(static_cast<int>(data.ms), data.errorCode);
    Post(eMsg::eBuyGoldSuc, 0);
    gin::role::ResultRecharge charge;
    if (!data.Read(charge)) return LogError("the answer to a purchase is damaged");
    LogInfo("get consume::::::::::{}", charge.orderid());
    enum { eCredited, eKnown, eCreditedSilently };
    const int result = charge.result();
    if (result < eCredited || result > eCreditedSilently) {
        const std::string error = fmt::format("charge error code：{}", result);
        LogError("{}", error);
        return TipsMessage::Open(error);
    }
    if (result == eCredited) {
        if (!IsGoods(charge.product_id()))
            return LogError("id转换失败：{}:{}", charge.product_id(), charge.product_type());
        ShowCredit(charge);
    }
    if (result != eKnown) KochavaMgr::Instance()->SendPrice(charge);
    RoomHooks::Get().shop.consume(charge.orderid());
}

}  // namespace

void AddAccountHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROLE_UPDATE_MONEY, UpdateMoney);
    h.On(eMsgId::CMD_S2C_ROLE_REFRESH_PLAYER_INFO, RefreshHeadInfo);
    h.On(eMsgId::CMD_S2C_ROOM_CHIPS_CONTROL, GetChipsData);
    h.On(eMsgId::CMD_S2C_ROLE_RESULT_BUY_TOKEN, GameSeverBackToken);
    h.On(eMsgId::CMD_S2C_ROLE_RECHARGE_RESULT, ChargeCallBack);
}

std::shared_ptr<const gin::role::RoomChipControlRes> GameLobby::GetGameChipsDataCarry(PlayMethodType type) {
    if (auto table = mGameChipsControl.find(type); table != mGameChipsControl.end()) return table->second;
    gin::role::RoomChipControlReq ask;
    ask.set_gametype(static_cast<int>(type));
    SendNetMsg(eMsgId::CMD_C2S_ROOM_CHIPS_CONTROL, ask);
    return nullptr;
}

void GameLobby::UpdataGameChipsControl(const gin::role::RoomChipControlRes& table) {
    const auto type = static_cast<PlayMethodType>(table.gametype());
    mGameChipsControl[type] = std::make_shared<gin::role::RoomChipControlRes>(table);
    Post(eMsg::eRefGameChipsData, type);
    if (type != PlayMethodType::Play_13PRIX) return;
    const auto& rows = table.chipinfo();
    // A closed one has -1.
    tournamentActive = std::any_of(rows.begin(), rows.end(), [](auto& row) { return row.roombet() != -1; });
    Post(eMsg::eRefDailyPrixInfo);
}

float GameLobby::GetGemNum() const {
    return ChangeNumTwo(GetPlayer().gem());
}

float GameLobby::ChangeNumTwo(int64_t num) {
    return static_cast<float>(num / 10) / 100;
}

}  // namespace cr
