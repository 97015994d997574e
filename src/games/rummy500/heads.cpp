/*
 * Draws the players around the table from the shared Rummy500Data and answers touches on their
 * heads. When the view is created, CreateHeadUi makes a head for each seat and binds its buttons;
 * from then on the messages heard lead to Fresh, which brings the heads in line with the data, and
 * some go on to ShowTurn or ShowWinner. Place 0 is the own player, 2 the one opposite. The state
 * of the game stays in the data, so a head can be redrawn from it at any message.
 */
#include "games/rummy500/heads.h"

#include "contracts/common.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "core/button_warp.h"
#include "core/game_common_btn.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/game_choice.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"
#include "table/seat_head.h"
#include "table/table_web.h"

namespace cr {
namespace {

constexpr const char* kHead = "prefab/ui/rummy500_head";
struct HeadNodes {
    Ref<Node> watcher, winner, counts, score;
    Ref<Text> cards, points;
};
const ViewNodes<HeadNodes> kHeadNodes(kHead, {{"watcher", &HeadNodes::watcher},
                                              {"state", &HeadNodes::winner},
                                              {"lobby_chatbg", &HeadNodes::counts},
                                              {"lobby_chatbg/score", &HeadNodes::score},
                                              {"lobby_chatbg/cards/number", &HeadNodes::cards},
                                              {"lobby_chatbg/score/point", &HeadNodes::points}});
}  // namespace

// Adds this game's own parts to the common head; the nodes are looked up once, when the head is
// made.
struct Rummy500HeadUi : SeatHead {
    explicit Rummy500HeadUi(Node* root) : SeatHead(root), mNodes(kHeadNodes.Find(root)) {}
    const HeadNodes mNodes;
};

Rummy500PlayerSystem::Rummy500PlayerSystem(Rummy500Data& data) : mData(data) {}
// Stands here, where Rummy500HeadUi is complete: the unique_ptrs in mHeads cannot delete a type
// that is only declared, as it is in the header.
Rummy500PlayerSystem::~Rummy500PlayerSystem() = default;

std::span<const eMsg> Rummy500PlayerSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eFreshPlayer,        eMsg::eFreshTurn,
                                    eMsg::eFreshUI,        eMsg::eR500jiesuan,        eMsg::eGameBegin,
                                    eMsg::eRebuildDelay,   eMsg::eRefTrusteeshipState};
    return kBus;
}

bool Rummy500PlayerSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    // Stored before the check for a view, so the change is not lost while there is nothing to draw
    // on.
    if (id == eMsg::eRefTrusteeshipState)
        if (const auto* change = Read<eMsg::eRefTrusteeshipState>(extra))
            if (auto* player = mData.Find(change->roleid()))
                player->mPlayer->mutable_info()->set_trusteeship(change->state());
    if (!mData.mView) return false;
    if (id == eMsg::eGameViewCreate) CreateHeadUi();
    // Heads are made in order and the making stops at the first failure, so if the last one is
    // there, all are. During a rebuild nothing is drawn.
    if (!mHeads.back() || !mHeads.back()->mRoot || mData.IsRebuild()) return false;
    Fresh();
    if (id == eMsg::eFreshTurn || id == eMsg::eRebuildDelay) ShowTurn();
    if (id == eMsg::eR500jiesuan) ShowWinner();
    return false;
}

void Rummy500PlayerSystem::CreateHeadUi() {
    // One clock for all heads, so the gap in Bind holds across them and not for each alone.
    const auto lastTouch = std::make_shared<double>(0);  // of any head
    for (size_t pos = 0; pos < mHeads.size(); ++pos) {
        Node* place = mData.mView->mHeads[pos].Get();
        Node* head = place ? Engine::Get().GetAssets().Make(kHead, place) : nullptr;
        if (!head) return;
        head->SetName(std::to_string(pos));
        head->SetLocalPosition(Vec3(0));
        mHeads[pos] = std::make_unique<Rummy500HeadUi>(head);
        mHeads[pos]->mIsMyTurn = [pos] { return pos == 0; };
        mHeads[pos]->SetPlayer(nullptr);
        if (pos == 2) mHeads[pos]->mNodes.score->SetLocalPosition({150, 0, 0});  // no room below
        Bind(static_cast<int>(pos), lastTouch);
    }
    Tell(eMsg::eHeadCreateDown);
}

void Rummy500PlayerSystem::Bind(int pos, const std::shared_ptr<double>& lastTouch) {
    constexpr float kGap = .5f;
    const auto& head = *mHeads[static_cast<size_t>(pos)];
    ButtonWarp::Get(head.mRoot.Get(), kClick)
        ->SetClickFunc(GameCommonBtn::WarpClickFrequency(
            WhileHere([this, pos] { ShowProfile(pos); }), [lastTouch] { return *lastTouch; },
            [lastTouch](double now) { *lastTouch = now; }, kGap, ""));
    ButtonWarp::Get(head.mDec.Get(), kClick)->SetClickFunc(WhileHere([this, pos] { Remove(pos); }));
}

