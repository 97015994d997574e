/*
 * Runs small Lua scripts against the real UI, tweens, widgets, message bus and asset loader, and
 * compares their answers as text. In Scripts, Give puts a node into a Lua global and Run executes
 * a chunk; the test then reads the node in C++ or asks a global back with another Run. OwnScripts
 * points the engine at a temporary folder and writes the view script "own" there, so a test
 * decides what the view's table does. The interpreter belongs to the LuaViews singleton, which the
 * fixture releases at its end: globals last from one Run to the next, but not into another test.
 */
#include "core/ui_lua.h"

#include <gtest/gtest.h>

#include <ctime>

#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/lua_bind.h"
#include "core/lua_helper.h"
#include "core/picture_download.h"
#include "core/pop_ui_animation.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_test.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/effect.h"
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
        // Views go first: their OnHide and OnRelease still call into Lua, which LuaViews holds.
        UIManager::Instance()->CloseAll(true);
        LuaViews::StaticRelease();
        Localization::StaticRelease();
        XLuaMgr::StaticRelease();
    }
    static void Click(Node* n) {
        PointerEvent e;
        // Calls the listener directly, so neither a hit test nor a pointer position takes part.
        // The node must already have an EventListener.
        n->Get<EventListener>()->OnPointerClick(e);
    }
    /// What a piece of script answers, or its fault.
    std::string Run(const std::string& script) {
        lua_State* l = LuaViews::Instance()->luaEnv->Get();
        std::string fault;
        // The chunk gets no arguments and one result is kept, so a script that returns nothing
        // answers "nil" and one that returns several answers the first. If loading fails,
        // CallScript isn't reached, fault stays empty and the answer is "syntax".
        if (luaL_loadstring(l, script.c_str()) != LUA_OK || !CallScript(l, 0, 1, &fault))
            return fault.empty() ? "syntax" : fault;
        // luaL_tolstring pushes its text above the result, hence two values to pop. The text is
        // copied before that, while the stack still keeps it alive; the copy ends at the first
        // zero byte.
        const char* text = luaL_tolstring(l, -1, nullptr);
        std::string answer = text;
        lua_pop(l, 2);
        return answer;
    }
    /// Scripts know it by its name.
    Node* Give(const char* name, Node* parent = Node::FindInScene("UGUI/Root/backImag")) {
        Node* n = Node::CreateRect(name, parent, {100, 100});
        lua_State* l = LuaViews::Instance()->luaEnv->Get();
        LuaType<Node*>::Push(l, n);
        // A second Give of the same name points the global at the new node. The animation test
        // relies on this when it makes a fresh card for each case.
        lua_setglobal(l, name);
        return n;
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
    // The Ref turns false when the view is destroyed, where the raw pointer would dangle. The wait
    // gives the closing time to finish.
    Ref<UIBase> open = view;
    Click(panel->Find("close_btn"));
    Wait(1);
    EXPECT_FALSE(open);
}

TEST_F(Scripts, NameAssetsAsTheirMakersDo) {
    lua_State* l = LuaViews::Instance()->luaEnv->Get();
    // The first name has the project folder in front and an ending, the second has neither; both
    // must give the same asset. If the assert fails, its message is on top of the stack, where
    // lua_tostring reads it.
    EXPECT_EQ(luaL_dostring(l,
                            "local a = LuaHelper.LoadAsset 'Assets/client_res/ui_atlas/common/icon_close.asset'"
                            "assert(a and a == LuaHelper.LoadAsset 'ui_atlas/common/icon_close')"),
              LUA_OK)
        << lua_tostring(l, -1);
}

