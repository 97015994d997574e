/*
 * Turns prefab scripts written in Lua into trees of nodes. A script returns nested tables marked
 * by node{…}; Build walks them and makes the nodes, while every widget setting it meets is put
 * aside in a Reading. Once the whole tree stands, Dress hands those settings to the registered
 * readers through LuaProps, which checks types, falls back to defaults and reports keys that no
 * reader asked for. All templates of one Templates object share one Lua state, so a required file
 * such as the theme is run once and its value reused. CheckTemplates loads the templates and
 * gathers what was logged as a list of faults.
 */
#include "engine/templates.h"

#include <cmath>
#include <lua.hpp>
#include <set>

#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/script.h"
#include "engine/template.h"

namespace cr {
namespace {

constexpr const char* kPlaceKey = "@";  // in a node's table: the file and line that it was written at
constexpr const char* kTheme = "prefab/theme.lua";
constexpr size_t kDeepest = 60, kMostNodes = 20000;  // a table that holds itself would go on for ever

// The name is the key in a node's table that calls the reader; main is the setting that a bare
// value stands for. The position in the list decides the order in which readers run.
struct Widget {
    std::string name, main;
    WidgetReader read;
};

// Made on the first call, so that registering from static initialisers works in whatever order the
// files start.
std::vector<Widget>& Widgets() {
    static std::vector<Widget> widgets;
    return widgets;
}

std::vector<ViewPaths::Entry>& AllViewPaths() {
    static std::vector<ViewPaths::Entry> all;
    return all;
}

/// Puts the stack back where it was.
struct KeepTop {
    explicit KeepTop(lua_State* l) : l(l), top(lua_gettop(l)) {}
    ~KeepTop() { lua_settop(l, top); }
    lua_State* l;
    int top;
};

std::string TextAt(lua_State* l, int index) {
    size_t size = 0;
    // The type is checked first because lua_tolstring would turn a number into a text in place,
    // which confuses lua_next when the value is a key.
    const char* s = lua_type(l, index) == LUA_TSTRING ? lua_tolstring(l, index, &size) : nullptr;
    return s ? std::string(s, size) : std::string();
}

/// What a table holds: values by name in alphabetical order, and how far the list goes (it may have holes).
struct Contents {
    std::vector<std::string> names;
    std::vector<lua_Integer> list;

    Contents(lua_State* l, int table) {
        table = lua_absindex(l, table);
        for (lua_pushnil(l); lua_next(l, table); lua_pop(l, 1)) {
            if (lua_isinteger(l, -2))
                list.push_back(lua_tointeger(l, -2));
            else if (lua_type(l, -2) == LUA_TSTRING)
                names.push_back(TextAt(l, -2));
        }
        // lua_next promises no order, so sorting is what makes messages and the order of children
        // the same on every run.
        std::sort(names.begin(), names.end());
        std::sort(list.begin(), list.end());
    }
};

// Leaves exactly one value on the stack, nil if there is none, and ignores metatables. A key of
// digits means a list entry: "7" reads t[7], not t["7"]. The limit of eight digits keeps std::stoi
// within an int.
void Push(lua_State* l, int table, std::string_view key) {
    table = lua_absindex(l, table);
    if (!key.empty() && key.size() < 9 &&
        std::all_of(key.begin(), key.end(), [](char c) { return c >= '0' && c <= '9'; })) {
        lua_rawgeti(l, table, std::stoi(std::string(key)));
    } else {
        lua_pushlstring(l, key.data(), key.size());
        lua_rawget(l, table);
    }
}

/// A table of settings on the Lua stack. Those that nobody asked for are most often misspelt: Finish says so.
class LuaProps : public Props {
public:
    // The index is made absolute because later pushes would shift a relative one. The table has to
    // stay at that place on the stack for as long as this object is used.
    LuaProps(Assets& assets, lua_State* l, int table, Node* node, std::string place, std::string main = "")
        : mAssets(assets),
          mLua(l),
          mTable(lua_absindex(l, table)),
          mNode(node),
          mPlace(std::move(place)),
          mMain(std::move(main)) {}

