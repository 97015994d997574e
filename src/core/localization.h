#pragma once
#include <fmt/core.h>

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/lua_env.h"
#include "core/singleton.h"
#include "engine/graphic.h"

namespace cr {

class Text;

/// The names are those of the language tables.
enum class LangueType { chn, eng, hin, guj, mar, ban, urd };

/// Every text that the player reads, by key, in the language of the moment.
class Localization : public Singleton<Localization> {
public:
    static std::string GetStr(std::string_view key);  ///< empty before a language is loaded
    /// With {0}, {1} … replaced. Texts and arguments come from elsewhere: a place without an argument stays.
    template <class... A>
    static std::string Format(std::string_view key, const A&... a) {
        return FormatText(GetStr(key), {fmt::format("{}", a)...});
    }
    static std::string FormatText(std::string_view text, const std::vector<std::string>& arguments);

    /// Also stored as the player's choice. A language without a table shows a toast and changes nothing.
    static bool ChangeLanguage(std::string_view name);
    /// The text follows the language from now on.
    static void SetTxt(Text* text, std::string_view key);
    static void RemoveTxt(Text* text);

    void ReleaseIns() override {}

private:
    friend Singleton;
    Localization() = default;
    bool ChangeLanguageIns(const std::string& name);

    std::map<Ref<Text>, std::string> mTxtDic;
    LuaRef mLua;
};

/// Beside a text: shows the text of its key. In templates: key = "SHARED_1".
class LocalizeText : public Component {
public:
    std::string localKey;
    void OnCreate() override;
    void OnDestroy() override;
};

/// On a text over a sign's picture ("…/sign_winner"): says in the player's language what the picture stands for.
class SignWord : public Component {
public:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    SpritePtr mShown;
};

/// Registers the template widgets of this room's services.
void RegisterLocalizeText();

}  // namespace cr
