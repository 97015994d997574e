/*
 * Runs the loading screen, whose one bar is shared by the stages of the start. A stage calls
 * Report for each file and writes 0 to 1 into the item it gets back. UpdateProgress reserves that
 * file's part of the stage's slice, OnUpdate reads the item every frame, and Show moves the bar
 * and the label. LoadingTextShow provides the words, from the store or from the built-in English
 * table.
 */
#include "boot/loading_view.h"

#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/store.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {

const ViewNodes<loading_view::Nodes> loading_view::kNodes("loading_view", {{"bar_sld", &Nodes::bar},
                                                                           {"progress_txt", &Nodes::percent},
                                                                           {"tips_txt", &Nodes::tip},
                                                                           {"effect_img", &Nodes::effect},
                                                                           {"cards_tr", &Nodes::cards}});

static constexpr int kLoadingOrder = 20;  // what goes wrong meanwhile is said in front of it

static constexpr std::pair<std::string_view, std::string_view> kTexts[] = {
    {"TIPS_LOADING_1", "TIME IS OVER"},
    {"TIPS_LOADING_2", "Network connection timeout. Please reconnect!"},
    {"TIPS_LOADING_3", "RECONNECT"},
    {"TIPS_LOADING_4", "WARNING"},
    {"TIPS_LOADING_5", "There is new version needs to be updated, please re-enter the game after updating."},
    {"TIPS_LOADING_6", "UPDATE"},
    {"TIPS_LOADING_7", "Disapear a error when download resources, please restart to repair it."},
    {"TIPS_LOADING_8", "Repair"},
    {"TIPS_LOADING_9", "Resource is loading, please wait..."},
    {"TIPS_NO_ROOM",
     "Nothing can be saved: the game's data folder is full or read-only. Please put that right and start the game "
     "again."},
};

// The table decides which keys exist and gives the default for those not stored yet. An unknown
// key such as TIPS_LOADING_10 gives an empty string.
std::string LoadingTextShow::GetString(std::string_view key) {
    for (auto& [known, text] : kTexts)
        if (known == key) return Engine::Get().GetStore().GetText(key, text);
    return {};
}

std::vector<std::string> LoadingTextShow::GetStaticStrs() {
    std::vector<std::string> keys;
    for (auto& [key, text] : kTexts) keys.emplace_back(key);
    return keys;
}

void LoadingTextShow::SetStaticStr(std::string_view key, std::string_view text) {
    Engine::Get().GetStore().SetText(key, text);
}

// A key without a translation is skipped, so what was stored before remains.
void LoadingTextShow::KeepPlayersLanguage() {
    for (auto& key : GetStaticStrs())
        if (const std::string text = Localization::GetStr(key); !text.empty()) SetStaticStr(key, text);
    if (auto* view = loading_view::Instance()) view->ShowTip();
}

loading_view* loading_view::Make() {
    Node* n = Engine::Get().GetAssets().Make("prefab/ui/loading_view", nullptr);
    if (!n) return nullptr;
    n->SetName("loading_view");
    n->GetOrAdd<Canvas>()->SetOrder(kLoadingOrder);
    return n->Add<loading_view>();
}

// The item is returned even when no screen stands, so the stages can report without checking.
std::shared_ptr<StageItem> loading_view::Report(ResUpdateStage stage, int fileCount) {
    auto item = std::make_shared<StageItem>();
    if (auto* view = Instance()) view->UpdateProgress({stage, fileCount, item});
    return item;
}

void loading_view::OnCreate() {
    sInstance = this;
    Node* n = GetNode();
    n->KeepAcrossScenes();
    mNodes = kNodes.Find(n);
    ShowTip();
    // Pictures are numbered from 1 and the first gap ends the search: with effect_1, effect_2 and
    // effect_4 only two are loaded.
    while (SpritePtr s =
               Engine::Get().GetAssets().FindSprite(fmt::format("ui_atlas/launch/effect_{}", effectsList.size() + 1)))
        effectsList.push_back(std::move(s));
    ShowEffect();
    InitWightData(false, false);
    Show(0);
}

