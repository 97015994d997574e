/*
 * Finds sprites and raw files by path, in the mounted packs from the newest to the oldest and then
 * in the source folder. Sprites and templates are kept once looked up, failures too, until opening
 * or closing a pack makes State::Forget drop them. Atlases stay beyond that, as they are kept per
 * pack, and go when their pack is closed. Preload and LoadPack only hand out requests: it is Frame
 * that works through the preloads in small slices of time and reports the packs that a thread has
 * checked.
 */
#include "engine/assets.h"

#include <glib.h>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <set>
#include <thread>

#include "engine/atlas.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/pack.h"
#include "engine/picture.h"
#include "engine/renderer.h"
#include "engine/store.h"
#include "engine/templates.h"
#include "engine/text.h"

namespace fs = std::filesystem;

namespace cr {
namespace {

/// Part of the key of drawn atlases: raise it when they are drawn or stored otherwise.
constexpr const char* kAtlasVersion = "5";

/// Paths come from scripts and servers too: none may lead out of the folder.
bool IsSafe(std::string_view path) {
    // Joining a folder with a path that starts with a slash would throw the folder away, and a
    // zero byte would end the name early in system calls. Below, only a whole part ".." is
    // refused: "a/../b" is, "a..b" is not.
    if (path.empty() || path.front() == '/' || path.find('\0') != path.npos) return false;
    for (auto& part : fs::path(path))
        if (part == "..") return false;
    return true;
}

// "a/b/c" gives "a/b" and "c"; "c" alone gives an empty folder. Both are views into the argument,
// which has to outlive them.
std::pair<std::string_view, std::string_view> Split(std::string_view path) {
    size_t slash = path.rfind('/');
    if (slash == path.npos) return {"", path};
    return {path.substr(0, slash), path.substr(slash + 1)};
}

/// The sprites of one folder, from one pack. Pages are brought in when first needed.
struct Atlas {
    std::shared_ptr<const Pack> pack;
    std::string folder;
    AtlasIndex index;
    std::vector<TexturePtr> pages;

    TexturePtr GetPage(int number) {
        // Numbers of pages come from the index file, so one out of range just gives no page.
        if (number < 0 || number >= static_cast<int>(pages.size())) return nullptr;
        TexturePtr& page = pages[number];
        if (page) return page;
        // The reader has its own share of the pack and so works even when this atlas is gone. It
        // wants exactly four bytes a pixel: a page of 1024 by 512 has to unpack to 2097152 bytes,
        // or the read counts as failed.
        auto read = [pack = pack, file = folder + "/" + AtlasIndex::PageFile(number)](Picture& p) {
            return pack->Read(file, p.pixels) && p.pixels.size() == size_t{4} * p.width * p.height;
        };
        const AtlasIndex::Page size = index.pages[number];
        return page = Engine::Get().GetRenderer().MakePage(size.width, size.height, read);
    }
    /// Wakes the next page of several sprites; a single one may well not be needed. False: all are awake.
    bool BringPage() {
        // Returns at the first page for which Wake says true, so that a caller can spread the
        // pages over several frames.
        for (int i = 0; i < static_cast<int>(pages.size()); ++i)
            if (std::ranges::count(index.pieces, i, [](auto& piece) { return piece.second.page; }) > 1 &&
                Engine::Get().GetRenderer().Wake(GetPage(i)))
                return true;
        return false;
    }
    SpritePtr Make(const std::string& path, const AtlasIndex::Piece& p) {
        const TexturePtr page = GetPage(p.page);
        if (!page) return nullptr;
        auto s = std::make_shared<Sprite>();
        float w = page->width, h = page->height;
        s->name = path;
        s->texture = page;
        // The index counts rows from the top, uv from the bottom. On a page 256 high, a piece at y
        // 64 with height 32 begins at 1 - 96 / 256 = .625 and is .125 high.
        s->uv = {p.x / w, 1 - (p.y + p.height) / h, p.width / w, p.height / h};
        s->size = p.size;
        s->border = p.border;
        s->fades = p.fades;
        s->hole = p.hole;
        return s;
    }
};

class Loading : public Request {
public:
    bool IsDone() const override { return done; }
    // Asks done first: until then the checking thread may still be writing ok.
    bool IsOk() const override { return done && ok; }
    float GetProgress() const override { return done ? 1.f : progress.load(); }