TEST_F(Scripts, EachAnimationReachesItsEnd) {
    Node* world = Node::Create("world");
    // The shifted parent tells world moves from local ones. The card's local (1, 2, 3) is (101,
    // 202, 303) in the world, so DOMoveX(7) must end at (7, 202, 303), while DOLocalMoveZ(7.4)
    // leaves the local x and y at 1 and 2.
    world->SetPosition({100, 200, 300});
    // A row has the Lua call, a reader that turns the property it changes into a Vec3, and the
    // value at the end. Vec3(float) spreads an alpha over all three parts, so one distance check
    // serves every row. DOLocalMoveY gets true as its third argument and ends on the whole number
    // 7, not on 7.4.
    const struct {
        const char* call;
        Vec3 (*read)(Node*);
        Vec3 end;
    } cases[] = {
#define READ(what) [](Node* n) { return Vec3(what); }
        {"DOMoveX(7, 1)", READ(n->GetPosition()), {7, 202, 303}},
        {"DOMoveY(7, 1)", READ(n->GetPosition()), {101, 7, 303}},
        {"DOMoveZ(7, 1)", READ(n->GetPosition()), {101, 202, 7}},
        {"DOMove({7, 8, 9}, 1)", READ(n->GetPosition()), {7, 8, 9}},
        {"DoJump({7, 8, 9}, 1, false, 50, 2)", READ(n->GetPosition()), {7, 8, 9}},
        {"DoPath({{0, 0, 0}, {7, 8, 9}}, 1)", READ(n->GetPosition()), {7, 8, 9}},
        {"DOLocalMoveY(7.4, 1, true)", READ(n->GetLocalPosition()), {1, 7, 3}},
        {"DOLocalMoveZ(7.4, 1)", READ(n->GetLocalPosition()), {1, 2, 7.4f}},
        {"DOLocalMove({7, 8, 9}, 1)", READ(n->GetLocalPosition()), {7, 8, 9}},
        {"DOAnchorPos({7, 8, 9}, 1)", READ(Vec3(n->GetAnchoredPosition(), n->GetLocalPosition().z)), {7, 8, 3}},
        {"DOScaleX(2, 1)", READ(n->GetLocalScale()), {2, 1, 1}},
        {"DOScaleY(2, 1)", READ(n->GetLocalScale()), {1, 2, 1}},
        {"DOScaleZ(2, 1)", READ(n->GetLocalScale()), {1, 1, 2}},
        {"DOSizeDelta({7, 8}, 1)", READ(Vec3(n->GetSize(), 0)), {7, 8, 0}},
        {"DoRotate({0, 0, 90}, 1)", READ(n->GetRotation() * Vec3(1, 0, 0)), {0, 1, 0}},
        {"DoLocalRotate({0, 0, 270}, 1)", READ(n->GetRotation() * Vec3(1, 0, 0)), {0, -1, 0}},
        {"DoImgFade(.25, 1)", READ(n->Get<Image>()->GetColor().a), Vec3(.25f)},
        {"DoSprFade(.25, 1)", READ(n->Get<Image>()->GetColor().a), Vec3(.25f)},
        {"DoMeshMaterialFade(nil, .25, 1, '_Color')", READ(n->Get<Image>()->GetColor().a), Vec3(.25f)},
        {"DoTextFade(.25, 1)", READ(n->Get<Text>()->GetColor().a), Vec3(.25f)},
        {"DoParentFade(.25, 1)", READ(n->Get<OpacityGroup>()->GetAlpha()), Vec3(.25f)},
#undef READ
    };
    for (auto& c : cases) {
        Node* card = Give("card", world);
        card->SetLocalPosition({1, 2, 3});
        // All three are added to each card, so that whichever fade the row calls finds its
        // component.
        card->Add<Image>(), card->Add<Text>(), card->Add<OpacityGroup>();
        // The chunk returns nothing, so "nil" means that it ran without a fault.
        EXPECT_EQ(Run(fmt::format("LuaHelper.AddComponent(card, 'DoTweenEx'):Play(1):{}", c.call)), "nil");
        Frame(.25);
        // After a quarter of its second the value must still be away from its end, or a call that
        // jumps there at once would pass. Four more quarters make 1.25 seconds, which is past the
        // end with some room.
        EXPECT_GT(glm::distance(c.read(card), c.end), .1f) << c.call << " takes its time";
        for (int i = 0; i < 4; ++i) Frame(.25);
        EXPECT_LT(glm::distance(c.read(card), c.end), .01f) << c.call;
    }
}

