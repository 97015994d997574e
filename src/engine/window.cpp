/*
 * Opens an SDL window with an OpenGL ES 3 context, turns SDL's events into calls on Input and
 * Engine, and brings pictures to the screen. Poll moves text input to the focused component first,
 * then handles the waiting events. Places pass through three measures: window units as the mouse
 * reports them, pixels of the window, and the size the engine draws, which leaves out the bars and
 * may be reduced to fewer rows. A picture is shown either by Present, which swaps the OpenGL
 * buffers, or by writing to GetPixels and calling Show.
 */
#include "engine/window.h"

#include <SDL.h>
#include <librsvg/rsvg.h>
#include <signal.h>

#include <csignal>
#include <optional>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/store.h"

namespace cr {
namespace {

// What the screens are made for.
constexpr double kNarrowest = 4. / 3, kWidest = 2.4;
// In window units, not pixels. Both sizes are 16 to 9, between the narrowest and the widest shape,
// so they need no bars.
constexpr int kLeastWidth = 640, kLeastHeight = 360, kUsualWidth = 1280, kUsualHeight = 720;
// Key in the store: nonzero opens in a window next time, zero on the whole screen.
constexpr const char* kInWindow = "inWindow";

/// Below these letters all are Latin: é too.
constexpr SDL_Keycode kFirstGreek = 0x370;

/// Where the keyboard has other letters, Ctrl+C is the key that would be C.
SDL_Keycode GetLatin(const SDL_Keysym& key) {
    // A letter below the limit counts as it is written, wherever its key lies. Arrows and the like
    // carry the mask instead of a letter and are large numbers, so they must leave here before the
    // look at places.
    if (key.sym < kFirstGreek || key.sym & SDLK_SCANCODE_MASK) return key.sym;
    // The scancode names the place of a key as on a US keyboard. On a Russian one the key at C
    // gives 0x441, which is above the limit, and so becomes SDLK_c.
    switch (key.scancode) {
        case SDL_SCANCODE_A:
            return SDLK_a;
        case SDL_SCANCODE_C:
            return SDLK_c;
        case SDL_SCANCODE_V:
            return SDLK_v;
        case SDL_SCANCODE_X:
            return SDLK_x;
        default:
            return key.sym;
    }
}

// Gives the engine's number of a key, or 0 for keys it has no use for, which Handle then drops.
int KeyOf(const SDL_Keysym& key) {
    switch (GetLatin(key)) {
        case SDLK_ESCAPE:
        // The back button of Android does what Escape does.
        case SDLK_AC_BACK:
            return eKeyBack;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return eKeyEnter;
        case SDLK_BACKSPACE:
            return eKeyBackspace;
        case SDLK_DELETE:
            return eKeyDelete;
        case SDLK_LEFT:
            return eKeyLeft;
        case SDLK_RIGHT:
            return eKeyRight;
        case SDLK_HOME:
            return eKeyHome;
        case SDLK_END:
            return eKeyEnd;
        case SDLK_a:
            return eKeyA;
        case SDLK_c:
            return eKeyC;
        case SDLK_v:
            return eKeyV;
        case SDLK_x:
            return eKeyX;
        case SDLK_TAB:
            return eKeyTab;
        default:
            return 0;
    }
}

/// What changes between the whole screen and a window.
bool IsScreenKey(const SDL_Keysym& key) {
    return key.sym == SDLK_F11 || (key.mod & KMOD_ALT && KeyOf(key) == eKeyEnter);
}

// Asks the system itself, where SDL_GetMouseState only knows what events have told this program.
// State::missesPress lives on the difference between the two.
bool IsButtonDown() {
    return SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
}

/// Not among the assets: the window is there before any pack.
constexpr std::string_view kIcon = R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64">
  <rect x="2" y="2" width="60" height="60" rx="13" fill="#1f7355" stroke="#f0b93a" stroke-width="2.5"/>
  <rect x="12" y="13" width="27" height="38" rx="4" fill="#c4202e" stroke="#fdf7e8" stroke-width="2"
        transform="rotate(-14 25 32)"/>
  <g transform="translate(37 32) rotate(10)">
    <rect x="-15" y="-21" width="30" height="42" rx="4" fill="#fdf7e8" stroke="#0a3527"/>
    <path d="M0-13C4-7 11-4 11 2C11 8 4 9 1.4 5C1.6 9 3 11 5 13H-5C-3 11-1.6 9-1.4 5C-4 9-11 8-11 2C-11-4-4-7 0-13Z"
          fill="#1d2433"/>
  </g>
</svg>)svg";

void SetIcon(SDL_Window* window) {
    constexpr int kSide = 128;
    RsvgHandle* svg = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(kIcon.data()), kIcon.size(), nullptr);
    // A picture that can't be read only costs the icon; the window opens all the same.
    if (!svg) return;
    cairo_surface_t* picture = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, kSide, kSide);
    cairo_t* context = cairo_create(picture);
    const RsvgRectangle all{0, 0, kSide, kSide};
    if (rsvg_handle_render_document(svg, context, &all, nullptr)) {
        // Drawing may still be pending in cairo, and the pixels are read past it from here on.
        cairo_surface_flush(picture);
        // This surface only borrows cairo's pixels. So it is freed before the picture is
        // destroyed, and the window keeps its own copy of the icon.
        SDL_Surface* icon =
            SDL_CreateRGBSurfaceWithFormatFrom(cairo_image_surface_get_data(picture), kSide, kSide, 32,
                                               cairo_image_surface_get_stride(picture), SDL_PIXELFORMAT_ARGB8888);
        SDL_SetWindowIcon(window, icon);
        SDL_FreeSurface(icon);
    }
    cairo_destroy(context);
    cairo_surface_destroy(picture);
    g_object_unref(svg);
}

