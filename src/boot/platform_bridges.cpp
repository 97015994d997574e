/*
 * Carries calls from the game to the phone's plugins and the phone's answers back to the game. The
 * singletons fetch their plugin objects in Init and call methods on them by name; answers enter
 * through Android2UnityMessage::Receive, which takes them to the game thread before anyone sees
 * them. Sales are looked up in the price tables and reported, and the push token is kept in the
 * store and sent to the lobby once a log-in has been accepted.
 */
#include "boot/platform_bridges.h"

#include <charconv>

#include "boot/i_lobby.h"
#include "boot/phone_services.h"
#include "boot/res_util.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/store.h"

namespace cr {

bool PhoneServices::Need() {
    if (!sAreHere) TipsMessage::Open(Localization::GetStr("NOT_AVAILABLE"), 3);
    return sAreHere;
}

void AndroidUtil::Init() {
    mJs_ = IPlugins::Get().GetClass("com.velto.androidutil.Util");
    const PluginPtr tools = IPlugins::Get().GetClass("com.tolbrem.rummytool.unityHelp");
    const PluginValue made = tools->Call("GetInstance", {"unityHelp"});
    // Should GetInstance return something other than an object, the class itself takes its place,
    // so later calls still have a target.
    auto* object = std::get_if<PluginPtr>(&made);
    if (!object) LogError("the phone's tool object is missing");
    mNewObj = object ? *object : tools;
}

void SDKUtil::OpenApp(AppFlag flag) {
    // A flag that is neither of the two gives an empty package name.
    AndroidUtil::Instance()->OpenApp(flag == AppFlag::whatsapp   ? "com.whatsapp"
                                     : flag == AppFlag::facebook ? "com.facebook.katana"
                                                                 : "");
}

static std::map<std::string, Android2UnityMessage::Answer>& Receivers() {
    // Made at the first call, so receivers can be added even while other globals are still being
    // set up.
    static std::map<std::string, Android2UnityMessage::Answer> all;
    return all;
}

void Android2UnityMessage::AddReceiver(const std::string& receiver, Answer answer) {
    Receivers()[receiver] = std::move(answer);
}

void Android2UnityMessage::Receive(const std::string& receiver, const std::string& method, const std::string& text) {
    // The texts are captured as copies, because the caller's strings may be gone when the game
    // thread gets here.
    RunOnGameThread([=] {
        if (receiver == Receiver() && method == "GoogleLogin") return Instance()->GoogleLogin(text);
        if (const auto other = Receivers().find(receiver); other != Receivers().end())
            return Answer(other->second)(method, text);  // it may be replaced meanwhile
        LogError("the phone calls {}.{}, which is not there", receiver, method);
    });
}

void Android2UnityMessage::GoogleLogin(const std::string& login) {
    Tell(eMsg::eGoogleLogin, login);
}

// --- Sales

void KochavaMgr::Init() {
    js = IPlugins::Get().GetClass("com.velto.kochava.kochavaPlugin");
    js->Call("Init", {BootSettings::Get().mAttributionId});
}

void KochavaMgr::SendPriceMsg(const std::string& priName, float price) {
    LogInfo("call kochava method{}", price);
    js->Call("SendPriceMsg", {priName, static_cast<double>(price)});
}

void KochavaMgr::SendPrice(const gin::role::ResultRecharge& charge) {
    const std::string &id = charge.product_id(), &type = charge.product_type();
    LogInfo("product_id:{}", id);
    std::string number = id;
    // "gold_3" becomes "3". Both words are cut wherever they stand, whatever the type says.
    for (std::string_view word : {"gold_", "diamond_"})
        for (size_t at; (at = number.find(word)) != number.npos;) number.erase(at, word.size());
    int row = 0;
    auto [end, fault] = std::from_chars(number.data(), number.data() + number.size(), row);
    // The number must fill the rest of the text: "gold_3x" stops at the "x" and is refused, as is
    // an empty id.
    if (fault != std::errc() || end != number.data() + number.size()) return LogError("id转换失败：{}:{}", id, type);
    if (type != "gold" && type != "diamond") return;
    // "diamond_2" becomes row 101.
    if (type == "diamond") row += 99;  // its table begins at 100
    const auto* tables = XLuaMgr::Instance();
    const auto& goods = type == "gold" ? tables->buy_gold : tables->buying_diamonds;
    if (!goods.ContainKey_int(row)) return LogError("no price is known of {}", id);
    // Tables hold hundredths: 499 is reported as 4.99.
    const float price = goods.GetFloat(row, "price_id") * 0.01f;
    LogInfo("save the price {}:{}", type, price);
    SendPriceMsg("CHARGEMONEY", price);
}

// --- Push messages

void FirebaseMessage::Init() {
    if (!PhoneServices::sAreHere) return;
    // Registered before the token is asked for, so that no log-in is missed while the phone is
    // still answering.
    MsgMgr::Instance()->Regist(eMsg::eLoginSuc, this);
    Platform::Get().device->GetPushToken([](std::string token) {
        if (token.empty()) return LogError("firebase dependencies is wrong:no token");
        Instance()->OnTokenReceived(std::move(token));
    });
}

void FirebaseMessage::OnTokenReceived(std::string token) {
    mToken = std::move(token);
    // Stored before SendToken, which sends nothing while the store has no token.
    Engine::Get().GetStore().SetText(FIREBASETOKEN, mToken);
    LogInfo("a push token arrived");
    SendToken();
}

void FirebaseMessage::MessageReceived(std::string_view sender) {
    LogInfo("firebase meg:{}", sender);
}

std::string FirebaseMessage::GetSavedToken() const {
    return Engine::Get().GetStore().GetText(FIREBASETOKEN);
}

void FirebaseMessage::SendToken() {
    // Token and log-in may come in either order; whichever comes second gets past this line.
    if (!mCanSend || mToken.empty() || GetSavedToken().empty()) return;
    LogWarning("send firebase token!");
    gin::role::GetRoleToken message;
    message.set_token(mToken);
    ILobby::Get().SendNetMsg(eMsgId::CMD_C2S_ROLE_TOKEN, message);
}

bool FirebaseMessage::HandleMsg(int, eMsg, const Extra&) {
    // The id needs no check, since eLoginSuc is the one message registered for.
    mCanSend = true;
    SendToken();
    return false;
}

void FirebaseAnalytics::LogEvent(const std::string& name) {
    Platform::Get().device->LogEvent(name);
}

}  // namespace cr