TEST_F(Scripts, ObjectsAreBuiltAndAskedFor) {
    Node* card = Give("card");
    // face is switched off, so the searches below also show that inactive children are found: the
    // count of 2 is the Image of card and the Text of face.
    Give("face", card)->SetActive(false);
    // Adding 0 turns a negative zero into a plain one, which %g would otherwise print as -0.
    Run("H = LuaHelper function xy(v) return ('%g %g'):format(v.x + 0, v.y + 0) end");
    // The steps share one interpreter and build on each other, as with text and pip, so their
    // order matters. Places out of range give nil from GetChild and are harmless in
    // SetSiblingIndex, and card can't become a child of its own child, so it still has two
    // children. The last answer is the mask 1 followed by the mask 3, not thirteen.
    const std::pair<const char*, const char*> steps[] = {
        {"text = H.AddComponent(face, 'Text') text:SetText 'Ace' return H.AddComponent(face, 'Text'):GetText()", "Ace"},
        {"return H.GetComponent(card, 'Text')", "nil"},
        {"return H.GetComponentInChildren(card, 'Text') == text", "true"},
        {"H.AddComponent(card, 'Image') return #H.GetComponentsInChildren(card, 'Graphic')", "2"},
        {"H.RemoveComponent(face, 'Text') return #H.GetComponentsInChildren(card, 'Graphic')", "1"},
        {"pip = H.CreateGameObject 'pip' pip:SetParent(card) return card:GetChild(1):GetName()", "pip"},
        {"pip:SetSiblingIndex(0) return card:GetChild(0):GetName()", "pip"},
        {"return card:GetChild(2) or card:GetChild(-1)", "nil"},
        {"pip:SetSiblingIndex(99) pip:SetSiblingIndex(-5) card:SetParent(pip) return card:GetChildCount()", "2"},
        {"return tostring(face:IsActive()) .. tostring(card:IsActive())", "falsetrue"},
        {"card:SetSize{60, 80} return xy(card:GetSize())", "60 80"},
        {"card:SetAnchoredPosition{x = 5, y = 6} return xy(card:GetAnchoredPosition())", "5 6"},
        {"face:SetLocalPosition{3, 4, 0} return xy(H.GetWorldPointInWidget(card, face:GetPosition()))", "3 4"},
        {"card:SetLocalScale{2, 3, 1} return xy(card:GetLocalScale())", "2 3"},
        {"return H.GetShowNumber(1250000, true, false) .. H.GetShowNumber(1250000)", "1.2M1,250,000"},
        {"return H.RichText('plain', '#ff0000') .. H.RichText()", "plain"},
        {"return H.GetLayerMask{'UI'} .. H.GetLayerMask{'UI', 'Scene'}", "13"},
    };
    for (auto& [script, answer] : steps) EXPECT_EQ(Run(script), answer) << script;
    // Layer 32 must be refused, which leaves 9. The check reads face because SetLayer on card has
    // to reach the children too.
    Run("H.SetLayer(card, 9) H.SetLayer(card, 32)");
    EXPECT_EQ(card->Find("face")->GetLayer(), 9);

    auto* image = card->Get<Image>();
    // Neither a nil sprite nor a call without arguments may take the icon away again.
    Run("H.SetSprite(card, H.LoadAsset 'ui_atlas/common/icon_close') H.SetSprite(card, nil) H.SetSprite()");
    EXPECT_EQ(image->GetSprite(), engine->GetAssets().GetSprite("ui_atlas/common/icon_close"));
    Run("H.SetBehaviourEnabled(H.GetComponent(card, 'Image'), false) H.SetBehaviourEnabled(nil, true)");
    EXPECT_FALSE(image->IsEnabled());
    std::string head;
    RoomHooks::Get().scripts.SetAvatorImage = [&](Image* on, auto& icon, auto& url, bool save) {
        head += fmt::format("{} {} {} {}", on == image, icon, url, save);
    };
    // Only the second call may reach the hook. Were the one with the nil node passed on, head
    // would hold two entries.
    Run("H.SetAvatorImage(nil, 1) H.SetAvatorImage(card, 3, 'address', true)");
    // The hook refers to locals of this test, so it is removed before they go.
    RoomHooks::Get().scripts = {};
    EXPECT_EQ(head, "true 3 address true");
}

TEST_F(Scripts, PlacesOnTheScreenAndInTheWorld) {
    Node *card = Give("card"), *label = Give("label");
    // With the pivot in the corner, the card's position and its middle differ, so the checks can
    // tell which of the two a call uses.
    card->SetPivot({0, 0});
    card->SetAnchoredPosition({100, 40});
    Frame();
    Run("H = LuaHelper function xy(v) return ('%.0f %.0f'):format(v.x, v.y) end");
    // The card is 100 by 100 and starts at (100, 40), so its middle is (100 + 50, 40 + 50) seen
    // from label, which stands at the origin of their parent.
    EXPECT_EQ(Run("return xy(H.GetWorldPointInWidget(label, H.GetWidgetWorldPoint(card)))"), "150 90") << "its middle";
    // The card's corner is at (740, 400) on the screen, so the point (750, 420) lies (10, 20)
    // inside it. The next check meets the same corner again, as 740 and 400 + 50.
    EXPECT_EQ(Run("return xy(H.GetWorldPointInWidget(card, H.ScreenToWorld(card, {750, 420})))"), "10 20");
    LuaHelper::GetObjUIPosition(card, label, UIManager::Instance()->UiCamera());
    EXPECT_EQ(Run("return xy(label:GetAnchoredPosition())"), "740 450") << "50 above it, from the screen's corner";

    engine->GetInput().PointerDown({30, 70});
    Frame();
    EXPECT_EQ(Run("return xy(H.touchPosition())"), "30 70");
    // Once the pointer is up, touchPosition must fall back to 0 0 and not keep the last place.
    engine->GetInput().PointerUp({30, 70});
    Frame();
    EXPECT_EQ(Run("return xy(H.touchPosition())"), "0 0");
}