/// SDL makes SIGINT and SIGTERM end the program as the window's cross does; so does a terminal that is closed.
void QuitOnHangUp() {
    // SDL's handler for SIGTERM must be in place by then, or the raised signal would kill the
    // process at once; Open calls this after SDL is up. signal returns the handler from before,
    // and a hang-up that was ignored goes back to being ignored.
    if (signal(SIGHUP, [](int) { raise(SIGTERM); }) == SIG_IGN) signal(SIGHUP, SIG_IGN);  // as by nohup
}

}  // namespace

// What the window keeps between calls, and the conversions between its measures.
struct Window::State {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // Not owned; it has to outlive the window, as ChangeScreen writes to it.
    Store* store = nullptr;
    std::optional<SDL_FingerID> finger;  ///< the one that counts
    // The component SDL's text input was last started for. Compared with the focus at each Poll.
    Ref<Component> typing;
    // The engine draws at most so many rows; 0 means no limit.
    int mostRows = 0;
    // Set when the window has to be drawn again, until TakeExposed asks.
    bool isExposed = false;
    /// The button was let go over another window: SDL takes it for held, and will not report the next press.
    bool missesPress = false;
    // False without a visible window: then the picture has the full size that was asked for,
    // without bars.
    bool keepsShape = false;
    bool isCommand = false;  ///< Ctrl was held with the last key: it writes nothing
    // Filled anew by each Show; kept here so that its memory is used again.
    std::vector<SDL_Rect> parts;

