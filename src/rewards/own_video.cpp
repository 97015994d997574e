/*
 * Plays a timed clip in the place of an advertising network's rewarded video. Load asks the
 * server, if there is an address, and the outcome sets mReady. Show uses that up and puts a Clip
 * on the screen, whose single result becomes the events that a listener of IRewardedVideo gets.
 * The reward is told before the close, since a listener may start the next load on the close.
 */
#include "rewards/own_video.h"

#include <cmath>

#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/top_view.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/effect.h"
#include "engine/http.h"
#include "engine/platform.h"
#include "engine/tween.h"
#include "engine/widgets.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

struct ClipNodes {
    Ref<Node> close;
    Ref<Effect> clip;
    Ref<Text> left;
    Ref<Slider> progress;
};
const ViewNodes<ClipNodes> kClip("own_video", {{"btnClose_tr", &ClipNodes::close},
                                               {"clip_tr", &ClipNodes::clip},
                                               {"left_tr/left_txt", &ClipNodes::left},
                                               {"left_tr/progress_tr", &ClipNodes::progress}});

constexpr float kSeconds = 10;

/// The clip while it runs. However it ends, it says so once.
class Clip : public Component {
public:
    Delegate<void(bool watched)> mThen;

    void OnCreate() override {
        Node* n = GetNode();
        mNodes = kClip.Find(n);
        ButtonWarp::Get(mNodes.close.Get(), kClick)->SetClickFunc([this] { End(false); });
        BackKey::Set(n, [this] { End(false); });
        if (mNodes.clip) mNodes.clip->Play("clip");
        ValueTo(0, 1, kSeconds, [this](float t) { ShowTime(t); })
            .SetEase(eEase::eLinear)
            .SetOwner(n)
            .OnComplete([this] { End(true); });
    }
    // For a clip torn down from outside. After End the delegate is already empty, so this second
    // call reports nothing.
    void OnDestroy() override { Tell(false); }

private:
    void ShowTime(float t) {
        // Rounded up, so that it starts at 10 and a part of a second still counts: t = 0.45 leaves
        // 5.5 and shows 6.
        ShowText(mNodes.left, Localization::Format("OWN_VIDEO_LEFT", static_cast<int>(std::ceil((1 - t) * kSeconds))));
        mNodes.progress->SetValue(t);
    }
    void End(bool watched) {
        // Before Destroy, or OnDestroy would report a watched clip as not watched.
        Tell(watched);
        GetNode()->Destroy();
    }
    void Tell(bool watched) { std::exchange(mThen, {})(watched); }

    ClipNodes mNodes;
};

class OwnVideo : public IRewardedVideo {
public:
    std::string mAddress;

    void Init(const std::string&, Delegate<void(const News&)> tell) override {
        mTell = std::move(tell);
        mReady = false;
    }
    bool IsReady() override { return mReady; }
    void Load(const std::string&) override {
        if (mAddress.empty()) return Wait(nullptr);
        HttpCall call;
        call.url = mAddress;
        call.timeout = 10;
        Wait(Engine::Get().GetHttp().Send(std::move(call)));
    }
    void Show() override {
        // Each showing uses up one load; a second call without a new one does nothing.
        if (!std::exchange(mReady, false)) return;
        top_view* top = UIManager::Instance()->GetTopView();
        Node* n =
            top ? Engine::Get().GetAssets().Make("prefab/ui/own_video", top->GetNewChildRoot("own_video")) : nullptr;
        // Told as closed, so that the listener is not left waiting for an end.
        if (!n) return Tell({eClosed});
        Tell({eOpening});
        n->Add<Clip>()->mThen = [this, root = Ref(n->GetParent())](bool watched) {
            if (watched) {
                Tell({eRewarded, "clip", 1});
                Tell({eCompleted});
            }
            Tell({eClosed});
            if (root) root->Destroy();
        };
        Tell({eStarted});
    }

private:
    void Wait(std::shared_ptr<HttpRequest> asked) {
        After(.1f, [this, asked] {
            // Looks again every 0.1 seconds, and the captured pointer keeps the request alive
            // meanwhile. No request means no address, which counts as loaded.
            if (asked && !asked->IsDone()) return Wait(asked);
            mReady = !asked || asked->IsOk();
            mReady ? Tell({eLoaded}) : Tell({eFailed, asked->GetError()});
        });
    }
    void Tell(News news) {
        // The task takes its own copy of the listener, so a later Init does not redirect news
        // already on its way.
        RunOnGameThread([tell = mTell, news = std::move(news)] { tell(news); });
    }

    Delegate<void(const News&)> mTell;
    bool mReady = false;
};

}  // namespace

void ShowOwnVideos(const std::string& address) {
    // Static, because Platform gets a bare pointer to it. AdMobMgr reads that pointer once, in its
    // Init, so this must be called before.
    static OwnVideo video;
    video.mAddress = address;
    Platform all = Platform::Get();
    all.video = &video;
    Platform::Set(all);
}

}  // namespace cr