TEST_F(Scripts, ButtonsSlidersAndListsAnswer) {
    Node *button = Give("button"), *area = Give("area");
    auto* plain = Give("plain")->Add<Button>();
    // note joins its arguments with commas and adds them to heard with a space behind, so the
    // order of the calls can be checked as well as their values.
    Run("H = LuaHelper heard = '' function note(...) heard = heard .. table.concat({...}, ',') .. ' ' end"
        " H.OnBtnClick(button, function() note 'button' end) H.OnBtnClick(area, function() note 'area' end, true)"
        " H.SetBtnState(button, 1) H.SetButtonEnable(plain, false)");
    // Reads and empties the record in one go, so a check sees only what came since the one before.
    auto heard = [this] { return Run("local all = heard heard = '' return all"); };
    // SetBtnState with 1 silences button, so only area is heard. The true given for area asks for
    // a bare listener, which is why it has no ButtonWarp.
    Click(button), Click(area);
    EXPECT_EQ(heard(), "area ");
    EXPECT_FALSE(area->Get<ButtonWarp>());
    EXPECT_FALSE(plain->IsInteractive());
    EXPECT_EQ(Run("H.SetBtnState(button, 0) return H.GetButtonWarp(button) == H.GetComponent(button, 'ButtonWarp')"),
              "true");
    Click(button);
    EXPECT_EQ(heard(), "button ");

    Give("slider")->Add<Slider>();
    Give("choice")->Add<DropDown>();
    auto* bar = Give("bar")->Add<ScrollBar>();
    // Every handler is set twice, and the second must replace the first, or the values would be
    // heard double. The slider call on area, which has no Slider, must do no harm. SetValue(1,
    // false) changes the choice silently, so the drop-down is heard with 2 alone.
    Run("for i = 1, 2 do H.OnSliderClick(slider, note) H.OnScrollbarClick(bar, note)"
        " H.OnDropDownValueChanged(choice, note) end H.OnSliderClick(area, note)"
        " H.GetComponent(slider, 'Slider'):SetValue(.25)"
        " local c = H.GetComponent(choice, 'DropDown') c:SetOptions{'a', 'b', 'c'} c:SetValue(2) c:SetValue(1, false)");
    bar->Set(.5f, .1f, true);
    EXPECT_EQ(heard(), "0.25 2 0.5 ") << "each once";

    Node *list = Give("list"), *content = Give("content", list);
    Give("row", content);
    content->SetPivot({.5f, 1});
    auto* scroll = list->Add<ScrollView>();
    scroll->SetParts(content);
    list->Add<RecyclingList>();
    // The callback names a row by its index, counted from 0, so row49 is the last of the 50. The
    // list makes only the rows near the visible part: row49 must be missing now and appear after
    // scrolling.
    Run("H.OnListLoad(list, row, function(n, i) n:SetName('row' .. i) end)"
        " H.GetComponent(list, 'RecyclingList'):SetCount(50)");
    Frame();
    EXPECT_TRUE(content->Find("row0") && !content->Find("row49"));
    // Place y is 1 at the top and 0 at the bottom. The move gets no duration here; after .2
    // seconds it must be under way, and after .6 in all the last row must be there.
    Run("H.AddComponent(list, 'DoTweenEx'):DOScrollRectMove(list, {0, 0})");
    Wait(.2);
    EXPECT_TRUE(scroll->GetPlace().y > 0 && scroll->GetPlace().y < 1);
    Wait(.4);
    EXPECT_TRUE(content->Find("row49"));
}

TEST_F(Scripts, TheBusAndTheToastsHearThem) {
    struct Ear : IMsg {
        bool HandleMsg(int sender, eMsg, const Extra& extra) override {
            heard += fmt::format("{}:{}{} ", sender, extra.Number(), extra.Text());
            return false;
        }
        std::string heard;
    } ear;
    MsgMgr::Instance()->Regist(static_cast<eMsg>(1044), &ear);
    // Ear writes the number and the text of a message side by side. A number comes with an empty
    // text, while a text, or no extra at all, reads as the number 0: hence "2:0text" and "3:0".
    Run("LuaHelper.SendMsg(1, 1044, 7) LuaHelper.SendMsg(2, 1044, 'text') LuaHelper.SendMsg(3, 1044)");
    EXPECT_EQ(ear.heard, "1:7 2:0text 3:0 ");
    Localization::ChangeLanguage("eng");
    // The toast must show the word of the language just chosen, not the key.
    Run("LuaHelper.OpenTips(LuaHelper.GetStr 'ACTIVE_TITLE_4')");
    EXPECT_TRUE(TipsMessage::IsHas("Lessons"));
    TipsMessage::StaticRelease();
}

