#pragma once
#include <future>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/singleton.h"
#include "engine/graphic.h"
#include "engine/renderer.h"

namespace cr {

class HttpRequest;
class Image;

/// The pictures that come with the game, by number.
struct HeadFactory {
    static SpritePtr GetSprite(int index);  ///< none, with a log line, when there is none; -1: still loading
};

struct HashStrCreator {
    static std::string Hash(std::string_view text);  ///< SHA-1, 40 hexadecimal digits
};

/// The answer to a download: its bytes and what they show; no picture when it failed.
using AvatorCall = Delegate<void(const SpritePtr& picture, const std::string& url, const std::string& bytes)>;

/// Downloads pictures from addresses that other players chose: http and https only, within limits. A few at once; of
/// those that wait, the newest goes first, since that head is most likely still on screen. Slow ones let others begin.
class WWWLoadAvator : public MonoSingleton<WWWLoadAvator> {
public:
    static constexpr size_t mMaxDownLoad_ = 6, kMostSlow = 40;
    static constexpr double kSlow = 1;  ///< seconds, after which a download holds no place any more

    void LoadAvator(const std::string& url, AvatorCall then);
    void OnUpdate() override;

private:
    struct Load {
        std::string url;
        AvatorCall then;
        std::shared_ptr<HttpRequest> request;
        std::shared_future<Picture> decoding{};  ///< on a thread of its own: a large one would stop the game
        double start = 0;
    };
    void BeginNext();
    void Begin(Load load);
    std::vector<Load> mRunning, mWillLoadTask_;
};

/// Downloaded pictures in memory, by address.
class TextureHolder : public Singleton<TextureHolder> {
public:
    static constexpr size_t kMost = 100;  ///< beyond it, pictures that nobody shows go

    SpritePtr GetTexture(const std::string& name);
    void RegistTexture(const std::string& name, SpritePtr picture);
    /// Drops what nobody shows and nobody asked for in the last seconds.
    void RemoveUnmarked(float time);
    size_t Count() const { return _mData.size(); }

private:
    friend Singleton;
    TextureHolder() = default;
    struct TexData {
        SpritePtr tex;
        double lastUseTime;
    };
    std::map<std::string, TexData> _mData;
};

struct TextureGC {
    static void GC(float textureUseTime) { TextureHolder::Instance()->RemoveUnmarked(textureUseTime); }
};

/// Downloaded pictures on the disk, as they came, in files named by their addresses' hashes.
class AvatorCache {
public:
    static constexpr uintmax_t kMostBytes = 50u << 20;  ///< in all; the longest unused go first
    static std::string GetFile(const std::string& url);
    static SpritePtr Read(const std::string& url);  ///< a file that shows nothing is deleted
    static void Save(const std::string& url, std::string_view bytes);
};

/// Shows players' heads.
class AvatorSetUtil : public Singleton<AvatorSetUtil> {
public:
    /// Without an address, the built-in head of the icon. Otherwise a placeholder until the picture is there; it stays
    /// when there is none. saveImg: kept on the disk.
    void SetImage(Image* img, int icon, const std::string& url, bool saveImg);
    void SetLocalImage(Image* img, int icon);
    void Forget(Image* img);  ///< shows something else now: no picture comes any more
    bool IsInLoading(const std::string& url) const { return _mIsLoading.contains(url); }
    void LoadImg(const std::string& url, bool saveImg);

private:
    friend Singleton;
    AvatorSetUtil() = default;
    void OnLoaded(const SpritePtr& picture, const std::string& url, const std::string& bytes);
    void Show(const SpritePtr& picture, const std::string& url);

    std::map<Ref<Image>, std::string> _mImg2str;  ///< which picture each waits for
    std::map<std::string, bool> _mIsLoading;      ///< and whether it is to be saved
};

struct ImageAutoGCMono {
    static void Remove(Image* img) { AvatorSetUtil::Instance()->Forget(img); }
};

/// The head of a seat at a table.
struct HeadImgLoad {
    struct data {
        Image* mImg = nullptr;
        bool mEmpty = false;
        std::string mAvator;
        int mIcon = 0;
    };
    static void FreshHead(const data& d);
};

}  // namespace cr
