/*
 * Runs the start-up update as one routine: wait for the turn, settle an interrupted change, copy
 * the packaged packs if this build has not done so, then ask the server if the stored flag says
 * so. New packs gather in the stage and replace the old set by a single Commit, after their hashes
 * and the list in the dependence pack agree with the version file. Steps report through mIsOk,
 * which the caller reads after each co_await. The stored flag and build mark carry the state from
 * one start to the next.
 */
#include "boot/res_update_manager.h"

#include "boot/file_check.h"
#include "boot/game_launch.h"
#include "boot/global_tips_node.h"
#include "boot/pack_stage.h"
#include "boot/res_util.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"

namespace cr {
namespace {

/// Values of the stored update flag.
enum eUpdate { eNo, eCheck, eFetchAll };

// 1 GiB, a limit for each single download and not for their sum.
constexpr size_t kMostPackBytes = size_t{1} << 30;

/// One without any pack when there is none: all of them count as changed.
VersionConfig GetLocalVersion() {
    const std::string text = ReadFileWhole(ResUtil::versionFileReadPath()).value_or("");
    auto version = text.empty() ? std::nullopt : VersionConfig::Parse(text);
    return version ? *version : *VersionConfig::Parse(VersionManager::CreateNullVersionFile());
}

void ShowNetError() {
    if (auto* tips = globalTipsNode::Instance()) tips->ShowNetErrorTips();
}

}  // namespace

ResUpdateManager* ResUpdateManager::Instance() {
    // The Ref becomes empty if the node is destroyed, and the next call then makes a new one.
    static Ref<ResUpdateManager> instance;
    if (!instance) {
        Node* n = Node::Create("ResUpdateManager");
        n->KeepAcrossScenes();
        instance = n->Add<ResUpdateManager>();
    }
    return instance.Get();
}

void ResUpdateManager::SetUpdateFlag(bool on) {
    Engine::Get().GetStore().SetInt(ResUtil::updateLaunchKey, on ? eCheck : eNo);
}

void ResUpdateManager::Repair() {
    // With an empty list no local hash matches any more. The flag makes the next start skip the
    // packaged packs and fetch everything, and it is saved at once because the program may end
    // right after.
    WriteFileWhole(ResUtil::versionFileReadPath(), VersionManager::CreateNullVersionFile());
    Engine::Get().GetStore().SetInt(ResUtil::updateLaunchKey, eFetchAll);
    Engine::Get().GetStore().Save();
}

void ResUpdateManager::Initialize() {
    // An earlier run must end first: two at once would share mIsOk, mRemote and the stage.
    mRun.Stop();
    mRun = StartRoutine(CheckFirstBegin());
}

std::string ResUpdateManager::currentZipVersion() {
    // Big version 0 and little version 7 give "0_7". Another build gives another text, which makes
    // IsNeedUnzip true.
    return fmt::format("{}_{}", VersionUtil::BigVer(), VersionUtil::littleVer());
}

bool ResUpdateManager::IsNeedUnzip() {
    auto& store = Engine::Get().GetStore();
    // A repair fetches everything anyway. What came with the application may be what is damaged.
    return store.GetInt(ResUtil::updateLaunchKey) != eFetchAll &&
           store.GetText(ResUtil::unzipKeyNew) != currentZipVersion();
}

bool ResUpdateManager::IsNeedUpdate() {
    return Engine::Get().GetStore().GetInt(ResUtil::updateLaunchKey) != eNo;
}

Routine ResUpdateManager::CheckFirstBegin() {
    // Lives as long as this routine, whichever way it ends, so a second running program cannot
    // touch the stage in the midst of this one's work.
    PackStage::Turn turn;
    while (!turn.Take()) co_await NextFrame();
    if (!PackStage::Settle()) {
        ShowNetError();
        co_return;
    }
    const bool copy = IsNeedUnzip();
    // The view hears of an update only when nothing is copied, since a good copy deletes the
    // update flag and the check then falls away.
    if (auto* view = loading_view::Instance()) view->InitWightData(copy, !copy && IsNeedUpdate());
    if (copy) co_await UnzipBundleToLocal();
    // Asked anew after the copy: success has deleted the flag, failure has left it. A failed copy
    // alone does not stop the start; without the flag it goes on with what is there.
    if (IsNeedUpdate()) {
        co_await CheckUpdate();
        if (!mIsOk) {
            ShowNetError();
            co_return;
        }
        // Checked before anything is downloaded: a server set for a higher big version needs a
        // newer application, so its packs are left alone.
        if (VersionUtil::BigVer() < mRemote->mBigVerionNum) {
            if (auto* tips = globalTipsNode::Instance()) tips->ShowBigVerTips();
            co_return;
        }
        co_await CompareAndDownLoadRes();
        if (!mIsOk) {
            ShowNetError();
            co_return;
        }
    }
    EndUpdate();
}

/// The packs that came with the application. Only a whole, unharmed set is taken and remembered.
Routine ResUpdateManager::UnzipBundleToLocal() {
    static constexpr const char* kPacks[] = {ResUtil::DependenceBundleName, ResUtil::configBundleName,
                                             ResUtil::resBundleName, ResUtil::sceneBundleName, ResUtil::delBundleName};
    constexpr int kFiles = 6;  // and the version file
    const std::string content = ReadFileWhole(ResUtil::versionFileExportPath()).value_or("");
    const auto version = content.empty() ? std::nullopt : VersionConfig::Parse(content);
    mIsOk = version && PackStage::Begin();
    loading_view::Report(ResUpdateStage::FirstUnzip, kFiles)->SetProgress(1);
    for (const char* name : kPacks) {
        if (!mIsOk) break;
        const std::string hash = version->GetHash(name);
        // The dependence pack alone may lack a hash. It is checked by its contents instead, with
        // IsListOf, once all packs are in the stage.
        if (hash.empty() && name != ResUtil::DependenceBundleName) {
            LogError("the packaged version file lists no hash of {}", name);
            mIsOk = false;
            break;
        }
        auto item = loading_view::Report(ResUpdateStage::FirstUnzip, kFiles);
        auto copy = CheckFile(ResUtil::androidBundleExportPath() + "/" + name, hash, PackStage::File(name));
        while (!copy->IsDone()) {
            item->SetProgress(copy->GetProgress());
            co_await NextFrame();
        }
        item->SetProgress(1);
        mIsOk = copy->IsOk();
    }
    // Commit stands last in the chain, so it is not reached unless each pack passed and the list
    // fits the version file.
    mIsOk = mIsOk && IsListOf(PackStage::File(ResUtil::DependenceBundleName), *version) && PackStage::Commit(content);
    auto& store = Engine::Get().GetStore();
    if (mIsOk) {
        // The copied set belongs to this build, so a flag left by an earlier installation no
        // longer applies. The mark is written only now; after a failure the next start copies
        // again.
        store.Delete(ResUtil::updateLaunchKey);
        store.SetText(ResUtil::unzipKeyNew, currentZipVersion());
    } else {
        LogError("the packs that came with the application are damaged");
        // An existing version file stays, as it describes the set that is still in use. The empty
        // one is written just where there is none.
        if (ReadFileWhole(ResUtil::versionFileReadPath()).value_or("").empty())
            WriteFileWhole(ResUtil::versionFileReadPath(), VersionManager::CreateNullVersionFile());
    }
}

Routine ResUpdateManager::CheckUpdate() {
    constexpr int kFiles = 2;  // the server's version file and ours
    // Set first, so that each early return below counts as a failure.
    mIsOk = false;
    mRemote.reset();
    auto item = loading_view::Report(ResUpdateStage::UpdateCheck, kFiles);
    HttpCall call;
    call.url = ResUtil::remoteUrl(ResUtil::versionName_1);
    call.mostBytes = 1 << 20;
    auto www = Engine::Get().GetHttp().Send(call);
    while (!www->IsDone()) {
        item->SetProgress(www->GetProgress());
        co_await NextFrame();
    }
    if (!www->IsOk()) {
        LogError("{}: {} {}", call.url, www->GetStatus(), www->GetError());
        co_return;
    }
    item->SetProgress(1);
    // The text is kept beside its parsed form because Commit later takes it as the version file of
    // the new set.
    mRemoteVersionContent = www->GetBody();
    mRemote = VersionConfig::Parse(mRemoteVersionContent);
    mIsOk = mRemote.has_value();
    loading_view::Report(ResUpdateStage::UpdateCheck, kFiles)->SetProgress(1);
}

// Equal version numbers end the comparison, even if hashes differ. Otherwise a pack is listed when
// its hash or its counter changed: from v.1.1.1 to v.2.1.1 with equal hashes, part 1 differs,
// which gives the logic pack and the dependence pack.
std::vector<ResUpdateManager::downloadItem> ResUpdateManager::GetDownloads(const VersionConfig& remote,
                                                                           const VersionConfig& local, bool all) {
    std::vector<downloadItem> list;
    if (!all && remote.mVersionNum == local.mVersionNum) return list;
    const auto theirs = remote.GetParts(), ours = local.GetParts();
    // A part that the local version lacks does not count as changed, while one that the server's
    // version lacks does. The hash comparison still catches the first case.
    auto counterChanged = [&](size_t i) { return i < ours.size() && (i >= theirs.size() || theirs[i] != ours[i]); };
    // Whatever the counters say, the new set must be what the server lists.
    auto add = [&](const char* name, downloadTaskType type, bool changed) {
        const std::string hash = remote.GetHash(name);
        if (all || changed || hash != local.GetHash(name)) list.push_back({name, type, hash, {}, {}});
    };
    add(ResUtil::delBundleName, downloadTaskType::Other, counterChanged(1));
    add(ResUtil::configBundleName, downloadTaskType::Other, counterChanged(2));
    add(ResUtil::resBundleName, downloadTaskType::Res, false);
    add(ResUtil::sceneBundleName, downloadTaskType::Scene, false);
    // Goes with any change and has no hash of its own; IsListOf judges it after the download.
    list.push_back({ResUtil::DependenceBundleName, downloadTaskType::Other, "", {}, {}});
    return list;
}

float ResUpdateManager::CalcDownloadWeight(downloadTaskType type, bool isContainRes, bool isContainScene,
                                           int otherFileNum) {
    // With both big packs they take 0.6 and 0.3, and the rest share 0.1: two others get 0.05 each,
    // which is 2.5 of 50. With neither, the others share the whole. The count must not be 0 when
    // the type is Other.
    const float res = isContainRes ? isContainScene ? 0.6f : 0.9f : 0;
    const float scene = isContainScene ? isContainRes ? 0.3f : 0.8f : 0;
    const float share = type == downloadTaskType::Res     ? res
                        : type == downloadTaskType::Scene ? scene
                                                          : (1 - res - scene) / static_cast<float>(otherFileNum);
    return share * _downloadTaskWeight;
}

/// All at once into the stage. Nothing is used before everything is there and as listed.
Routine ResUpdateManager::CompareAndDownLoadRes() {
    auto& store = Engine::Get().GetStore();
    const bool all = store.GetInt(ResUtil::updateLaunchKey) == eFetchAll;
    auto list = GetDownloads(*mRemote, GetLocalVersion(), all);
    auto item = loading_view::Report(ResUpdateStage::DownloadRes, 1);
    // Nothing to fetch is a success. In the other case this is false until the Commit, so each
    // return on the way reports a failure.
    mIsOk = list.empty();
    if (mIsOk || !PackStage::Begin()) co_return;

    bool res = false, scene = false;
    int others = 0;
    for (auto& d : list) {
        if (d.mHash.empty() && d.mName != ResUtil::DependenceBundleName) {
            LogError("the content server lists no hash of {}", d.mName);
            co_return;
        }
        res |= d.mTaskType == downloadTaskType::Res;
        scene |= d.mTaskType == downloadTaskType::Scene;
        others += d.mTaskType == downloadTaskType::Other;
        HttpCall call;
        call.url = ResUtil::remoteUrl(d.mName);
        call.toFile = PackStage::File(d.mName);
        call.timeout = 0;  // as long as it takes, while something comes
        call.stallTimeout = 30;
        call.mostBytes = kMostPackBytes;
        d.www = Engine::Get().GetHttp().Send(call);
    }
    for (bool finished = false; !finished;) {
        co_await NextFrame();
        finished = true;
        float sum = 0;
        for (auto& d : list) {
            if (d.www->IsDone() && !d.www->IsOk()) {
                LogError("{}: {} {}", d.mName, d.www->GetStatus(), d.www->GetError());
                co_return;
            }
            // The check reads the finished file, so it starts when the download is done, and once
            // per item. The loop ends when the checks are through, not the downloads.
            if (d.www->IsDone() && !d.mCheck) d.mCheck = CheckFile(PackStage::File(d.mName), d.mHash);
            const bool done = d.mCheck && d.mCheck->IsDone();
            if (done && !d.mCheck->IsOk()) co_return;
            finished &= done;
            // The weights add up to 50, and the division below brings the sum to between 0 and 1.
            // With the resource pack half loaded and the dependence pack complete, 45 * 0.5 + 5
            // gives 27.5, shown as 0.55.
            sum += CalcDownloadWeight(d.mTaskType, res, scene, others) * d.www->GetProgress();
        }
        item->SetProgress(sum / _downloadTaskWeight);
    }
    mIsOk =
        IsListOf(PackStage::File(ResUtil::DependenceBundleName), *mRemote) && PackStage::Commit(mRemoteVersionContent);
    if (!mIsOk || !all) co_return;
    // The packs that came with the application are no longer needed; later starts only look for changes.
    store.SetText(ResUtil::unzipKeyNew, currentZipVersion());
    // Replaces eFetchAll by eCheck. Until this point a repair stays pending, so a failed try
    // fetches everything again at the next start.
    SetUpdateFlag(true);
}

void ResUpdateManager::EndUpdate() {
    if (auto* launch = GameLaunch::Instance()) launch->UpdateDown();
}

}  // namespace cr
