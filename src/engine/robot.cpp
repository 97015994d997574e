/*
 * Drives the engine by commands read from standard input, one a line, and prints an answer to each
 * that ends in "ok" or begins with "no: ". Run gathers the lines and gives them to Do; Answer
 * reads the words and carries the command out, finding nodes by path and feeding Input with
 * pointer and key events. Commands that take time run the frames themselves, so the next line
 * waits until they are done. mPoint is shared by press, drag and release, which belong in that
 * order; mRealTime decides whether Frame follows the clock or takes fixed steps of kFrameSeconds.
 */
#include "engine/robot.h"

#include <poll.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <thread>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/pace.h"
#include "engine/picture.h"
#include "engine/renderer.h"
#include "engine/text.h"
#include "engine/widgets.h"
#include "engine/window.h"

namespace cr {
namespace {

constexpr double kFilmStep = .15, kLongestFilm = 60;
constexpr int kFilmWidth = 400, kSheetWidth = 1720;

/// Copies are named "X(Clone)"; who tries the client need not know.
bool IsNamed(const Node* n, std::string_view name) {
    std::string_view own = n->GetName();
    return own == name || (own.ends_with("(Clone)") && own.substr(0, own.size() - 7) == name);
}

// Compares from the last part of the path upwards, each part with the next parent: "Menu/Play"
// fits a Play whose direct parent is Menu, wherever that Menu hangs.
bool EndsWith(const Node* n, std::string_view path) {
    for (; n; n = n->GetParent()) {
        size_t slash = path.rfind('/');
        if (!IsNamed(n, path.substr(slash + 1))) return false;  // npos + 1 is 0
        if (slash == path.npos) return true;
        path = path.substr(0, slash);
    }
    return false;
}

template <class F>
bool Walk(const std::vector<Node*>& nodes, F visit) {
    for (Node* n : nodes)
        if (visit(n) || Walk(n->GetChildren(), visit)) return true;
    return false;
}

/// The first that is shown, else the first at all.
Node* FindNode(std::string_view path) {
    int number = 1;
    if (size_t sign = path.rfind('#'); sign != path.npos) {
        number = std::max(1, std::atoi(std::string(path.substr(sign + 1)).c_str()));
        path = path.substr(0, sign);
    }
    Node *shown = nullptr, *any = nullptr;
    int seen = 0;
    Walk(Engine::Get().GetRoots(), [&](Node* n) {
        if (!EndsWith(n, path)) return false;
        if (!any) any = n;
        if (n->IsActive() && ++seen == number) shown = n;
        return shown != nullptr;
    });
    // Falling back to a hidden node lets Aim tell "is hidden" from "no node". "Item#3" has no such
    // fallback: with only two shown, the answer is null and not the first.
    return shown || number > 1 ? shown : any;
}

bool IsTextShown(std::string_view text) {
    return Walk(Engine::Get().GetRoots(), [&](Node* n) {
        Text* t = n->IsActive() ? n->Get<Text>() : nullptr;
        return t && t->IsEnabled() && t->GetText().find(text) != std::string::npos;
    });
}

Vec2 CenterOf(const Node* n) {
    return WorldToScreen(n, n->HasRect() ? n->ToWorld(Vec3(n->GetRect().Center(), 0)) : n->GetPosition());
}

/// Of its view: the outermost.
const Canvas* GetView(const Node* n) {
    const Canvas* view = nullptr;
    for (; n; n = n->GetParent())
        if (auto* c = n->Get<Canvas>()) view = c;
    return view;
}

/// Another view in front of its own: one that takes the touches there, such as the loading screen, or a picture that is
/// a view by itself, as which the last screen fades away; none.
const Node* GetCover(const Node* n) {
    const Canvas* view = GetView(n);
    if (!view) return nullptr;
    const Node* picture = nullptr;
    Walk(Engine::Get().GetRoots(), [&](Node* other) {
        auto* c = other->IsActive() && other->Get<RawImage>() ? other->Get<Canvas>() : nullptr;
        if (c && c != view && c->GetOrder() > view->GetOrder()) picture = other;
        return picture != nullptr;
    });
    if (picture) return picture;
    const auto hits = Engine::Get().GetInput().HitTest(CenterOf(n));
    // Hits count only if the node's own view is among them, and then hits[0] tells which view is
    // in front. A view that takes no touches at this point passes as uncovered here.
    const bool takes = std::any_of(hits.begin(), hits.end(), [&](auto& hit) { return GetView(hit.Get()) == view; });
    const Canvas* front = takes ? GetView(hits[0].Get()) : view;
    return !front || front == view ? nullptr : front->GetNode();
}

void Describe(Node* n, int depth, std::string& out) {
    out += std::string(2 * static_cast<size_t>(depth), ' ') + n->GetName();
    if (!n->IsActive()) {
        out += " (hidden)\n";
        return;
    }
    if (CanvasOf(n)) {
        Vec2 c = CenterOf(n);
        out += fmt::format(" @{:.0f} {:.0f}", c.x, c.y);
    }
    if (auto* t = n->Get<Text>()) out += fmt::format(" \"{}\"", t->GetText());
    if (auto* i = n->Get<Image>(); i && i->GetSprite()) out += " [" + i->GetSprite()->name + "]";
    if (auto* t = n->Get<Toggle>()) out += t->IsOn() ? " toggle on" : " toggle off";
    if (auto* s = n->Get<Slider>()) out += fmt::format(" slider {}", s->GetValue());
    if (auto* f = n->Get<TextField>()) out += fmt::format(" field \"{}\"", f->GetText());
    if (n->Get<Button>()) out += " button";
    if (auto* p = n->Get<Pressable>(); p && !p->IsInteractive()) out += " (off)";
    out += "\n";
    for (Node* c : n->GetChildren()) Describe(c, depth + 1, out);
}

/// Small pictures beside each other, in rows, on white.
class Sheet {
public:
    void Add(const Picture& p) {
        // Shrinks by whole numbers: 1280 x 720 gives shrink 3, cells of 426 x 240 and 1720 / 430 =
        // 4 columns, so the sixth picture, at mCount 5, goes to left 430, top 244.
        const int shrink = std::max(1, p.width / kFilmWidth), w = p.width / shrink, h = p.height / shrink;
        const int columns = std::max(1, kSheetWidth / (w + kGap));
        const int left = mCount % columns * (w + kGap), top = mCount / columns * (h + kGap);
        // The first picture fixes the width. Rows are then only added below, so the resize keeps
        // earlier pixels in place; its 255 makes new ones white and opaque, and the alpha is not
        // written again.
        if (!mCount++) mSheet.width = columns * (w + kGap);
        mSheet.height = std::max(mSheet.height, top + h + kGap);
        mSheet.pixels.resize(size_t{4} * mSheet.width * mSheet.height, 255);
        // The window may have changed its size meanwhile.
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < std::min(w, mSheet.width - left); ++x)
                for (int part = 0; part < 3; ++part) {
                    int sum = 0;
                    for (int i = 0; i < shrink * shrink; ++i)
                        sum +=
                            p.pixels[(size_t(y * shrink + i / shrink) * p.width + x * shrink + i % shrink) * 4 + part];
                    mSheet.pixels[(size_t(top + y) * mSheet.width + left + x) * 4 + part] =
                        static_cast<uint8_t>(sum / (shrink * shrink));
                }
    }
    const Picture& Get() const { return mSheet; }

private:
    static constexpr int kGap = 4;
    Picture mSheet;
    int mCount = 0;
};

}  // namespace

