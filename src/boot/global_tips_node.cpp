/*
 * Shows the start-up dialog for trouble with the network, the application's version or the packs.
 * Make creates it hidden; SetTipData picks the words and the action of the sure button, connects
 * both buttons and shows it. Reconnecting hides it and starts the update again, while the other
 * actions end the program. Its words come from LoadingTextShow, so no language table has to be
 * loaded.
 */
#include "boot/global_tips_node.h"

#include <unistd.h>

#include <filesystem>

#include "boot/loading_view.h"
#include "boot/res_update_manager.h"
#include "boot/res_util.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/platform.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {

namespace {

struct TipsNodes {
    Text *title, *words;
    Button *quit, *sure;
    Text* sureWord;
};
const ViewNodes<TipsNodes> kTips("globalTipsNode", {{"ViewNode_tr/title_txt", &TipsNodes::title},
                                                    {"ViewNode_tr/contentNode/content_txt", &TipsNodes::words},
                                                    {"ViewNode_tr/btnQuit_tr", &TipsNodes::quit},
                                                    {"ViewNode_tr/btnSure_tr", &TipsNodes::sure},
                                                    {"ViewNode_tr/btnSure_tr/sureLabel_txt", &TipsNodes::sureWord}});

constexpr int kTipsOrder = 26000;  // in front of everything

// An empty folder name leaves nothing to check and counts as room. Otherwise the folder must be
// writable, for which access returns 0, and have 16 << 20 = 16,777,216 bytes available.
bool HasRoomForPacks() {
    constexpr uintmax_t kPackBytes = 16 << 20;  // about one set of them
    const std::string folder = ResUtil::dataFolder();
    // With an error code space does not throw; on failure it reports the largest possible number,
    // so an unknown size counts as enough.
    std::error_code none;
    return folder.empty() ||
           (!access(folder.c_str(), W_OK) && std::filesystem::space(folder, none).available >= kPackBytes);
}

}  // namespace

// Returns null when the prefab cannot be made; Instance then finds no dialog either.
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
    n->KeepAcrossScenes();
    n->SetActive(false);
}

void globalTipsNode::SetTipData(StaticErrorType type) {
    struct Words {
        const char *title, *content, *button;
        void (globalTipsNode::*click)();
    };
    // Indexed by StaticErrorType, so the rows must keep the order of that enum: DownloadError is 2
    // and takes the third row, with TIPS_LOADING_7 and the repair.
    static constexpr Words kWords[] = {
        {"TIPS_LOADING_1", "TIPS_LOADING_2", "TIPS_LOADING_3", &globalTipsNode::OnClickReconnect},
        {"TIPS_LOADING_4", "TIPS_LOADING_5", "TIPS_LOADING_6", &globalTipsNode::OnClickUpdate},
        {"TIPS_LOADING_4", "TIPS_LOADING_7", "TIPS_LOADING_8", &globalTipsNode::OnClickRepair}};
    Words w = kWords[type];
    if (type != NeedUpdate && !HasRoomForPacks())  // then neither the network nor a download is to blame
        w = {"TIPS_LOADING_4", "TIPS_NO_ROOM", "TIPS_LOADING_3", &globalTipsNode::OnClickReconnect};
    const TipsNodes n = kTips.Find(GetNode());
    n.title->SetText(LoadingTextShow::GetString(w.title));
    n.words->SetText(LoadingTextShow::GetString(w.content));
    n.sureWord->SetText(LoadingTextShow::GetString(w.button));
    n.quit->onClick.Set({this, &globalTipsNode::OnClickQuit});
    n.sure->onClick.Set({this, w.click});
    // Without a store page the update button would lead nowhere, so only quitting is left.
    n.sure->GetNode()->SetActive(type != NeedUpdate || !BootSettings::Get().mStorePage.empty());
    GetNode()->SetActive(true);
}

void globalTipsNode::OnClickQuit() {
    Engine::Get().Quit();
}

void globalTipsNode::OnClickReconnect() {
    // Hidden before the update restarts, so that an error raised at once can show the dialog
    // again.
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
