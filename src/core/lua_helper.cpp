/*
 * Carries out the helper calls that scripts make and binds them into a Lua state. Install
 * registers the classes whose objects scripts can handle, then passes one LuaServices table
 * through the Add functions, which bind LuaHelper's static methods and small lambdas under the
 * names scripts use. Calls that depend on the room go through slots in RoomHooks and do nothing
 * while a slot is empty. Folders and text files named by scripts pass through ScriptPath first,
 * and making nodes is paid for from the script's step budget.
 */
#include "core/lua_helper.h"

#include <filesystem>
#include <set>

#include "core/asset_path.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/custom_layout.h"
#include "core/dotween_ex.h"
#include "core/event_listener.h"
#include "core/hyper_text.h"
#include "core/localization.h"
#include "core/lua_bind.h"
#include "core/main_scene.h"
#include "core/msg_mgr.h"
#include "core/number_show.h"
#include "core/number_show_ani.h"
#include "core/picture_download.h"
#include "core/picture_effects.h"
#include "core/pop_ui_animation.h"
#include "core/room_hooks.h"
#include "core/shadow_image.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/effect.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/renderer.h"
#include "engine/store.h"
#include "engine/templates.h"
#include "engine/widgets.h"

namespace cr {

// --- Views and clicks

void LuaHelper::CloseView(std::string_view name, bool isAmin, UIBase* view, Node* node) {
    PlaySound(kCloseSound);
    // The closing animation can outlast this call, so the action owns a copy of the name, where a
    // string_view could dangle, and holds the view through a Ref instead of a bare pointer.
    Action close = [name = std::string(name), view = Ref<UIBase>(view)] {
        UIManager::Instance()->CloseView(name, view.Get());
    };
    if (isAmin && node)
        PopUIAnimation::Instance()->CloseAnimation(node, close);
    else
        close();
}

ButtonWarp* LuaHelper::GetButtonWarp(Node* ob) {
    return ob ? ButtonWarp::Get(ob, kClick) : nullptr;
}

void LuaHelper::OnBtnClick(Node* ob, Action callback, bool IsEvent) {
    if (!ob) return;
    if (IsEvent)
        EventListener::get(ob)->onClick = std::move(callback);
    else
        GetButtonWarp(ob)->SetClickFunc(std::move(callback));
}

// --- Texts and pictures

void LuaHelper::SetLineFeedText(Text* text) {
    if (!text) return;
    std::string out;
    // Going byte by byte suits UTF-8, because no byte of a longer character equals a space. Each
    // space grows from one byte to two, so "a b" goes from 3 bytes to 4.
    for (char c : text->GetText())
        if (c == ' ')
            out += "\u00a0";
        else
            out += c;
    text->SetText(out);
}

void LuaHelper::SetSprite(Node* n, SpritePtr sprite) {
    if (!n || !sprite) return;
    // Image wins when a node has both. A RawImage receives the texture alone, so nothing else the
    // sprite describes reaches it.
    if (auto* image = n->Get<Image>())
        image->SetSprite(sprite);
    else if (auto* raw = n->Get<RawImage>())
        raw->SetTexture(sprite->texture);
}

// Callers check both pointers first. The node takes the picture's own size, which overwrites
// whatever size it was given before.
static void ShowIcon(Image* image, const SpritePtr& picture) {
    image->SetSprite(picture);
    image->GetNode()->SetSize(picture->size);
}

// An empty folder means no storage and is skipped. The error_code form keeps a failure from
// throwing: it is logged and the caller carries on.
static void MakeFolder(const std::string& folder) {
    std::error_code e;
    if (!folder.empty()) std::filesystem::create_directories(folder, e);
    if (e) LogWarning("{}: {}", folder, e.message());
}

// Given to both the folder read and the download, so a picture meets the same limit whichever way
// it arrives.
static constexpr int kMostIconPixels = 2048;

bool LuaHelper::GetLocalIcon(std::string_view url, Image* image, const std::string& folder) {
    // The folder is made even for a mere lookup. DownIcon does not make it itself and depends on
    // this call before it saves there.
    MakeFolder(folder);
    const SpritePtr picture = folder.empty() ? nullptr : PictureFolder{folder}.Read(url, kMostIconPixels);
    if (!picture || !image) return false;
    ShowIcon(image, picture);
    return true;
}

/// Which of an image's requests is the latest: only that one may still show its picture.
struct LastIcon : Component {
    int number = 0;
};

void LuaHelper::DownIcon(std::string_view url, Image* image, bool isSave, std::string folder, Action failed) {
    if (!image) return;
    // Counted before the folder is searched, so a picture found there also outdates a download
    // still under way. If request 1 is downloading and request 2 is served from the folder, the
    // late result of request 1 finds the number 2 and is dropped.
    const int number = ++image->GetNode()->GetOrAdd<LastIcon>()->number;
    if (GetLocalIcon(url, image, folder)) return;
    WWWLoadAvator::Instance()->LoadAvator(
        std::string(url), kMostIconPixels,
        [=, image = Ref(image)](const SpritePtr& picture, const std::string& from, const std::string& bytes) {
            // An outdated request ends here whether it succeeded or not: it shows nothing, saves
            // nothing and does not run `failed`. The image is tested first because it may be gone
            // by the time the download ends.
            if (!image || image->Get<LastIcon>()->number != number) return;
            if (!picture) return failed();
            ShowIcon(image.Get(), picture);
            if (isSave && !folder.empty()) PictureFolder{folder}.Save(from, bytes);
        });
}

// --- Geometry

Vec3 LuaHelper::GetWidgetWorldPoint(Node* widget) {
    // Uses the middle of the rect, since the node's own position need not be there.
    return widget ? widget->ToWorld(Vec3(widget->GetRect().Center(), 0)) : Vec3(0);
}

Vec3 LuaHelper::GetWorldPointInWidget(Node* widget, Vec3 world) {
    return widget ? widget->ToLocal(world) : Vec3(0);
}

Vec3 LuaHelper::ScreenToWorld(Node* widget, Vec2 screen, Camera* camera) {
    if (!widget) return Vec3(0);
    // Without a camera the UI camera is used, and if there is none either, the answer is the
    // origin.
    if (!camera) camera = UIManager::Instance()->UiCamera();
    if (!camera) return Vec3(0);
    Vec3 from, way;
    camera->GetRay(screen, from, way);
    // Meets the ray through the screen point with the widget's plane, whose normal is its turned z
    // axis. For a ray from (0,0,-10) along (0,0,1) and an unturned widget at the origin, the
    // factor is 10 / 1 = 10 and the point is (0,0,0). The plane has no edges, so the point may lie
    // outside the widget's rect.
    const Vec3 normal = widget->GetRotation() * Vec3(0, 0, 1);
    const float steep = glm::dot(way, normal);
    // A ray almost parallel to the plane would divide by nearly zero.
    if (std::abs(steep) < 1e-6f) return Vec3(0);  // seen from its edge
    return from + way * (glm::dot(widget->GetPosition() - from, normal) / steep);
}

Vec2 LuaHelper::MoveScrollRectToCenter(ScrollView* view, Node* target, Node* content, Node* viewport) {
    if (!view || !target || !content || !viewport) return Vec2(0);
    Node* space = view->GetNode();
    // Both middles are brought into the scroll view's space before they are subtracted, so the
    // world scale of the view drops out of the distance.
    const Vec2 d = Vec2(space->ToLocal(GetWidgetWorldPoint(viewport)) - space->ToLocal(GetWidgetWorldPoint(target)));
    const Vec2 room = content->GetSize() - viewport->GetSize();
    Vec2 place = view->GetPlace();
    // Turns a distance into a share of the way the content can travel. With content 1000 wide and
    // a viewport of 400 the room is 600; a target 150 to the right of the middle gives d = -150,
    // so a place of 0.2 becomes 0.2 + 0.25 = 0.45. An axis with next to no room keeps its place,
    // which avoids dividing by zero. The result is only returned; the caller has to apply it to
    // the view.
    for (int axis = 0; axis < 2; ++axis)
        if (std::abs(room[axis]) > 0.01f) place[axis] = std::clamp(place[axis] - d[axis] / room[axis], 0.f, 1.f);
    return place;
}

void LuaHelper::GetObjUIPosition(Node* ob, Node* widget, Camera* camera) {
    if (!ob || !widget || !camera) return;
    const Vec2 screen = Vec2(camera->ToScreen(ob->GetPosition()));
    // Both axes are scaled by the width, so proportions hold. On a screen 2560 wide the factor is
    // 1280 / 2560 = 0.5, and the point (1000, 600) becomes (500, 300), then (500, 350) with the
    // lift of 50.
    widget->SetAnchoredPosition(screen * (DesignWidth / Engine::Get().GetScreenSize().x) + Vec2(0, 50));
}

// --- Network

std::string LuaHelper::BytesText(std::string_view body) {
    std::string out;
    // Read as unsigned, so that a byte above 127 is written as 128 to 255 and not as a negative
    // number.
    for (unsigned char c : body) {
        if (!out.empty()) out += '-';
        out += std::to_string(c);
    }
    return out;
}

// --- For scripts

/// A text, or the list of numbers that GetBytes makes of one.
struct ScriptBytes {
    std::string bytes;
};
template <>
struct LuaType<ScriptBytes> {
    // lua_isstring also accepts numbers, so a plain number is taken as its text.
    static bool Is(lua_State* l, int i) { return lua_isstring(l, i) || lua_istable(l, i); }
    static ScriptBytes Get(lua_State* l, int i) {
        if (!lua_istable(l, i)) return {LuaType<std::string>::Get(l, i)};
        // Each list entry is narrowed to one byte, so entries should lie between 0 and 255; 300
        // would end up as 44.
        const std::vector<int> list = LuaType<std::vector<int>>::Get(l, i);
        return {{list.begin(), list.end()}};
    }
};

namespace {

/// Scripts may come from a download: their files lie in one folder of their own.
std::string ScriptPath(std::string_view path) {
    const std::string& data = Engine::Get().GetConfig().dataFolder;
    // Normalizing folds inner steps first, so a path that still climbs out has its ".." in front
    // and looking at the first part is enough: "a/../b" becomes "b" and passes, while "a/../../b"
    // becomes "../b" and is refused. An absolute path must be refused as well, because joining it
    // below would replace the data folder. A zero byte would cut the path short in system calls.
    const auto inside = std::filesystem::path(path).lexically_normal();
    const bool safe = !data.empty() && inside.is_relative() && (inside.empty() || *inside.begin() != "..") &&
                      path.find('\0') == std::string_view::npos;
    // The empty result is the sign of refusal: MakeFolder then does nothing, ReadAllText gives an
    // empty text and the icon calls go without a folder.
    if (!safe) {
        LogWarning("a script may not use the path \"{}\"", path);
        return {};
    }
    // An empty path is accepted and means the script folder itself, so DownIcon called by a script
    // with no folder still looks and saves there.
    return (std::filesystem::path(data) / "script_files" / inside).string();
}

/// What a new node takes from the steps of the script that asks for it.
constexpr size_t kStepsANode = 1000;

template <class C, class... A>
void SetListener(C* control, Event<A...> C::*event, const Delegate<void(A...)>& callback) {
    // Replaces instead of adding, so setting a listener twice does not call twice. The clearing
    // also drops listeners added from C++, and an empty callback leaves the control with none.
    if (!control) return;
    (control->*event).Clear();
    if (callback) (control->*event).Add(callback);
}

std::vector<Component*> Components(Node* n, const std::string& type, bool below) {
    std::vector<Component*> found;
    // Types are looked up among the registered classes. An unknown name or a null node gives an
    // empty list, not a Lua error.
    const LuaClass* c = LuaClass::Find(type);
    if (!n || !c) return found;
    std::vector<Component*> all;
    if (below)
        n->CollectInChildren(all, true);
    else
        for (auto& x : n->GetComponents()) all.push_back(x.get());
    for (Component* x : all)
        if (x && x->IsAlive() && c->Has(x)) found.push_back(x);
    return found;
}

Component* First(const std::vector<Component*>& all) {
    return all.empty() ? nullptr : all.front();
}

void AddViews(LuaServices& s) {
    s.Add<&LuaHelper::CloseView>("CloseView")
        .Add("OpenAnimation", [](Node* n, Action a) { PopUIAnimation::Instance()->OpenAnimation(n, a); })
        .Add<&LuaHelper::OnBtnClick>("OnBtnClick")
        .Add<&LuaHelper::GetButtonWarp>("GetButtonWarp")
        .Add("SetBtnState",
             [](Node* n, int state) {
                 // State works as a flag: 0 is normal, and any other value disables the button.
                 if (n) LuaHelper::GetButtonWarp(n)->SetBtnState(state ? ButtonWarp::eDisable : ButtonWarp::eNormal);
             })
        .Add("SetButtonEnable",
             [](Pressable* p, bool on) {
                 if (p) p->SetInteractive(on);
             })
        .Add("SetBehaviourEnabled",
             [](Component* c, bool on) {
                 if (c) c->SetEnabled(on);
             })
        .Add("OnToggleClick", [](Toggle* t, Delegate<void(bool)> f) { SetListener(t, &Toggle::onChange, f); })
        .Add("OnSliderClick", [](Slider* t, Delegate<void(float)> f) { SetListener(t, &Slider::onChange, f); })
        .Add("OnScrollbarClick", [](ScrollBar* t, Delegate<void(float)> f) { SetListener(t, &ScrollBar::onChange, f); })
        .Add("OnDropDownValueChanged",
             [](DropDown* t, Delegate<void(int)> f) { SetListener(t, &DropDown::onChange, f); })
        .Add("OnListLoad", [](RecyclingList* list, Node* row, Delegate<void(Node*, int)> load) {
            if (list && row) list->Setup(row, [load](Node* n, int i) { load(n, i); });
        });
}

void AddNetwork(LuaServices& s) {
    s.Add("RegistNet",
          [](int id, Delegate<void(std::string)> callback, bool singleRegist) {
              // The slot is looked up at the time of the call, so one filled after Install works
              // too. The script's callback receives the body as number text, not as raw bytes.
              if (auto& f = RoomHooks::Get().scripts.RegistNet)
                  f(
                      id, [callback](std::string_view body) { callback(LuaHelper::BytesText(body)); }, singleRegist);
          })
        .Add("UnRegistNet",
             [](int id) {
                 if (auto& f = RoomHooks::Get().scripts.UnRegistNet) f(id);
             })
        .Add("SendNetMsg",
             [](int id, ScriptBytes body) {
                 if (auto& f = RoomHooks::Get().scripts.SendNetMsg) f(id, body.bytes);
             })
        .Add("SendMsg", [](int sender, int id, Arg extra) {
            // Listeners get a whole number whichever kind Lua holds, with fractions cut off: 2.9
            // arrives as 2. Text is passed as it is, and anything else, nil included, becomes an
            // empty extra.
            auto send = [&](const Extra& e) { TellFromScript(sender, static_cast<eMsg>(id), e); };
            if (auto* number = std::any_cast<int64_t>(&extra.Get()))
                send(*number);
            else if (auto* real = std::any_cast<double>(&extra.Get()))
                send(static_cast<int64_t>(*real));
            else if (auto* text = std::any_cast<std::string>(&extra.Get()))
                send(*text);
            else
                send({});
        });
}

/// The CRC-32 of a name.
int64_t StringToHash(std::string text) {
    uint32_t sum = ~0u;
    for (unsigned char c : text) {
        sum ^= c;
        for (int bit = 0; bit < 8; ++bit) sum = sum >> 1 ^ (sum & 1 ? 0xedb88320u : 0);
    }
    // The cast to signed makes a sum with its top bit set come out negative: "123456789" gives
    // 0xCBF43926, which scripts see as -873187034. An empty text gives 0.
    return static_cast<int32_t>(~sum);
}

void AddTexts(LuaServices& s) {
    s.Add<&LuaHelper::SetLineFeedText>("SetLineFeedText")
        .Add<&NumberShow::GetShowNumber>("GetShowNumber")
        .Add("RichText", [](std::string message, std::string) { return message; })
        .Add<&StringToHash>("StringToHash")
        .Add("OpenTips", [](std::string text) { TipsMessage::Open(text, 5); })
        .Add("GetStr", [](std::string key) { return Localization::GetStr(key); })
        .Add("GetUTF8String", [](ScriptBytes text) { return text.bytes; })
        .Add("GetBytes", [](std::string text) {
            // Read as unsigned, so entries run from 0 to 255: "Ab" becomes {65, 98}. GetUTF8String
            // turns such a list back into the text.
            return std::vector<int>(reinterpret_cast<const unsigned char*>(text.data()),
                                    reinterpret_cast<const unsigned char*>(text.data()) + text.size());
        });
}

void AddPictures(LuaServices& s) {
    s.Add<&LuaHelper::SetSprite>("SetSprite")
        .Add("LoadAsset", [](std::string path) { return Engine::Get().GetAssets().GetSprite(AssetPath(path)); })
        .Add("SetAvatorImage",
             [](Image* head, std::string icon, std::string url, bool save) {
                 if (auto& f = RoomHooks::Get().scripts.SetAvatorImage; f && head) f(head, icon, url, save);
             })
        .Add("DownIcon", [](std::string url, Image* image, bool isSave, std::string folder,
                            Action failed) { LuaHelper::DownIcon(url, image, isSave, ScriptPath(folder), failed); })
        .Add("GetLocalIcon", [](std::string url, Image* image, std::string folder) {
            return LuaHelper::GetLocalIcon(url, image, ScriptPath(folder));
        });
}

void AddObjects(LuaServices& s) {
    s.Add("CreateGameObject",
          [](std::string name) { return SpendScriptSteps(kStepsANode) ? Node::Create(name) : nullptr; })
        .Add("Instantiate",
             [](Node* parent, Node* original, Vec3 position, Vec3 scale, Vec3 angles) -> Node* {
                 // The price grows with the tree that is copied: an original of 25 nodes costs 25
                 // * 1000 = 25000 steps. It is paid before the cloning, so a script that cannot
                 // afford the copy gets nil and no half-made node.
                 if (!parent || !original || !SpendScriptSteps(kStepsANode * CountNodes(original))) return nullptr;
                 Node* n = original->Clone(parent);
                 // Switched on explicitly, so an inactive original can serve as a template.
                 n->SetActive(true);
                 n->SetLocalPosition(position);
                 n->SetLocalScale(scale);
                 n->SetLocalEuler(angles);
                 return n;
             })
        .Add("GetComponent", [](Node* n, std::string type) { return First(Components(n, type, false)); })
        .Add("GetComponentInChildren", [](Node* n, std::string type) { return First(Components(n, type, true)); })
        .Add("GetComponents", [](Node* n, std::string type) { return Components(n, type, false); })
        .Add("GetComponentsInChildren", [](Node* n, std::string type) { return Components(n, type, true); })
        .Add("AddComponent",
             [](Node* n, std::string type) {
                 const LuaClass* c = LuaClass::Find(type);
                 return n && c ? c->AddTo(n) : nullptr;
             })
        .Add("RemoveComponent",
             [](Node* n, std::string type) {
                 // Removes the first match alone; a node with several of the type keeps the
                 // others.
                 if (Component* c = First(Components(n, type, false))) c->Destroy();
             })
        .Add("SetLayer",
             [](Node* n, int layer) {
                 // A layer is a bit position in a 32-bit mask, as GetLayerMask uses it, so other
                 // numbers are ignored.
                 if (n && layer >= 0 && layer < 32) n->SetLayer(layer, true);
             })
        .Add("GetLayerMask",
             [](std::vector<std::string> names) {
                 // No names means all layers, as -1 has every bit set. Otherwise each name adds
                 // one bit, and any name but "UI" counts as the scene layer.
                 int mask = names.empty() ? -1 : 0;
                 for (auto& name : names)
                     mask |= 1 << (name == "UI" ? SystemConstData::UILayer : SystemConstData::SceneLayer);
                 return mask;
             })
        .Add("GetAllChild", [](Node* n) { return n ? n->GetChildren() : std::vector<Node*>(); })
        .Add("IsNull", [](Node* n) { return !n; });
}

void AddGeometry(LuaServices& s) {
    s.Add<&LuaHelper::GetWidgetWorldPoint>("GetWidgetWorldPoint")
        .Add<&LuaHelper::GetWorldPointInWidget>("GetWorldPointInWidget")
        .Add<&LuaHelper::ScreenToWorld>("ScreenToWorld")
        .Add<&LuaHelper::MoveScrollRectToCenter>("MoveScrollRectToCenter")
        .Add<&LuaHelper::GetObjUIPosition>("GetObjUIPosition")
        .Add("touchPosition", [] {
            Input& input = Engine::Get().GetInput();
            // With nothing pressed the answer is (0, 0), so scripts cannot tell that from a touch
            // in that corner.
            return input.IsPressed() ? input.GetPosition() : Vec2(0);
        });
}

/// Particles keep no time of their own: a quicker run is worked into what they were made with.
struct ParticlesAsMade : Component {
    explicit ParticlesAsMade(const Particles& p)
        : rate(static_cast<float>(p.rate)), life(p.life), speed(p.speed), gravity(p.gravity), spin(p.spin) {}
    // Works from the stored values and not the current ones, so repeated calls do not pile up. At
    // pace 2 a rate of 10, life of 3 and speed of 5 become 20, 1.5 and 10: the particles still
    // cover 15 units and about 30 are alive at once. Gravity takes the square of the pace, because
    // it acts over time squared, so the paths keep their shape. The pace must not be zero, since
    // life is divided by it.
    void Apply(Particles& p, float pace) const {
        p.rate = static_cast<int>(std::lround(rate * pace));
        p.life = life / pace;
        p.speed = speed * pace;
        p.gravity = gravity * pace * pace;
        p.spin = spin * pace;
    }
    float rate, life, speed, gravity, spin;
};

void PlayParticleAni(Node* n, bool play, float speed) {
    if (!n) return;
    // Finds one effect and one particle component; further ones below the node are only switched
    // on or off with it.
    auto* effect = n->GetInChildren<Effect>(true);
    auto* bits = n->GetInChildren<Particles>(true);
    // Both are brought to rest before the node is switched, so playing again starts afresh.
    if (effect) effect->Reset();
    if (bits) bits->Stop();
    n->SetActive(play);
    if (!play) return;
    if (bits) {
        // The original values are recorded at the first play, before Apply changes them. Later
        // changes made directly to the particles are overwritten at the next play.
        auto* made = bits->Get<ParticlesAsMade>();
        if (!made) made = bits->GetNode()->Add<ParticlesAsMade>(*bits);
        // Keeps the pace above zero for the division in Apply; a speed of 0 plays at 0.01.
        made->Apply(*bits, std::clamp(speed, .01f, 100.f));
        bits->Play();
    }
    if (!effect || !effect->lines || effect->lines->empty()) return;
    // The effect takes the speed as given, without the limits set on particles, and plays the
    // first of its lines.
    effect->speed = speed;
    effect->Play(effect->lines->begin()->first);
}

void AddFilesAndMedia(LuaServices& s) {
    s.Add("CreateFolder", [](std::string path) { MakeFolder(ScriptPath(path)); })
        .Add("ReadAllText",
             [](std::string path) {
                 const std::string file = ScriptPath(path);
                 // A refused path and an unreadable file both come back as an empty text, just
                 // like an empty file.
                 return file.empty() ? "" : ReadFileWhole(file).value_or("");
             })
        .Add<&PlayParticleAni>("PlayParticleAni")
        .Add("PlayBackGroundAudio",
             [](float time, int sound) { AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(time, sound); });
}

/// What scripts written for more than this engine has may call all the same; their makers are told once.
void SayNothingHappens(const char* service) {
    // Static, so the single warning holds for the whole run, across interpreters and repeated
    // installs.
    static std::set<std::string> told;
    if (told.insert(service).second) LogWarning("LuaHelper.{} does nothing in this client", service);
}
void AddUnneeded(LuaServices& s) {
    s.Add("ResetShader", [] { SayNothingHappens("ResetShader"); })
        .Add("Raycast", [] { SayNothingHappens("Raycast"); })
        .Add("OpenMutiTouch", [] { SayNothingHappens("OpenMutiTouch"); })
        .Add("PlayMovie", [] { SayNothingHappens("PlayMovie"); });
}

/// A class is its name: what the component services take.
int GetClassType(lua_State* l) {
    // Cuts the arguments to exactly one, so a missing one becomes nil. The result is whatever is
    // on top: the name itself if a class has it, else the nil pushed below. A number is turned
    // away, though Lua could read it as text.
    lua_settop(l, 1);
    if (lua_type(l, 1) != LUA_TSTRING || !LuaClass::Find(lua_tostring(l, 1))) lua_pushnil(l);
    return 1;
}

int CollectGarbage(lua_State* l) {
    lua_gc(l, LUA_GCCOLLECT);
    return 0;
}

/// Tells the listeners, unless it is asked not to.
template <class T, class V, void (T::*Set)(V, bool)>
void SetControl(T* control, V value, LuaYes notify) {
    // The setter is a template argument, so each use is a plain function of its own whose address
    // can be bound by Add.
    if (control) (control->*Set)(value, notify.on);
}

/// What the objects themselves answer.
void RegisterClasses() {
    // The names given here are the ones that GetComponent, AddComponent and GetClassType look up,
    // so a renamed entry breaks the scripts that use it.
    LuaClass::Of<Node>("Node")
        .Add<&Node::GetName>("GetName")
        .Add<&Node::SetName>("SetName")
        .Add("Find", [](Node* n, std::string path) { return n ? n->Find(path) : nullptr; })
        // A script does not climb out of its view.
        .Add("GetParent", [](Node* n) { return n && !n->Get<UIBase>() ? n->GetParent() : nullptr; })
        .Add<&Node::SetParent>("SetParent")
        .Add<&Node::GetChild>("GetChild")
        .Add<&Node::GetChildCount>("GetChildCount")
        .Add<&Node::SetSiblingIndex>("SetSiblingIndex")
        .Add<&Node::SetActive>("SetActive")
        .Add<&Node::IsActive>("IsActive")
        .Add<&Node::Destroy>("Destroy")
        .Add<&Node::GetPosition>("GetPosition")
        .Add<&Node::SetPosition>("SetPosition")
        .Add<&Node::GetLocalPosition>("GetLocalPosition")
        .Add<&Node::SetLocalPosition>("SetLocalPosition")
        .Add<&Node::GetLocalEuler>("GetLocalEuler")
        .Add<&Node::SetLocalEuler>("SetLocalEuler")
        .Add<&Node::GetLocalScale>("GetLocalScale")
        .Add("SetLocalScale",
             [](Node* n, Vec3 s) {
                 if (n) n->SetLocalScale(s);
             })
        .Add<&Node::GetAnchoredPosition>("GetAnchoredPosition")
        .Add<&Node::SetAnchoredPosition>("SetAnchoredPosition")
        .Add<&Node::GetSize>("GetSize")
        .Add<&Node::SetSize>("SetSize");
    LuaClass::Of<Graphic>("Graphic").Add<&Graphic::SetAlpha>("SetAlpha").Add<&Graphic::SetGrey>("SetGrey");
    // A class without methods still has to be listed, or scripts could not find, add or pass it by
    // name.
    LuaClass::Of<Image>("Image");
    LuaClass::Of<Text>("Text").Add<&Text::GetText>("GetText").Add<&Text::SetText>("SetText");
    LuaClass::Of<Button>("Button");
    LuaClass::Of<ButtonWarp>("ButtonWarp");
    LuaClass::Of<Toggle>("Toggle").Add<&Toggle::IsOn>("IsOn").Add<&SetControl<Toggle, bool, &Toggle::SetOn>>("SetOn");
    LuaClass::Of<Slider>("Slider")
        .Add<&Slider::GetValue>("GetValue")
        .Add<&SetControl<Slider, float, &Slider::SetValue>>("SetValue");
    LuaClass::Of<ScrollBar>("ScrollBar").Add<&ScrollBar::GetValue>("GetValue");
    LuaClass::Of<DropDown>("DropDown")
        .Add<&DropDown::SetOptions>("SetOptions")
        .Add<&DropDown::GetValue>("GetValue")
        .Add<&SetControl<DropDown, int, &DropDown::SetValue>>("SetValue");
    LuaClass::Of<ScrollView>("ScrollView")
        .Add<&ScrollView::GetPlace>("GetPlace")
        .Add<&ScrollView::SetPlace>("SetPlace");
    LuaClass::Of<RecyclingList>("RecyclingList")
        .Add<&RecyclingList::SetCount>("SetCount")
        .Add<&RecyclingList::Refresh>("Refresh");
    LuaClass::Of<TextField>("TextField").Add<&TextField::GetText>("GetText").Add<&TextField::SetText>("SetText");
    LuaClass::Of<OpacityGroup>("OpacityGroup");
    LuaClass::Of<Camera>("Camera");
    LuaClass::Of<RawImage>("RawImage");
    LuaClass::Of<CircleImage>("CircleImage");
    LuaClass::Of<ShadowImage>("ShadowImage");
    LuaClass::Of<FrameAnimation>("FrameAnimation");
    LuaClass::Of<Particles>("Particles");
    LuaClass::Of<Effect>("Effect");
    LuaClass::Of<Mask>("Mask");
    LuaClass::Of<Pressable>("Pressable");
    LuaClass::Of<ToggleGroup>("ToggleGroup");
    LuaClass::Of<SwitchBtn>("SwitchBtn");
    LuaClass::Of<BtnShowCountDown>("BtnShowCountDown");
    LuaClass::Of<EventListener>("EventListener");
    LuaClass::Of<HyperText>("HyperText");
    LuaClass::Of<LocalizeText>("LocalizeText");
    LuaClass::Of<NumberShowAni>("NumberShowAni");
    LuaClass::Of<LineLayout>("LineLayout");
    LuaClass::Of<GridLayout>("GridLayout");
    LuaClass::Of<LayoutElement>("LayoutElement");
    LuaClass::Of<ContentFitter>("ContentFitter");
    LuaClass::Of<AutoLayoutScroller>("AutoLayoutScroller");
    RegisterLuaTweens();
}

}  // namespace

void LuaHelper::Install(lua_State* l) {
    RegisterClasses();
    LuaServices s(l, "LuaHelper");
    AddViews(s);
    AddNetwork(s);
    AddTexts(s);
    AddPictures(s);
    AddObjects(s);
    AddGeometry(s);
    AddFilesAndMedia(s);
    AddUnneeded(s);
    // The remaining fields are set by hand and count on the service table being on top of the
    // stack: once a value is pushed, the table is at -2. Whatever is added between these lines
    // must leave the stack as it found it.
    lua_pushcfunction(l, GetClassType);
    lua_setfield(l, -2, "GetClassType");
    lua_pushcfunction(l, CollectGarbage);
    lua_setfield(l, -2, "GCCollect");
    for (auto [name, value] : {std::pair{"DesignWidth", DesignWidth}, {"DesignHeight", DesignHeight}}) {
        lua_pushnumber(l, value);
        lua_setfield(l, -2, name);
    }
    // The same character that SetLineFeedText puts in place of spaces, so scripts can build such
    // texts themselves.
    lua_pushliteral(l, "\u00a0");
    lua_setfield(l, -2, "no_breaking_space");
    // Comes last, when the common services are already in place for whatever the room adds.
    RoomHooks::Get().scripts.Install(l);
}

}  // namespace cr
