#include "engine/alike_texts.h"
#include "engine/effect.h"
#include "engine/renderer.h"
#include "engine/template.h"
#include "engine/widgets.h"

// The settings of the engine's widgets in templates; **x** is meant by a bare value. All may also change a widget that
// came with `from`: what is not written stays.
//
// A picture takes the touches on it, a text leaves them to what it stands on; touch = false and true change that.
//
//   image         **sprite**, color, type (simple, sliced, tiled, filled; by itself sliced when the sprite has a
//                 border, filled with an amount), fill (horizontal, vertical, radial), amount, reversed, aspect, back,
//                 touch, blend (normal, add, multiply), undimmed, front (not seen from behind)
//   raw_image     color, touch, blend, undimmed, front: shows a texture that code gives it
//   text          **text**, size, font, bold, italic, spacing, color, align ("left", "center", "right top", ...),
//                 overflow (wrap, overflow, shorten, shrink), markup, outline, outline_width, shadow, shadow_at, touch,
//                 undimmed, front
//   particles     **sprite**, rate, most, life, speed, spread, gravity, size, spin, from, to, blend, playing
//   opacity       **alpha**, touch, interactive
//   mask          **shape** (rectangle, circle)
//   canvas        **order**, world, touch
//   row, column   spacing, padding, align, control and expand (width, height, both), reversed
//   grid          cell, spacing, padding, columns, rows, align
//   element       min, preferred, flexible ({ width, height }, negative: no say), ignored
//   fit           **axis** (width, height, both)
//   alike         = true on a list: the texts in it that shrink do so together
//   button        target, shrinks, interactive
//   toggle_group  allow_none
//   toggle        **on**, mark, group, target, shrinks, interactive
//   slider        fill, handle, range, whole, value, vertical
//   scroll_bar    **handle**, vertical
//   scroll        **content**, viewport, horizontal, vertical, bar, horizontal_bar, elastic, inertia
//   recycle       **spacing**, across: rows made by code, beside a scroll
//   drop_down     label, list, row, options, value, target, shrinks, interactive
//   field         text, hint, most, content (any, integer, decimal, password, name), multiline
//   effect        name = { length, { node, what, keys, smooth }, ... }: what is x, y, scale_x, scale_y, scale, turn,
//                 alpha, visible or sprite; a key is { time, value }, straight lines between them unless smooth

