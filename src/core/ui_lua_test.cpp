#include "core/ui_lua.h"

#include <gtest/gtest.h>

#include <ctime>

#include "core/localization.h"
#include "core/lua_bind.h"
#include "core/lua_helper.h"
#include "core/pop_ui_animation.h"
#include "core/ui_test.h"
#include "core/xlua_mgr.h"
#include "engine/picture.h"
#include "engine/store.h"
#include "engine/test_server.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {
namespace {

class Scripts : public UiTest {
protected:
    explicit Scripts(EngineConfig c = {}) : UiTest(std::move(c)) { RegisterLocalizeText(); }
    ~Scripts() override {
        UIManager::Instance()->CloseAll(true);
        LuaViews::StaticRelease();
        Localization::StaticRelease();
        XLuaMgr::StaticRelease();
    }
    static void Click(Node* n) {
        PointerEvent e;
        n->Get<EventListener>()->OnPointerClick(e);
    }
};

TEST_F(Scripts, TheExampleGreetsCountsAndCloses) {
    Localization::ChangeLanguage("eng");
    UIBase* view = UIManager::Instance()->OpenView("lua_example_view", {"Asha"}, true);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->GetViewType(), ViewType::Pop);
    Node* panel = view->GetNode()->Find("ViewNode_tr");
    Text* hello = panel->Find<Text>("hello_txt");
    EXPECT_EQ(hello->GetText(), "Asha");
    Wait(.5);
    Click(panel->Find("count_btn"));
    Click(panel->Find("count_btn"));
    EXPECT_EQ(hello->GetText(), "2,000");
    Wait(.1);
    EXPECT_GT(hello->GetNode()->GetLocalScale().x, 1);
    Ref<UIBase> open = view;
    Click(panel->Find("close_btn"));
    Wait(1);
    EXPECT_FALSE(open);
}

TEST_F(Scripts, NameAssetsAsTheirMakersDo) {
    lua_State* l = LuaViews::Instance()->luaEnv->Get();
    EXPECT_EQ(luaL_dostring(l,
                            "local a = LuaHelper.LoadAsset 'Assets/client_res/ui_atlas/common/icon_close.asset'"
                            "assert(a and a == LuaHelper.LoadAsset 'ui_atlas/common/icon_close')"),
              LUA_OK)
        << lua_tostring(l, -1);
}

/// Views of a folder of its own, with one script "own" whose table a test writes.
class OwnScripts : public Scripts {
protected:
    static EngineConfig In(const TemporaryFolder& folder) {
        EngineConfig c;
        c.assetFolder = folder / "assets";
        c.dataFolder = folder / "data";
        return c;
    }
    static inline TemporaryFolder* sFolder;
    OwnScripts() : Scripts((sFolder = new TemporaryFolder, In(*sFolder))) {
        sFolder->Write("assets/prefab/ui/own.lua", R"(return node{ "own", fill = true, node{ "child" } })");
        sFolder->Write("assets/lua_txt/lua_script/module/main.lua.txt",
                       "luaManager = { LoadLuaFile = function(_, n) return require(n) end,"
                       " UnLoadLuaFile = function(_, n) log = (log or '') .. ' unload ' .. n end }");
    }
    ~OwnScripts() override {
        UIManager::Instance()->CloseAll(true);
        delete sFolder;
    }
    UIBase* Open(const std::string& script, const Args& args = {}) {
        sFolder->Write("assets/lua_txt/lua_script/ui/own.lua.txt", script);
        return UIManager::Instance()->OpenView("own", args, true);
    }
    /// What a piece of script answers, or its fault.
    std::string Run(const std::string& script) {
        lua_State* l = LuaViews::Instance()->luaEnv->Get();
        std::string fault;
        if (luaL_loadstring(l, script.c_str()) != LUA_OK || !CallScript(l, 0, 1, &fault))
            return fault.empty() ? "syntax" : fault;
        const char* text = luaL_tolstring(l, -1, nullptr);
        std::string answer = text;
        lua_pop(l, 2);
        return answer;
    }
    LogLines log;
};

