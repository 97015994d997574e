#include <gtest/gtest.h>

#include <regex>

#include "core/audio_mgr.h"
#include "core/filter_helper.h"
#include "core/localization.h"
#include "core/lua_bind.h"
#include "core/shared_widgets.h"
#include "core/system_setting.h"
#include "core/widget_test.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/store.h"
#include "engine/test_device.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {
namespace {

/// The services that outlive log-out would carry one test's state into the next.
void EndServices() {
    Localization::StaticRelease();
    XLuaMgr::StaticRelease();
    SystemSetting::StaticRelease();
}

class Config : public WidgetTest {
protected:
    explicit Config(EngineConfig c = {}) : WidgetTest(std::move(c)) {}
    ~Config() override { EndServices(); }

    Text* Label(std::string_view name = "label") { return Node::CreateRect(name, canvas)->Add<Text>(); }
};

// --- Settings

TEST_F(Config, SwitchesAreOnUntilThePlayerTurnsThemOff) {
    auto* s = SystemSetting::Instance();
    using Get = bool (SystemSetting::*)() const;
    const std::pair<const char*, Get> switches[] = {
        {"sound", &SystemSetting::Sound},
        {"vibration", &SystemSetting::Vibration},
        {"music", &SystemSetting::Music},
        {"notifications", &SystemSetting::Notifications},
        {"friendsRequest", &SystemSetting::FriendsRequest},
        {"challengeRequest", &SystemSetting::ChallengeRequest},
        {"anti", &SystemSetting::Anti},
    };
    for (auto& [key, get] : switches) {
        EXPECT_TRUE((s->*get)()) << key;
        s->SetValue(key, false);
        EXPECT_FALSE((s->*get)()) << key;
        EXPECT_EQ(engine->GetStore().GetInt(key, 7), 0) << key;
    }
    s->SetValue("colour", false);
    EXPECT_FALSE(engine->GetStore().Has("colour"));
    SystemSetting::StaticRelease();
    for (auto& [key, get] : switches) EXPECT_FALSE((SystemSetting::Instance()->*get)()) << key;
}

TEST_F(Config, TheFirstLanguageIsThatOfThePhoneOrEnglish) {
    const std::pair<const char*, const char*> cases[] = {{"zh", "chn"}, {"en", "eng"}, {"hi", "hin"},
                                                         {"gu", "guj"}, {"mr", "mar"}, {"bn", "ban"},
                                                         {"ur", "urd"}, {"fr", "eng"}, {"", "eng"}};
    for (auto& [phone, language] : cases) {
        TestDevice device;
        device.language = phone;
        engine->GetStore().Delete("LANGUAGE");
        EXPECT_EQ(SystemSetting::Instance()->Language(), language) << phone;
        EXPECT_EQ(engine->GetStore().GetText("LANGUAGE"), language) << phone;
        EXPECT_TRUE(Localization::ChangeLanguage(language));
        EXPECT_FALSE(Localization::GetStr("QUIT_GAME_02").empty()) << phone;
    }
}

// --- Texts

TEST_F(Config, TextsFollowTheLanguage) {
    Text *early = Label(), *late = Label(), *gone = Label();
    early->SetText("template");
    Localization::SetTxt(early, "SHARED_9");
    Localization::SetTxt(gone, "SHARED_9");
    EXPECT_EQ(early->GetText(), "template");
    EXPECT_EQ(Localization::GetStr("SHARED_9"), "");

    ASSERT_TRUE(Localization::ChangeLanguage("eng"));
    EXPECT_EQ(early->GetText(), "Yes");
    Localization::SetTxt(late, "SHARED_10");
    EXPECT_EQ(late->GetText(), "No");
    gone->GetNode()->Destroy();
    Localization::RemoveTxt(late);

    ASSERT_TRUE(Localization::ChangeLanguage("urd"));
    EXPECT_EQ(early->GetText(), "ہاں");
    EXPECT_EQ(late->GetText(), "No");
    EXPECT_EQ(SystemSetting::Instance()->Language(), "urd");
    SingleBase::ReleaseAll();
    EXPECT_EQ(Localization::GetStr("SHARED_9"), "ہاں") << "log-out keeps the language";
}

TEST_F(Config, ALanguageWithoutTextsChangesNothing) {
    LogLines log;
    EXPECT_FALSE(Localization::ChangeLanguage("fra"));
    EXPECT_EQ(Localization::GetStr("SHARED_9"), "Yes") << "some texts are better than none";
    Localization::ChangeLanguage("eng");
    for (const char* name : {"fra", "", "../language_hin", "hin/localization';os=1--", "hin'] = nil; hacked = 1 --"}) {
        EXPECT_FALSE(Localization::ChangeLanguage(name)) << name;
        EXPECT_EQ(Localization::GetStr("SHARED_9"), "Yes");
        EXPECT_EQ(SystemSetting::Instance()->Language(), "eng");
    }
}

TEST_F(Config, TextsTakeTheirArguments) {
    Localization::ChangeLanguage("eng");
    EXPECT_EQ(Localization::Format("TEXAS_SHOW_9", 5, "10"), "Blinds 5/10");
    EXPECT_EQ(Localization::FormatText("{1}{0}{2}{}{x}{", {"a", "{0}"}), "{0}a{2}{}{x}{");
    EXPECT_EQ(Localization::GetStr("SERVER_ERROR_129"), Localization::GetStr("SERVER_ERROR_1"));
    EXPECT_EQ(Localization::GetStr("SERVER_ERROR_9999"), "Something went wrong. Please try again. (9999)");
    EXPECT_EQ(Localization::GetStr("NOBODY_KNOWS"), "NOBODY_KNOWS");
}

TEST_F(Config, TemplatesShowTextsByKey) {
    RegisterEngineWidgets();
    RegisterLocalizeText();
    Localization::ChangeLanguage("eng");
    TemporaryFolder folder;
    folder.Write("prefab/ui/ask.lua", R"(return node{ "ask", node{ "yes_txt", text = "?", key = "SHARED_9" } })");
    Assets assets(folder.GetPath());
    Node* view = assets.Make("prefab/ui/ask", canvas);
    ASSERT_TRUE(view);
    Text* yes = view->Find<Text>("yes_txt");
    EXPECT_EQ(yes->GetText(), "Yes");
    Localization::ChangeLanguage("hin");
    EXPECT_EQ(yes->GetText(), "हाँ");
    view->Destroy();
    Frame();
    EXPECT_TRUE(Localization::ChangeLanguage("eng"));
}

/// Every language has the same texts, with the same places for arguments.
TEST_F(Config, LanguagesAgree) {
    XLuaMgr::env();
    lua_State* l = XLuaMgr::env().Get();
    ASSERT_TRUE(RunScript(l, R"(
        local function places(text)
            local all = {}
            for n in text:gmatch "{(%d+)}" do all[#all + 1] = n end
            table.sort(all)
            return table.concat(all, ",")
        end
        local faults = {}
        local english = require "lua_table/language_eng/localization"
        for _, name in ipairs{ "chn", "hin", "guj", "mar", "ban", "urd" } do
            local words = require("lua_table/language_" .. name .. "/localization")
            local function fault(key, what) faults[#faults + 1] = name .. " " .. key .. " " .. what end
            for key, text in pairs(words) do
                if not english[key] then fault(key, "is not English")
                elseif places(text) ~= places(english[key]) then fault(key, "has other places")
                elseif text == english[key] and text:find "%a%a" then fault(key, "is not translated")
                elseif text:find "^[{%a].*[\216-\219]" then fault(key, "turns around after a Latin name") end
            end
            for key in pairs(english) do
                if not words[key] then fault(key, "is missing") end
            end
        end
        return table.concat(faults, "\n")
    )",
                          "languages", 1));
    EXPECT_STREQ(lua_tostring(l, -1), "");
    lua_pop(l, 1);
}

/// What templates and tables name. A key without a text shows itself.
TEST_F(Config, EveryKeyHasAText) {
    Localization::ChangeLanguage("eng");
    std::vector<std::string> keys;
    Assets& assets = engine->GetAssets();
    const std::regex named(R"re(\b(?:title_|hint_)?key = "([^"]+)")re");
    for (auto& file : assets.List("prefab")) {
        const std::string text = assets.GetBytes(file).value_or("");
        for (std::sregex_iterator i(text.begin(), text.end(), named), end; i != end; ++i) keys.push_back((*i)[1]);
    }
    auto* x = XLuaMgr::Instance();
    const std::pair<const lua_table_interface*, const char*> fields[] = {
        {&x->phrase_chat, "value"},    {&x->item, "language_id"}, {&x->buyPrivateChat, "language_id"},
        {&x->spin_condition, "chars"}, {&x->all_active, "title"}, {&x->all_active, "content"}};
    for (auto& [table, field] : fields)
        for (int id : table->GetKeys()) keys.push_back(table->GetStr(id, field));
    EXPECT_GT(keys.size(), 40u);
    for (auto& key : keys) EXPECT_NE(Localization::GetStr(key), key);
}

TEST_F(Config, ForbiddenWordsAreMasked) {
    TemporaryFolder folder;
    auto* f = FilterHelper::Instance();
    EXPECT_EQ(f->Filter("What a BullShit, really"), "What a ********, really");

    Assets* assets = &engine->GetAssets();
    ASSERT_TRUE(assets->Has(f->dictionaryPath));
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"shit", "****"},
        {"SHITake shi", "****ake shi"},
        {"shishit", "shi****"},
        {"سلام shit ہاں", "سلام **** ہاں"},
    };
    for (auto& [text, masked] : cases) EXPECT_EQ(f->Filter(text), masked);
    EXPECT_EQ(FilterHelper::FilterNegativeLetter("a~\té漢\x7f"), "a~####");
}

// --- Configuration tables

TEST_F(Config, EveryTableAnswers) {
    LogLines log;
    auto* x = XLuaMgr::Instance();
    for (auto* t : {&x->sevendays_reward,
                    &x->buying_diamonds,
                    &x->buy_gold,
                    &x->sound_effects,
                    &x->phrase_chat,
                    &x->lvup_reward,
                    &x->item,
                    &x->emoji,
                    &x->animation_emoji,
                    &x->spin_condition,
                    &x->spin_reward,
                    &x->activity_open,
                    &x->detail,
                    &x->buyPrivateChat,
                    &x->online_reward,
                    &x->exchange_gold,
                    &x->exchange_gem,
                    &x->special_offer,
                    &x->season,
                    &x->prix,
                    &x->details_gold,
                    &x->details_gems,
                    &x->area,
                    &x->all_active,
                    &x->language_country,
                    &x->server_ip,
                    &x->season_rank_award,
                    &x->send_gems})
        EXPECT_GT(t->GetLength(), 0);
    EXPECT_TRUE(x->ads_interface);
    EXPECT_EQ(x->buying_diamonds.GetKeys(), (std::vector{100, 101, 102, 103, 104, 105}));
    EXPECT_EQ(x->buy_gold.GetStr(2, "purchase_tiers"), "gold_2");
    EXPECT_FLOAT_EQ(x->animation_emoji.GetFloat(1, "play_time"), 0.8f);
    EXPECT_EQ(x->animation_emoji.GetInt(1, "play_time"), 0);
    EXPECT_FALSE(x->item.ContainKey_int(77));
    EXPECT_EQ(x->item.GetInt(77, "time"), 0);
    EXPECT_EQ(x->item.GetStr(1, "colour"), "");
    EXPECT_TRUE(x->country_server.ContainKey_str("IN"));
    EXPECT_EQ(x->mViewEffect.GetAudioInt("nothing"), -1);
    EXPECT_GT(x->mViewEffect.GetFloat(" ginkikeInter"), 0);
    EXPECT_FLOAT_EQ(x->mViewEffect.GetVector3("throwCardBlinkCol").x, 1);
    EXPECT_EQ(x->mViewEffect.GetDropNumber(0), 20);
    EXPECT_GT(singleValue::GetInt("BROKE_TIME"), 0);
    EXPECT_EQ(log.All(), "");
}

class OwnConfig : public testing::Test {
protected:
    TemporaryFolder folder;
    std::unique_ptr<Engine> engine;
    LogLines log;
    void Start() {
        EngineConfig c;
        c.assetFolder = folder.GetPath();
        engine = nullptr;
        engine = std::make_unique<Engine>(c);
    }
    ~OwnConfig() override {
        EndServices();
        MonoSingletonBase::ReleaseAll();
    }
};

TEST_F(Config, ScriptsHaveListsAndCallbacks) {
    lua_State* l = XLuaMgr::env().Get();
    EXPECT_EQ(luaL_dostring(l, R"(
        local list = XluaCreateGeneral.CreateArrayInstance('int', 2)
        XLuaUtil.setItem(list, 1, 5)
        local purse = { gold = 3, Add = function(self, more) return self.gold + more end }
        local add = XluaCreateGeneral.InnerCreateDelegate(nil, purse, 'Add')
        assert(XLuaUtil.getItem(list, 0) + add(XLuaUtil.getItem(list, 1)) == 8))"),
              LUA_OK)
        << lua_tostring(l, -1);
}

TEST_F(OwnConfig, AFaultyScriptLeavesTheTablesEmpty) {
    for (const char* script : {"item = nil + 1", "while true do end", "local s = 'x' while true do s = s .. s end",
                               "((", "require 'lua_txt/other'", "require '../secret'"}) {
        folder.Write("lua_txt/luamain.txt", script);
        Start();
        EXPECT_FALSE(XLuaMgr::Instance()->item) << script;
        EXPECT_EQ(XLuaMgr::Instance()->item.GetInt(1, "time"), 0);
        EXPECT_EQ(singleValue::GetInt("BROKE_TIME"), -1);
        EXPECT_EQ(XLuaMgr::Instance()->mViewEffect.GetAudioInt("pick"), -1);
        EXPECT_TRUE(log.All().starts_with("lua do string wrong!")) << log.All();
        EXPECT_EQ(log.Count(), 1u) << log.All();
        log.Clear();
        EndServices();
    }
}

TEST_F(OwnConfig, ScriptsReachNothingButTheirModules) {
    folder.Write("lua_txt/luamain.txt", R"(
        seen = {}
        for _, name in ipairs{ "os", "io", "debug", "package", "load", "loadfile", "dofile", "loadstring", "coroutine" } do
            if _G[name] then seen[#seen + 1] = name end
        end
        item = { GetStr = function() return table.concat(seen, " ") end }
    )");
    Start();
    EXPECT_EQ(XLuaMgr::Instance()->item.GetStr(0, ""), "");
    EXPECT_EQ(log.All(), "");
}

TEST_F(OwnConfig, ReloadReadsTheFilesAgain) {
    folder.Write("lua_txt/luamain.txt", "require 'lua_table/item/item'");
    folder.Write("lua_table/item/item.txt", "item = { GetLength = function() return 1 end }");
    Start();
    EXPECT_EQ(XLuaMgr::Instance()->item.GetLength(), 1);
    folder.Write("lua_table/item/item.txt", "item = { GetLength = function() return 2 end }");
    folder.Write("lua_table/buy_gold/buy_gold.txt",
                 "buy_gold = { GetLength = function(self) return self.n end, n = 3 }");
    XLuaMgr::Instance()->LoadLua();
    EXPECT_EQ(XLuaMgr::Instance()->item.GetLength(), 1);
    XLuaMgr::Instance()->ReloadLua();
    EXPECT_EQ(XLuaMgr::Instance()->item.GetLength(), 2);
    XLuaMgr::Instance()->LoadStoreConfig(true);
    EXPECT_EQ(XLuaMgr::Instance()->buy_gold.GetLength(), 3);
}

TEST_F(OwnConfig, ARowThatFailsOrAnswersNonsenseReadsAsNothing) {
    folder.Write("lua_txt/luamain.txt", R"(item = {
        GetInt = function(_, id) return ({ "text", 1e300, -1e300, 0/0, {}, 2147483648 })[id] end,
        GetStr = function() error "no" end, GetKeys = function() return { 1, "x", 3 } end }
    )");
    Start();
    auto& item = XLuaMgr::Instance()->item;
    const int expected[] = {0, 2147483647, -2147483647, 0, 0, 2147483647, 0};
    for (int i = 0; i < 7; ++i) EXPECT_EQ(item.GetInt(i + 1, "f"), expected[i]) << i + 1;
    EXPECT_EQ(item.GetKeys(), (std::vector{1, 3}));
    EXPECT_EQ(log.Count(), 0u) << log.All();
    EXPECT_EQ(item.GetStr(1, "f"), "");
    EXPECT_EQ(log.Count(), 1u);
}

// --- Sounds

class Sounds : public Config {
protected:
    Sounds()
        : Config([] {
              EngineConfig c;
              c.sound = true;
              return c;
          }()) {}
    AudioMgr* audio = AudioMgr::Instance();
    AudioSource* Child(const char* name) { return audio->GetNode()->Find<AudioSource>(name); }
    AudioSource *music = Child("global_backgroundsound"), *effects = Child("global_effectsound");
};

TEST_F(Sounds, EverySoundOfTheTableExists) {
    for (int id : XLuaMgr::Instance()->sound_effects.GetKeys()) EXPECT_NE(AudioMgr::GetAudio(id), "") << id;
    for (int id : {0, -1, 9999}) EXPECT_EQ(AudioMgr::GetAudio(id), "") << id;
}

TEST_F(Sounds, AButtonThatClosesItsDialogClicksToo) {
    RegisterCoreWidgets();
    Node* dialog = engine->GetAssets().Make("prefab/ui/globalTipsNode", canvas);
    Node* button = dialog->Find("ViewNode_tr/btnSure_tr");
    button->Get<Button>()->onClick.Set([dialog] { dialog->SetActive(false); });
    Frame();
    Tap(WorldToScreen(button, button->GetPosition()) - kDesignSize / 2.f);
    EXPECT_FALSE(dialog->IsActive());
    EXPECT_TRUE(effects->IsPlaying());
}

TEST_F(Sounds, TheSoundSwitchEndsEffects) {
    AudioSource *timer = audio->CreateAudioSource("timer", true), *own = audio->CreateAudioSource("own", false);
    auto playAll = [&] {
        audio->PlayOneShot(18);
        audio->PlayOneShot(timer, 18);
        audio->PlayOneShot(own, 18);
    };
    audio->PlayOneShot(9999);
    EXPECT_FALSE(effects->IsPlaying());
    playAll();
    playAll();
    EXPECT_TRUE(effects->IsPlaying() && timer->IsPlaying() && own->IsPlaying());
    SystemSetting::Instance()->SetSound(false);
    EXPECT_FALSE(effects->IsPlaying() || timer->IsPlaying());
    EXPECT_TRUE(own->IsPlaying());
    own->Stop();
    playAll();
    EXPECT_FALSE(effects->IsPlaying() || timer->IsPlaying() || own->IsPlaying());
    SystemSetting::Instance()->SetSound(true);
    EXPECT_FALSE(effects->IsPlaying()) << "what was ended stays silent";
    audio->ReleaseAudioSource(timer);
    audio->ReleaseAudioSource(nullptr);
    EXPECT_FALSE(audio->GetNode()->Find("timer"));
    SystemSetting::Instance()->SetSound(false);
}

TEST_F(Sounds, TheMusicSwitchPausesAndGoesOn) {
    audio->Play(1, true);
    EXPECT_TRUE(music->IsPlaying());
    SystemSetting::Instance()->SetMusic(false);
    EXPECT_FALSE(music->IsPlaying());
    audio->Play(21, false);
    EXPECT_FALSE(music->IsPlaying());
    EXPECT_EQ(music->clip, "audio/toast") << "the clip changes all the same";
    SystemSetting::Instance()->SetMusic(true);
    EXPECT_TRUE(music->IsPlaying() && music->loop);
}

TEST_F(Sounds, MusicFades) {
    audio->Play(1, true);
    audio->FadeHideBackGroundSound(1);
    Wait(.5);
    audio->FadeShowBackGroundSound(1);  // replaces the first
    Wait(1.1);
    EXPECT_FLOAT_EQ(music->GetVolume(), 1);
    audio->FadeHideBackGroundSoundPlayOther(1, 21);
    Wait(.9);
    EXPECT_EQ(music->clip, "audio/music");
    EXPECT_LT(music->GetVolume(), .2f);
    Wait(1.3);
    EXPECT_EQ(music->clip, "audio/toast");
    EXPECT_FLOAT_EQ(music->GetVolume(), 1);
}

TEST_F(Sounds, ClipsOfTheSceneComeFirst) {
    Node* scene = Node::Create("scene");
    scene->Add<PreloadAudioClips>(std::vector<AudioClip>{"own/win", "own/lose"});
    EXPECT_EQ(PreloadAudioClips::GetClip("win.ogg"), "own/win");
    EXPECT_EQ(AudioMgr::GetAudio(18), "own/win");
    scene->Destroy();
    EXPECT_EQ(PreloadAudioClips::GetClip("win"), "");
    EXPECT_EQ(AudioMgr::GetAudio(18), "audio/win");
}

}  // namespace
}  // namespace cr