    // Counts as asking for the key too, so Finish won't report it.
    bool Has(std::string_view key) const override {
        KeepTop keep(mLua);
        return Get(key);
    }
    float Number(std::string_view key, float otherwise) const override {
        KeepTop keep(mLua);
        float n;
        if (!Get(key)) return otherwise;
        return ToNumber(n) ? n : Wrong(key, "a number", otherwise);
    }
    bool Flag(std::string_view key, bool otherwise) const override {
        KeepTop keep(mLua);
        if (!Get(key)) return otherwise;
        return lua_isboolean(mLua, -1) ? lua_toboolean(mLua, -1) : Wrong(key, "true or false", otherwise);
    }
    std::string Text(std::string_view key, std::string_view otherwise) const override {
        KeepTop keep(mLua);
        std::string o(otherwise);
        if (!Get(key)) return o;
        // Only the copy on the stack changes; the table keeps its number.
        if (lua_type(mLua, -1) == LUA_TNUMBER) lua_tostring(mLua, -1);  // it stands there as a text from now on
        return lua_type(mLua, -1) == LUA_TSTRING ? TextAt(mLua, -1) : Wrong(key, "a text", o);
    }
    Color GetColor(std::string_view key, Color otherwise) const override {
        KeepTop keep(mLua);
        if (!Get(key)) return otherwise;
        std::string t = TextAt(mLua, -1);
        // A text without "#" is a name in the theme's "colors" table, fetched by the scripts' own
        // require. If the theme can't be had, the name stays in t and fails the check below.
        if (!t.empty() && t[0] != '#') {
            lua_pushglobaltable(mLua);
            Push(mLua, -1, "require");
            lua_pushliteral(mLua, "theme");
            if (CallScript(mLua, 1, 1) && lua_istable(mLua, -1)) {
                Push(mLua, -1, "colors");
                if (lua_istable(mLua, -1)) {
                    Push(mLua, -1, t);
                    t = TextAt(mLua, -1);
                }
            }
        }
        char* end = nullptr;
        unsigned long c = t.size() == 7 || t.size() == 9 ? std::strtoul(t.c_str() + 1, &end, 16) : 0;
        // No end means a wrong length, and a character left at the end means that not all digits
        // were hexadecimal. "#FF800080" gives 0xFF800080: the upper 24 bits FF8000 are the colour
        // and 0x80 / 255, about 0.5, is the alpha.
        if (!end || *end || t[0] != '#')
            return Wrong(key, "\"#RRGGBB\", \"#RRGGBBAA\" or a colour of the theme", otherwise);
        return t.size() == 7 ? Color::Hex(static_cast<uint32_t>(c))
                             : Color::Hex(static_cast<uint32_t>(c >> 8), static_cast<float>(c & 255) / 255.f);
    }
    Vec2 Pair(std::string_view key, Vec2 otherwise) const override {
        KeepTop keep(mLua);
        if (!Get(key)) return otherwise;
        std::vector<float> n;
        if (ToNumbers(n) && n.size() == 2) return {n[0], n[1]};
        // ToNumbers leaves the list empty when it fails, so a size of 1 is a good number and
        // serves both axes: 40 gives (40, 40).
        return n.size() == 1 ? Vec2(n[0]) : Wrong(key, "two numbers", otherwise);
    }
    Vec4 Four(std::string_view key, Vec4 otherwise) const override {
        KeepTop keep(mLua);
        if (!Get(key)) return otherwise;
        std::vector<float> n;
        if (ToNumbers(n) && n.size() == 4) return {n[0], n[1], n[2], n[3]};
        return n.size() == 1 ? Vec4(n[0]) : Wrong(key, "four numbers", otherwise);
    }
    std::vector<std::string> Texts(std::string_view key) const override {
        KeepTop keep(mLua);
        std::vector<std::string> all;
        if (!Get(key)) return all;
        if (lua_type(mLua, -1) == LUA_TSTRING) return {TextAt(mLua, -1)};
        if (!lua_istable(mLua, -1)) return Wrong(key, "a list of texts", all);
        for (lua_Integer i : Contents(mLua, -1).list) {
            lua_rawgeti(mLua, -1, i);
            // One wrong entry drops the whole list rather than leaving a gap in it.
            if (lua_type(mLua, -1) != LUA_TSTRING) return Wrong(key, "a list of texts", std::vector<std::string>());
            all.push_back(TextAt(mLua, -1));
            lua_pop(mLua, 1);
        }
        return all;
    }
    std::vector<float> Numbers(std::string_view key) const override {
        KeepTop keep(mLua);
        std::vector<float> all;
        if (!Get(key) || ToNumbers(all)) return all;
        return Wrong(key, "a list of numbers", std::vector<float>());
    }
    // Unlike the other getters this one has no KeepTop: on success the table must stay on the
    // stack, since the new part refers to it by index. It goes when the KeepTop in Dress ends.
    std::shared_ptr<Props> Part(std::string_view key) const override {
        if (!Get(key)) return nullptr;
        if (lua_istable(mLua, -1)) return MakePart(std::string(key));
        Wrong(key, "a table", 0);
        lua_pop(mLua, 1);
        return nullptr;
    }
    std::vector<std::string> GetNames() const override {
        auto names = Contents(mLua, mTable).names;
        // For tables whose keys are data rather than settings: all of them count as asked for, so
        // Finish stays silent about them.
        mAsked.insert(names.begin(), names.end());
        return names;
    }
    std::vector<std::shared_ptr<Props>> GetList() const override {
        std::vector<std::shared_ptr<Props>> all;
        for (lua_Integer i : Contents(mLua, mTable).list) {
            // The number goes through a text and Push turns it back into a list index. Entries
            // that aren't tables are reported and left out.
            if (auto part = Part(std::to_string(i))) all.push_back(std::move(part));
        }
        return all;
    }
    SpritePtr GetSprite(std::string_view key) const override {
        std::string path = Text(key, "");
        if (path.empty()) return nullptr;
        SpritePtr s = mAssets.FindSprite(path);
        if (!s) Complain(fmt::format("no sprite \"{}\"", path));
        return s;
    }
    Node* GetNode(std::string_view key) const override {
        std::string path = Text(key, "");
        if (path.empty()) return nullptr;
        Node* n = mNode;
        std::string_view rest = path;
        // Each ".." goes one parent up and takes its slash along: "../Bar/Icon" becomes "Bar/Icon"
        // seen from the parent. A final ".." has only two characters, hence the min. Going above
        // the root ends with a null node and a complaint.
        while (n && rest.starts_with("..")) {
            n = n->GetParent();
            rest.remove_prefix(std::min<size_t>(3, rest.size()));
        }
        if (n && !rest.empty() && rest != ".") n = n->Find(rest);
        if (!n) Complain(fmt::format("no node \"{}\" from \"{}\"", path, mNode->GetName()));
        return n;
    }
    void Complain(std::string_view what) const override { LogWarning("{}: {}", mPlace, what); }

