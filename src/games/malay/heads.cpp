/*
 * Shows the players around the table: who sits where, how many cards each still holds, who is out
 * or watching, and whose turn runs. The heads are made once the view exists. After that, events
 * lead to Fresh, which draws all seats anew from the shared data, and turn events also lead to
 * ShowTurn. Nothing about the round is stored here except which counts are blinking, because that
 * animation must not start over at each update.
 */
#include "games/malay/heads.h"

#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/game_common_btn.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "games/malay/malay_view.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"
#include "table/seat_head.h"

namespace cr {
namespace {

constexpr const char* kHead = "prefab/ui/malayRy_head";
struct HeadNodes {
    Ref<Node> shade, info, folded, out, watcher;
    Ref<Image> badge, cards;
    Ref<Text> count;
};
const ViewNodes<HeadNodes> kHeadNodes(kHead, {{"grayImg", &HeadNodes::shade},
                                              {"info", &HeadNodes::info},
                                              {"info/posImg", &HeadNodes::badge},
                                              {"info/surplus", &HeadNodes::cards},
                                              {"info/surplus/number", &HeadNodes::count},
                                              {"info/foldImg", &HeadNodes::folded},
                                              {"info/outImg", &HeadNodes::out},
                                              {"info/watcher", &HeadNodes::watcher}});
const Color kWarning{1, .36f, .3f, 1};

}  // namespace

// Adds this game's own nodes to the common head. They are looked up once, when the head is made.
struct MalayHead : SeatHead {
    explicit MalayHead(Node* root) : SeatHead(root), mNodes(kHeadNodes.Find(root)) {}
    const HeadNodes mNodes;
};

MalayRyPlayerSystem::MalayRyPlayerSystem(MalayRyData& data) : mData(data) {}
// Defined here because the header only declares MalayHead, and the unique pointers need the whole
// type to delete it.
MalayRyPlayerSystem::~MalayRyPlayerSystem() = default;

std::span<const eMsg> MalayRyPlayerSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eFreshPlayer, eMsg::eFreshTurn, eMsg::eRebuildDelay};
    return kBus;
}

bool MalayRyPlayerSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (!mData.mView) return false;
    if (id == eMsg::eGameViewCreate) CreateHeadUi();
    // While the table is being rebuilt, events are passed over; the later eRebuildDelay catches up
    // on both the heads and the turn.
    if (!mHeads[0] || !mHeads[0]->mRoot || mData.IsRebuild()) return false;
    Fresh();
    // ShowTurn hands over the full turn time, so it must not run on a mere player update, which
    // would start the clock again in mid-turn.
    if (id == eMsg::eFreshTurn || id == eMsg::eRebuildDelay) ShowTurn();
    return false;
}

void MalayRyPlayerSystem::CreateHeadUi() {
    constexpr float kGap = .5f;
    // Shared by the click handlers, which outlive this function. A click on one head therefore
    // also holds back clicks on the others for half a second.
    auto last = std::make_shared<double>(0);  // of all
    for (int pos = 0; pos < mData.GetSeats(); ++pos) {
        Node* place = mData.mView->GetHead(pos);
        Node* root = place ? Engine::Get().GetAssets().Make(kHead, place) : nullptr;
        if (!root) return;
        root->SetName(std::to_string(pos));
        root->SetLocalPosition(Vec3(0));
        auto& head = mHeads[static_cast<size_t>(pos)];
        head = std::make_unique<MalayHead>(root);
        head->mIsMyTurn = [pos] { return pos == 0; };
        head->SetPlayer(nullptr);
        if (head->name && pos == 2 && mData.mIsFourTable) {  // no room below
            head->name->GetNode()->SetLocalPosition({-180, 0, 0});
            head->name->GetNode()->SetLocalScale(1.3f);
            head->name->SetAlign(eTextAlign::eEnd);
        }
        head->mNodes.badge->SetSprite(fmt::format("ui_atlas/malay/img_p{}", pos + 1));
        head->mNodes.cards->SetSprite(fmt::format("ui_atlas/malay/card_bg{}", pos + 1));
        ShowNode(head->mBar, false);
        ButtonWarp::Get(root, kClick)
            ->SetClickFunc(GameCommonBtn::WarpClickFrequency(
                WhileHere([this, pos] { ShowProfile(pos); }), [last] { return *last; },
                [last](double now) { *last = now; }, kGap, ""));
    }
    // Told after the loop, when each seat has its head, so listeners can rely on them.
    Tell(eMsg::eHeadCreateDown);
}

