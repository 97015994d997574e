#pragma once
#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/singleton.h"
#include "engine/graphic.h"
#include "engine/renderer.h"

namespace cr {

class HttpRequest;

struct HashStrCreator {
    static std::string Hash(std::string_view text);  ///< SHA-1, 40 hexadecimal digits
};

/// The answer to a download: its bytes and what they show; no picture when it failed.
using AvatorCall = Delegate<void(const SpritePtr& picture, const std::string& url, const std::string& bytes)>;

/// Downloads pictures from addresses that servers, scripts or other players chose: http and https only, within limits.
/// A few at once; of those that wait, the newest goes first, since that head is most likely still on screen.
class WWWLoadAvator : public MonoSingleton<WWWLoadAvator> {
public:
    static inline bool sFromAnywhere = false;  ///< also from the private network: for stand-in servers
    static constexpr size_t mMaxDownLoad_ = 6;

    static constexpr int kMostPixels = 2048;  ///< in a row or a column; a larger picture is refused

    /// Into a picture of no more than keptPixels in a row or a column.
    void LoadAvator(const std::string& url, int keptPixels, AvatorCall then);
    void OnUpdate() override;

private:
    struct Load {
        std::string url;
        int keptPixels;
        AvatorCall then;
        std::shared_ptr<HttpRequest> request;
        std::shared_future<Picture> decoding{};  ///< on a thread of its own: a large one would stop the game
    };
    void BeginNext();
    void Begin(Load load);
    std::vector<Load> mRunning, mWillLoadTask_;
};

/// Downloaded pictures on the disk, as they came, in files named by their addresses' hashes.
struct PictureFolder {
    static constexpr uintmax_t kMostBytes = 50u << 20;  ///< in a folder; the longest unused go first

    std::string path;

    std::string GetFile(std::string_view url) const;
    /// A file that shows nothing is deleted.
    SpritePtr Read(std::string_view url, int keptPixels) const;
    void Save(std::string_view url, std::string_view bytes) const;
};

}  // namespace cr