TEST_F(Scripts, EffectsPlayAtTheirSpeed) {
    Node *sparks = Give("sparks"), *shine = Give("shine");
    auto* bits = Give("bits", sparks)->Add<Particles>();
    // Ten a second at speed 3 make about 30 in one second. With a life of 100 none dies during the
    // test, so the count changes only by new ones.
    bits->rate = 10, bits->life = 100;
    auto* effect = shine->Add<Effect>();
    // A length of 2 at speed 3 is over after two thirds of a second, so the effect plays right
    // after the call and has ended one second later.
    effect->lines = std::make_shared<std::map<std::string, Effect::Line>>(
        std::map<std::string, Effect::Line>{{"shine", {.length = 2}}});
    auto count = [bits] {
        Mesh mesh;
        bits->Build(mesh);
        // A particle is drawn as a quad of four vertices, so the mesh tells how many are alive.
        return static_cast<int>(mesh.vertices.size() / 4);
    };
    // The second round must not build on the first: a speed multiplied twice would be 9 and give
    // about 90 particles instead of 30.
    for (int i = 0; i < 2; ++i)
        Run("LuaHelper.PlayParticleAni(sparks, true, 3) LuaHelper.PlayParticleAni(shine, true, 3)");
    EXPECT_TRUE(effect->IsPlaying());
    Wait(1);
    EXPECT_FALSE(effect->IsPlaying());
    const int flying = count();
    EXPECT_NEAR(flying, 30, 2);
    Run("LuaHelper.PlayParticleAni(sparks, false) LuaHelper.PlayParticleAni()");
    EXPECT_FALSE(sparks->IsActive());
    // Switching the node on again by hand must not start it anew. The particles in flight are
    // kept, and their number stays the same for another second.
    sparks->SetActive(true);
    Wait(1);
    EXPECT_EQ(count(), flying) << "no new ones";
}

// Turns the engine's sound on, for tests that look at what an AudioSource is playing.
class HeardScripts : public Scripts {
protected:
    HeardScripts() : Scripts({.sound = true}) {}
};

TEST_F(HeardScripts, ChangeTheMusic) {
    // The source is taken before the change: the same one must fall silent first and then play the
    // new clip.
    auto* music = AudioMgr::Instance()->GetNode()->Find<AudioSource>("global_backgroundsound");
    Run("LuaHelper.PlayBackGroundAudio(.5, 18)");
    Wait(.3);
    EXPECT_FALSE(music->IsPlaying()) << "the old one fades first";
    Wait(1);
    EXPECT_TRUE(music->IsPlaying());
    EXPECT_EQ(music->clip, AudioMgr::GetAudio(18));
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
    // Static because the folder must exist before the base class is constructed, which is earlier
    // than any ordinary member of this class.
    static inline TemporaryFolder* sFolder;
    // The comma makes the folder before In reads its path. The files are written in the body,
    // after the base, so the constructor of Scripts must not need them.
    OwnScripts() : Scripts((sFolder = new TemporaryFolder, In(*sFolder))) {
        sFolder->Write("assets/prefab/ui/own.lua", R"(return node{ "own", fill = true, node{ "child" } })");
        // A small luaManager with the two methods that UILua calls. Loading is a plain require,
        // and unloading only notes the name in the global log, so a script stays loaded until
        // LuaEnv forgets it.
        sFolder->Write("assets/lua_txt/lua_script/module/main.lua.txt",
                       "luaManager = { LoadLuaFile = function(_, n) return require(n) end,"
                       " UnLoadLuaFile = function(_, n) log = (log or '') .. ' unload ' .. n end }");
    }
    ~OwnScripts() override {
        // Closed while the folder still exists; the base destructor closes again, but by then the
        // folder is gone.
        UIManager::Instance()->CloseAll(true);
        delete sFolder;
    }
    UIBase* Open(const std::string& script, const Args& args = {}) {
        // A script that is already loaded isn't read again, so a test that opens several in turn
        // calls Forget("own") between them.
        sFolder->Write("assets/lua_txt/lua_script/ui/own.lua.txt", script);
        return UIManager::Instance()->OpenView("own", args, true);
    }
    LogLines log;
};

