/*
 * Declares the game's side of the phone: tools such as clipboard and toasts, answers from the
 * phone, sales reports, push messages and analytics. Most calls go by method name through plugin
 * pointers that Init fetches, so a method renamed here or there is noticed only when it is called.
 * The singletons keep those pointers, and a plugin source set later does not reach them.
 */
#pragma once
#include <string>
#include <string_view>

#include "boot/plugins.h"
#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "engine/delegate.h"

namespace gin::role {
// Declared here so that users of this header need not include the generated message code.
class ResultRecharge;
}

namespace cr {

/// What the phone does for us.
class AndroidUtil : public Singleton<AndroidUtil> {
public:
    // Clipboard and app starts go to the object in mNewObj, the other calls to the class in mJs_.
    // Both are null until Init has run.
    void OpenApp(const std::string& pkgNmae) { mNewObj->Call("DoActiveApp", {pkgNmae}); }
    void CopyStr(const std::string& str) { mNewObj->Call("onCopyStr", {str}); }
    std::string PasteStr() { return mNewObj->CallText("onPasteStr"); }
    std::string AndroidGetContry() { return mJs_->CallText("GetCountry"); }
    void ShowToast(const std::string& info) { mJs_->Call("ShowToast", {info}); }
    // True only for the integer 1; an empty value or another type compares unequal and counts as
    // no.
    bool HasWhatsApp() { return mJs_->Call("HasWhatsApp", {"com.whatsapp"}) == PluginValue(int64_t{1}); }
    void InviteWhatsApp(const std::string& ms) { mJs_->Call("WhatsApp", {ms}); }
    void Invite(const std::string& ms) { mJs_->Call("Invite", {ms}); }

    void Init() override;

private:
    friend Singleton;
    AndroidUtil() = default;
    PluginPtr mJs_, mNewObj;
};

enum class AppFlag { facebook, whatsapp };

struct SDKUtil {
    // Maps the flag to a package name and leaves the start to AndroidUtil.
    static void OpenApp(AppFlag flag);
    static void CopyStrShearPlate(const std::string& str) { AndroidUtil::Instance()->CopyStr(str); }
    static std::string GetTextFromClipboard() { return AndroidUtil::Instance()->PasteStr(); }
};

/// The phone answers to this object's methods, by their names.
class Android2UnityMessage : public MonoSingleton<Android2UnityMessage> {
public:
    // The phone is given this name when a log-in starts and sends it back with the answer, so both
    // ends must use the same text.
    static std::string Receiver() { return "vodi.Android2UnityMessage"; }
    static void Receive(const std::string& receiver, const std::string& method,
                        const std::string& text);  ///< any thread
    /// More objects that the phone answers to, such as those of the rooms above; one of each name.
    using Answer = Delegate<void(const std::string& method, const std::string& text)>;
    // A later answer under the same name replaces the earlier one.
    static void AddReceiver(const std::string& receiver, Answer answer);

    void GoogleLogin(const std::string& login);
    void ReleaseIns() override {}
};

/// Tells the advertisers' service what was sold.
class KochavaMgr : public Singleton<KochavaMgr> {
public:
    void SendMsg(const std::string& msgid, const std::string& ms) { js->Call("SendMsg", {msgid, ms}); }
    // The price is in whole units with a fraction, such as 4.99, not in hundredths.
    void SendPriceMsg(const std::string& priName, float price);
    // Reports gold and diamonds; other types, and products without a row in the tables, are not
    // reported.
    void SendPrice(const gin::role::ResultRecharge& charge);

    void Init() override;
    void ReleaseIns() override {}

private:
    friend Singleton;
    KochavaMgr() = default;
    PluginPtr js;
};

/// Push messages: the lobby must know the phone's token, after each log-in and whenever it changes.
class FirebaseMessage : public Singleton<FirebaseMessage>, public IMsg {
public:
    // Key of the token in the store, where it outlasts the program.
    static constexpr const char* FIREBASETOKEN = "FIREBASETOKEN";

    void OnTokenReceived(std::string token);
    void MessageReceived(std::string_view sender);
    std::string GetSavedToken() const;
    // Does nothing until a log-in has been accepted and a token is known, so it may be called at
    // any time.
    void SendToken();

    void Init() override;
    void ReleaseIns() override {}
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    friend Singleton;
    FirebaseMessage() = default;
    // The token received in this run; the stored one may come from an earlier run.
    std::string mToken;
    bool mCanSend = false;  ///< a log-in has been accepted
};

struct FirebaseAnalytics {
    static constexpr const char *COMPLE13TUTORIAL = "complete13tutorial", *COMPLE10TUTORIAL = "complete10tutorial",
                                *CLICK13PLAYNOW = "click13playnow", *CLICK10PLAYNOW = "click10playnow",
                                *CLICKINVITE = "click_invite", *CLICKADWATCH = "click_ad_watch",
                                *CLICKPRIVATECONFIRM = "click_private_confirm";
    static void LogEvent(const std::string& name);
};

}  // namespace cr