/// A command line, word by word.
struct Robot::Words {
    // A view into the caller's line, which must outlive it. A copy of Words serves as a bookmark:
    // assigning it back returns to that word.
    std::string_view rest;

    void Skip() {
        while (!rest.empty() && rest.front() == ' ') rest.remove_prefix(1);
    }
    // A quoted word may hold spaces, and without its closing quote it takes the rest of the line.
    // The one separator behind the word goes too; with nothing left the result is empty.
    std::string Next() {
        Skip();
        bool quoted = rest.starts_with('"');
        if (quoted) rest.remove_prefix(1);
        size_t end = std::min(rest.find(quoted ? '"' : ' '), rest.size());
        std::string word(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
        return word;
    }
    /// Takes the next word only if it is a number.
    bool Number(double& out) {
        Words after = *this;
        std::string word = after.Next();
        char* end;
        double n = std::strtod(word.c_str(), &end);
        // The whole word must be used up, so "5s" is refused, as are "inf" and "nan". Neither out
        // nor the position has changed by then, which lets callers keep a default.
        if (word.empty() || *end || !std::isfinite(n)) return false;
        out = n;
        *this = after;
        return true;
    }
};

void Robot::Step(double seconds) {
    mEngine.Frame(seconds);
    // Set with fixed steps too, so that a later frame by the clock does not count the time spent
    // here.
    mLast = Clock::now();
}

double Robot::Frame() {
    if (!mRealTime) {
        Step(kFrameSeconds);
        return kFrameSeconds;
    }
    // A slow frame is followed by a long one: the client must not fall behind its servers.
    std::this_thread::sleep_until(mLast + std::chrono::duration<double>(GetPace(mEngine)));
    const auto now = Clock::now();
    const double seconds = std::chrono::duration<double>(now - mLast).count();
    // Taken before the engine's frame, so that the time this frame costs is part of the next one's
    // seconds.
    mLast = now;
    mEngine.Frame(seconds);
    return seconds;
}

// Returns why the place cannot be used, or an empty string. Two numbers are taken as they are,
// without a check; a node must be active, on the screen and, for a press, not covered.
std::string Robot::Aim(Words& words, bool toPress, Vec2& point) const {
    Words before = words;
    double x, y;
    if (words.Number(x) && words.Number(y)) {
        point = {x, y};
        return "";
    }
    words = before;
    std::string path = words.Next();
    Node* n = path.empty() ? nullptr : FindNode(path);
    if (!n) return "no node \"" + path + "\"";
    if (!n->IsActive()) return "\"" + path + "\" is hidden";
    point = CenterOf(n);
    if (!Rect{0, 0, mEngine.GetScreenSize().x, mEngine.GetScreenSize().y}.Contains(point))
        return "\"" + path + "\" is outside the screen";
    if (!toPress) return "";
    auto hits = mEngine.GetInput().HitTest(point);
    if (hits.empty()) return "nothing there takes touches";
    // The label of a button counts as the button, and words as what they stand on.
    auto* button = n->GetInParents<Pressable>();
    Node* front = hits[0].Get();
    if (front->IsChildOf(n) || (n->Get<Text>() && n->IsChildOf(front))) return "";
    if (button && front->IsChildOf(button->GetNode())) return "";
    return "\"" + front->GetName() + "\" lies over it";
}

std::string Robot::Press(Words& words, bool releases) {
    Input& input = mEngine.GetInput();
    const Words all = words;
    double x;
    const bool isNamed = !Words(all).Number(x);
    std::string why = Aim(words, true, mPoint);
    // Each frame may move, hide or cover the node, so it is aimed at anew from the same words
    // until Input hears that point, Aim objects or the engine quits. Plain coordinates are pressed
    // at once.
    while (isNamed && why.empty() && !input.Hears(mPoint) && !mEngine.IsQuitting()) {  // until it has been seen
        Frame();
        words = all;
        why = Aim(words, true, mPoint);
    }
    if (!why.empty()) return "no: " + why;
    input.PointerMove(mPoint);
    input.PointerDown(mPoint);
    Frame();
    if (releases) {
        input.PointerUp(mPoint);
        Frame();
    }
    return "ok";
}

// Takes "wait Menu/Play 3", "wait text Hello" or "wait gone Loading"; without a number the limit
// is 10 seconds. A hidden node counts as gone.
std::string Robot::Wait(Words& words) {
    std::string what = words.Next(), path = what;
    bool text = what == "text", gone = what == "gone";
    if (text || gone) path = words.Next();
    double seconds = 10;
    words.Number(seconds);
    const Node* cover = nullptr;
    // The check comes before the first frame, so a state already reached is answered at once and 0
    // seconds means a single look. Time adds up from what Frame returns, by the clock or by fixed
    // steps.
    for (double waited = 0;; waited += Frame()) {
        Node* n = text ? nullptr : FindNode(path);
        bool shown = text ? IsTextShown(path) : n && n->IsActive();
        cover = shown && !text && !gone ? GetCover(n) : nullptr;
        if (shown != gone && !cover) return "ok";
        if (waited >= seconds || mEngine.IsQuitting()) break;
    }
    // No frame has run since the last check, so cover still points at a node of the tree.
    if (cover) return fmt::format("no: \"{}\" lay over it for {} seconds", cover->GetName(), seconds);
    return fmt::format("no: \"{}\" {} within {} seconds", path, gone ? "did not go" : "did not come", seconds);
}

std::string Robot::Film(Words& words) {
    const std::string file = words.Next();
    double seconds;
    if (!words.Number(seconds) || seconds > kLongestFilm)
        return fmt::format("no: how many seconds, up to {}?", kLongestFilm);
    Renderer& renderer = mEngine.GetRenderer();
    const bool wasLazy = renderer.SetLazy(true);  // only what is filmed needs drawing
    Sheet sheet;
    double next = 0;
    for (double now = 0; !mEngine.IsQuitting();) {
        // Pictures fall due every kFilmStep from 0: with fixed steps, 1 second gives seven, at 0
        // to .9. The margin takes up rounding in the sums, and a slow frame that passes several
        // marks gives one picture.
        if (now >= next - 1e-6) {
            const Picture p = renderer.Capture();
            if (!p.width) break;
            sheet.Add(p);
            while (next <= now + 1e-6) next += kFilmStep;
        }
        if (now >= seconds - 1e-6) break;
        if (mRealTime) {
            now += Frame();
        } else {
            // Shortened to land on the next mark, which is more than the margin ahead here, so the
            // step is never zero.
            const double step = std::min(kFrameSeconds, next - now);
            Step(step);
            now += step;
        }
    }
    renderer.SetLazy(wasLazy);
    if (!sheet.Get().width) return "no: nothing is drawn here";
    return SavePng(sheet.Get(), file) ? "ok" : "no: " + file + " cannot be written";
}

std::string Robot::Answer(Words& words) {
    Input& input = mEngine.GetInput();
    std::string command = words.Next();
    if (command == "tree") {
        std::string path = words.Next(), out;
        if (path.empty()) {
            for (Node* n : mEngine.GetRoots()) Describe(n, 0, out);
        } else {
            Node* n = FindNode(path);
            if (!n) return "no: no node \"" + path + "\"";
            Describe(n, 0, out);
        }
        return out + "ok";
    }
    if (command == "click" || command == "press") return Press(words, command == "click");
    if (command == "drag") {
        // Only moves the pointer: press comes before it and release after it. What lies over the
        // target does not matter, hence the false.
        Vec2 from = mPoint, to;
        if (std::string why = Aim(words, false, to); !why.empty()) return "no: " + why;
        double seconds = 0.2;
        words.Number(seconds);
        // At least 2, so that there is a point halfway; the last i makes the factor 1, which ends
        // on the target.
        int steps = std::clamp(static_cast<int>(seconds / kFrameSeconds), 2, 1000);
        for (int i = 1; i <= steps; ++i) {
            mPoint = from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps));
            input.PointerMove(mPoint);
            Frame();
        }
        return "ok";
    }
    if (command == "release") {
        input.PointerUp(mPoint);
        Frame();
        return "ok";
    }
    if (command == "type") {
        if (!input.GetFocus()) return "no: no field has the keyboard";
        // Next took one space behind the command; what follows, quotes and further spaces
        // included, is typed as it stands.
        input.Text(std::string(words.rest));
        Frame();
        return "ok";
    }
    if (command == "key") {
        static const std::map<std::string, int> kKeys = {
            {"back", eKeyBack},           {"enter", eKeyEnter},   {"tab", eKeyTab},
            {"backspace", eKeyBackspace}, {"delete", eKeyDelete}, {"left", eKeyLeft},
            {"right", eKeyRight},         {"home", eKeyHome},     {"end", eKeyEnd}};
        std::string name = words.Next();
        auto key = kKeys.find(name);
        if (key == kKeys.end()) return "no: no key \"" + name + "\"";
        input.KeyDown(key->second);
        Frame();
        input.KeyUp(key->second);
        Frame();
        return "ok";
    }
    if (command == "wait") return Wait(words);
    if (command == "advance") {
        double seconds;
        if (!words.Number(seconds)) return "no: how many seconds?";
        const bool wasLazy = mEngine.GetRenderer().SetLazy(true);
        // Does not sleep between frames, even in real time. The last step is the remainder, and
        // the margin keeps a rounding rest from adding a tiny frame.
        for (; seconds > 1e-6 && !mEngine.IsQuitting(); seconds -= kFrameSeconds)
            Step(std::min(seconds, kFrameSeconds));
        mEngine.GetRenderer().SetLazy(wasLazy);
        return "ok";
    }
    if (command == "resize") {
        constexpr double kLeast = 64, kMost = 8192;
        double width, height;
        if (!words.Number(width) || !words.Number(height) || std::min(width, height) < kLeast ||
            std::max(width, height) > kMost)
            return fmt::format("no: how wide and how high, from {} to {}?", kLeast, kMost);
        const glm::ivec2 size(width, height);
        if (!Window::Resize(size.x, size.y)) mEngine.SetScreenSize(size.x, size.y);
        Frame();
        return "ok";
    }
    if (command == "hold") {
        // The exchange keeps a second hold from calling HoldRealTime again; no command turns real
        // time back on.
        if (std::exchange(mRealTime, false)) mEngine.HoldRealTime();
        return "ok";
    }
    if (command == "frame") return mEngine.TakeCosts().Describe() + "\nok";
    if (command == "shot") {
        std::string file = words.Next();
        Picture p = mEngine.GetRenderer().Capture();
        if (!p.width) return "no: nothing is drawn here";
        return SavePng(p, file) ? "ok" : "no: " + file + " cannot be written";
    }
    if (command == "film") return Film(words);
    if (command == "quit") {
        mEngine.Quit();
        return "ok";
    }
    return "no: no command \"" + command + "\"";
}

