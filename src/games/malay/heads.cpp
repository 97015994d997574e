#include "games/malay/heads.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/game_common_btn.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "games/malay/malay_view.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

constexpr const char* kHead = "prefab/ui/malayRy_head";
const ViewPaths kPaths(kHead, {"headImg", "timeImg", "name", "bar", "robot", "dec", "grayImg", "info", "info/posImg",
                               "info/surplus", "info/surplus/number", "info/foldImg", "info/outImg", "info/watcher"});
constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eFreshPlayer, eMsg::eFreshTurn, eMsg::eRebuildDelay};
const Color kWarning{1, .36f, .3f, 1};

}  // namespace

std::span<const eMsg> MalayRyPlayerSystem::Hears() const {
    return kBus;
}

bool MalayRyPlayerSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (!mData.mView) return false;
    if (id == eMsg::eGameViewCreate) CreateHeadUi();
    if (!mHeads[0] || !mHeads[0]->mRoot || mData.IsRebuild()) return false;
    Fresh();
    if (id == eMsg::eFreshTurn || id == eMsg::eRebuildDelay) ShowTurn();
    return false;
}

void MalayRyPlayerSystem::CreateHeadUi() {
    constexpr float kGap = .5f;
    auto last = std::make_shared<double>(0);  // of all
    for (int pos = 0; pos < mData.GetSeats(); ++pos) {
        Node* place = mData.mView->GetHead(pos);
        Node* root = place ? Engine::Get().GetAssets().Make(kHead, place) : nullptr;
        if (!root) return;
        root->SetName(std::to_string(pos));
        root->SetLocalPosition(Vec3(0));
        auto& head = mHeads[static_cast<size_t>(pos)];
        head = std::make_unique<SeatHead>(root);
        head->mIsMyTurn = [pos] { return pos == 0; };
        if (head->name && pos == 2 && mData.mIsFourTable) {  // no room below
            head->name->GetNode()->SetLocalPosition({-162, 0, 0});
            head->name->GetNode()->SetLocalScale(1.4f);
            head->name->SetAlign(eTextAlign::eEnd);
        }
        if (auto* badge = root->Find<Image>("info/posImg"))
            badge->SetSprite(fmt::format("ui_atlas/malay/img_p{}", pos + 1));
        if (auto* cards = root->Find<Image>("info/surplus"))
            cards->SetSprite(fmt::format("ui_atlas/malay/card_bg{}", pos + 1));
        ShowPart(root, "bar", false);
        ButtonWarp::Get(root, kClick)
            ->SetClickFunc(GameCommonBtn::WarpClickFrequency(
                [self = Ref(this), pos] {
                    if (self) self->ShowProfile(pos);
                },
                [last] { return *last; }, [last](double now) { *last = now; }, kGap, ""));
    }
    MsgMgr::Instance()->SendMsg(0, eMsg::eHeadCreateDown);
}

void MalayRyPlayerSystem::ShowProfile(int pos) const {
    const auto* player = mData.FindAt(pos);
    if (!player) return;
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(player->Info());
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

void MalayRyPlayerSystem::Fresh() {
    using enum MalayRyPlayerData::eHeadState;
    auto& n = mData.mView->mNodes;
    for (int pos = 0; pos < mData.GetSeats(); ++pos) {
        SeatHead& head = *mHeads[static_cast<size_t>(pos)];
        Node* root = head.mRoot.Get();
        const auto* player = mData.FindAt(pos);
        if (head.mPlayerId != (player ? player->RoleId() : "")) {
            head.SetPlayer(player ? &player->Info() : nullptr);
            if (player) head.mPlayerId = player->RoleId();
        }
        ShowPart(root, "info", player != nullptr);
        ShowPart(root, "grayImg", player && (player->mState != eNormal || player->mIsAuto || player->IsWatcher()));
        if (!player) continue;
        head.SetRobotState(player->mIsAuto);
        ShowPart(root, "info/foldImg", player->mState == eFold);
        ShowPart(root, "info/outImg", player->mState == eOut);
        ShowPart(root, "info/watcher", player->IsWatcher());
        ShowPart(root, "info/surplus", !player->IsWatcher() && (mData.mIsGameBegin || !mData.GetTable().empty()));
        auto* count = root->Find<Text>("info/surplus/number");
        if (count) count->SetText(std::to_string(player->mCardsNum));
        // Somebody will soon be through.
        const bool isFew = pos && mData.mIsGameBegin && player->mState == eNormal && !player->IsWatcher() &&
                           player->mCardsNum < (mData.mIsFourTable ? 6 : 4);
        if (bool& isWarned = mIsWarned[static_cast<size_t>(pos)]; count && isFew != isWarned) {
            isWarned = isFew;
            auto* blinks = SingleAnimation::Get(count->GetNode());
            count->SetColor(Color::White());
            if (isFew)
                blinks->ShowAni(ColorTo(count, kWarning, .5f).SetLoops(-1, eLoop::eYoyo));
            else
                blinks->ClearAni();
        }
        if (pos) continue;
        ShowNode(n.trusteeship_tr, player->mIsAuto);
        if (n.gold_txt) n.gold_txt->SetText(Amount(player->Info().gold()));
    }
}

void MalayRyPlayerSystem::ShowTurn() {
    for (int pos = 0; pos < mData.GetSeats(); ++pos) {
        const auto* player = mData.FindAt(pos);
        SeatHead& head = *mHeads[static_cast<size_t>(pos)];
        if (player && player->RoleId() == mData.mTurnRoleId && mData.mTurnTime > 0)
            head.ShowTurn(static_cast<float>(mData.mTurnTime));
        else
            head.DisableTime();
    }
}

}  // namespace cr
