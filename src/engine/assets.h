#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/delegate.h"
#include "engine/graphic.h"
#include "engine/node.h"

namespace cr {

struct Picture;

/// Answers with progress; held by who waits for it.
class Request {
public:
    virtual ~Request() = default;
    virtual bool IsDone() const = 0;
    virtual bool IsOk() const = 0;  ///< done, and all of it worked
    virtual float GetProgress() const = 0;
};

/// Finds assets by path without ending: "ui_atlas/cards/Clubs1", "prefab/ui/card", "lua_table/sound".
/// They come from mounted packs (newest first), then from the source tree. A missing one gives none and one log line.
class Assets {
public:
    explicit Assets(std::string folder);  ///< the source tree's; empty: packs only
    ~Assets();

    SpritePtr GetSprite(std::string_view path);
    SpritePtr FindSprite(std::string_view path);  ///< the same without the log line
    /// A hidden original with its components, read once; Clone it, or use Make.
    Node* GetTemplate(std::string_view path);
    Node* Make(std::string_view path, Node* parent);  ///< a copy of the template, or none
    std::optional<std::string> GetBytes(std::string_view pathWithEnding);
    bool Has(std::string_view path) const;
    std::vector<std::string> List(std::string_view folder) const;  ///< all below it: paths with endings
    /// Brings sprites and templates in, spread over frames, so that the calls above answer at once. With a "/" at its
    /// end, a path stands for all sprites of a folder.
    std::shared_ptr<Request> Preload(std::vector<std::string> paths);

    /// Two steps: Open reads the directory, Load every byte, with progress. A damaged pack says so and is
    /// refused, by either.
    bool OpenPack(const std::string& file, const std::string& name);
    std::shared_ptr<Request> LoadPack(const std::string& name);
    void ClosePack(const std::string& name);
    bool HasPack(const std::string& name) const;  ///< opened, and not refused since

    void Frame();  ///< called by the engine

    /// A picture made at run time: a downloaded head, a blurred backdrop.
    static SpritePtr MakeSprite(TexturePtr texture, Vec2 size);
    static SpritePtr MakeSprite(const Picture& p);  ///< none of an empty one
    /// From anyone's bytes, see picture.h; none after a refusal.
    SpritePtr DecodePicture(std::string_view bytes, int mostPixels = 2048, int keptPixels = 2048);

private:
    struct State;
    std::unique_ptr<State> mState;
};

}  // namespace cr
