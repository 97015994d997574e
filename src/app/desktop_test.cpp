// The engine as a person has it: its own loop, in a window of a real display, with mouse and keyboard.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/widgets.h"

// Last: its macros have common names.
#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace cr {
namespace {

/// A display of its own, which ends with the test however that does. It has no window manager and no compositor.
class Desktop {
public:
    Desktop() {
        int ends[2];
        if (pipe2(ends, O_CLOEXEC)) return;
        if ((mServer = fork()) == 0) {
            prctl(PR_SET_PDEATHSIG, SIGTERM);
            dup2(ends[1], STDOUT_FILENO);
            execlp("Xvfb", "Xvfb", "-displayfd", "1", "-screen", "0", "800x600x24", "-nolisten", "tcp", "-noreset",
                   "-bs", nullptr);
            _exit(127);
        }
        close(ends[1]);
        std::string name = ":";
        for (char c; read(ends[0], &c, 1) == 1 && c != '\n';) name += c;  // comes when it is ready
        close(ends[0]);
        setenv("DISPLAY", name.c_str(), true);
        setenv("SDL_VIDEODRIVER", "x11", true);
        setenv("SDL_MOUSE_FOCUS_CLICKTHROUGH", "1", true);  // else a click right after the focus may not count
        unsetenv("XMODIFIERS");                             // the input method of whoever runs this is not here
        display = XOpenDisplay(name.c_str());
    }
    ~Desktop() {
        if (display) XCloseDisplay(display);
        if (mServer > 0 && !kill(mServer, SIGTERM)) waitpid(mServer, nullptr, 0);
    }
    Desktop(const Desktop&) = delete;

    Display* display = nullptr;

private:
    pid_t mServer = 0;
};

/// Fills the window, notes what is done to it, and has a spot that never rests: all else is drawn but once.
struct Visitor : Component, IPointerClick, IDrag, IDragEnd, IPointerScroll {
    static constexpr unsigned long kFelt = 0x00FF00, kPaper = 0xFFFFFF;
    Display* x = nullptr;
    ::Window window = 0;
    Node* restless = nullptr;
    TextField* field = nullptr;
    std::string seen;
    Vec2 at{0};
    bool isFocused = true, isDone = false;

    void Note(const char* what, const PointerEvent& e) {
        if (!seen.ends_with(what)) seen += what;
        at = glm::round(e.position);
    }
    void OnPointerClick(PointerEvent& e) override { Note("click ", e); }
    void OnDrag(PointerEvent& e) override { Note("drag ", e); }
    void OnDragEnd(PointerEvent& e) override { Note(e.dragging ? "drop " : "lost ", e); }
    void OnPointerScroll(PointerEvent& e) override { Note("wheel ", e); }
    void OnFocus(bool focused) override { isFocused = focused; }
    void OnUpdate() override {
        restless->SetLocalPosition({Engine::Get().GetFrameCount() % 50, 0, 0});
        if (Engine::Get().GetInput().IsKeyDown(eKeyBack)) seen += "back ";
    }

    void Do(const std::string& words) { EXPECT_EQ(std::system(("xdotool " + words).c_str()), 0) << words; }
    std::string To(int left, int top) const { return fmt::format("mousemove --window {} {} {}", window, left, top); }
    unsigned long GetPixel(int left, int top) const {
        XImage* image = XGetImage(x, window, left, top, 1, 1, AllPlanes, ZPixmap);
        const unsigned long pixel = XGetPixel(image, 0, 0) & 0xFFFFFF;
        XDestroyImage(image);
        return pixel;
    }
    /// However slow the machine: only what never comes is given up, and then all that follows.
    Wait Comes(const char* what, std::function<bool()> holds) {
        XSync(x, false);
        return Until([this, what, holds, end = Engine::Get().GetRealTime() + 60] {
            if (testing::Test::HasFailure() || holds()) return true;
            if (Engine::Get().GetRealTime() > end) ADD_FAILURE() << what << " never came; seen: " << seen;
            return false;
        });
    }
    Wait Shows(int left, int top) {
        return Comes("the picture", [=, this] { return GetPixel(left, top) == kFelt; });
    }
    Wait Sees(const char* events) {
        return Comes(events, [=, this] { return seen == events && (seen.clear(), true); });
    }
    Wait Types(const char* text) {
        return Comes(text, [=, this] { return field->GetText() == text; });
    }
    Wait Focuses(::Window which) {
        XSetInputFocus(x, which, RevertToNone, CurrentTime);
        return Comes("the focus", [=, this] { return isFocused == (which == window); });
    }
    Wait Resizes(int width, int height) {
        XResizeWindow(x, window, width, height);
        return Comes("the size", [=] { return Engine::Get().GetScreenSize() == Vec2(width, height); });
    }