/// At an empty seat, friends are invited where they can come.
void Rummy500PlayerSystem::ShowProfile(int pos) const {
    const auto toast = [](std::string_view key) { TipsMessage::Open(Localization::GetStr(key), 3); };
    const auto* player = mData.FindAt(pos);
    const bool isGuest = GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateGuest;
    // This comes before the other answers for an empty seat, because a guest at a private table
    // may not invite. The rest get a note at a match, and the invitation elsewhere.
    if (!player && isGuest) return toast("TIPS_PJ_016");
    if (!player) return mData.mIsMatch ? toast("TIPS_PJ_012") : GameCommonBtn::InviteFriends();
    // The view is opened by name alone, so the chosen player has to lie in this shared place
    // beforehand.
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(player->Info());
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

void Rummy500PlayerSystem::Remove(int pos) const {
    // Looked up at the click, as the seat may have emptied since the button was bound. The request
    // only goes to the server; the head is not touched here.
    const auto* player = mData.FindAt(pos);
    if (!player) return;
    gin::game::PrivateGameKick kick;
    kick.set_role_id(player->RoleId());
    TableWeb::Send(eMsgId::CMD_C2S_GAME_PRIVATE_GAME_KICK, kick);
    TipsMessage::Open(Localization::GetStr("TIPS_PRIVATE_TABLE_7"), 5);
}

void Rummy500PlayerSystem::Fresh() {
    const auto& begin = mData.mGameBeginData;
    const bool isHost = GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateMaster;
    auto& n = mData.mView->mNodes;
    for (size_t pos = 0; pos < mHeads.size(); ++pos) {
        auto& head = *mHeads[pos];
        const HeadNodes& parts = head.mNodes;
        Node* root = head.mRoot.Get();
        const auto* player = mData.FindAt(static_cast<int>(pos));
        const bool isSelf = pos == 0;
        // An empty seat is compared as an empty id, so the head is filled anew only when somebody
        // came, left or changed places. The winner's mark belonged to the one before and goes too.
        if (head.mPlayerId != (player ? player->RoleId() : "")) {
            head.SetPlayer(player ? &player->Info() : nullptr);
            ShowNode(parts.winner, false);
        }
        // For two, the seats at the sides stay out of sight.
        root->SetActive(player || !mData.mIsMatch || (pos == 2 && mData.CountPlaying() < 2));
        // Scale 0 hides it; it shows at the banker's seat, and only once a begin message is there.
        head.mBar->SetLocalScale(player && begin && begin->bankerid() == player->RoleId() ? 1 : 0);
        ShowNode(parts.counts, player && !isSelf && !player->IsWatcher());
        ShowNode(parts.watcher, player && player->IsWatcher());
        // Offered to the host alone, at the seats of others, and only as long as no round has
        // begun.
        ShowNode(head.mDec, player && isHost && !isSelf && !begin);
        if (!player) continue;
        head.SetRobotState(player->Info().trusteeship() && !isSelf);
        ShowText(parts.cards, std::to_string(player->mHandCardsNum));
        // Scores below zero are shown as 0, so -25 reads "0".
        ShowText(parts.points, std::to_string(std::max(0, player->mScore)));
        // What follows are nodes of the table itself, which show the own player's state alone.
        if (!isSelf) continue;
        ShowNode(n.trusteeship_tr, player->Info().trusteeship());
        if (n.gold_txt) n.gold_txt->SetText(Amount(player->Info().gold()));
        if (n.meldPoint_txt) n.meldPoint_txt->SetText(std::to_string(std::max(0, player->mScore)));
    }
}

void Rummy500PlayerSystem::ShowTurn() {
    for (size_t pos = 0; pos < mHeads.size(); ++pos) {
        const auto* player = mData.FindAt(static_cast<int>(pos));
        // With no time left no clock runs, even if mTurnRoleId still names somebody.
        const bool isTurn = player && player->RoleId() == mData.mTurnRoleId && mData.GetTurnTime() > 0;
        if (isTurn)
            mHeads[pos]->ShowTurn(static_cast<float>(mData.GetTurnTime()));
        else
            mHeads[pos]->DisableTime();
        // The winner's marks stay after a round until somebody has the turn again.
        if (!mData.mTurnRoleId.empty()) ShowNode(mHeads[pos]->mNodes.winner, false);
    }
}

void Rummy500PlayerSystem::ShowWinner() {
    // The value that resulttype has for a win; lost and even results leave no mark.
    constexpr int kWon = 0;
    if (!mData.mSettleData) return;
    for (auto& item : mData.mSettleData->items()) {
        const auto* player = mData.Find(item.role());
        // mPos is the index into mHeads, so a player without a place, below 0, must be passed
        // over.
        if (player && player->mPos >= 0 && item.resulttype() == kWon)
            ShowNode(mHeads[static_cast<size_t>(player->mPos)]->mNodes.winner, true);
    }
}

}  // namespace cr