    std::atomic<float> progress = 0;
    bool done = false, ok = true;
};

struct PackLoading : Loading {
    std::shared_ptr<const Pack> pack;
    std::atomic<bool> stop = false, read = false;
    std::jthread thread;  // the last member: it ends before the rest

    // The thread is joined when it is destroyed; without this, that would wait for the check of
    // the whole pack.
    ~PackLoading() override { stop = true; }
    void Start() {
        thread = std::jthread([this] {
            ok = pack->Check(progress, stop);
            // Stored after ok. Frame reads ok only when it has seen this flag, which is what makes
            // the plain bool fit to pass between the threads.
            read = true;
        });
    }
};

struct Preloading : Loading {
    std::vector<std::string> paths;
    size_t next = 0;
};

}  // namespace

struct Assets::State {
    struct Mount {
        std::string name;
        std::shared_ptr<const Pack> pack;
    };
    std::string folder;
    std::vector<Mount> mounts;  // the newest last

    std::map<std::pair<const Pack*, std::string>, std::unique_ptr<Atlas>> atlases;  // without a pack: the source tree's
    std::map<std::string, SpritePtr, std::less<>> sprites;                          // none: known to be missing
    std::map<std::string, Ref<Node>, std::less<>> templates;
    std::set<std::string, std::less<>> missing;
    std::unique_ptr<Templates> reader;

    std::vector<std::shared_ptr<PackLoading>> packLoads;
    std::vector<std::shared_ptr<Preloading>> preloads;
    std::vector<Ref<Text>> texts;  // of preloaded templates: the first use of each size of a font takes a millisecond

    void AddTexts(Node* n) {
        std::vector<Text*> found;
        n->CollectInChildren(found, true);
        texts.insert(texts.end(), found.begin(), found.end());
    }

    void Miss(std::string_view path) {
        // The set lets each path be warned about once, until Forget empties it.
        if (missing.emplace(path).second) LogWarning("no asset \"{}\"", path);
    }

    /// What is found where has changed.
    void Forget() {
        sprites.clear();
        missing.clear();
        // Pointers from GetTemplate end here, so none may be kept across the opening or closing of
        // a pack.
        for (auto& [path, node] : templates)
            if (node) node->Destroy();
        templates.clear();
        reader.reset();
    }

    /// The atlas of a folder with drawings: from the cache when they are unchanged, else drawn now.
    std::shared_ptr<const Pack> GetDrawn(const std::string& sprites) {
        // Sorted by name, so the checksum below does not depend on the order in which the system
        // lists the folder.
        std::map<std::string, std::string> svgs;
        std::error_code none;
        for (auto& e : fs::directory_iterator(fs::path(folder) / sprites, none))
            if (e.path().extension() == ".svg") svgs[e.path().stem().string()] = ReadFileWhole(e.path()).value_or("");
        if (svgs.empty()) return nullptr;

        std::unique_ptr<GChecksum, decltype(&g_checksum_free)> sum(g_checksum_new(G_CHECKSUM_SHA1), g_checksum_free);
        auto add = [&](const std::string& s) {
            // The zero at the end is counted too. It keeps neighbours apart: "ab" and "c" would
            // otherwise add up to the same as "a" and "bc".
            g_checksum_update(sum.get(), reinterpret_cast<const guchar*>(s.c_str()), static_cast<gssize>(s.size() + 1));
        };
        add(kAtlasVersion);
        for (auto& [name, svg] : svgs) add(name), add(svg);

        std::string prefix = sprites + "-";
        // The cache is one flat folder, so "ui/common" becomes the prefix "ui_common-", followed
        // by the checksum.
        std::replace(prefix.begin(), prefix.end(), '/', '_');
        fs::path cache = fs::path(folder).parent_path() / ".cache" / "atlas";
        fs::path file = cache / (prefix + g_checksum_get_string(sum.get()));
        // A cached file that can't be opened as a pack is drawn anew.
        if (fs::exists(file, none))
            if (auto pack = Pack::Open(file)) return pack;
        std::string bytes = MakePack(MakeAtlas(sprites, svgs), 1);
        // Earlier drawings of this folder have other checksums in their names and would pile up.
        for (auto& e : fs::directory_iterator(cache, none))
            if (e.path().filename().string().starts_with(prefix)) fs::remove(e.path(), none);
        // The result is not needed: the pack is made from the bytes in memory, and a failed write
        // only means drawing again next time.
        WriteFileWhole(file, bytes);
        return Pack::FromBytes(std::move(bytes), sprites);
    }