namespace cr {
namespace {

/// The place of a setting's word in a list.
int Pick(const Props& p, std::string_view key, std::initializer_list<std::string_view> words, int otherwise) {
    if (!p.Has(key)) return otherwise;
    const std::string word = p.Text(key);
    for (auto w = words.begin(); w != words.end(); ++w)
        if (*w == word) return static_cast<int>(w - words.begin());
    p.Complain(fmt::format("\"{}\" can't be \"{}\"", key, word));
    return otherwise;
}

/// "right top" and the like: 0, 1 or 2 from the left and from the top. What isn't said is in the middle.
std::pair<int, int> ReadAlign(const Props& p, int x, int y) {
    if (!p.Has("align")) return {x, y};
    x = y = 1;
    const std::string words = p.Text("align") + " ";
    for (size_t at = 0, end; (end = words.find(' ', at)) != words.npos; at = end + 1) {
        const std::string w = words.substr(at, end - at);
        if (w == "left" || w == "right")
            x = w == "left" ? 0 : 2;
        else if (w == "top" || w == "bottom")
            y = w == "top" ? 0 : 2;
        else if (w != "center" && !w.empty())
            p.Complain(fmt::format("no alignment \"{}\"", w));
    }
    return {x, y};
}

eAlign ReadAlign(const Props& p, eAlign now) {
    const int i = static_cast<int>(now);
    const auto [x, y] = ReadAlign(p, i % 3, i / 3);
    return static_cast<eAlign>(y * 3 + x);
}

/// width, height or both.
void ReadAxes(const Props& p, std::string_view key, bool& width, bool& height) {
    const int axis = Pick(p, key, {"width", "height", "both"}, -1);
    if (axis < 0) return;
    width = axis != 1;
    height = axis != 0;
}

template <class T>
T* Find(const Props& p, std::string_view key) {
    Node* n = p.GetNode(key);
    T* found = n ? n->Get<T>() : nullptr;
    if (n && !found) p.Complain(fmt::format("\"{}\" is not of the right kind", key));
    return found;
}

void ReadGraphic(Graphic* g, const Props& p) {
    g->SetColor(p.GetColor("color", g->GetColor()));
    g->SetTakesTouches(p.Flag("touch", g->TakesTouches()));
    if (p.Has("undimmed")) g->SetUndimmed(p.Flag("undimmed"));
    if (p.Has("front")) g->SetFrontOnly(p.Flag("front"));
}

void ReadBlend(Graphic* g, const Props& p) {
    if (p.Has("blend")) g->SetBlend(static_cast<eBlend>(Pick(p, "blend", {"normal", "add", "multiply"}, 0)));
}

void ReadImage(Node* n, const Props& p) {
    auto* i = n->GetOrAdd<Image>();
    ReadGraphic(i, p);
    ReadBlend(i, p);
    if (p.Has("sprite")) {
        i->SetSprite(p.GetSprite("sprite"));
        if (i->GetSprite() && i->GetSprite()->border != Vec4(0)) i->SetType(Image::eSliced);
    }
    const bool fills = p.Has("amount") || p.Has("fill");
    const int type = fills ? Image::eFilled : i->GetType();
    i->SetType(static_cast<Image::eType>(Pick(p, "type", {"simple", "sliced", "tiled", "filled"}, type)));
    const bool reversed = p.Flag("reversed");
    if (p.Has("fill") || reversed)
        i->SetFillMethod(static_cast<Image::eFill>(Pick(p, "fill", {"horizontal", "vertical", "radial"}, 0)), reversed);
    i->SetFill(p.Number("amount", i->GetFill()));
    if (p.Has("aspect")) i->SetKeepAspect(p.Flag("aspect"));
    if (p.Has("back")) i->SetBack(p.GetSprite("back"));
}

void ReadRawImage(Node* n, const Props& p) {
    auto* i = n->GetOrAdd<RawImage>();
    ReadGraphic(i, p);
    ReadBlend(i, p);
}

void ReadText(Node* n, const Props& p) {
    auto* t = n->GetOrAdd<Text>();
    ReadGraphic(t, p);
    TextStyle s = t->GetStyle();
    s.font = p.Text("font", s.font);
    s.size = p.Number("size", s.size);
    s.bold = p.Flag("bold", s.bold);
    s.italic = p.Flag("italic", s.italic);
    s.spacing = p.Number("spacing", s.spacing);
    t->SetStyle(s);
    if (p.Has("align")) {
        const auto [x, y] = ReadAlign(p, 1, 1);
        t->SetAlign(static_cast<eTextAlign>(x), static_cast<eTextAlign>(y));
    }
    if (p.Has("overflow"))
        t->SetOverflow(static_cast<eOverflow>(Pick(p, "overflow", {"wrap", "overflow", "shorten", "shrink"}, 0)));
    if (p.Has("markup")) t->SetMarkup(p.Flag("markup"));
    if (p.Has("outline") || p.Has("outline_width"))
        t->SetOutline(p.GetColor("outline", Color::Black()), p.Number("outline_width", 2));
    if (p.Has("shadow") || p.Has("shadow_at"))
        t->SetShadow(p.GetColor("shadow", Color::Black()), p.Pair("shadow_at", {0, -2}));
    if (p.Has("text")) t->SetText(p.Text("text"));
}

void ReadParticles(Node* n, const Props& p) {
    auto* x = n->GetOrAdd<Particles>();
    ReadBlend(x, p);
    x->SetTakesTouches(false);
    if (p.Has("sprite")) x->sprite = p.GetSprite("sprite");
    x->rate = static_cast<int>(p.Number("rate", static_cast<float>(x->rate)));
    x->most = static_cast<int>(p.Number("most", static_cast<float>(x->most)));
    x->life = p.Number("life", x->life);
    x->speed = p.Number("speed", x->speed);
    x->spread = p.Number("spread", x->spread);
    x->gravity = p.Number("gravity", x->gravity);
    x->size = p.Number("size", x->size);
    x->spin = p.Number("spin", x->spin);
    x->from = p.GetColor("from", x->from);
    x->to = p.GetColor("to", x->to);
    if (p.Has("playing")) p.Flag("playing") ? x->Play() : x->Stop();
}

void ReadOpacity(Node* n, const Props& p) {
    auto* g = n->GetOrAdd<OpacityGroup>();
    g->SetAlpha(p.Number("alpha", g->GetAlpha()));
    g->SetTakesTouches(p.Flag("touch", g->TakesTouches()));
    g->SetInteractive(p.Flag("interactive", g->IsInteractive()));
}

void ReadMask(Node* n, const Props& p) {
    n->GetOrAdd<Mask>()->SetShape(static_cast<Mask::eShape>(Pick(p, "shape", {"rectangle", "circle"}, 0)));
}

void ReadCanvas(Node* n, const Props& p) {
    auto* c = n->GetOrAdd<Canvas>();
    if (p.Has("order")) c->SetOrder(static_cast<int>(p.Number("order")));
    if (p.Has("world")) c->SetSpace(p.Flag("world") ? Canvas::eWorld : Canvas::eScreen);
    c->SetTakesTouches(p.Flag("touch", c->TakesTouches()));
}

void ReadLine(Node* n, const Props& p, bool vertical) {
    auto* l = n->GetOrAdd<LineLayout>();
    l->vertical = vertical;
    l->reversed = p.Flag("reversed", l->reversed);
    l->spacing = p.Number("spacing", l->spacing);
    l->padding = p.Four("padding", l->padding);
    l->align = ReadAlign(p, l->align);
    ReadAxes(p, "control", l->controlWidth, l->controlHeight);
    ReadAxes(p, "expand", l->expandWidth, l->expandHeight);
    l->Changed();
}

void ReadGrid(Node* n, const Props& p) {
    auto* g = n->GetOrAdd<GridLayout>();
    g->cell = p.Pair("cell", g->cell);
    g->spacing = p.Pair("spacing", g->spacing);
    g->padding = p.Four("padding", g->padding);
    g->columns = static_cast<int>(p.Number("columns", static_cast<float>(g->columns)));
    g->rows = static_cast<int>(p.Number("rows", static_cast<float>(g->rows)));
    g->align = ReadAlign(p, g->align);
    g->Changed();
}

void ReadElement(Node* n, const Props& p) {
    auto* e = n->GetOrAdd<LayoutElement>();
    e->min = p.Pair("min", e->min);
    e->preferred = p.Pair("preferred", e->preferred);
    e->flexible = p.Pair("flexible", e->flexible);
    e->ignored = p.Flag("ignored", e->ignored);
    e->Changed();
}

void ReadFit(Node* n, const Props& p) {
    auto* f = n->GetOrAdd<ContentFitter>();
    ReadAxes(p, "axis", f->width, f->height);
    f->Changed();
}

void ReadPressable(Pressable* b, const Props& p) {
    if (p.Has("target")) b->SetTarget(Find<Graphic>(p, "target"));
    if (p.Has("shrinks")) b->SetShrinks(p.Flag("shrinks"));
    if (p.Has("interactive")) b->SetInteractive(p.Flag("interactive"));
}

void ReadToggle(Node* n, const Props& p) {
    auto* t = n->GetOrAdd<Toggle>();
    ReadPressable(t, p);
    if (p.Has("mark")) t->SetMark(Find<Graphic>(p, "mark"));
    if (p.Has("group")) t->SetGroup(Find<ToggleGroup>(p, "group"));
    if (p.Has("on")) t->SetOn(p.Flag("on"), false);
}

void ReadSlider(Node* n, const Props& p) {
    auto* s = n->GetOrAdd<Slider>();
    s->vertical = p.Flag("vertical", s->vertical);
    if (p.Has("range") || p.Has("whole")) {
        const Vec2 range = p.Pair("range", {0, 1});
        s->SetRange(range.x, range.y, p.Flag("whole"));
    }
    if (p.Has("fill") || p.Has("handle")) s->SetParts(p.GetNode("fill"), p.GetNode("handle"));
    if (p.Has("value")) s->SetValue(p.Number("value"), false);
}

void ReadScrollBar(Node* n, const Props& p) {
    auto* b = n->GetOrAdd<ScrollBar>();
    b->vertical = p.Flag("vertical", b->vertical);
    if (p.Has("handle")) b->SetHandle(p.GetNode("handle"));
}

void ReadScroll(Node* n, const Props& p) {
    auto* s = n->GetOrAdd<ScrollView>();
    s->horizontal = p.Flag("horizontal", s->horizontal);
    s->vertical = p.Flag("vertical", p.Has("horizontal") ? !s->horizontal : s->vertical);
    s->elastic = p.Flag("elastic", s->elastic);
    s->inertia = p.Flag("inertia", s->inertia);
    if (p.Has("content")) s->SetParts(p.GetNode("content"), p.GetNode("viewport"));
    if (p.Has("bar") || p.Has("horizontal_bar"))
        s->SetBars(Find<ScrollBar>(p, "horizontal_bar"), Find<ScrollBar>(p, "bar"));
}

void ReadDropDown(Node* n, const Props& p) {
    auto* d = n->GetOrAdd<DropDown>();
    ReadPressable(d, p);
    if (p.Has("list")) d->SetParts(Find<Text>(p, "label"), p.GetNode("list"), p.GetNode("row"));
    if (p.Has("options")) d->SetOptions(p.Texts("options"));
    if (p.Has("value")) d->SetValue(static_cast<int>(p.Number("value")), false);
}

void ReadField(Node* n, const Props& p) {
    auto* f = n->GetOrAdd<TextField>();
    f->mostCharacters = static_cast<int>(p.Number("most", static_cast<float>(f->mostCharacters)));
    f->content = static_cast<TextField::eContent>(
        Pick(p, "content", {"any", "integer", "decimal", "password", "name", "code"}, f->content));
    f->multiline = p.Flag("multiline", f->multiline);
    if (p.Has("text")) f->SetParts(Find<Text>(p, "text"), Find<Text>(p, "hint"));
}

void ReadEffect(Node* n, const Props& p) {
    using Track = Effect::Track;
    auto* e = n->GetOrAdd<Effect>();
    auto lines = std::make_shared<std::map<std::string, Effect::Line>>();
    if (e->lines) *lines = *e->lines;
    for (const std::string& name : p.GetNames()) {
        const auto written = p.Part(name);
        if (!written) continue;
        Effect::Line line;
        float last = 0;
        for (const auto& part : written->GetList()) {
            Track t;
            t.node = part->Text("node");
            if (!n->Find(t.node)) part->Complain(fmt::format("no node \"{}\"", t.node));
            t.what = static_cast<Track::eWhat>(Pick(
                *part, "what", {"x", "y", "scale_x", "scale_y", "scale", "turn", "alpha", "visible", "sprite"}, 0));
            if (t.what == Track::eSprite) {
                if (const auto keys = part->Part("keys"))
                    for (const auto& key : keys->GetList()) {
                        t.sprites.emplace_back(key->Number("1"), key->GetSprite("2"));
                        last = std::max(last, t.sprites.back().first);
                    }
            } else {
                t.curve = ReadCurve(*part);
                if (!t.curve.keys.empty()) last = std::max(last, t.curve.keys.back().time);
            }
            line.tracks.push_back(std::move(t));
        }
        line.length = written->Number("length", last);
        (*lines)[name] = std::move(line);
    }
    e->lines = lines;
}

}  // namespace

Curve ReadCurve(const Props& p) {
    Curve c;
    if (const auto keys = p.Part("keys"))
        for (const auto& key : keys->GetList()) c.keys.push_back({key->Number("1"), key->Number("2"), 0, 0});
    auto& k = c.keys;
    std::stable_sort(k.begin(), k.end(), [](auto& a, auto& b) { return a.time < b.time; });
    const bool smooth = p.Flag("smooth");
    auto slope = [&](size_t i) {
        const float time = k[i + 1].time - k[i].time;
        return time > 0 ? (k[i + 1].value - k[i].value) / time : 0;
    };
    for (size_t i = 0; i < k.size(); ++i) {
        const float in = i ? slope(i - 1) : 0, out = i + 1 < k.size() ? slope(i) : 0;
        // Smooth: at rest where it turns round and at both ends.
        k[i].in = smooth ? (in * out > 0 ? (in + out) / 2 : 0) : in;
        k[i].out = smooth ? k[i].in : out;
    }
    return c;
}

void RegisterEngineWidgets() {
    static bool done = false;
    if (std::exchange(done, true)) return;
    // What others refer to comes first.
    RegisterWidget("image", ReadImage, "sprite");
    RegisterWidget("raw_image", ReadRawImage);
    RegisterWidget("text", ReadText, "text");
    RegisterWidget("particles", ReadParticles, "sprite");
    RegisterWidget("opacity", ReadOpacity, "alpha");
    RegisterWidget("mask", ReadMask, "shape");
    RegisterWidget("canvas", ReadCanvas, "order");
    RegisterWidget("row", [](Node* n, const Props& p) { ReadLine(n, p, false); });
    RegisterWidget("column", [](Node* n, const Props& p) { ReadLine(n, p, true); });
    RegisterWidget("grid", ReadGrid);
    RegisterWidget("element", ReadElement);
    RegisterWidget("fit", ReadFit, "axis");
    RegisterWidget(
        "alike",
        [](Node* n, const Props& p) {
            if (p.Flag("on", true)) n->GetOrAdd<AlikeTexts>();
        },
        "on");
    RegisterWidget("button", [](Node* n, const Props& p) { ReadPressable(n->GetOrAdd<Button>(), p); });
    RegisterWidget("toggle_group", [](Node* n, const Props& p) {
        auto* g = n->GetOrAdd<ToggleGroup>();
        g->allowNone = p.Flag("allow_none", g->allowNone);
    });
    RegisterWidget("toggle", ReadToggle, "on");
    RegisterWidget("slider", ReadSlider);
    RegisterWidget("scroll_bar", ReadScrollBar, "handle");
    RegisterWidget("scroll", ReadScroll, "content");
    RegisterWidget(
        "recycle",
        [](Node* n, const Props& p) {
            auto* l = n->GetOrAdd<RecyclingList>();
            l->spacing = p.Number("spacing", l->spacing);
            l->perLine = static_cast<int>(p.Number("across", static_cast<float>(l->perLine)));
        },
        "spacing");
    RegisterWidget("drop_down", ReadDropDown);
    RegisterWidget("field", ReadField);
    RegisterWidget("effect", ReadEffect);
}

}  // namespace cr
