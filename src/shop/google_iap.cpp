/*
 * Talks to the phone's billing plugin and hands purchases to the game server. Each request names
 * the method that its answer shall call; answers come in as text through one receiver, and Receive
 * passes them on by that name. Init connects, and the first connection after it looks for
 * unfinished purchases and fetches prices. A purchase, new or found by a check, goes through
 * ConsumeToken to the server. A flag keeps a second payment from starting before the first is
 * answered.
 */
#include "shop/google_iap.h"

#include "boot/platform_bridges.h"
#include "contracts/role_shop.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "engine/log.h"
#include "lobby/game_lobby.h"
#include "shop/purchase_mgr.h"

namespace cr {
namespace {

// These names go out with the requests and come back with the answers, so their spelling has to
// stay the same in both directions.
constexpr const char *kReceiver = "vodi.GoogleIAP", *mConnectMethod = "ConnectMothod",
                     *mGetGoodsMethod = "GetGoodsMethod", *mConsumeMethod = "ConsumeMethod",
                     *mSelfCheckMethod = "SelfCheckMethod", *mBuyMethod = "BuyMethod";
constexpr const char* kAlreadyOwned = "7";

// The rest of the text after the 0 is the answer's content.
bool IsSuccess(const std::string& text) {
    return text.starts_with('0');
}

/// Words that stand between the separators.
std::vector<std::string> Split(std::string_view text) {
    // Empty words are kept: a text that ends with a separator gives an empty last word, and an
    // empty text gives one empty word.
    const std::string_view by = PurchaseMgr::SPLIT;
    std::vector<std::string> words;
    for (size_t end; (end = text.find(by)) != text.npos; text.remove_prefix(end + by.size()))
        words.emplace_back(text.substr(0, end));
    words.emplace_back(text);
    return words;
}

}  // namespace

void GoogleIAP::OnCreate() {
    // The receiver is a global registration and may be called when this component is gone, hence
    // the Ref.
    Android2UnityMessage::AddReceiver(kReceiver,
                                      [self = Ref(this)](const std::string& method, const std::string& text) {
                                          if (self) self->Receive(method, text);
                                      });
    jOb = IPlugins::Get().New("com.velto.googleiap3.GoogleIAP3");
    mGoodsContent = PurchaseMgr::Instance()->GetGoodsContent(false);
}

void GoogleIAP::Receive(const std::string& method, const std::string& text) {
    static const std::map<std::string, void (GoogleIAP::*)(const std::string&)> kMethods{
        {mConnectMethod, &GoogleIAP::ConnectMothod},
        {mGetGoodsMethod, &GoogleIAP::GetGoodsMethod},
        {mConsumeMethod, &GoogleIAP::ConsumeMethod},
        {mSelfCheckMethod, &GoogleIAP::SelfCheckMethod},
        {mBuyMethod, &GoogleIAP::BuyMethod}};
    const auto answer = kMethods.find(method);
    if (answer == kMethods.end()) return LogError("the phone's store calls {}, which is not there", method);
    (this->*answer->second)(text);
}

// --- What the phone's store is asked

void GoogleIAP::Init() {
    jOb->Call("Init", {PurchaseMgr::SPLIT, kReceiver, mBuyMethod});
    // Set at each log-in, so that the next successful connection checks once; later reconnections
    // don't repeat it.
    mMustCheck = true;
    // A payment whose answer never came must not block buying after a new log-in.
    mIsBuying = false;
    Connect();
}

void GoogleIAP::Connect() {
    // Drops a retry that is still waiting, so that one attempt isn't followed by another from an
    // old timer.
    mRetry.Kill();
    jOb->Call("Connect", {mConnectMethod});
}

void GoogleIAP::GetGoods() {
    jOb->Call("GetGoods", {mGoodsContent, mGetGoodsMethod});
}

void GoogleIAP::Consume(const std::string& purchaseToken) {
    jOb->Call("Consume", {purchaseToken, mConsumeMethod});
}

void GoogleIAP::SelfCheck() {
    jOb->Call("CheckConsume", {mSelfCheckMethod});
}

void GoogleIAP::Buy(const std::string& accountId, const std::string& goodsId) {
    // The flag is cleared by any answer to BuyMethod and by Init.
    if (std::exchange(mIsBuying, true)) return;  // two taps before the server's answer bring two tokens
    jOb->Call("Buy", {accountId, goodsId});
}

// --- What it answers

void GoogleIAP::ConnectMothod(const std::string& text) {
    constexpr int kLongestWait = 20;  // seconds
    if (text != "0") {
        LogWarning("google iap 连接失败");
        // Failures in a row wait 1, 2, 3 and up to 20 seconds; a success starts the count again.
        mConnectFailTime_ = std::min(kLongestWait, mConnectFailTime_ + 1);
        mRetry.Kill();
        // Bound to the node, so the timer doesn't outlive this object.
        mRetry = After(static_cast<float>(mConnectFailTime_), {this, &GoogleIAP::Connect}).SetOwner(GetNode());
        return;
    }
    mConnectFailTime_ = 0;
    // The last run, or the last link, may have ended between the payment and the credit.
    if (!std::exchange(mMustCheck, false)) return;
    SelfCheck();
    GetGoods();  // known before a page shows them
}

void GoogleIAP::GetGoodsMethod(const std::string& text) {
    if (!IsSuccess(text)) {
        LogError("get goods detail fail:{}", text);
        // Listeners still get a message, with the default prices in place of the store's.
        return Tell(eMsg::eFreshStore, &PurchaseMgr::Instance()->mDefaultPrice());
    }
    LogInfo("{}", text);
    const auto words = Split(std::string_view(text).substr(1));
    PurchaseMgr::Prices prices;
    // Reads pairs of name and price and stops at an empty name or a name without a price. A
    // repeated name keeps its first price.
    for (size_t i = 0; i + 1 < words.size() && !words[i].empty(); i += 2) prices.emplace(words[i], words[i + 1]);
    PurchaseMgr::Instance()->Learn(prices);
    // The list is local: whoever hears this has to copy what it wants to keep. Learn comes first,
    // so the defaults are already up to date.
    Tell(eMsg::eFreshStore, &prices);
}

void GoogleIAP::BuyMethod(const std::string& text) {
    // Cleared before the text is looked at, so a failure frees the way as well.
    mIsBuying = false;
    if (IsSuccess(text)) {
        // Told only if the claim was sent; a purchase without a link to the server is not reported
        // as charged.
        if (ConsumeToken(text.substr(1))) Tell(eMsg::eChargeSuc);
        return;
    }
    LogError("buy gold fail:{}", text);
    if (text != kAlreadyOwned) return;
    TipsMessage::Open(Localization::GetStr("BUY_L_23"), 5);
    SelfCheck();  // else it would stand in the way until the store is opened anew
}

void GoogleIAP::SelfCheckMethod(const std::string& text) {
    if (!IsSuccess(text)) return LogError("self check fail :{}", text);
    // The result is ignored on purpose: a purchase found later is claimed without news of a
    // charge.
    ConsumeToken(text.substr(1));
}

void GoogleIAP::ConsumeMethod(const std::string& text) {
    if (!IsSuccess(text)) LogError("consume fail : {}", text);
}

/// Hands a purchase to the server; false: it never left. Who reads what a purchase says can claim it: it is not logged.
bool GoogleIAP::ConsumeToken(const std::string& purchase) {
    if (!GameLobby::Exists()) return false;  // the next log-in checks
    const std::string_view by = PurchaseMgr::SPLIT;
    const size_t end = purchase.rfind(by);  // the words before it are the store's, and may hold anything
    if (end == purchase.npos) {
        LogError("the phone's store tells of a purchase without its token");
        return false;
    }
    auto* lobby = GameLobby::Instance();
    // The purchase isn't kept here. After three seconds the phone's store is asked again and
    // reports it anew; killing the old timer leaves one check even if several purchases fail
    // together.
    if (!lobby->HasLink()) {
        constexpr float kSoon = 3;
        mRecheck.Kill();
        mRecheck = After(kSoon, [this] {
                       if (GameLobby::Exists()) SelfCheck();
                   }).SetOwner(GetNode());
        return false;
    }
    gin::role::GameRecharge claim;
    // For {"note":"aX-Xb"}X-Xsecret the token is secret, and all before the last separator goes
    // along unchanged as the result.
    claim.set_token(purchase.substr(end + by.size()));
    claim.set_resultjson(purchase.substr(0, end));
    LogInfo("send consume");
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_RECHARGE_TOKEN, claim);
    return true;
}

}  // namespace cr