void loading_view::ShowTip() {
    if (mNodes.tip) mNodes.tip->SetText(LoadingTextShow::GetString("TIPS_LOADING_9"));
}

// Shows one picture and calls itself again after 0.2 seconds; with three pictures the index runs
// 0, 1, 2, 0. Without pictures the node is hidden and no timer starts.
void loading_view::ShowEffect() {
    if (!mNodes.effect) return;
    mNodes.effect->GetNode()->SetActive(!effectsList.empty());
    if (effectsList.empty()) return;
    mNodes.effect->SetSprite(effectsList[mCurEffectSpIndex]);
    mCurEffectSpIndex = (mCurEffectSpIndex + 1) % effectsList.size();
    After(0.2f, {this, &loading_view::ShowEffect}).SetOwner(GetNode());
}

void loading_view::OnStart() {
    Node* cards = mNodes.cards.Get();
    // Each card begins half a second after the one before it, so the third waits 1.0.
    for (int i = 0; cards && i < cards->GetChildCount(); ++i)
        ScaleTo(cards->GetChild(i), Vec3(0), 1.5f).SetLoops(-1, eLoop::eYoyo).SetDelay(static_cast<float>(i) * 0.5f);
}

// Cuts the bar into slices, one column for each ResUpdateStage in the order of that enum. The row
// is copy * 2 + check: with copy alone it is row 2, so FirstUnzip runs from 0 to 40, the next two
// stages have no width, LoadResBundle runs from 40 to 80 and Login from 80 to 100.
void loading_view::InitWightData(bool copy, bool check) {
    // Where each stage ends.
    static constexpr float kEnds[4][5] = {
        {0, 0, 0, 60, 100}, {0, 10, 70, 90, 100}, {40, 40, 40, 80, 100}, {20, 30, 80, 90, 100}};
    float from = 0;
    for (size_t i = 0; i < mSlices.size(); ++i) {
        const float end = kEnds[copy * 2 + check][i];
        mSlices[i] = {from, end - from};
        from = end;
    }
}

// A file starts where the one before it was to end, or at the start of the slice if that point
// lies outside it. With six files in a slice from 0 to 40 each gets 6.67, so the second runs from
// 6.67 to 13.33. A count of 0 is treated as 1 to avoid dividing by zero.
void loading_view::UpdateProgress(const ResUpdateStageItem& item) {
    mCurUpdateStageItem = item;
    const Slice& slice = mSlices[static_cast<size_t>(item.resUpdateStage)];
    float target = mCurBarTargetValue;
    if (target < slice.begin || target > slice.begin + slice.total) target = slice.begin;
    _lastStageBarValue = target;
    mCurSingleValue = slice.total / static_cast<float>(std::max(item.fileCount, 1));
    mCurBarTargetValue = target + mCurSingleValue;
}

void loading_view::OnUpdate() {
    if (!mCurUpdateStageItem.bundleStageItem) return;
    // When the item reaches 1, _newValue equals the target and the bar rests there until the next
    // file moves the target on.
    if (_newValue < mCurBarTargetValue) {
        _newValue = _lastStageBarValue + mCurUpdateStageItem.bundleStageItem->GetProgress() * mCurSingleValue;
        Show(_newValue);
    } else {
        Show(mCurBarTargetValue);
    }
}

// Values above 100 are capped, as more files may be reported than were announced. An unchanged
// value is not drawn again; mShown starts at -1 so that the first 0 gets through. The label drops
// the fraction: 6.67 reads 6%.
void loading_view::Show(float value) {
    value = std::min(value, 100.f);
    if (std::exchange(mShown, value) == value) return;
    if (mNodes.bar) mNodes.bar->SetValue(value / 100);
    if (mNodes.percent) mNodes.percent->SetText(fmt::format("{}%", static_cast<int>(value)));
}

}  // namespace cr