    Atlas* GetAtlas(const std::shared_ptr<const Pack>& from, std::string_view sprites) {
        // The entry goes in empty and stays so if anything below fails, so a folder without an
        // atlas is looked into once per pack. For the source tree this holds as long as the Assets
        // do: drawings changed meanwhile are not noticed.
        auto [i, isNew] = atlases.try_emplace({from.get(), std::string(sprites)});
        if (!isNew) return i->second.get();
        auto atlas = std::make_unique<Atlas>();
        atlas->folder = sprites;
        std::string index = atlas->folder + "/" + AtlasIndex::kFile;
        atlas->pack = from ? from : GetDrawn(atlas->folder);
        if (!atlas->pack || !atlas->pack->GetEntries().contains(index)) return nullptr;
        auto text = atlas->pack->Read(index);
        if (!text || !AtlasIndex::Parse(*text, atlas->index)) return nullptr;
        atlas->pages.resize(atlas->index.pages.size());
        i->second = std::move(atlas);
        return i->second.get();
    }

    /// The next page of a folder's atlas that is not there yet. False: there is none.
    bool BringPage(std::string_view sprites) {
        Atlas* atlas = nullptr;
        // Only the newest pack with an atlas for the folder counts here; pages of older ones wait
        // until a sprite needs them.
        for (size_t i = mounts.size(); i-- > 0 && !atlas;) atlas = GetAtlas(mounts[i].pack, sprites);
        if (!atlas && !folder.empty()) atlas = GetAtlas(nullptr, sprites);
        return atlas && atlas->BringPage();
    }