TEST_F(OwnScripts, AViewHearsOfItsLifeAndItsMessages) {
    int prepared = 0, acted = 0;
    LuaViews::sPrepare = [&] { ++prepared; };
    UIBase* view = Open(R"(
        log = ""
        local function note(text) log = log .. " " .. text end
        return {
            OnCreate_Lua = function(_, object, view) note("create " .. object:GetName()) end,
            OnShow_Lua = function(_, a) note("show " .. a.n .. a[1] .. tostring(a[2]) .. a[4]) a[3]() end,
            OnHide_Lua = function() note "hide" end,
            OnDestroy_Lua = function() note "destroy" end,
            GetViewType_Lua = function() return 15000 end,
            SetMsg_Lua = function() return { 1044, 1045 } end,
            HandleMsg_Lua = function(...) note("message " .. select("#", ...) .. select(3, ...)) return true end,
        }
    )",
                        {"a", nullptr, [&] { ++acted; }, 7});
    LuaViews::sPrepare = nullptr;
    ASSERT_TRUE(view);
    EXPECT_EQ(view->GetViewType(), ViewType::Notice);
    MsgMgr::Instance()->SendMsg(3, static_cast<eMsg>(1044), "secret");
    UIManager::Instance()->CloseView("own", view);
    MsgMgr::Instance()->SendMsg(3, static_cast<eMsg>(1045));
    EXPECT_EQ(Run("return log"), " create own show 4anil7 message 31044 hide destroy unload own");
    EXPECT_EQ(prepared, 1);
    EXPECT_EQ(acted, 1);
}

TEST_F(OwnScripts, AFaultyScriptHarmsOnlyItsView) {
    for (const char* script :
         {"return {", "error 'no'", "while true do end", "return { OnCreate_Lua = function() while true do end end }",
          "local t = {} for i = 1, 1e9 do t[i] = ('x'):rep(1000000) .. i end", "return os.execute 'true'"}) {
        log.Clear();
        Ref<UIBase> view = Open(script);
        // Without a script nothing could close the view: it does not open.
        EXPECT_EQ(static_cast<bool>(view), std::string_view(script).find("OnCreate_Lua") != std::string::npos)
            << script;
        EXPECT_NE(log.All().find("own"), std::string::npos) << script << log.All();
        UIManager::Instance()->CloseView("own");
        EXPECT_FALSE(view);
        LuaViews::Instance()->luaEnv->Forget("own");
    }
    Open("return { Update_Lua = function() frames = (frames or 0) + 1 if frames == 3 then error 'tired' end end }");
    log.Clear();
    Wait(.3);
    EXPECT_EQ(Run("return frames"), "3");
    EXPECT_EQ(log.Count(), 1u) << log.All();
}

TEST_F(OwnScripts, ScriptsReachOnlyTheirServices) {
    Open("return { OnCreate_Lua = function(_, object, v) own, view = object, v end }");
    Node::Create("secret");
    const std::pair<const char*, const char*> cases[] = {
        {"return os or io or debug or package or load or loadfile or dofile or collectgarbage", "nil"},
        {"return own:GetParent()", "nil"},
        {"return own:Find 'child':GetParent():GetName()", "own"},
        {"return getmetatable(own)", "false"},
        {"return own.__gc or own.mNode", "nil"},
        {"return LuaHelper.AddComponent(own, 'Canvas')", "nil"},
        {"return LuaHelper.GetComponent(own, 'LuaViews')", "nil"},
        {"return LuaHelper.ReadAllText '/etc/hostname' .. LuaHelper.ReadAllText '../settings'", ""},
        {"return LuaHelper.ReadAllText 'a/../../x\\0' .. LuaHelper.ReadAllText 'notes'", "mine"},
        {"return pcall(require, '../../secret')", "false"},
        {"return own:Find 'child' == LuaHelper.GetAllChild(own)[1]", "true"},
        {"local c = own:Find 'child' c:Destroy() c:SetActive(true) return tostring(c:GetName()) .. c:GetChildCount()",
         "0"},
        {"return LuaHelper.IsNull(own) or LuaHelper.IsNull(view)", "false"},
    };
    sFolder->Write("data/script_files/notes", "mine");
    for (auto& [script, answer] : cases) EXPECT_EQ(Run(script), answer) << script;
    EXPECT_NE(Run("own:SetActive 'x'").find("argument 2 is a string"), std::string::npos);
    // A limit that is reached inside the program's own code waits for the script to go on.
    // Most of the memory is filled before, as each run has its time.
    Run("own:SetName(('x'):rep(9e5))");
    for (int i = 0; i < 25; ++i) EXPECT_EQ(Run("for i = 1, 10 do held = { held, own:GetName() } end return 1"), "1");
    EXPECT_NE(Run("while true do held = { held, own:GetName() } end").find("memory"), std::string::npos);
}