TEST_F(OwnScripts, AViewHearsOfItsLifeAndItsMessages) {
    int prepared = 0, acted = 0;
    RoomHooks::Get().scripts.prepare = [&] { ++prepared; };
    // The script notes each call in the Lua global log. The arguments arrive as a table whose n
    // counts the nil too: "a", nothing, a function and 7 give "4anil7", and calling a[3] runs the
    // C++ lambda.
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
    // The hook refers to a local and has done its work once the view is made.
    RoomHooks::Get().scripts.prepare = nullptr;
    ASSERT_TRUE(view);
    EXPECT_EQ(view->GetViewType(), ViewType::Notice);
    // HandleMsg_Lua gets the table itself, the sender and the id, so select counts 3 and the third
    // is 1044, noted together as "31044". The extra "secret" isn't handed on.
    MsgMgr::Instance()->SendMsg(3, static_cast<eMsg>(1044), "secret");
    UIManager::Instance()->CloseView("own", view);
    // The view asked for 1045 as well, but hiding has unregistered both ids, so this one must
    // leave no trace in the log.
    MsgMgr::Instance()->SendMsg(3, static_cast<eMsg>(1045));
    EXPECT_EQ(Run("return log"), " create own show 4anil7 message 31044 hide destroy unload own");
    EXPECT_EQ(prepared, 1);
    EXPECT_EQ(acted, 1);
}

TEST_F(OwnScripts, AFaultyScriptHarmsOnlyItsView) {
    // Five of these fail while they load, be it by syntax, an error, time, memory or the missing
    // os, so no view comes of them. The one that loops in OnCreate_Lua has loaded by then: its
    // view opens and must still close properly.
    for (const char* script :
         {"return {", "error 'no'", "while true do end", "return { OnCreate_Lua = function() while true do end end }",
          "local t = {} for i = 1, 1e9 do t[i] = ('x'):rep(1000000) .. i end", "return os.execute 'true'"}) {
        log.Clear();
        Ref<UIBase> view = Open(script);
        // Without a script nothing could close the view: it does not open.
        EXPECT_EQ(static_cast<bool>(view), std::string_view(script).find("OnCreate_Lua") != std::string::npos)
            << script;
        // Whatever the fault, the log must name the view it came from.
        EXPECT_NE(log.All().find("own"), std::string::npos) << script << log.All();
        UIManager::Instance()->CloseView("own");
        EXPECT_FALSE(view);
        LuaViews::Instance()->luaEnv->Forget("own");
    }
    // frames is raised before the error, so it stands at 3 when the third step fails. It must stay
    // there, with a single line in the log, although the wait goes on for more frames.
    Open("return { Update_Lua = function() frames = (frames or 0) + 1 if frames == 3 then error 'tired' end end }");
    log.Clear();
    Wait(.3);
    EXPECT_EQ(Run("return frames"), "3");
    EXPECT_EQ(log.Count(), 1u) << log.All();
}

TEST_F(OwnScripts, ScriptsReachOnlyTheirServices) {
    Open("return { OnCreate_Lua = function(_, object, v) own, view = object, v end }");
    Node::Create("secret");
    // What a script may not have answers nil, false or an empty text. A chain of "or" gives nil
    // only if all its names are missing. The view's own parent is hidden, while the child's parent
    // is found, since that is the view itself. The destroyed child answers an empty name and no
    // children, joined to "0".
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
    // Scripts read and write below data/script_files, so a path with "../" in front would land in
    // data, where the check for "outside" looks.
    sFolder->Write("data/script_files/notes", "mine");
    for (auto& [script, answer] : cases) EXPECT_EQ(Run(script), answer) << script;
    Run("LuaHelper.CreateFolder 'icons/small' LuaHelper.CreateFolder '../outside'");
    EXPECT_TRUE(std::filesystem::is_directory(*sFolder / "data/script_files/icons/small"));
    EXPECT_FALSE(std::filesystem::exists(*sFolder / "data/outside"));
    // The node before the colon is argument 1, so the text is argument 2.
    EXPECT_NE(Run("own:SetActive 'x'").find("argument 2 is a string"), std::string::npos);
    // A limit that is reached inside the program's own code waits for the script to go on.
    // Most of the memory is filled before, as each run has its time.
    Run("own:SetName(('x'):rep(9e5))");
    // One run holds ten more copies of a name of 900,000 letters, 225 million bytes after all 25,
    // and that must still be allowed. The chain of tables in held keeps them from being collected,
    // so the endless loop after it runs into the limit of memory, not of time.
    for (int i = 0; i < 25; ++i) EXPECT_EQ(Run("for i = 1, 10 do held = { held, own:GetName() } end return 1"), "1");
    EXPECT_NE(Run("while true do held = { held, own:GetName() } end").find("memory"), std::string::npos);
}