    SpritePtr FindSprite(std::string_view path) {
        auto [sprites, name] = Split(path);
        auto from = [&](const std::shared_ptr<const Pack>& pack) -> SpritePtr {
            Atlas* atlas = GetAtlas(pack, sprites);
            if (!atlas) return nullptr;
            auto i = atlas->index.pieces.find(name);
            return i == atlas->index.pieces.end() ? nullptr : atlas->Make(std::string(path), i->second);
        };
        // An atlas without the name does not end the search, so a newer pack can replace single
        // sprites of a folder and leave the others to older packs.
        for (size_t i = mounts.size(); i-- > 0;)
            if (SpritePtr s = from(mounts[i].pack)) return s;
        return folder.empty() ? nullptr : from(nullptr);
    }
};

// The parent of "data/" would be "data" itself, and GetDrawn would then put its cache inside the
// folder; hence the slashes at the end are cut off. A lone "/" stays.
Assets::Assets(std::string folder) : mState(std::make_unique<State>()) {
    while (folder.size() > 1 && folder.back() == '/') folder.pop_back();
    mState->folder = std::move(folder);
}

Assets::~Assets() = default;

SpritePtr Assets::GetSprite(std::string_view path) {
    SpritePtr s = FindSprite(path);
    if (!s) mState->Miss(path);
    return s;
}

// Gives null without a warning, unlike GetSprite. The null is stored as well, so a missing sprite
// is searched for once until the next Forget.
SpritePtr Assets::FindSprite(std::string_view path) {
    auto i = mState->sprites.find(path);
    if (i != mState->sprites.end()) return i->second;
    SpritePtr s = IsSafe(path) ? mState->FindSprite(path) : nullptr;
    return mState->sprites.emplace(path, std::move(s)).first->second;
}

Node* Assets::GetTemplate(std::string_view path) {
    auto i = mState->templates.find(path);
    if (i != mState->templates.end()) return i->second.Get();
    if (!mState->reader) mState->reader = std::make_unique<Templates>(*this);
    Ref<Node> node = mState->reader->Read(std::string(path));
    // Stored even when nothing was read, so a broken template is not read again at each request.
    return mState->templates.insert_or_assign(std::string(path), node).first->second.Get();
}

Node* Assets::Make(std::string_view path, Node* parent) {
    Node* original = GetTemplate(path);
    return original ? original->Clone(parent) : nullptr;
}

std::optional<std::string> Assets::GetBytes(std::string_view path) {
    if (IsSafe(path)) {
        // A pack that lists the file but fails to read it is passed over, and an older pack or the
        // folder may still answer.
        for (size_t i = mState->mounts.size(); i-- > 0;)
            if (mState->mounts[i].pack->GetEntries().contains(path))
                if (auto bytes = mState->mounts[i].pack->Read(path)) return bytes;
        if (!mState->folder.empty())
            if (auto bytes = ReadFileWhole(fs::path(mState->folder) / path)) return bytes;
    }
    mState->Miss(path);
    return {};
}

std::vector<std::string> Assets::List(std::string_view folder) const {
    std::set<std::string> all;
    // With the slash, "ui" does not take in "ui_old/x". The entries are sorted, so those with the
    // prefix lie in one run that starts at lower_bound.
    std::string prefix = folder.empty() ? "" : std::string(folder) + "/";
    for (auto& m : mState->mounts)
        for (auto i = m.pack->GetEntries().lower_bound(prefix);
             i != m.pack->GetEntries().end() && i->first.starts_with(prefix); ++i) {
            // A packed folder is listed as its source would be: the piece "ok" of "ui/a" appears
            // as "ui/a/ok.svg", while other files beside an index, such as its pages, are left
            // out.
            auto [above, name] = Split(i->first);
            if (name == AtlasIndex::kFile) {  // stands for its sprites
                if (Atlas* atlas = mState->GetAtlas(m.pack, above))
                    for (auto& [sprite, piece] : atlas->index.pieces) all.insert(atlas->folder + "/" + sprite + ".svg");
            } else if (!m.pack->GetEntries().contains(std::string(above) + "/" + AtlasIndex::kFile)) {
                all.insert(i->first);
            }
        }
    // With an error code to fill, a folder that can't be opened gives an empty walk instead of an
    // exception.
    std::error_code none;
    fs::path root = mState->folder;
    if (!root.empty() && (folder.empty() || IsSafe(folder)))
        for (auto& e : fs::recursive_directory_iterator(root / folder, none))
            if (e.is_regular_file(none)) all.insert(e.path().lexically_relative(root).generic_string());
    return {all.begin(), all.end()};
}

bool Assets::Has(std::string_view path) const {
    if (!IsSafe(path)) return false;
    auto [folder, name] = Split(path);
    // The path may lack its extension: "icon" fits "icon" and "icon.svg", but not "icon2.svg".
    auto fits = [&, &name = name](std::string_view file) {
        return file.starts_with(name) && (file.size() == name.size() || file[name.size()] == '.');
    };
    for (auto& m : mState->mounts) {
        auto& entries = m.pack->GetEntries();
        for (auto i = entries.lower_bound(path); i != entries.end() && i->first.starts_with(path); ++i)
            if (fits(Split(i->first).second)) return true;
        // Packed sprites have no files of their own, only names in the index. In the source tree
        // the drawings are files, so the question there never causes an atlas to be drawn.
        if (Atlas* atlas = mState->GetAtlas(m.pack, folder); atlas && atlas->index.pieces.contains(name)) return true;
    }
    std::error_code none;
    if (!mState->folder.empty())
        for (auto& e : fs::directory_iterator(fs::path(mState->folder) / folder, none))
            if (fits(e.path().filename().string()) && e.is_regular_file(none)) return true;
    return false;
}

// Only queues the paths; Frame does the work, in order. A path that ends in a slash means the
// atlas pages of that folder, one that starts with "prefab/" a template, and others are sprites.
// The list here shares the request, so the caller may drop it and the loading goes on.
std::shared_ptr<Request> Assets::Preload(std::vector<std::string> paths) {
    auto r = std::make_shared<Preloading>();
    r->paths = std::move(paths);
    mState->preloads.push_back(r);
    return r;
}

bool Assets::OpenPack(const std::string& file, const std::string& name) {
    auto pack = Pack::Open(file);
    if (!pack) return false;
    // Comes after the new pack has opened, so a failure leaves the former one of that name
    // mounted. The new one goes to the end, where searches begin.
    ClosePack(name);
    mState->mounts.push_back({name, std::move(pack)});
    // Needed even after ClosePack, which forgets nothing when the name was not mounted: a path
    // known as missing may be in the new pack.
    mState->Forget();
    return true;
}

std::shared_ptr<Request> Assets::LoadPack(const std::string& name) {
    auto r = std::make_shared<PackLoading>();
    for (auto& m : mState->mounts)
        if (m.name == name) r->pack = m.pack;
    if (r->pack) {
        r->Start();
        mState->packLoads.push_back(r);
    } else {
        LogError("pack {} is not open", name);
        // Done at once, as no thread will ever report for it.
        r->done = true;
        r->ok = false;
    }
    return r;
}

void Assets::ClosePack(const std::string& name) {
    for (size_t i = 0; i < mState->mounts.size(); ++i)
        if (mState->mounts[i].name == name) {
            const Pack* pack = mState->mounts[i].pack.get();
            // Atlases left behind would keep the pack alive through their own share, and an empty
            // entry could be mistaken for that of a later pack at the same address.
            std::erase_if(mState->atlases, [&](auto& a) { return a.first.first == pack; });
            mState->mounts.erase(mState->mounts.begin() + static_cast<long>(i));
            mState->Forget();
            return;
        }
}

bool Assets::HasPack(const std::string& name) const {
    return std::any_of(mState->mounts.begin(), mState->mounts.end(), [&](auto& m) { return m.name == name; });
}

void Assets::Frame() {
    for (auto& r : mState->packLoads)
        if (r->read) {
            r->done = true;
            // A pack that failed its check is closed. The loop runs over a copy because ClosePack
            // erases from the mounts, and it compares packs, not names, so one opened under the
            // same name meanwhile stays.
            if (!r->ok)
                for (auto& m : std::vector(mState->mounts))
                    if (m.pack == r->pack) ClosePack(m.name);
        }
    std::erase_if(mState->packLoads, [](auto& r) { return r->done; });

    auto now = std::chrono::steady_clock::now;
    // Time is looked at between the texts only, so one slow text can overrun the two milliseconds.
    // The same goes for the four below.
    for (auto until = now() + std::chrono::milliseconds(2); !mState->texts.empty() && now() < until;) {
        // The template may have been destroyed since its texts were noted.
        if (const Ref<Text>& text = mState->texts.back()) text->GetPreferred();
        mState->texts.pop_back();
    }
    for (auto until = now() + std::chrono::milliseconds(4); !mState->preloads.empty() && now() < until;) {
        auto r = mState->preloads.front();
        if (r->next < r->paths.size()) {
            const std::string& path = r->paths[r->next];
            if (path.ends_with('/')) {
                // The folder keeps its turn, one page a frame, until none is left. With three
                // pages to bring, the fourth frame moves on to the next path; if there is none,
                // the request is done in the fifth.
                if (!IsSafe(path) || !mState->BringPage(std::string_view(path).substr(0, path.size() - 1))) ++r->next;
                break;  // each takes as long as many small things
            }
            ++r->next;
            if (!path.starts_with("prefab/"))
                r->ok &= GetSprite(path) != nullptr;
            else if (Node* original = GetTemplate(path))
                mState->AddTexts(original);
            else
                r->ok = false;
            r->progress = static_cast<float>(r->next) / static_cast<float>(r->paths.size());
        }
        // Also true at once for an empty list, which is thus done without any loading.
        if (r->next == r->paths.size()) {
            r->done = true;
            // r is a share of its own, so the request outlives its place in the list.
            std::erase(mState->preloads, r);
        }
    }
}

SpritePtr Assets::MakeSprite(TexturePtr texture, Vec2 size) {
    auto s = std::make_shared<Sprite>();
    s->texture = std::move(texture);
    s->size = size;
    return s;
}

SpritePtr Assets::DecodePicture(std::string_view bytes, int mostPixels, int keptPixels) {
    // The prefix picks the free function; without it the name would mean this method.
    return MakeSprite(cr::DecodePicture(bytes, mostPixels, keptPixels));
}

SpritePtr Assets::MakeSprite(const Picture& p) {
    // A picture without width counts as none and gives a null sprite; otherwise the sprite is as
    // large as its pixels.
    return p.width ? MakeSprite(Engine::Get().GetRenderer().MakeTexture(p), {p.width, p.height}) : nullptr;
}

}  // namespace cr