    Routine Visit() {
        co_await Shows(20, 20);
        co_await Focuses(window);

        Do(To(100, 60) + " click 1");
        co_await Sees("click ");
        EXPECT_EQ(at, Vec2(100, 300));
        Do("click 3 click 4");
        co_await Sees("wheel ");
        Do("mousedown 1 " + To(200, 80) + " mouseup 1");
        co_await Sees("drag drop ");
        Do("key Escape");
        co_await Sees("back ");

        field->Focus();
        co_await NextFrame();
        Do("type ace");
        co_await Types("ace");
        Do("key Left BackSpace Home Delete");
        co_await Types("e");

        // A keyboard with other letters. The numbers are the keys that others call A, C and V.
        EXPECT_EQ(std::system("setxkbmap ru"), 0);
        Do("key 54");
        co_await Types("\u0441e");
        Do("key ctrl+38 ctrl+54 ctrl+55 ctrl+55");
        co_await Types("\u0441e\u0441e");
        EXPECT_EQ(std::system("setxkbmap us"), 0);

        // Another window comes over it in the middle of a drag, and goes again.
        Do(To(100, 60) + " mousedown 1 " + To(200, 80));
        co_await Sees("drag ");
        const ::Window other = XCreateSimpleWindow(x, DefaultRootWindow(x), 0, 0, 800, 600, 0, 0, 0);
        XMapRaised(x, other);
        co_await Focuses(other);
        co_await Sees("lost ");
        Do("mouseup 1");
        XDestroyWindow(x, other);
        co_await Shows(20, 20);
        co_await Focuses(window);

        // Minimised, it draws nothing; then it shows what has changed meanwhile.
        XUnmapWindow(x, window);
        co_await Comes("the loss of the focus", [this] { return !isFocused; });
        Get<Image>()->SetColor(Color::Hex(kPaper));
        for (int i = 0; i < 5; ++i) co_await NextFrame();
        XMapWindow(x, window);
        co_await Comes("the new picture", [this] { return GetPixel(20, 20) == kPaper; });
        Get<Image>()->SetColor(Color::Hex(kFelt));
        co_await Focuses(window);

        XMoveWindow(x, window, 0, 0);
        co_await Resizes(800, 600);
        co_await Shows(780, 580);
        Do(To(700, 500) + " click 1");  // the first since the release that it never heard
        co_await Sees("click ");
        EXPECT_EQ(at, Vec2(700, 100));

        isDone = true;
        raise(SIGHUP);  // its terminal is closed
        co_await Comes("the end", [] { return Engine::Get().IsQuitting(); });
        Engine::Get().Quit();
    }
};

::Window FindWindow(Display* x, const std::string& title) {
    ::Window root, parent, *all = nullptr, found = 0;
    unsigned count = 0;
    XQueryTree(x, DefaultRootWindow(x), &root, &parent, &all, &count);
    for (unsigned i = 0; i < count; ++i) {
        XTextProperty name{};
        if (XGetWMName(x, all[i], &name) && title == reinterpret_cast<char*>(name.value)) found = all[i];
        XFree(name.value);
    }
    XFree(all);
    return found;
}

/// Pixels of it that are not transparent.
int CountIcon(Display* x, ::Window window) {
    Atom type;
    int format, opaque = 0;
    unsigned long count = 0, rest;
    unsigned char* data = nullptr;
    XGetWindowProperty(x, window, XInternAtom(x, "_NET_WM_ICON", false), 0, 1 << 20, false, XA_CARDINAL, &type, &format,
                       &count, &rest, &data);
    for (unsigned long i = 2; i < count; ++i) opaque += (reinterpret_cast<unsigned long*>(data)[i] >> 24 & 255) == 255;
    XFree(data);
    return opaque;
}

TEST(Desktop, MouseKeysAnotherWindowAndAnotherSize) {
    signal(SIGHUP, SIG_DFL);
    const Desktop desktop;
    ASSERT_TRUE(desktop.display) << "Xvfb did not start";
    EngineConfig config;
    config.drawing = EngineConfig::eWindow;
    config.width = 640;
    config.height = 360;
    Engine engine(config);
    ASSERT_TRUE(engine.HasScreen());
    const ::Window window = FindWindow(desktop.display, config.title);
    ASSERT_TRUE(window);
    EXPECT_GT(CountIcon(desktop.display, window), 32 * 32);

    auto* camera = Node::Create("camera")->Add<Camera>();
    Node* canvas = Node::CreateRect("canvas", nullptr);
    canvas->Add<Canvas>()->SetCamera(camera);
    Node* felt = Node::CreateRect("felt", canvas, {4000, 4000});
    felt->Add<Image>()->SetColor({0, 1, 0, 1});
    auto* visitor = felt->Add<Visitor>();
    visitor->x = desktop.display;
    visitor->window = window;
    visitor->restless = Node::CreateRect("restless", canvas, {20, 20});
    visitor->restless->Add<Image>();
    Node* box = Node::CreateRect("field", canvas, {100, 30});
    visitor->field = box->Add<TextField>();
    visitor->field->SetParts(Node::CreateRect("text", box, {100, 30})->Add<Text>(), nullptr);
    visitor->StartRoutine(visitor->Visit());
    engine.Run();
    EXPECT_TRUE(visitor->isDone);
}

}  // namespace
}  // namespace cr
