#include "games/rummy500/heads.h"

#include "contracts/common.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/game_choice.h"
#include "lobby/view_parts.h"
#include "table/seat_head.h"

namespace cr {
namespace {

constexpr const char* kHead = "prefab/ui/rummy500_head";
const ViewPaths kPaths(kHead, {"headImg", "timeImg", "name", "bar", "robot", "dec", "watcher", "state",
                               "lobby_chatbg/cards/number", "lobby_chatbg/score/point"});
constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eFreshPlayer, eMsg::eFreshTurn,    eMsg::eFreshUI,
                         eMsg::eR500jiesuan,    eMsg::eGameBegin,   eMsg::eRebuildDelay, eMsg::eRefTrusteeshipState};

}  // namespace

class Rummy500HeadUi : public SeatHead {
public:
    using SeatHead::SeatHead;
};

Rummy500PlayerSystem::Rummy500PlayerSystem(Rummy500Data& data) : mData(data) {}
Rummy500PlayerSystem::~Rummy500PlayerSystem() = default;

std::span<const eMsg> Rummy500PlayerSystem::Hears() const {
    return kBus;
}

bool Rummy500PlayerSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eRefTrusteeshipState)
        if (const auto* change = extra.As<gin::game::S2CChangeTrusteeShip>())
            if (auto* player = mData.Find(change->roleid()))
                player->mPlayer->mutable_info()->set_trusteeship(change->state());
    if (!mData.mView) return false;
    if (id == eMsg::eGameViewCreate) CreateHeadUi();
    if (!mHeads.back() || !mHeads.back()->mRoot || mData.IsRebuild()) return false;
    Fresh();
    if (id == eMsg::eFreshTurn || id == eMsg::eRebuildDelay) ShowTurn();
    if (id == eMsg::eR500jiesuan) ShowWinner();
    return false;
}

void Rummy500PlayerSystem::CreateHeadUi() {
    for (size_t pos = 0; pos < mHeads.size(); ++pos) {
        Node* place = mData.mView->mHeads[pos].Get();
        Node* head = place ? Engine::Get().GetAssets().Make(kHead, place) : nullptr;
        if (!head) return;
        head->SetName(std::to_string(pos));
        head->SetLocalPosition(Vec3(0));
        mHeads[pos] = std::make_unique<Rummy500HeadUi>(head);
        mHeads[pos]->mIsMyTurn = [pos] { return pos == 0; };
        mHeads[pos]->SetPlayer(nullptr);
        if (Node* score = head->Find("lobby_chatbg/score"); score && pos == 2)
            score->SetLocalPosition({150, 0, 0});  // no room below
    }
    MsgMgr::Instance()->SendMsg(0, eMsg::eHeadCreateDown);
}

void Rummy500PlayerSystem::Fresh() {
    const auto& begin = mData.mGameBeginData;
    const bool isHost = GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateMaster;
    auto& n = mData.mView->mNodes;
    for (size_t pos = 0; pos < mHeads.size(); ++pos) {
        SeatHead& head = *mHeads[pos];
        Node* root = head.mRoot.Get();
        const auto* player = mData.FindAt(static_cast<int>(pos));
        const bool isSelf = pos == 0;
        if (head.mPlayerId != (player ? player->RoleId() : "")) {
            head.SetPlayer(player ? &player->Info() : nullptr);
            if (player) head.mPlayerId = player->RoleId();
            ShowPart(root, "state", false);
        }
        // For two, the seats at the sides stay out of sight.
        root->SetActive(player || !mData.mIsMatch || (pos == 2 && mData.CountPlaying() < 2));
        if (Node* bar = root->Find("bar"))
            bar->SetLocalScale(player && begin && begin->bankerid() == player->RoleId() ? 1 : 0);
        ShowPart(root, "lobby_chatbg", player && !isSelf && !player->IsWatcher());
        ShowPart(root, "watcher", player && player->IsWatcher());
        ShowPart(root, "dec", player && isHost && !isSelf && !begin);
        if (!player) continue;
        head.SetRobotState(player->Info().trusteeship() && !isSelf);
        ShowText(root, "lobby_chatbg/cards/number", std::to_string(player->mHandCardsNum));
        ShowText(root, "lobby_chatbg/score/point", std::to_string(std::max(0, player->mScore)));
        if (!isSelf) continue;
        ShowNode(n.trusteeship_tr, player->Info().trusteeship());
        if (n.gold_txt) n.gold_txt->SetText(Amount(player->Info().gold()));
        if (n.meldPoint_txt) n.meldPoint_txt->SetText(std::to_string(std::max(0, player->mScore)));
    }
}

void Rummy500PlayerSystem::ShowTurn() {
    for (size_t pos = 0; pos < mHeads.size(); ++pos) {
        const auto* player = mData.FindAt(static_cast<int>(pos));
        const bool isTurn = player && player->RoleId() == mData.mTurnRoleId && mData.GetTurnTime() > 0;
        if (isTurn)
            mHeads[pos]->ShowTurn(static_cast<float>(mData.GetTurnTime()));
        else
            mHeads[pos]->DisableTime();
        if (!mData.mTurnRoleId.empty()) ShowPart(mHeads[pos]->mRoot.Get(), "state", false);
    }
}

void Rummy500PlayerSystem::ShowWinner() {
    constexpr int kWon = 0;
    if (!mData.mSettleData) return;
    for (auto& item : mData.mSettleData->items()) {
        const auto* player = mData.Find(item.role());
        if (player && player->mPos >= 0 && item.resulttype() == kWon)
            ShowPart(mHeads[static_cast<size_t>(player->mPos)]->mRoot.Get(), "state", true);
    }
}

}  // namespace cr