TEST_F(OwnScripts, NoScriptCanStopTheProgram) {
    Open("return { OnCreate_Lua = function(_, object) own = object end }");
    // Much of this work happens inside library or client calls, such as one table.move over 1e15
    // places, where hardly any Lua instructions run. The time limit must hold there too.
    for (const char* script :
         {"local t = {} table.move(t, 1, 1e15, 2)",
          "local t = {} for i = 1, 1e5 do t[i] = i end while true do table.insert(t, 1, 0) end",
          "table.concat(setmetatable({}, { __index = function() return '' end }), '', 1, 1e15)",
          "return (''):rep(1e15)", "while true do LuaHelper.Instantiate(own, own) end",
          "while true do LuaHelper.GetBytes(('x'):rep(1e6)) end", "while true do LuaHelper.CreateGameObject 'x' end",
          "own:SetName(('x'):rep(2e6))", "while true do LuaHelper.GCCollect() end"})
        EXPECT_NE(Run(script).find("runs too long"), std::string::npos) << script;
    // The counterpart: 100,000 ordinary inserts must pass. GetBytes gives one value, which select
    // counts, so the sum is 100001.
    EXPECT_EQ(
        Run("local t = {} for i = 1, 1e5 do table.insert(t, i) end return #t + select('#', LuaHelper.GetBytes 'x')"),
        "100001");
    EXPECT_EQ(Run("return xpcall"), "nil");

    Run("a = ('a'):rep(40) long = ('a'):rep(1e5)");
    // No subject holds a b, so the patterns try in vain all the ways to share out the letters:
    // twenty a* over forty letters have about 4e15. The last is a plain search, with some 50,000
    // starts and up to 50,000 letters to compare at each.
    for (const char* script : {"return a:find(('a*'):rep(20) .. 'b')", "return a:match('(' .. ('a-'):rep(20) .. ')b')",
                               "for _ in long:gmatch '.-.-b' do end", "return long:gsub('a*a*b', '')",
                               "return long:find(long:sub(1, 5e4) .. 'b', 1, true)"}) {
        // The fault alone isn't enough: it must also come within 20 seconds of processor time.
        const std::clock_t start = std::clock();
        EXPECT_NE(Run(script).find("runs too long"), std::string::npos) << script;
        EXPECT_LT((std::clock() - start) / CLOCKS_PER_SEC, 20) << script;
    }
    // Ordinary patterns must keep their usual results under the limit. In the third row ".." takes
    // only the first value of each find, so 100000 appears twice. In the fifth, two replacements
    // double a and b and leave c.
    const std::pair<const char*, const char*> sound[] = {
        {"return ((' '):rep(300) .. 'a-[b] 1 '):match '^%s*([^%]]+%]) ?%d+%s*$'", "a-[b]"},
        {"return #(long:gsub('a', 'bc'))", "200000"},
        {"return long:find('a', -1) .. long:find('a', 1e5)", "100000100000"},
        {"local n = 0 for _ in ('one two  three'):gmatch '%a+' do n = n + 1 end return n", "3"},
        {"return (('abc'):gsub('%w', '%0%0', 2))", "aabbc"},
        {"return pcall(string.find, 'a', '[a')", "false"},
    };
    for (auto& [script, answer] : sound) EXPECT_EQ(Run(script), answer) << script;

    // The script spoils its own globals: require is gone, and touching a missing name raises an
    // error. Require and GetGlobal on the C++ side must answer with nothing instead of failing.
    // The last line has no check; it is enough that it returns.
    Run("require = nil setmetatable(_G, { __index = error, __newindex = error })");
    sFolder->Write("assets/lua_txt/lua_script/module/late.lua.txt", "late = 1");
    EXPECT_FALSE(LuaViews::Instance()->luaEnv->Require("late"));
    EXPECT_FALSE(LuaViews::Instance()->luaEnv->GetGlobal("late"));
    LuaServices(LuaViews::Instance()->luaEnv->Get(), "more").Add("Say", [] { return 1; });
}