    // In the units of mouse events and of SDL_SetWindowSize. At least 1 each way, since others
    // divide by it.
    Vec2 GetUnits() const {
        int w = 1, h = 1;
        SDL_GetWindowSize(window, &w, &h);
        return {std::max(w, 1), std::max(h, 1)};
    }
    // In pixels. On a dense screen this is more than GetUnits, for example twice as much.
    Vec2 GetWhole() const {
        int w = 1, h = 1;
        SDL_GL_GetDrawableSize(window, &w, &h);
        return {std::max(w, 1), std::max(h, 1)};
    }
    /// Of so many pixels, those between the bars.
    Part GetShown(glm::ivec2 whole) const {
        // Too wide a window gets bars left and right, too narrow a one above and below. 3840 by
        // 1080 allows 1080 * 2.4 = 2592 columns, which leaves 624 on each side; 1280 by 1024
        // allows 960 rows, which leaves 32 above and below.
        if (!keepsShape) return {0, 0, whole.x, whole.y};
        const int w = std::min(whole.x, static_cast<int>(std::ceil(whole.y * kWidest)));
        const int h = std::min(whole.y, static_cast<int>(std::ceil(whole.x / kNarrowest)));
        return {(whole.x - w) / 2, (whole.y - h) / 2, w, h};
    }
    // The size that the engine knows as its screen, and that pointer places are given in.
    Vec2 GetDrawnSize() const {
        const Part shown = GetShown(GetWhole());
        return Reduce({shown.width, shown.height}, mostRows);
    }
    /// From 0 to 1 across the window with y down, to pixels with y up.
    Vec2 Place(Vec2 part) const {
        // In a window of 3840 by 1080 without a limit of rows, {.5, .25} is the pixel {1920, 270}.
        // Less the bar of 624 that is again .5 and .25 of the shown part, and turned upwards
        // {1296, 810}. A place on a bar comes out below 0 or beyond the size.
        const Part shown = GetShown(GetWhole());
        part = (part * GetWhole() - Vec2(shown.x, shown.y)) / Vec2(shown.width, shown.height);
        return GetDrawnSize() * Vec2(part.x, 1 - part.y);
    }
    // Mouse events count in units, so they are divided by units and not by pixels; a dense screen
    // would otherwise shift them.
    Vec2 PlaceMouse(int x, int y) const { return Place(Vec2(x, y) / GetUnits()); }

    void ChangeScreen();
    void FitDesktop();
    void Handle(const SDL_Event& e, Input& input);
    void FollowFocus(const Input& input);
    void MakeUpForPress(Input& input);
};

Window::Window() : mState(std::make_unique<State>()) {}

// Also cleans up after an Open that failed halfway, hence the checks. The context goes before its
// window, and both before the video system. That last call answers the SDL_InitSubSystem in Open,
// so a Window may only be made once that has succeeded.
Window::~Window() {
    if (mState->context) SDL_GL_DeleteContext(mState->context);
    if (mState->window) SDL_DestroyWindow(mState->window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// Needs no open window. The signals keep their default effect afterwards: from then on they end
// the process without passing through Engine::Quit.
void Window::Alert(const char* title, const char* text) {
    for (int end : {SIGINT, SIGTERM}) std::signal(end, SIG_DFL);  // else they become events, which the box never reads
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title, text, nullptr);
}

// Returns null after logging the reason when there is no display or no context. The hints stand
// before SDL_InitSubSystem because the driver, among other things, is chosen there.
std::unique_ptr<Window> Window::Open(const EngineConfig& config, Store& store) {
    bool shown = config.drawing == EngineConfig::eWindow;
    if (!shown) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");  // for GetPixels
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");        // every touch once
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Back then arrives as a key, which KeyOf knows, and doesn't close the program by itself.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    // Long compositions then come as SDL_TEXTEDITING_EXT, with text that Handle has to free.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        LogError("There is no display: {}", SDL_GetError());
        return nullptr;
    }
    // When every other driver fails, the library takes the one that no one sees.
    if (shown && !std::getenv("SDL_VIDEODRIVER") && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
        LogError("There is no display to open a window on");
        // No Window exists yet whose destructor would do this.
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    // Set before the window is created, since its pixel format is chosen together with it.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    // From here on, each return of null lets the destructor take down what there is.
    std::unique_ptr<Window> w(new Window);
    State& s = *w->mState;
    s.store = &store;
    uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    // A size in the config means a window of that size, whatever the store says.
    const bool isSized = config.width > 0;
    if (!isSized && !store.GetInt(kInWindow)) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    s.window = SDL_CreateWindow(config.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                isSized ? config.width : kUsualWidth, isSized ? config.height : kUsualHeight,
                                flags | (shown ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN));
    // Without a window there is no context either, so the one check below catches both failures.
    if (s.window) s.context = SDL_GL_CreateContext(s.window);
    if (!s.context) {
        LogError("OpenGL ES 3 is missing: {}", SDL_GetError());
        return nullptr;
    }
    if (shown) SetIcon(s.window);
    QuitOnHangUp();
    s.keepsShape = shown;
    if (shown) SDL_SetWindowMinimumSize(s.window, kLeastWidth, kLeastHeight);
    // A visible window waits for the screen at each swap; a hidden one runs as fast as it can.
    SDL_GL_SetSwapInterval(shown ? 1 : 0);
    // SDL may begin with text input on. FollowFocus starts it when a component gets the focus.
    SDL_StopTextInput();
    return w;
}

// Goes by the present state of the window. The choice is stored only after the change worked, so a
// refusal doesn't alter how the next start looks. The new size reaches the engine by its own
// event.
void Window::State::ChangeScreen() {
    const bool toWindow = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    if (SDL_SetWindowFullscreen(window, toWindow ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP))
        return LogWarning("The screen stays as it is: {}", SDL_GetError());
    store->SetInt(kInWindow, toWindow);
}

/// A window as large as the screen would lose its lowest rows, since its title takes some.
void Window::State::FitDesktop() {
    SDL_Rect room;
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN ||
        SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room))
        return;
    // The usable room is for the window with its frame, while SDL's size is that of the inside
    // alone. With a room of 1280 by 700 and a title of 30, a window of 1280 by 720 becomes 1280 by
    // 670.
    int top, left, bottom, right;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    const glm::ivec2 size = GetUnits(), most{room.w - left - right, room.h - top - bottom};
    const glm::ivec2 fitting = glm::min(size, most);
    // Moving the window below causes another move event, which comes back here. Leaving when it
    // fits is what ends that circle.
    if (fitting == size) return;
    SDL_SetWindowSize(window, fitting.x, fitting.y);
    SDL_SetWindowPosition(window, room.x + left, room.y + top);
}

