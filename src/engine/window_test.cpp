/*
 * Runs a real Engine without a screen and feeds it through SDL's own event queue. A test pushes
 * raw SDL events, calls Frame so that the engine takes them in, and then compares what Input, the
 * text field or the screen size say. SDL counts y from the top and Input from the bottom, so
 * expected heights are turned over. The tests of window sizes ask for a real window, but on SDL's
 * offscreen driver.
 */
#include "engine/window.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/input.h"
#include "engine/testing.h"
#include "engine/widgets.h"

namespace cr {
namespace {

TEST(WindowTest, WhatHappensThereReachesTheEngine) {
    EngineConfig config;
    config.drawing = EngineConfig::eOffscreen;
    config.width = 800;
    config.height = 600;
    Engine engine(config);
    ASSERT_EQ(engine.GetScreenSize(), Vec2(800, 600));
    EXPECT_TRUE(std::string_view(reinterpret_cast<const char*>(glGetString(GL_VERSION))).starts_with("OpenGL ES 3"));

    // SDL copies a pushed event into its queue, so the local one may end with the lambda. It
    // starts zeroed, and the caller's function sets only the fields that matter.
    auto push = [](auto fill) {
        SDL_Event e{};
        fill(e);
        SDL_PushEvent(&e);
    };
    Input& input = engine.GetInput();
    // SDL gives the place of a finger as parts of the window, 0 to 1 from the top left corner, not
    // in pixels.
    auto finger = [&](uint32_t type, int id, float x, float y) {
        push([&](SDL_Event& e) {
            e.type = type;
            e.tfinger.fingerId = id;
            e.tfinger.x = x;
            e.tfinger.y = y;
        });
    };
    finger(SDL_FINGERDOWN, 7, .5f, .25f);
    finger(SDL_FINGERDOWN, 8, 0, 0);  // a second one is nobody's
    finger(SDL_FINGERUP, 8, 0, 0);
    engine.Frame(.03);
    // Finger 8 came and went in the same frame, yet finger 7 still holds: its place is .5 * 800 =
    // 400 and 600 - .25 * 600 = 450.
    EXPECT_TRUE(input.IsPressed());
    EXPECT_EQ(input.GetPosition(), Vec2(400, 450));
    finger(SDL_FINGERUP, 7, .5f, .25f);
    // The first press and its repeat arrive in one frame, and the repeat must not hide the press.
    for (int repeat : {0, 1})
        push([&](SDL_Event& e) {
            e.type = SDL_KEYDOWN;
            e.key.keysym.sym = SDLK_AC_BACK;
            e.key.repeat = repeat;
        });
    engine.Frame(.03);
    EXPECT_FALSE(input.IsPressed());
    EXPECT_TRUE(input.IsKeyDown(eKeyBack));

    push([](SDL_Event& e) {
        e.type = SDL_MOUSEBUTTONDOWN;
        e.button.button = SDL_BUTTON_LEFT;
        e.button.x = 10;
        e.button.y = 20;
    });
    engine.Frame(.03);
    EXPECT_EQ(input.GetPosition(), Vec2(10, 580));
    // Going to the background has to end the press, as no button-up event was sent for the mouse.
    push([](SDL_Event& e) { e.type = SDL_APP_WILLENTERBACKGROUND; });
    engine.Frame(.03);
    EXPECT_FALSE(input.IsPressed());
    push([](SDL_Event& e) { e.type = SDL_QUIT; });
    engine.Frame(.03);
    EXPECT_TRUE(engine.IsQuitting());
}

TEST(WindowTest, CommandsWorkOnKeyboardsOfAllLanguages) {
    EngineConfig config;
    config.drawing = EngineConfig::eOffscreen;
    Engine engine(config);
    // One keystroke as SDL reports it: key down, the text it makes, key up, all before a single
    // frame. The text comes with Ctrl held too, so a field that took it would fail the comparison
    // below.
    auto press = [&](SDL_Keysym key, const char* letter) {
        SDL_Event e{};
        e.type = SDL_KEYDOWN;
        e.key.keysym = key;
        SDL_PushEvent(&e);
        SDL_Event text{};
        text.type = SDL_TEXTINPUT;
        SDL_strlcpy(text.text.text, letter, sizeof text.text.text);
        SDL_PushEvent(&text);
        e.type = SDL_KEYUP;
        SDL_PushEvent(&e);
        engine.Frame(.03);
    };
    // French has its A on the key where English has Q, so there the symbol must decide. The
    // symbols of the last three are no Latin letters, so there the place of the key must.
    const struct {
        const char* layout;
        SDL_Keycode a, c, v;
        const char* letters[3];
        SDL_Scancode keyA = SDL_SCANCODE_A;
    } kCases[] = {{"English", 'a', 'c', 'v', {"a", "c", "v"}},
                  {"French", 'a', 'c', 'v', {"a", "c", "v"}, SDL_SCANCODE_Q},
                  {"Russian", 0x444, 0x441, 0x43C, {"ф", "с", "м"}},
                  {"Urdu", 0x627, 0x686, 0x637, {"ا", "چ", "ط"}},
                  {"Hindi", 0x94B, 0x92E, 0x928, {"ो", "म", "न"}}};
    for (auto& k : kCases) {
        SCOPED_TRACE(k.layout);
        auto* field = Node::CreateRect("field", nullptr, {300, 50})->Add<TextField>();
        field->Focus();
        engine.Frame(.03);
        const std::string word = k.letters[1];
        press({.scancode = SDL_SCANCODE_C, .sym = k.c}, k.letters[1]);
        EXPECT_EQ(field->GetText(), word);
        // Select all, copy, then paste twice: the first paste replaces the selected word and the
        // second adds to it, which gives the word two times.
        press({.scancode = k.keyA, .sym = k.a, .mod = KMOD_LCTRL}, k.letters[0]);
        press({.scancode = SDL_SCANCODE_C, .sym = k.c, .mod = KMOD_LCTRL}, k.letters[1]);
        for (int i = 0; i < 2; ++i) press({.scancode = SDL_SCANCODE_V, .sym = k.v, .mod = KMOD_RCTRL}, k.letters[2]);
        EXPECT_EQ(field->GetText(), word + word);
        field->GetNode()->Destroy();
    }
}

TEST(WindowTest, KeepsAShapeThatTablesFit) {
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    EngineConfig config;
    config.drawing = EngineConfig::eWindow;
    Engine engine(config);
    // The drawn shape stays between 4:3 and 12:5. At 800 by 1000 it is 800 by 600, with bars of
    // (1000 - 600) / 2 = 200 above and below; 1600 by 500 leaves 200 at either side. The last case
    // asks for too small a window and gets 640 by 360.
    const struct {
        glm::ivec2 window;
        Vec2 drawn;
        glm::ivec2 corner;  ///< of what is drawn, in the window
    } kCases[] = {{{1024, 768}, {1024, 768}, {0, 0}},
                  {{800, 1000}, {800, 600}, {0, 200}},
                  {{1600, 500}, {1200, 500}, {200, 0}},
                  {{100, 100}, {640, 360}, {0, 0}}};
    for (auto& c : kCases) {
        ASSERT_TRUE(Window::Resize(c.window.x, c.window.y));
        SDL_Event e{};
        // The mouse counts from the window's corner, bars included, while Input counts from the
        // drawn part.
        e.type = SDL_MOUSEMOTION;
        e.motion.x = c.corner.x + 10;
        e.motion.y = c.corner.y + 20;
        SDL_PushEvent(&e);
        engine.Frame(.03);
        EXPECT_EQ(engine.GetScreenSize(), c.drawn) << c.window.x;
        EXPECT_LT(glm::distance(engine.GetInput().GetPosition(), Vec2(10, c.drawn.y - 20)), .01f) << c.window.x;
    }
}

TEST(WindowTest, TakesNoMoreThanTheDesktopLeaves) {
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    EngineConfig config;
    config.drawing = EngineConfig::eWindow;
    config.width = 1280;
    config.height = 720;
    Engine engine(config);
    SDL_Rect room;
    ASSERT_EQ(SDL_GetDisplayUsableBounds(0, &room), 0);
    // With a desktop as wide as the window asked for, the test would prove nothing.
    ASSERT_LT(room.w, config.width);
    SDL_Event e{};
    e.type = SDL_WINDOWEVENT;
    e.window.event = SDL_WINDOWEVENT_MOVED;
    SDL_PushEvent(&e);
    for (int i = 0; i < 2; ++i) engine.Frame(.03);
    EXPECT_EQ(engine.GetScreenSize(), Vec2(room.w, 720));
}

TEST(WindowTest, FillsTheScreenOrNotAsThePlayerHasLastChosen) {
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const TemporaryFolder data;
    EngineConfig config;
    config.drawing = EngineConfig::eWindow;
    config.dataFolder = data.GetPath();
    // The four starts share one data folder, so each finds what was chosen before. F11 leaves the
    // full screen, Alt+Enter returns to it, and the third start, with a size of its own, must not
    // alter the stored choice that the fourth one reads.
    const struct {
        glm::ivec2 size;
        bool isFull;
        SDL_Keysym change;
    } kStarts[] = {{{0, 0}, true, {.sym = SDLK_F11}},
                   {{0, 0}, false, {.sym = SDLK_RETURN, .mod = KMOD_LALT}},
                   {{800, 600}, false, {.sym = SDLK_RETURN}},
                   {{0, 0}, true, {}}};
    for (auto& s : kStarts) {
        config.width = s.size.x;
        config.height = s.size.y;
        Engine engine(config);
        const Vec2 window = s.size.x ? Vec2(s.size) : Vec2(1280, 720);
        EXPECT_EQ(engine.GetScreenSize() != window, s.isFull) << &s - kStarts;
        SDL_Event e{};
        e.type = SDL_KEYDOWN;
        e.key.keysym = s.change;
        SDL_PushEvent(&e);
        // If a repeat counted as another press, it would undo the change at once.
        e.key.repeat = 1;  // it is held for a while
        SDL_PushEvent(&e);
        engine.Frame(.03);
        // Enter reaches the game only when pressed alone; with Alt it belongs to the window.
        EXPECT_EQ(engine.GetInput().IsKeyDown(eKeyEnter), s.size.x > 0);
    }
}

}  // namespace
}  // namespace cr
