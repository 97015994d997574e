#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/view_nodes.h"
#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/node.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace cr {

class Slider;

/// How far one file is, 0 to 1.
struct StageItem {
    float progress = 0;
    void SetProgress(float p) { progress = p; }
    float GetProgress() const { return progress; }
};

enum class ResUpdateStage { FirstUnzip, UpdateCheck, DownloadRes, LoadResBundle, Login };

/// What a stage tells the loading screen when one of its files begins.
struct ResUpdateStageItem {
    ResUpdateStage resUpdateStage = ResUpdateStage::FirstUnzip;
    int fileCount = 1;  ///< of the whole stage
    std::shared_ptr<StageItem> bundleStageItem;
};

/// The texts that are needed before any language is loaded. The settings store them in the player's language.
struct LoadingTextShow {
    static std::string GetString(std::string_view key);
    static std::vector<std::string> GetStaticStrs();
    static void SetStaticStr(std::string_view key, std::string_view text);
    /// Once that language is loaded: for the next start, and for a loading screen that still stands.
    static void KeepPlayersLanguage();
};

/// From the first frame to the lobby or the log-in view: one bar, shared by the stages of the start.
class loading_view : public Component {
public:
    static loading_view* Instance() { return sInstance.Get(); }
    /// With its canvas, below every view.
    static loading_view* Make();
    /// Reports to the one that stands, if there is one.
    static std::shared_ptr<StageItem> Report(ResUpdateStage stage, int fileCount);
    void ShowTip();

    void InitWightData(bool copy, bool check);
    void UpdateProgress(const ResUpdateStageItem& item);
    float GetShown() const { return mShown; }  ///< 0 to 100

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    struct Slice {
        float begin = 0, total = 0;
    };
    void Show(float value);
    void ShowEffect();

    std::array<Slice, 5> mSlices;  ///< of the bar, by stage
    ResUpdateStageItem mCurUpdateStageItem;
    float mCurSingleValue = 0;     ///< the share of one file
    float mCurBarTargetValue = 0;  ///< where the bar ends with the current file
    float _lastStageBarValue = 0;  ///< where it stood when the file began
    float _newValue = 0;
    float mShown = -1;

    struct Nodes {
        Ref<Slider> bar;
        Ref<Text> percent, tip;
        Ref<Image> effect;
        Ref<Node> cards;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::vector<SpritePtr> effectsList;
    size_t mCurEffectSpIndex = 0;
    static inline Ref<loading_view> sInstance;
};

}  // namespace cr