TEST_F(OwnScripts, NoScriptCanStopTheProgram) {
    Open("return { OnCreate_Lua = function(_, object) own = object end }");
    for (const char* script :
         {"local t = {} table.move(t, 1, 1e15, 2)",
          "local t = {} for i = 1, 1e5 do t[i] = i end while true do table.insert(t, 1, 0) end",
          "table.concat(setmetatable({}, { __index = function() return '' end }), '', 1, 1e15)",
          "return (''):rep(1e15)", "while true do LuaHelper.Instantiate(own, own) end",
          "while true do LuaHelper.GetBytes(('x'):rep(1e6)) end", "while true do LuaHelper.CreateGameObject 'x' end",
          "own:SetName(('x'):rep(2e6))", "while true do LuaHelper.GCCollect() end"})
        EXPECT_NE(Run(script).find("runs too long"), std::string::npos) << script;
    EXPECT_EQ(
        Run("local t = {} for i = 1, 1e5 do table.insert(t, i) end return #t + select('#', LuaHelper.GetBytes 'x')"),
        "100001");
    EXPECT_EQ(Run("return xpcall"), "nil");

    Run("a = ('a'):rep(40) long = ('a'):rep(1e5)");
    for (const char* script : {"return a:find(('a*'):rep(20) .. 'b')", "return a:match('(' .. ('a-'):rep(20) .. ')b')",
                               "for _ in long:gmatch '.-.-b' do end", "return long:gsub('a*a*b', '')",
                               "return long:find(long:sub(1, 5e4) .. 'b', 1, true)"}) {
        const std::clock_t start = std::clock();
        EXPECT_NE(Run(script).find("runs too long"), std::string::npos) << script;
        EXPECT_LT((std::clock() - start) / CLOCKS_PER_SEC, 20) << script;
    }
    const std::pair<const char*, const char*> sound[] = {
        {"return ((' '):rep(300) .. 'a-[b] 1 '):match '^%s*([^%]]+%]) ?%d+%s*$'", "a-[b]"},
        {"return #(long:gsub('a', 'bc'))", "200000"},
        {"return long:find('a', -1) .. long:find('a', 1e5)", "100000100000"},
        {"local n = 0 for _ in ('one two  three'):gmatch '%a+' do n = n + 1 end return n", "3"},
        {"return (('abc'):gsub('%w', '%0%0', 2))", "aabbc"},
        {"return pcall(string.find, 'a', '[a')", "false"},
    };
    for (auto& [script, answer] : sound) EXPECT_EQ(Run(script), answer) << script;

    Run("require = nil setmetatable(_G, { __index = error, __newindex = error })");
    sFolder->Write("assets/lua_txt/lua_script/module/late.lua.txt", "late = 1");
    EXPECT_FALSE(LuaViews::Instance()->luaEnv->Require("late"));
    EXPECT_FALSE(LuaViews::Instance()->luaEnv->GetGlobal("late"));
    LuaServices(LuaViews::Instance()->luaEnv->Get(), "more").Add("Say", [] { return 1; });
}

TEST_F(OwnScripts, MessagesOfTheServersReachScriptsAsNumbers) {
    std::map<int, LuaHelper::Outside::Body> handlers;
    std::string sent;
    LuaHelper::GetOutside().RegistNet = [&](int id, LuaHelper::Outside::Body h, bool) { handlers[id] = h; };
    LuaHelper::GetOutside().UnRegistNet = [&](int id) { handlers.erase(id); };
    LuaHelper::GetOutside().SendNetMsg = [&](int id, std::string_view body) { sent = std::to_string(id) += body; };
    Run("LuaHelper.RegistNet(12, function(body) got = body end, true) LuaHelper.SendNetMsg(5, 'a\\0b')");
    EXPECT_EQ(sent, std::string("5a\0b", 4));
    Run("LuaHelper.SendNetMsg(6, LuaHelper.GetBytes '\\200\\0')");
    EXPECT_EQ(sent, std::string("6\xC8\0", 3));
    handlers[12](std::string_view("\x08\x96\0", 3));
    EXPECT_EQ(Run("return got"), "8-150-0");
    handlers[12]("");
    EXPECT_EQ(Run("return got"), "");
    Run("LuaHelper.UnRegistNet(12)");
    EXPECT_TRUE(handlers.empty());
    LuaHelper::GetOutside() = {};
}

