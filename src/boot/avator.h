#pragma once
#include <map>
#include <string>

#include "core/picture_download.h"

namespace cr {

class Image;

/// The pictures that come with the game, by number.
struct HeadFactory {
    static SpritePtr GetSprite(int index);  ///< none, with a log line, when there is none; -1: still loading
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

/// The heads among them, on the disk.
PictureFolder GetHeadFolder();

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
