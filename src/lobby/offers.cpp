/*
 * Handles the server's messages about purchases, special offers and private table time, and keeps
 * in Offers what the lobby shows of them. A purchase runs from the token, which goes to the shop
 * hook, to the recharge result, which is announced and then consumed by its order id. Offers
 * stores ends rather than remaining times, so the time left is worked out anew on each call.
 */
#include "lobby/offers.h"

#include <algorithm>
#include <charconv>

#include "boot/platform_bridges.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "lobby/count_down.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/private_table_purchase.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

// --- Purchases

void GameSeverBackToken(GameLobby&, gin::role::ResultBuyToken& answer) {
    RoomHooks::Get().shop.buy(answer.token(), answer.produceid());
}

/// The number in "gold_7" or "diamond_7"; without one the purchase is none of ours.
bool IsGoods(std::string_view product) {
    // The kind is cut off and the whole rest must be a number: "gold_7" leaves "7" and passes,
    // "gold_7x" stops at the "x" and fails, and "gold_" leaves nothing to parse.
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
    gold ? Tell(eMsg::eFreshStoreWhenRechargeGold, charge.amount())
         : Tell(eMsg::eFreshStoreWhenRechargeGem, charge.amount());
}

void ChargeCallBack(GameLobby&, const S2CMsgData& data) {
    if (data.errorCode) return GlobalGameUtil::PrintMsgError(static_cast<int>(data.ms), data.errorCode);
    // Told for every answer without an error code, before its result is known; the credited amount
    // is announced by ShowCredit.
    Tell(eMsg::eBuyGoldSuc);
    gin::role::ResultRecharge charge;
    if (!data.Read(charge)) return LogError("the answer to a purchase is damaged");
    LogInfo("get consume::::::::::{}", charge.orderid());
    enum { eCredited, eKnown, eCreditedSilently };
    const int result = charge.result();
    // An unknown result returns before consume, so the order is not marked as dealt with.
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
    // A known purchase is consumed but neither shown nor reported again. One credited silently is
    // reported and consumed, only without a tip.
    if (result != eKnown) KochavaMgr::Instance()->SendPrice(charge);
    RoomHooks::Get().shop.consume(charge.orderid());
}

// --- Offers

void OpenSpecial(GameLobby&, gin::role::NotifySpecialOffer& push) {
    // During a game the push is dropped whole, so neither the mask nor the stored offer changes.
    if (GameLobby::InGame()) return;
    Offers::Get().SetMasked(eSkipDetail::SpecialSale, !push.opened());
    // When an offer closes, its old data stays behind the mask, and SpecialOfferLeft gives 0 for
    // it.
    if (push.opened()) {
        // The end is read first, since the next line moves the message away.
        Offers::Get().mSpecialOfferEnd = MomentIn(push.endtime());
        Offers::Get().SpecialOffer = std::make_shared<gin::role::NotifySpecialOffer>(std::move(push));
    }
    RoomHooks::Get().shop.offered();
}

void ResponseByPrivateTime(GameLobby& lobby, gin::role::BuyPrivateRoomTimeRet& answer) {
    // Any result but zero is a failure, and the server's own words explain it.
    if (answer.result()) return TipsMessage::Open(answer.msg());
    // The cast keeps the low 32 bits; PrivateRoomTime reckons with that.
    lobby.GetPlayer().set_room_time(static_cast<int32_t>(answer.endtime()));
    TipsMessage::Open(Localization::GetStr("TIME_BOUGHT"));
    auto* views = UIManager::Instance();
    views->CloseView("privateTablePurchase_view");
    innerPrivatePurchase_view::Close();
    if (lobby.mIsInLobby) views->OpenView("PlayInfo_view", {PlayMethodType::Play_Private});
}

void ReceiveMailExclusiveData(GameLobby&, gin::role::RetSpecial& push) {
    // The push replaces the list, so an empty one clears it.
    Offers::Get().exclusiveItemsList.clear();
    for (auto& offer : *push.mutable_data())
        Offers::Get().exclusiveItemsList.push_back(std::make_shared<gin::role::SpecialInfo>(std::move(offer)));
    Tell(eMsg::eRefreshLobbyMailFunctionRedPoint);
}

}  // namespace

void AddOfferHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROLE_RESULT_BUY_TOKEN, GameSeverBackToken);
    h.On(eMsgId::CMD_S2C_ROLE_RECHARGE_RESULT, ChargeCallBack);
    h.On(eMsgId::CMD_S2C_ROLE_SPECIAL_OFFER, OpenSpecial);
    h.On(eMsgId::CMD_S2C_ROLE_BUY_PRIVATE_ROOM_TIME, ResponseByPrivateTime);
    h.On(eMsgId::CMD_S2C_ROLE_RET_SPECIAL, ReceiveMailExclusiveData);
}

void Offers::SetMasked(eSkipDetail offer, bool masked) {
    // Removed first in either case, so masking an offer twice still leaves a single entry.
    std::erase(mMaskSkipDetails, offer);
    if (masked) mMaskSkipDetails.push_back(offer);
}

int64_t Offers::SpecialOfferLeft() const {
    const bool isOpen = SpecialOffer && !std::ranges::count(mMaskSkipDetails, eSkipDetail::SpecialSale);
    return isOpen ? SecondsUntil(mSpecialOfferEnd) : 0;
}

int64_t Offers::PrivateRoomTime() const {
    const int32_t end = GameLobby::Instance()->GetPlayer().room_time();
    // Zero means that no time was bought. It cannot go through the subtraction, which would wrap
    // to a positive rest once the clock has passed 2147483648.
    if (!end) return 0;
    // The end is 32 bits wide on its way here; near the present, the rest is known.
    const auto left =
        static_cast<int32_t>(static_cast<uint32_t>(end) - static_cast<uint32_t>(GameLobby::Instance()->ServerTime()));
    // Unsigned subtraction survives the wrap: an end of 4294967396 arrives as 100, and at
    // 4294967246 the difference is 150 seconds. An end that has passed gives a negative number and
    // thus 0.
    return std::max(left, 0);
}

}  // namespace cr