TEST_F(OwnScripts, ControlsCallTheirScripts) {
    Open("return { OnCreate_Lua = function(_, object) own = object end }");
    Node* n = UIManager::Instance()->UiParent()->Find("own/child");
    auto* toggle = n->Add<Toggle>();
    Run("child = own:Find 'child' LuaHelper.OnToggleClick(child, function(on) state = on end)");
    toggle->SetOn(true);
    EXPECT_EQ(Run("return state"), "true");
    Run("toggle = LuaHelper.GetComponent(child, 'Toggle') toggle:SetOn(false)");
    EXPECT_EQ(Run("return state"), "false");
    Run("toggle:SetOn(true, false)");
    EXPECT_TRUE(toggle->IsOn());
    EXPECT_EQ(Run("return state"), "false") << "it asked for silence";
    Run("toggle:SetOn(false, false) toggle:SetOn(true)");
    Run("LuaHelper.OnToggleClick(child, nil)");
    toggle->SetOn(false);
    EXPECT_EQ(Run("return state"), "true");
    EXPECT_TRUE(toggle->onChange.IsEmpty());

    auto* text = n->Add<Text>();
    text->SetText("one two three");
    Run("LuaHelper.SetLineFeedText(child)");
    EXPECT_EQ(text->GetText(), "one\u00a0two\u00a0three");
    EXPECT_EQ(Run("return LuaHelper.GetLayerMask{}"), "-1");
    EXPECT_EQ(Run("LuaHelper.Raycast() return tostring(LuaHelper.GetClassType 'os') .. LuaHelper.GetClassType 'Text'"),
              "nilText");
    Run("LuaHelper.Raycast()");
    EXPECT_NE(log.All().find("LuaHelper.Raycast does nothing"), std::string::npos);
    EXPECT_EQ(Run("return LuaHelper.StringToHash '123456789'"), std::to_string(static_cast<int32_t>(0xcbf43926)));
    EXPECT_EQ(Run("return LuaHelper.GetUTF8String(LuaHelper.GetBytes 'añ')"), "añ");
    EXPECT_EQ(Run("return #LuaHelper.GetComponents(child, 'Text') .. #LuaHelper.GetComponents(child, 'Graphic')"),
              "11");
    EXPECT_EQ(Run("local c = LuaHelper.Instantiate(own, child, {1, 2, 3}, {2, 2, 2}, {0, 0, 90})"
                  " return c:GetName() .. c:GetLocalPosition().y .. c:GetLocalEuler().z"),
              "child(Clone)2.090.0");
}

TEST_F(OwnScripts, AScrollPlaceBringsItsTargetToTheMiddle) {
    Node* at = UIManager::Instance()->UiParent();
    Node* viewport = Node::CreateRect("view", at, {100, 100});
    Node* content = Node::CreateRect("content", viewport, {100, 500});
    Node* row = Node::CreateRect("row", content, {100, 50});
    row->SetAnchoredPosition({0, 80});
    auto* scroll = viewport->Add<ScrollView>();
    scroll->SetParts(content);
    scroll->SetPlace({0, .5f});
    scroll->SetPlace(LuaHelper::MoveScrollRectToCenter(scroll, row, content, viewport));
    EXPECT_NEAR(viewport->ToLocal(row->GetPosition()).y, 0, .1);
    row->SetAnchoredPosition({0, 240});
    EXPECT_FLOAT_EQ(LuaHelper::MoveScrollRectToCenter(scroll, row, content, viewport).y, 1);
}

TEST_F(OwnScripts, IconsComeFromTheirFolderWhenTheyAreThere) {
    const std::string folder = *sFolder / "icons", digest = "a9993e364706816aba3e25717850c26c9cd0d89d";  // of "abc"
    auto* image = Node::CreateRect("image", UIManager::Instance()->UiParent())->Add<Image>();
    EXPECT_FALSE(LuaHelper::GetLocalIcon("abc", image, folder));
    EXPECT_TRUE(std::filesystem::is_directory(folder));
    SavePng({3, 2, std::vector<uint8_t>(24, 255)}, folder + "/" + digest);
    EXPECT_TRUE(LuaHelper::GetLocalIcon("abc", image, folder));
    EXPECT_EQ(image->GetNode()->GetSize(), Vec2(3, 2));

    // A picture that comes late doesn't take the place of a newer one.
    SavePng({5, 5, std::vector<uint8_t>(100, 255)}, folder + "/late.png");
    const std::string bytes = *ReadFileWhole(folder + "/late.png");
    TestServer server(
        {{"/late.png", fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", bytes.size(), bytes)}});
    auto* other = Node::CreateRect("other", UIManager::Instance()->UiParent())->Add<Image>();
    LuaHelper::DownIcon(server.url + "/late.png", image, false, "");
    LuaHelper::DownIcon("abc", image, false, folder);
    LuaHelper::DownIcon(server.url + "/late.png", other, false, "");  // answered after the first
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
         !other->GetSprite() && std::chrono::steady_clock::now() < end;)
        Frame();
    EXPECT_EQ(other->GetNode()->GetSize(), Vec2(5, 5));
    EXPECT_EQ(image->GetNode()->GetSize(), Vec2(3, 2));

    bool failed = false;
    LuaHelper::DownIcon("http://127.0.0.1:1/a.png", image, true, folder, [&] { failed = true; });
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
         !failed && std::chrono::steady_clock::now() < end;)
        Frame();
    EXPECT_TRUE(failed);
}

}  // namespace
}  // namespace cr