// One event at a time, in the order they came. Pointer places are converted at once, so those
// after a change of size are measured by the new size.
void Window::State::Handle(const SDL_Event& e, Input& input) {
    Engine& engine = Engine::Get();
    switch (e.type) {
        case SDL_QUIT:
        case SDL_APP_TERMINATING:
            return engine.Quit();
        case SDL_APP_WILLENTERBACKGROUND:
            return engine.SetPaused(true);
        case SDL_APP_DIDENTERFOREGROUND:
            return engine.SetPaused(false);
        case SDL_WINDOWEVENT:
            if (e.window.event == SDL_WINDOWEVENT_EXPOSED) isExposed = true;
            if (e.window.event == SDL_WINDOWEVENT_MOVED) FitDesktop();  // the desktop has just given it its frame
            if (e.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
                // SDL believes the button is held, the system says it is not: the release went to
                // another window.
                missesPress = SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK && !IsButtonDown();
                engine.SetFocused(true);
            }
            if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) engine.SetFocused(false);
            if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                Vec2 size = GetDrawnSize();
                // The engine gets the size it draws, not that of the window, the same one that
                // Place uses.
                engine.SetScreenSize(static_cast<int>(size.x), static_cast<int>(size.y));
            }
            return;

        case SDL_MOUSEMOTION:
            return input.PointerMove(PlaceMouse(e.motion.x, e.motion.y));
        case SDL_MOUSEBUTTONDOWN:
            if (e.button.button == SDL_BUTTON_LEFT) input.PointerDown(PlaceMouse(e.button.x, e.button.y));
            return;
        case SDL_MOUSEBUTTONUP:
            if (e.button.button != SDL_BUTTON_LEFT) return;
            // The next press and its release may both come before Poll looks at the button. Input
            // then still gets a press before the release, so a quick click counts.
            MakeUpForPress(input);
            return input.PointerUp(PlaceMouse(e.button.x, e.button.y));
        case SDL_MOUSEWHEEL:
            // The precise amounts keep the fractions of a notch that touchpads send.
            return input.Wheel(PlaceMouse(e.wheel.mouseX, e.wheel.mouseY), {e.wheel.preciseX, e.wheel.preciseY});

        case SDL_FINGERDOWN:
            // While one finger is down, others are ignored, with their motion and release.
            if (finger) return;
            finger = e.tfinger.fingerId;
            return input.PointerDown(Place({e.tfinger.x, e.tfinger.y}));
        case SDL_FINGERMOTION:
            if (finger == e.tfinger.fingerId) input.PointerMove(Place({e.tfinger.x, e.tfinger.y}));
            return;
        case SDL_FINGERUP:
            // With no finger kept, the comparison is unequal for any id, so a stray release ends
            // here.
            if (finger != e.tfinger.fingerId) return;
            finger.reset();
            input.PointerUp(Place({e.tfinger.x, e.tfinger.y}));
            return input.PointerMove({-1, -1});  // a lifted finger hovers over nothing

        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            // Text events carry no modifiers, so the last key event, down or up, decides for them.
            isCommand = e.key.keysym.mod & (KMOD_CTRL | KMOD_GUI);
            // Before KeyOf, or Alt+Enter would also reach a text field as Enter. Repeats are
            // swallowed too, so holding the keys changes the screen once.
            if (IsScreenKey(e.key.keysym)) {
                if (e.type == SDL_KEYDOWN && !e.key.repeat) ChangeScreen();
                return;
            }
            const int key = KeyOf(e.key.keysym);
            // Holding Back counts once, while Backspace and the arrows go on repeating.
            if (!key || (key == eKeyBack && e.key.repeat)) return;
            if (e.type == SDL_KEYUP) return input.KeyUp(key);
            return input.KeyDown(key, e.key.keysym.mod & KMOD_SHIFT, isCommand);
        }
        case SDL_TEXTINPUT:
            if (!isCommand) input.Text(e.text.text);
            return;
        case SDL_TEXTEDITING:
            return input.Composition(e.edit.text, e.edit.start);
        case SDL_TEXTEDITING_EXT:
            input.Composition(e.editExt.text, e.editExt.start);
            // The text of this event belongs to the receiver, and Input has had it by now.
            return SDL_free(e.editExt.text);
    }
}

