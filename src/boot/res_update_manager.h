#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "boot/loading_view.h"
#include "boot/version.h"
#include "engine/http.h"
#include "engine/node.h"
#include "engine/routine.h"

namespace cr {

/// Brings the packs up to date before the program proper starts: once a build from what the application brought along,
/// later from the content server, when the lobby or a repair asked for it.
class ResUpdateManager : public Component {
public:
    enum class downloadTaskType { Res, Scene, Other };
    struct downloadItem {
        std::string mName;
        downloadTaskType mTaskType = downloadTaskType::Other;
        std::string mHash;                 ///< empty: has none
        std::shared_ptr<HttpRequest> www;  ///< its download,
        std::shared_ptr<Request> mCheck;   ///< and then its check
    };

    static ResUpdateManager* Instance();

    void Initialize();  ///< from the start; also for another try
    /// Whether the next starts look for new packs.
    static void SetUpdateFlag(bool on);
    /// The packs are damaged: the next start fetches them all, whatever it finds.
    static void Repair();

    /// What must be fetched to come from one state to the other. Empty: nothing changed.
    static std::vector<downloadItem> GetDownloads(const VersionConfig& remote, const VersionConfig& local, bool all);
    static float CalcDownloadWeight(downloadTaskType type, bool isContainRes, bool isContainScene, int otherFileNum);
    static std::string currentZipVersion();

private:
    static constexpr float _downloadTaskWeight = 50;

    Routine CheckFirstBegin();
    static bool IsNeedUnzip();
    static bool IsNeedUpdate();
    Routine UnzipBundleToLocal();
    Routine CheckUpdate();
    Routine CompareAndDownLoadRes();
    void EndUpdate();

    RoutineRef mRun;
    bool mIsOk = false;  ///< of the step that ended last
    std::string mRemoteVersionContent;
    std::optional<VersionConfig> mRemote;
};

}  // namespace cr