    // Doesn't complain about other types, for settings that may be either true or a text.
    bool IsTrue(std::string_view key) const {
        KeepTop keep(mLua);
        return Get(key) && lua_isboolean(mLua, -1) && lua_toboolean(mLua, -1);
    }

    // Must run while the tables are still on the stack, after the reader has asked for all it
    // knows. Only keys that are texts are reported, never list entries.
    void Finish() const {
        for (auto& part : mParts) part->Finish();
        for (auto& name : Contents(mLua, mTable).names)
            if (!mAsked.contains(name)) Complain(fmt::format("\"{}\" means nothing here", name));
    }

private:
    /// Pushes the value; the one without a name stands for the main setting.
    bool Get(std::string_view key) const {
        // Noted even when the value is missing or of the wrong type, so a known key is never
        // called meaningless. On true one value has been pushed, on false the stack is as before.
        mAsked.emplace(key);
        Push(mLua, mTable, key);
        if (!lua_isnil(mLua, -1)) return true;
        lua_pop(mLua, 1);
        // With "text" as main, {"Hello", size = 20} has no key "text", so its first entry "Hello"
        // is taken.
        if (key != mMain || key.empty()) return false;
        lua_rawgeti(mLua, mTable, 1);
        if (!lua_isnil(mLua, -1)) return true;
        lua_pop(mLua, 1);
        return false;
    }
    bool ToNumber(float& n) const {
        // A text such as "12" is not taken for a number here, though Lua itself would convert it.
        if (lua_type(mLua, -1) != LUA_TNUMBER) return false;
        n = static_cast<float>(lua_tonumber(mLua, -1));
        return std::isfinite(n);
    }
    // A single number makes a list of one. Holes in a table are skipped, and on failure the list
    // is left empty, which the callers rely on.
    bool ToNumbers(std::vector<float>& all) const {
        float n;
        if (ToNumber(n)) return all.push_back(n), true;
        if (!lua_istable(mLua, -1)) return false;
        for (lua_Integer i : Contents(mLua, -1).list) {
            lua_rawgeti(mLua, -1, i);
            bool ok = ToNumber(n);
            lua_pop(mLua, 1);
            if (!ok) return all.clear(), false;
            all.push_back(n);
        }
        return true;
    }
    // Reports and hands back the fallback, so that one bad setting doesn't stop the rest of the
    // template.
    template <class T>
    T Wrong(std::string_view key, std::string_view wanted, T otherwise) const {
        Complain(fmt::format("\"{}\" should be {}", key, wanted));
        return otherwise;
    }
    /// The table stays on the stack until the reader has ended.
    std::shared_ptr<Props> MakePart(const std::string& key) const {
        // Each part keeps a slot until the reader ends, so deep or long settings would use up the
        // slots that Lua grants by default.
        luaL_checkstack(mLua, 20, nullptr);
        auto part = std::make_shared<LuaProps>(mAssets, mLua, -1, mNode, mPlace + ": " + key);
        // Kept so that Finish can check the parts as well, even those that the reader has let go
        // of.
        mParts.push_back(part);
        return part;
    }