std::string Robot::Do(const std::string& line) {
    Words words{line};
    return Answer(words);
}

void Robot::Run() {
    std::string in;
    for (mLast = Clock::now(); !mEngine.IsQuitting();) {
        pollfd input{STDIN_FILENO, POLLIN, 0};
        // In real time the wait ends after about a frame, so that the engine goes on without
        // input; otherwise it lasts until input comes.
        if (poll(&input, 1, mRealTime ? static_cast<int>(kFrameSeconds * 1000) : -1) > 0) {
            char part[4096];
            const ssize_t n = read(STDIN_FILENO, part, sizeof part);
            if (n <= 0) break;
            in.append(part, static_cast<size_t>(n));
        }
        // First, so that a command finds what has arrived.
        const auto now = Clock::now();
        mEngine.Frame(mRealTime ? std::chrono::duration<double>(now - mLast).count() : 0);
        mLast = now;
        // An unfinished line stays in the buffer until its newline arrives, and one read may bring
        // several commands. Once the engine is quitting, the rest is left unanswered.
        for (size_t end; (end = in.find('\n')) != in.npos && !mEngine.IsQuitting(); in.erase(0, end + 1)) {
            std::puts(Do(in.substr(0, end)).c_str());
            // Into a pipe, the answer would otherwise stay in the buffer while the other side
            // waits for it.
            std::fflush(stdout);
        }
    }
}

}  // namespace cr
