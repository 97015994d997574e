#include "boot/global_tips_node.h"

#include <unistd.h>

#include <filesystem>

#include "boot/loading_view.h"
#include "boot/res_update_manager.h"
#include "boot/res_util.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/platform.h"
#include "engine/template.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {

static const ViewPaths kTipsPaths("prefab/ui/globalTipsNode",
                                  {"ViewNode_tr/title_txt", "ViewNode_tr/contentNode/content_txt",
                                   "ViewNode_tr/btnSure_tr/sureLabel_txt", "ViewNode_tr/btnQuit_tr"});

static constexpr int kTipsOrder = 26000;  // in front of everything

static bool HasRoomForPacks() {
    constexpr uintmax_t kPackBytes = 16 << 20;  // about one set of them
    const std::string folder = ResUtil::dataFolder();
    std::error_code none;
    return folder.empty() ||
           (!access(folder.c_str(), W_OK) && std::filesystem::space(folder, none).available >= kPackBytes);
}

globalTipsNode* globalTipsNode::Make() {
    Node* n = Engine::Get().GetAssets().Make("prefab/ui/globalTipsNode", nullptr);
    if (!n) return nullptr;
    n->SetName("globalTipsNode");
    n->GetOrAdd<Canvas>()->SetOrder(kTipsOrder);
    return n->Add<globalTipsNode>();
}

void globalTipsNode::OnCreate() {
    sInstance = this;
    Node* n = GetNode();
    sureLabel = n->Find<Text>("ViewNode_tr/btnSure_tr/sureLabel_txt");
    tipsTitle = n->Find<Text>("ViewNode_tr/title_txt");
    tipsContent = n->Find<Text>("ViewNode_tr/contentNode/content_txt");
    n->KeepAcrossScenes();
    n->SetActive(false);
}

void globalTipsNode::SetTipData(StaticErrorType type) {
    struct Words {
        const char *title, *content, *button;
        void (globalTipsNode::*click)();
    };
    static constexpr Words kWords[] = {
        {"TIPS_LOADING_1", "TIPS_LOADING_2", "TIPS_LOADING_3", &globalTipsNode::OnClickReconnect},
        {"TIPS_LOADING_4", "TIPS_LOADING_5", "TIPS_LOADING_6", &globalTipsNode::OnClickUpdate},
        {"TIPS_LOADING_4", "TIPS_LOADING_7", "TIPS_LOADING_8", &globalTipsNode::OnClickRepair}};
    Words w = kWords[type];
    if (type != NeedUpdate && !HasRoomForPacks())  // then neither the network nor a download is to blame
        w = {"TIPS_LOADING_4", "TIPS_NO_ROOM", "TIPS_LOADING_3", &globalTipsNode::OnClickReconnect};
    auto show = [](const Ref<Text>& t, const char* key) {
        if (t) t->SetText(LoadingTextShow::GetString(key));
    };
    show(tipsTitle, w.title);
    show(tipsContent, w.content);
    show(sureLabel, w.button);
    Node* n = GetNode();
    if (auto* b = n->Find<Button>("ViewNode_tr/btnQuit_tr")) b->onClick.Set({this, &globalTipsNode::OnClickQuit});
    if (auto* b = n->Find<Button>("ViewNode_tr/btnSure_tr")) {
        b->onClick.Set({this, w.click});
        b->GetNode()->SetActive(type != NeedUpdate || !BootSettings::Get().mStorePage.empty());
    }
    n->SetActive(true);
}

void globalTipsNode::OnClickQuit() {
    Engine::Get().Quit();
}

void globalTipsNode::OnClickReconnect() {
    GetNode()->SetActive(false);
    ResUpdateManager::Instance()->Initialize();
}

void globalTipsNode::OnClickUpdate() {
    Platform::Get().device->OpenAddress(BootSettings::Get().mStorePage);
    Engine::Get().Quit();
}

void globalTipsNode::OnClickRepair() {
    ResUpdateManager::Instance()->Repair();
    Engine::Get().Quit();
}

}  // namespace cr