    Assets& mAssets;
    lua_State* mLua;
    int mTable;
    Node* mNode;
    std::string mPlace, mMain;
    // Mutable because the getters are const, yet have to record what was asked and which parts
    // were made.
    mutable std::set<std::string, std::less<>> mAsked;
    mutable std::vector<std::shared_ptr<LuaProps>> mParts;
};

/// node{…}: notes where it was written. What the theme adds counts for the line that called the theme.
int MakeNode(lua_State* l) {
    luaL_checktype(l, 1, LUA_TTABLE);
    lua_Debug at, best;
    bool found = false;
    // Level 0 is this function itself, so the search starts at its caller. C functions have no
    // current line and are skipped. The nearest line outside the theme wins; if there is none, the
    // nearest line of all does.
    for (int level = 1; lua_getstack(l, level, &at); ++level) {
        lua_getinfo(l, "Sl", &at);
        if (at.currentline <= 0) continue;
        if (!found) best = at;
        found = true;
        if (std::string_view(at.source).substr(1) != kTheme) {
            best = at;
            break;
        }
    }
    lua_settop(l, 1);
    if (found) {
        // The first character of a source is a marker, "@" for files, and is left out:
        // "prefab/menu.lua:12". This entry is also how IsNode tells a node from a plain table.
        lua_pushfstring(l, "%s:%d", best.source + 1, best.currentline);
        lua_setfield(l, 1, kPlaceKey);
    }
    return 1;
}

// "or false" keeps the result free of holes when make returns nil, as ipairs would stop at the
// first one. AddChildren passes over false without a word.
constexpr const char* kHelpers = R"(
function each(of, make)
    local all = {}
    if type(of) == "number" then
        for i = 1, of do all[i] = make(i) or false end
    else
        for i, v in ipairs(of) do all[i] = make(v, i) or false end
    end
    return all
end)";

/// -1, 0 or 1 on each axis.
bool ReadAnchor(const std::string& name, Vec2& out) {
    // "top left" gives (-1, 1), and an empty name leaves the centre (0, 0). An unknown word ends
    // the reading, and what was read before it stays in out.
    out = {0, 0};
    for (size_t at = 0; at < name.size();) {
        size_t end = std::min(name.find(' ', at), name.size());
        std::string part = name.substr(at, end - at);
        at = end + 1;
        if (part == "top" || part == "bottom")
            out.y = part == "top" ? 1.f : -1.f;
        else if (part == "left" || part == "right")
            out.x = part == "right" ? 1.f : -1.f;
        else if (part != "center")
            return false;
    }
    return true;
}

}  // namespace

void RegisterWidget(std::string_view name, WidgetReader reader, std::string_view main) {
    // A known name is replaced where it stands, so its place in the running order doesn't change.
    for (Widget& w : Widgets())
        if (w.name == name) {
            w = {std::string(name), std::string(main), std::move(reader)};
            return;
        }
    Widgets().push_back({std::string(name), std::string(main), std::move(reader)});
}

void RegisterKind(std::string_view name, WidgetReader reader) {
    // Goes to the front, so its reader runs before those of all widgets registered so far. This
    // shifts the indices that Reading::Use holds, so it must not happen between Build and Dress.
    std::erase_if(Widgets(), [&](const Widget& w) { return w.name == name; });
    Widgets().insert(Widgets().begin(), {std::string(name), "on", std::move(reader)});
}