TEST_F(OwnScripts, MessagesOfTheServersReachScriptsAsNumbers) {
    std::map<int, RoomHooks::Scripts::Body> handlers;
    std::string sent;
    RoomHooks::Get().scripts.RegistNet = [&](int id, RoomHooks::Scripts::Body h, bool) { handlers[id] = h; };
    RoomHooks::Get().scripts.UnRegistNet = [&](int id) { handlers.erase(id); };
    RoomHooks::Get().scripts.SendNetMsg = [&](int id, std::string_view body) { sent = std::to_string(id) += body; };
    // The texts hold zero bytes, so the expected strings are built with their lengths: "5a", a
    // zero and "b" are 4 bytes.
    Run("LuaHelper.RegistNet(12, function(body) got = body end, true) LuaHelper.SendNetMsg(5, 'a\\0b')");
    EXPECT_EQ(sent, std::string("5a\0b", 4));
    // Lua reads \200 as a decimal number, which is 0xC8. What GetBytes gives must be sent as the
    // bytes themselves.
    Run("LuaHelper.SendNetMsg(6, LuaHelper.GetBytes '\\200\\0')");
    EXPECT_EQ(sent, std::string("6\xC8\0", 3));
    // A body reaches the script as decimal numbers with dashes between: 0x08, 0x96 and 0 become
    // "8-150-0".
    handlers[12](std::string_view("\x08\x96\0", 3));
    EXPECT_EQ(Run("return got"), "8-150-0");
    handlers[12]("");
    EXPECT_EQ(Run("return got"), "");
    Run("LuaHelper.UnRegistNet(12)");
    EXPECT_TRUE(handlers.empty());
    RoomHooks::Get().scripts = {};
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
    // The toggle is put back silently, so that SetOn(true) is a real change and leaves state at
    // "true". With the handler removed after that, SetOn(false) must no longer alter it.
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
    // A class that scripts may not use gives nil, joined here to the name of one they may.
    EXPECT_EQ(Run("LuaHelper.Raycast() return tostring(LuaHelper.GetClassType 'os') .. LuaHelper.GetClassType 'Text'"),
              "nilText");
    Run("LuaHelper.Raycast()");
    EXPECT_NE(log.All().find("LuaHelper.Raycast does nothing"), std::string::npos);
    // The hash comes back as a signed 32-bit number. 0xcbf43926 has its top bit set, so it reads
    // -873187034.
    EXPECT_EQ(Run("return LuaHelper.StringToHash '123456789'"), std::to_string(static_cast<int32_t>(0xcbf43926)));
    // A text must survive the way to bytes and back, also where a letter takes more than one byte.
    EXPECT_EQ(Run("return LuaHelper.GetUTF8String(LuaHelper.GetBytes 'añ')"), "añ");
    // Two counts of 1 side by side: the child's Text is also its only Graphic.
    EXPECT_EQ(Run("return #LuaHelper.GetComponents(child, 'Text') .. #LuaHelper.GetComponents(child, 'Graphic')"),
              "11");
    // The lists are position, scale and angles. The answer joins the name, y = 2.0 and the z angle
    // 90.0.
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
    // MoveScrollRectToCenter only works out the place; SetPlace applies it. The content overhangs
    // the viewport by 500 - 100 = 400, so a row 80 above the middle needs .5 + 80 / 400 = .7.
    scroll->SetPlace(LuaHelper::MoveScrollRectToCenter(scroll, row, content, viewport));
    EXPECT_NEAR(viewport->ToLocal(row->GetPosition()).y, 0, .1);
    // By the same sum this row would need 1.1, so the answer must stop at 1, the top.
    row->SetAnchoredPosition({0, 240});
    EXPECT_FLOAT_EQ(LuaHelper::MoveScrollRectToCenter(scroll, row, content, viewport).y, 1);
}

TEST_F(OwnScripts, IconsComeFromTheirFolderWhenTheyAreThere) {
    WWWLoadAvator::sFromAnywhere = true;
    const std::string folder = *sFolder / "icons", digest = "a9993e364706816aba3e25717850c26c9cd0d89d";  // of "abc"
    auto* image = Node::CreateRect("image", UIManager::Instance()->UiParent())->Add<Image>();
    // The first call finds no picture but makes the folder, so one can be saved there. The file is
    // named by the digest of the icon's address, without an ending.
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
    // image asks for the late picture and then at once for the local icon. When other has its
    // picture, the first answer has come too, so image must have turned it down if it is still 3
    // by 2.
    LuaHelper::DownIcon(server.url + "/late.png", image, false, "");
    LuaHelper::DownIcon("abc", image, false, folder);
    LuaHelper::DownIcon(server.url + "/late.png", other, false, "");  // answered after the first
    ASSERT_TRUE(GoOnUntil([&] { return other->GetSprite(); }, [this] { Frame(); }));
    EXPECT_EQ(other->GetNode()->GetSize(), Vec2(5, 5));
    EXPECT_EQ(image->GetNode()->GetSize(), Vec2(3, 2));

    bool failed = false;
    // Nothing is expected to answer here, so the last argument, the callback for a failure, must
    // be called.
    LuaHelper::DownIcon("http://127.0.0.1:1/a.png", image, true, folder, [&] { failed = true; });
    EXPECT_TRUE(GoOnUntil([&] { return failed; }, [this] { Frame(); }));
}

}  // namespace
}  // namespace cr
