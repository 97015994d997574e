/*
 * Looks up texts by key in a Lua table of the current language and keeps the labels that show them
 * up to date. SetTxt notes a label and its key in mTxtDic; ChangeLanguageIns swaps the table and
 * rewrites the noted labels that still exist. LocalizeText and SignWord register their labels this
 * way and take them out when destroyed.
 */
#include "core/localization.h"

#include <charconv>

#include "core/local_proxy.h"
#include "core/lua_bind.h"
#include "core/system_setting.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/image.h"
#include "engine/template.h"
#include "engine/text.h"

namespace cr {

std::string Localization::GetStr(std::string_view key) {
    return CallLuaMethod<std::string>(Instance()->mLua, "GetStr", key, "val");
}

// One pass: braces inside an argument are not replaced in turn. "{0} of {2}" with the arguments
// "3" and "5" gives "3 of {2}".
std::string Localization::FormatText(std::string_view text, const std::vector<std::string>& arguments) {
    std::string out;
    for (size_t i = 0; i < text.size();) {
        size_t number = 0;
        const char *from = text.data() + i + 1, *last = text.data() + text.size();
        if (text[i] == '{' && from < last)
            if (auto end = std::from_chars(from, last, number);
                end.ec == std::errc() && end.ptr < last && *end.ptr == '}' && number < arguments.size()) {
                out += arguments[number];
                i = static_cast<size_t>(end.ptr - text.data()) + 1;
                continue;
            }
        out += text[i++];
    }
    return out;
}

bool Localization::ChangeLanguage(std::string_view name) {
    if (Instance()->ChangeLanguageIns(std::string(name))) {
        SystemSetting::Instance()->SetLanguage(name);
        return true;
    }
    // The toast's own text needs a table too, so this comes before GetStr.
    if (!Instance()->mLua) Instance()->ChangeLanguageIns("eng");  // a stored choice whose texts are gone
    TipsMessage::Open(GetStr("LGAGE_WARM0"), 5);
    return false;
}

bool Localization::ChangeLanguageIns(const std::string& name) {
    const std::string folder = "lua_table/language_" + name + "/", module = folder + "localization";
    // Tested before anything is dropped, so an unknown name leaves the current language as it is.
    if (!Engine::Get().GetAssets().Has(module + ".txt")) return false;
    LuaEnv& env = XLuaMgr::env();
    env.Forget(folder);
    if (!env.Require(module)) return false;
    mLua = env.GetGlobal("localization");
    // Over a copy, so that a SetText that adds or removes entries cannot upset the loop.
    for (auto& [text, key] : std::map(mTxtDic))
        if (text) text->SetText(GetStr(key));
    return true;
}

void Localization::SetTxt(Text* text, std::string_view key) {
    if (!text) return;
    auto* self = Instance();
    std::erase_if(self->mTxtDic, [](auto& e) { return !e.first; });
    self->mTxtDic[text] = key;
    // Before a language is loaded the key is just noted; ChangeLanguageIns shows the text later.
    if (self->mLua) text->SetText(GetStr(key));
}

void Localization::RemoveTxt(Text* text) {
    if (text && Exists()) Instance()->mTxtDic.erase(text);
}

void LocalizeText::OnCreate() {
    if (!localKey.empty()) Localization::SetTxt(Get<Text>(), localKey);
    LocalProxy::Post(this, "OnCreate", "LocalizeText");
}

void LocalizeText::OnDestroy() {
    Localization::RemoveTxt(Get<Text>());
    LocalProxy::Post(this, "OnDestroy", "LocalizeText");
}

void SignWord::OnLateUpdate() {
    auto* sign = GetNode()->GetParent()->Get<Image>();
    if (!sign || sign->GetSprite() == mShown) return;
    mShown = sign->GetSprite();
    // The key ends in what follows the last '_': "sign_winner" gives "SIGN_WINNER". Clearing bit
    // 0x20 makes capitals of ASCII letters, so that part of the name has to consist of letters.
    std::string key = "SIGN_";
    if (mShown)
        for (char c : std::string_view(mShown->name).substr(mShown->name.rfind('_') + 1)) key += c & ~0x20;
    Localization::SetTxt(Get<Text>(), key);
}

void SignWord::OnDestroy() {
    Localization::RemoveTxt(Get<Text>());
}

void RegisterLocalizeText() {
    RegisterWidget("sign_word", [](Node* n, const Props&) { n->GetOrAdd<SignWord>(); });
    RegisterWidget(
        "key", [](Node* n, const Props& p) { n->Add<LocalizeText>()->localKey = p.Text("key"); }, "key");
}

}  // namespace cr