// Only notes which template a view uses and which nodes it expects in it; CheckTemplates compares
// that with the real tree.
ViewPaths::ViewPaths(std::string_view path, std::vector<std::string> paths) {
    AllViewPaths().push_back({std::string(path), std::move(paths)});
}

const std::vector<ViewPaths::Entry>& ViewPaths::GetAll() {
    return AllViewPaths();
}

struct Templates::State {
    Assets& assets;
    ScriptPtr script = NewScript();
    // Paths whose Read hasn't returned yet. It catches a template that leads back to itself and
    // limits how deep they nest.
    std::set<std::string> reading;

    /// One template on its way from tables to nodes.
    struct Reading {
        struct Use {
            // Index into Widgets(), which is also the sort key in Dress.
            size_t widget;
            Node* node;
            int value;  ///< in the registry
            std::string place;
        };
        std::vector<Use> uses;
        // Counts the nodes of copied templates too, not just the tables seen.
        size_t nodes = 0;
    };

    explicit State(Assets& a) : assets(a) {
        lua_State* l = script.get();
        lua_register(l, "node", MakeNode);
        // Require gets the State back from this pointer, so the State must not move while the
        // script lives.
        lua_pushlightuserdata(l, this);
        lua_pushcclosure(l, Require, 1);
        lua_setglobal(l, "require");
        RunScript(l, kHelpers, "helpers");
    }