void MalayRyPlayerSystem::ShowProfile(int pos) const {
    // An empty seat has a head too, and a click on it opens nothing.
    const auto* player = mData.FindAt(pos);
    if (!player) return;
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(player->Info());
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

void MalayRyPlayerSystem::Fresh() {
    using enum MalayRyPlayerData::eHeadState;
    auto& n = mData.mView->mNodes;
    for (int pos = 0; pos < mData.GetSeats(); ++pos) {
        MalayHead& head = *mHeads[static_cast<size_t>(pos)];
        const HeadNodes& parts = head.mNodes;
        const auto* player = mData.FindAt(pos);
        // An empty id stands for an empty seat, so SetPlayer runs only when somebody comes, goes
        // or changes places.
        if (head.mPlayerId != (player ? player->RoleId() : "")) head.SetPlayer(player ? &player->Info() : nullptr);
        ShowNode(parts.info, player != nullptr);
        ShowNode(parts.shade, player && (player->mState != eNormal || player->mIsAuto || player->IsWatcher()));
        if (!player) continue;
        head.SetRobotState(player->mIsAuto);
        ShowNode(parts.folded, player->mState == eFold);
        ShowNode(parts.out, player->mState == eOut);
        ShowNode(parts.watcher, player->IsWatcher());
        // The count stays visible after the round for as long as melds lie on the table. Watchers
        // hold no cards and show none.
        parts.cards->GetNode()->SetActive(!player->IsWatcher() && (mData.mIsGameBegin || !mData.GetTable().empty()));
        parts.count->SetText(std::to_string(player->mCardsNum));
        // Somebody will soon be through. Once that is over, the count stays red until the next deal.
        const bool isFew = pos && player->mCardsNum < (mData.mIsFourTable ? 6 : 4);
        const bool blinks = isFew && mData.mIsGameBegin && player->mState == eNormal && !player->IsWatcher();
        auto* ani = SingleAnimation::Get(parts.count->GetNode());
        if (!blinks) {
            // The animation has to stop before the colour is set, or it would go on changing it.
            ani->ClearAni();
            parts.count->SetColor(isFew ? kWarning : Color::White());
        } else if (!mBlinks[static_cast<size_t>(pos)]) {
            parts.count->SetColor(Color::White());
            ani->ShowAni(ColorTo(parts.count.Get(), kWarning, .5f).SetLoops(-1, eLoop::eYoyo));
        }
        mBlinks[static_cast<size_t>(pos)] = blinks;
        // What follows belongs to the player's own seat: the sign for automatic play and the gold.
        if (pos) continue;
        ShowNode(n.trusteeship_tr, player->mIsAuto);
        if (n.gold_txt) n.gold_txt->SetText(Amount(player->Info().gold()));
    }
}

void MalayRyPlayerSystem::ShowTurn() {
    for (int pos = 0; pos < mData.GetSeats(); ++pos) {
        const auto* player = mData.FindAt(pos);
        SeatHead& head = *mHeads[static_cast<size_t>(pos)];
        // One seat at most has a running clock. A turn time of zero, or an empty turn id, stops
        // all of them.
        if (player && player->RoleId() == mData.mTurnRoleId && mData.mTurnTime > 0)
            head.ShowTurn(static_cast<float>(mData.mTurnTime));
        else
            head.DisableTime();
    }
}

}  // namespace cr