void Window::State::FollowFocus(const Input& input) {
    Component* now = input.GetFocus();
    // A field that was destroyed leaves both sides null while SDL still takes text. The second
    // half catches that, so that the keyboard is closed.
    if (typing.Get() == now && (now || !SDL_IsTextInputActive())) return;
    typing = now;
    if (!now) return SDL_StopTextInput();
    // The system puts its candidates beside the field, and on a phone moves it above the keyboard.
    Node* node = now->GetNode();
    Rect r = node->GetRect();
    Vec2 a = WorldToScreen(node, node->ToWorld({r.x, r.y, 0}));
    Vec2 b = WorldToScreen(node, node->ToWorld({r.x + r.w, r.y + r.h, 0}));
    // SDL wants the place in window units, so the bars are measured in units here too.
    const Part shown = GetShown(GetUnits());
    // Window units per drawn pixel. With 2560 by 1440 drawn in 1280 by 720 units it is .5, and a
    // field from {200, 100} to {600, 180} becomes x 100, y (1440 - 180) * .5 = 630, 200 wide and
    // 40 high. The upper corner b gives the y, as SDL counts from the top.
    Vec2 unit = Vec2(shown.width, shown.height) / GetDrawnSize();
    SDL_Rect place{shown.x + static_cast<int>(a.x * unit.x),
                   shown.y + static_cast<int>((GetDrawnSize().y - b.y) * unit.y),
                   static_cast<int>((b.x - a.x) * unit.x), static_cast<int>((b.y - a.y) * unit.y)};
    // Before the start, so that the keyboard or the candidates open at the new field and not at
    // the last one.
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void Window::State::MakeUpForPress(Input& input) {
    // Clears the mark as it reads it: a lost press is made up for once, by whichever caller comes
    // first.
    if (!std::exchange(missesPress, false)) return;
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    input.PointerDown(PlaceMouse(x, y));
}

void Window::Poll() {
    Input& input = Engine::Get().GetInput();
    // Before the events, so that text input already belongs to the field that got the focus since
    // the last call.
    mState->FollowFocus(input);
    for (SDL_Event e; SDL_PollEvent(&e);) mState->Handle(e, input);
    // After the events, for a button that is still held: no event will report this press, so the
    // system is asked as long as one is missing and the mouse is over the window.
    if (mState->missesPress && SDL_GetMouseFocus() && IsButtonDown()) mState->MakeUpForPress(input);
}

// True once after the window was uncovered; asking resets it.
bool Window::TakeExposed() {
    return std::exchange(mState->isExposed, false);
}

bool Window::IsMinimised() const {
    return SDL_GetWindowFlags(mState->window) & SDL_WINDOW_MINIMIZED;
}

void Window::Present() {
    SDL_GL_SwapWindow(mState->window);
}

// Direct access to the window's memory, or an empty result where that isn't possible: only under
// X11, with 4 bytes per pixel, red in the third byte and blue in the lowest. Ask again after a
// change of size, as SDL then replaces the surface.
Window::Pixels Window::GetPixels() {
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return {};
    const SDL_Surface* s = SDL_GetWindowSurface(mState->window);
    if (!s || s->format->BytesPerPixel != 4 || s->format->Rmask != 0xFF0000 || s->format->Bmask != 0xFF) return {};
    const Part shown = mState->GetShown({s->w, s->h});
    const int row = s->pitch / 4;
    // Starts behind the bars. The last value is the step from row to row in pixels, which is more
    // than the width when there are bars at the sides: 3840 for 2592 shown.
    return {static_cast<uint32_t*>(s->pixels) + shown.y * row + shown.x, shown.width, shown.height, row};
}

// Brings parts of what was written through GetPixels to the screen. They count from the upper left
// corner of the shown part, so the bars are added here.
void Window::Show(const std::vector<Part>& parts) {
    std::vector<SDL_Rect>& all = mState->parts;
    all.clear();
    SDL_Surface* s = SDL_GetWindowSurface(mState->window);
    if (!s) return;
    const auto [x, y, w, h] = mState->GetShown({s->w, s->h});
    for (const Part& p : parts) {
        all.push_back({x + p.x, y + p.y, p.width, p.height});
        // A part smaller than the picture leaves the bars as they are.
        if (p.width < w || p.height < h) continue;
        // The bars come with every whole picture.
        for (const SDL_Rect& bar : {SDL_Rect{0, 0, x, s->h}, SDL_Rect{x + w, 0, s->w - x - w, s->h},
                                    SDL_Rect{0, 0, s->w, y}, SDL_Rect{0, y + h, s->w, s->h - y - h}})
            if (!SDL_RectEmpty(&bar) && SDL_FillRect(s, &bar, 0) == 0) all.push_back(bar);
    }
    SDL_UpdateWindowSurfaceRects(mState->window, all.data(), static_cast<int>(all.size()));
}

void Window::MakeCurrent() {
    SDL_GL_MakeCurrent(mState->window, mState->context);
}

// What the engine draws. With a limit of rows this is smaller than GetShownPart, the pixels it
// covers in the window.
Vec2 Window::GetSize() const {
    return mState->GetDrawnSize();
}

Window::Part Window::GetShownPart() const {
    return mState->GetShown(mState->GetWhole());
}

// Counts from the next question for the size, and pointer places follow it at once. The engine
// isn't told from here.
void Window::SetMostRows(int rows) {
    mState->mostRows = rows;
}

// Works on the window whose context is current, and answers false when there is none. The engine
// learns the new size from the event that follows in Poll.
bool Window::Resize(int width, int height) {
    SDL_Window* window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GL_GetCurrentWindow() : nullptr;
    if (window) SDL_SetWindowSize(window, width, height);
    return window;
}

// Keeps the shape and never enlarges; 0 rows or fewer mean no limit. The width is rounded down to
// an even number of at least 2: 1366 by 768 at 600 rows gives 1067.19, so 1066 by 600.
Vec2 Window::Reduce(Vec2 size, int rows) {
    if (rows <= 0 || size.y <= static_cast<float>(rows)) return size;
    const int width = static_cast<int>(double(size.x) / size.y * rows);
    return {std::max(width & ~1, 2), rows};
}

}  // namespace cr