    // Replaces Lua's own require: "theme" means prefab/theme.lua. The value is kept under the file
    // name in the table of loaded modules, so each later call returns the same one. A file that
    // returns nil isn't kept and runs again next time.
    static int Require(lua_State* l) {
        auto* self = static_cast<State*>(lua_touserdata(l, lua_upvalueindex(1)));
        const char* name = luaL_checkstring(l, 1);
        const char* file = lua_pushfstring(l, "prefab/%s.lua", name);
        luaL_getsubtable(l, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
        if (lua_getfield(l, -1, file) != LUA_TNIL) return 1;
        lua_pop(l, 1);
        int status;
        {  // a Lua error skips destructors, so none may be pending below
            auto text = self->assets.Has(file) ? self->assets.GetBytes(file) : std::nullopt;
            if (!text) {
                luaL_where(l, 1);
                lua_pushfstring(l, "no file \"%s\"", file);
                lua_concat(l, 2);
                // A message is on top of the stack now, just as after a failed load, so both cases
                // share the lua_error below.
                status = LUA_ERRFILE;
            } else {
                // "t" admits source text only, no precompiled chunks. The "@" marks the name as a
                // file for messages and for MakeNode.
                status = luaL_loadbufferx(l, text->data(), text->size(), ("@" + std::string(file)).c_str(), "t");
            }
        }
        if (status != LUA_OK) return lua_error(l);
        lua_pushboolean(l, true);  // a file that requires itself gets this instead of an endless round
        lua_setfield(l, -3, file);
        status = lua_pcall(l, 0, 1, 0);
        if (status == LUA_OK)
            lua_pushvalue(l, -1);
        else
            lua_pushnil(l);
        // After an error this writes nil over the placeholder, so the next require tries the file
        // again instead of getting true.
        lua_setfield(l, -3, file);
        return status == LUA_OK ? 1 : lua_error(l);
    }

    Node* Read(const std::string& path) {
        lua_State* l = script.get();
        KeepTop keep(l);
        std::string file = path + ".lua";
        if (reading.size() >= kDeepest) {
            LogError("{}: too many templates in each other", file);
            return nullptr;
        }
        if (!reading.insert(path).second) {
            LogError("{}: starts from itself", file);
            return nullptr;
        }
        Node* root = nullptr;
        auto text = assets.GetBytes(file);
        if (text && RunScript(l, *text, file, 1)) {
            if (IsNode(l, -1)) {
                Reading r;
                // The root is named after the last part of the path unless its table gives a name:
                // "prefab/menu/shop" becomes "shop". Without a slash rfind gives npos, and adding
                // 1 wraps to 0, the whole path.
                root = Build(r, lua_gettop(l), Engine::Get().GetPrototypes(), path.substr(path.rfind('/') + 1), 0);
                // Readers may look up other nodes by path, so they run only when all nodes exist.
                Dress(r);
            } else {
                LogError("{}: returns no node", file);
            }
        }
        // Every way out after the insertion has to pass here, or the path would be refused from
        // then on.
        reading.erase(path);
        return root;
    }

    static bool IsNode(lua_State* l, int index) {
        if (!lua_istable(l, index)) return false;
        KeepTop keep(l);
        Push(l, index, kPlaceKey);
        return lua_type(l, -1) == LUA_TSTRING;
    }

    // The table's index must be absolute, as values pile up above it until the end. Returns null
    // only when a limit is hit.
    Node* Build(Reading& r, int table, Node* parent, std::string name, size_t depth) {
        lua_State* l = script.get();
        KeepTop keep(l);
        luaL_checkstack(l, 20, nullptr);
        Push(l, table, kPlaceKey);
        std::string place = TextAt(l, -1);
        if (depth > kDeepest || ++r.nodes > kMostNodes) {
            // Past the limit only the first node is reported; the others are dropped silently, or
            // there could be thousands of messages.
            if (depth > kDeepest || r.nodes == kMostNodes + 1) LogError("{}: too many nodes in each other", place);
            return nullptr;
        }
        Contents contents(l, table);
        LuaProps own(assets, l, table, parent, place);
        // A text in the first place is the node's name, as in node{"Title", …}. It leaves the list
        // so that it isn't taken for a child.
        if (!contents.list.empty() && contents.list[0] == 1) {
            lua_rawgeti(l, table, 1);
            if (lua_type(l, -1) == LUA_TSTRING) {
                name = TextAt(l, -1);
                contents.list.erase(contents.list.begin());
            }
        }

        Node* n = nullptr;
        if (std::string from = own.Text("from", ""); !from.empty()) {
            if (!assets.Has(from))
                own.Complain(fmt::format("no template \"{}\"", from));
            else if (Node* original = assets.GetTemplate(from)) {
                // A template of copies of templates of copies grows as fast as a chain letter.
                r.nodes += CountNodes(original);
                if (r.nodes <= kMostNodes)
                    n = original->Clone(parent);
                else
                    LogError("{}: too many nodes in each other", place);
            }
        }
        bool isCopy = n != nullptr;
        // If the copy failed, an empty node takes its place and the rest is still built, so
        // further mistakes show up in the same run. "position" makes it a plain node instead of
        // one with a rectangle.
        if (n)
            n->SetName(name);
        else
            n = own.Has("position") ? Node::Create(name, parent) : Node::CreateRect(name, parent);
        SetPlace(n, own, isCopy);
        AddChildren(r, table, contents.list, n, place, depth);
        if (own.Has("layer")) n->SetLayer(static_cast<int>(own.Number("layer", 0)), true);

        // The keys that Build and SetPlace read themselves. A new setting has to be added here
        // too, or it is reported as neither setting nor widget.
        static const std::set<std::string, std::less<>> kOwn = {kPlaceKey, "from",     "size",   "at",    "anchor",
                                                                "fill",    "margin",   "pivot",  "scale", "turn",
                                                                "z",       "position", "hidden", "layer"};
        for (auto& key : contents.names) {
            if (kOwn.contains(key)) continue;
            size_t w = 0;
            while (w < Widgets().size() && Widgets()[w].name != key) ++w;
            Push(l, table, key);
            if (w == Widgets().size()) {
                own.Complain(fmt::format("\"{}\" is no setting and no widget", key));
            } else if (!lua_isboolean(l, -1) || lua_toboolean(l, -1)) {
                // luaL_ref takes the value off the stack, hence the continue past the lua_pop. A
                // widget set to false is left out, so a script can switch it with a condition.
                r.uses.push_back({w, n, luaL_ref(l, LUA_REGISTRYINDEX), place + ": " + key});
                continue;
            }
            lua_pop(l, 1);
        }
        return n;
    }

    // Plain tables are flattened: {a, {b, c}, false} gives n the children a, b and c. Booleans are
    // skipped, so "condition and node{…}" may stand in a list. The depth also grows with plain
    // tables, which stops one that holds itself.
    void AddChildren(Reading& r, int table, const std::vector<lua_Integer>& list, Node* n, const std::string& place,
                     size_t depth) {
        lua_State* l = script.get();
        for (lua_Integer i : list) {
            KeepTop keep(l);
            lua_rawgeti(l, table, i);
            int child = lua_gettop(l);
            if (IsNode(l, child))
                Build(r, child, n, "node", depth + 1);
            else if (lua_istable(l, child) && depth < kDeepest)
                AddChildren(r, child, Contents(l, child).list, n, place, depth + 1);
            else if (!lua_isboolean(l, child))
                LogWarning("{}: a {} is no child", place, luaL_typename(l, child));
        }
    }

    static void SetPlace(Node* n, const LuaProps& p, bool isCopy) {
        if (n->HasRect()) {
            Vec2 side{0}, size = p.Pair("size", isCopy ? n->GetSizeDelta() : Vec2(100));
            std::string anchor = p.Text("anchor", "");
            if (!ReadAnchor(anchor, side)) p.Complain(fmt::format("no anchor \"{}\"", anchor));
            // From -1…1 to the 0…1 of anchors: "top left" (-1, 1) becomes (0, 1).
            side = side * .5f + .5f;
            if (isCopy && anchor.empty()) side = (n->GetAnchorMin() + n->GetAnchorMax()) * .5f;
            // A copy keeps its anchors and position unless one of these settings is given; a new
            // node is always placed.
            bool fills[2] = {}, moves = !isCopy || p.Has("at") || !anchor.empty() || p.Has("fill");
            if (p.Has("fill")) {
                std::string axis = p.IsTrue("fill") ? "both" : p.Text("fill", "");
                fills[0] = axis == "both" || axis == "width";
                fills[1] = axis == "both" || axis == "height";
                if (!fills[0] && !fills[1]) p.Complain("\"fill\" is true, \"width\" or \"height\"");
            }
            Vec4 margin = p.Four("margin", Vec4(0));
            // The margin is left, top, right, bottom, while low holds left and bottom and high
            // holds right and top: {10, 20, 30, 40} gives low (10, 40) and high (30, 20).
            Vec2 at = p.Pair("at", {0, 0}), low{margin.x, margin.w}, high{margin.z, margin.y};
            // By default a new node hangs by the same point that it is anchored to, so "top left"
            // puts its top left corner there.
            Vec2 pivot = side;
            if (isCopy) pivot = n->GetPivot();
            for (int i = 0; i < 2; ++i)
                if (fills[i] && !isCopy) pivot[i] = .5f;
            pivot = p.Pair("pivot", pivot);
            n->SetPivot(pivot);
            if (moves) {
                Vec2 least = side, most = side, anchored;
                for (int i = 0; i < 2; ++i) {
                    if (fills[i]) {
                        least[i] = 0;
                        most[i] = 1;
                        // With anchors at both edges the size is relative to the parent. Margins
                        // 10 and 30 give -40, so 360 in a parent of 400; with the pivot at .5 the
                        // position is 10 * .5 - 30 * .5 = -10, which leaves exactly 10 and 30
                        // free.
                        size[i] = -low[i] - high[i];
                        anchored[i] = low[i] * (1 - pivot[i]) - high[i] * pivot[i];
                    } else {
                        // "at" moves the point of the node that matches the anchor, whatever the
                        // pivot. With side 0, pivot .5, size 100 and at 10 the pivot goes to 60,
                        // and the edge is at 10.
                        anchored[i] = at[i] + (pivot[i] - side[i]) * size[i];
                    }
                }
                n->SetAnchors(least, most);
                n->SetAnchoredPosition(anchored);
            }
            n->SetSizeDelta(size);
        }
        if (p.Has("position")) n->SetLocalPosition(ReadThree(p, "position", Vec3(0)));
        // Comes after the rectangle and "position", since it keeps the x and y they have set and
        // replaces only the depth.
        if (p.Has("z")) {
            Vec3 place = n->GetLocalPosition();
            n->SetLocalPosition({place.x, place.y, p.Number("z", 0)});
        }
        if (p.Has("scale")) n->SetLocalScale(ReadThree(p, "scale", Vec3(1)));
        if (p.Has("turn")) {
            auto t = p.Numbers("turn");
            // A single number turns about the z axis, unlike in ReadThree, where it would count
            // for all three.
            n->SetLocalEuler(t.size() == 1 ? Vec3(0, 0, t[0]) : ReadThree(p, "turn", Vec3(0)));
        }
        // Only when it is given, so that a copy otherwise stays as shown or hidden as its
        // template.
        if (p.Has("hidden")) n->SetActive(!p.Flag("hidden", false));
    }

    static Vec3 ReadThree(const LuaProps& p, std::string_view key, Vec3 otherwise) {
        auto n = p.Numbers(key);
        if (n.size() == 3) return {n[0], n[1], n[2]};
        // One number counts for all axes: scale = 2 is (2, 2, 2).
        if (n.size() == 1) return Vec3(n[0]);
        p.Complain(fmt::format("\"{}\" should be three numbers", key));
        return otherwise;
    }

    /// Runs the readers, widget by widget.
    void Dress(Reading& r) {
        lua_State* l = script.get();
        // Stable, so within one widget the order of Build remains, in which children come before
        // their parent. If A holds B and both have widgets 2 and 5, the order is B2, A2, B5, A5.
        std::stable_sort(r.uses.begin(), r.uses.end(), [](auto& a, auto& b) { return a.widget < b.widget; });
        for (auto& use : r.uses) {
            KeepTop keep(l);
            // A copy, so it stays valid even if the list changes while the reader runs.
            Widget w = Widgets()[use.widget];
            lua_rawgeti(l, LUA_REGISTRYINDEX, use.value);
            // The value is on the stack now, which keeps it alive, so its slot in the registry can
            // be freed.
            luaL_unref(l, LUA_REGISTRYINDEX, use.value);
            // text = "Hi" becomes {"Hi"}, whose first entry LuaProps offers as the main setting.
            // true becomes an empty table, so the reader sees only its defaults.
            if (!lua_istable(l, -1)) {  // a bare value
                lua_newtable(l);
                if (!lua_isboolean(l, -2)) {
                    lua_pushvalue(l, -2);
                    lua_rawseti(l, -2, 1);
                    if (w.main.empty()) LogWarning("{}: takes a table of settings", use.place);
                }
            }
            LuaProps props(assets, l, -1, use.node, use.place, w.main);
            w.read(use.node, props);
            props.Finish();
        }
    }
};

// True if the node or anything below it has a graphic that takes touches, so a listener may leave
// that to its children.
static bool TakesTouches(const Node* n) {
    const auto* g = n->Get<Graphic>();
    return (g && g->TakesTouches()) || std::ranges::any_of(n->GetChildren(), TakesTouches);
}

/// What listens needs something that takes touches: a text doesn't.
static void FindUnreached(const Node* n, const std::string& path) {
    if ((n->Get<IPointerClick>() || n->Get<IPointerScroll>()) && !TakesTouches(n))
        LogError("{}: nothing takes touches for \"{}\"", path, n->GetName());
    for (const Node* child : n->GetChildren()) FindUnreached(child, path);
}

// Includes the node itself, so a leaf counts as 1.
size_t CountNodes(const Node* n) {
    size_t count = 1;
    for (Node* child : n->GetChildren()) count += CountNodes(child);
    return count;
}

Templates::Templates(Assets& assets) : mState(std::make_unique<State>(assets)) {}
// Defined here because the unique_ptr can delete State only where the type is complete.
Templates::~Templates() = default;

Node* Templates::Read(const std::string& path) {
    return mState->Read(path);
}

std::vector<std::string> CheckTemplates(Assets& assets) {
    // The log sink captures nothing, so it reaches the list through this static pointer. While it
    // is set, messages are gathered and not passed on to the former sink.
    static std::vector<std::string>* faults;
    static LogSink before;
    std::vector<std::string> found;
    faults = &found;
    before = SetLogSink([](eLogLevel level, std::string_view text) {
        if (level != eLogLevel::eLog) faults->emplace_back(text);
    });
    // The theme and the files in prefab/shared/ are no templates of their own, so they aren't
    // loaded directly. The path loses its ".lua", which Read adds again.
    for (auto& file : assets.List("prefab"))
        if (file.ends_with(".lua") && file != kTheme && !file.starts_with("prefab/shared/"))
            if (const Node* root = assets.GetTemplate(file.substr(0, file.size() - 4))) FindUnreached(root, file);
    for (auto& [path, children] : ViewPaths::GetAll()) {
        Node* root = assets.GetTemplate(path);
        if (!root) LogError("{}: a view asks for this template", path);
        for (auto& child : children)
            if (root && !root->Find(child)) LogError("{}: no node \"{}\", but its view asks for it", path, child);
    }
    // The old sink has to be back before the function ends, since faults points to a local list.
    SetLogSink(before);
    return found;
}

}  // namespace cr
