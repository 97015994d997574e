/*
 * Draws the heads at the table: gold or pool points, the sign of what a player has done, and the
 * running numbers when gold changes hands. SetHead fills a seat with a player or empties it,
 * FreshHeadState then puts signs and points on the occupied ones, and HeadState remembers the last
 * sign of each player so that it is stamped only once. Gin13Head adds the losses and the win; it
 * relies on the message handlers having written points and gold into the player before the bus
 * calls it.
 */
#include "rummy/rummy13/heads13.h"

#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "lobby/role_info.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace cr {
namespace {

constexpr Color kGray{.4f, .4f, .4f};

using GoldHead = GameView13HeadInfo;
// Paths below the head's root and the members that Find fills from them. The code tests such a
// member before using it, as a head may lack the node.
const ViewNodes<GoldHead> kGoldHead("gin13_head", {{"observer", &GoldHead::mObserver},
                                                   {"plate", &GoldHead::mPlate},
                                                   {"state_root", &GoldHead::mStateRoot},
                                                   {"state_root/state", &GoldHead::mState},
                                                   {"coinControl/coinRoot", &GoldHead::mCoinRoot},
                                                   {"coinControl/coinRoot/coinNum", &GoldHead::mCoinTex}});
using PoolHead = GameViewPool13HeadInfo;
const ViewNodes<PoolHead> kPoolHead("ginpool13_head", {{"state", &PoolHead::mState},
                                                       {"pointRoot", &PoolHead::pointRoot},
                                                       {"pointRoot/pointNum", &PoolHead::pointTxt},
                                                       {"lostPoint", &PoolHead::mLostPointTxt}});

// Null if any link is missing, which the callers treat as an empty seat.
const gin::common::PlayerInfo* InfoOf(const WarpPlayer* player) {
    return player && player->mGamePlayer && player->mGamePlayer->has_info() ? &player->mGamePlayer->info() : nullptr;
}

// Hides a node by shrinking it to nothing and leaves it active. A pointer passed as the second
// argument counts as on unless it is null.
void SetScale(const Ref<Node>& n, bool on) {
    if (n) n->SetLocalScale(on ? 1.f : 0.f);
}

}  // namespace

// --- Points and tournament

GameView13HeadInfo::GameView13HeadInfo(Node* root) : GameViewHeadInfo(root) {
    kGoldHead.Find(root, *this);
    if (mCoinTex)
        GameViewUtil::SetMoneyLook(*NumberShowAni::Get(mCoinTex->GetNode()),
                                   98);  // past the name, and the sign of who has dropped
}

void GameView13HeadInfo::SetHead(WarpPlayer* player) {
    GameViewHeadInfo::SetHead(player);
    const auto* info = InfoOf(player);
    SetScale(mStateRoot, info);
    SetScale(mCoinRoot, info);
    SetScale(mPlate, info);
    const bool isWatcher = info && info->iswatcher();
    SetScale(mObserver, isWatcher);
    if (mHead) mHead->SetColor(isWatcher ? kGray : Color::White());
    if (!info || !mCoinTex) return;
    auto* money = NumberShowAni::Get(mCoinTex->GetNode());
    // A first number is set as a starting value, and a later one goes through SetToNum. An empty
    // text shows that this view has never had a number, whatever the flag says.
    if (player->mInitGold || mCoinTex->GetText().empty())  // or told to a view that has closed since
        money->InitFromNum(info->gold());
    else
        money->SetToNum(info->gold());
    // Reached only once the number was written: the return above keeps the flag for a later call.
    player->mInitGold = false;
}

// --- Pool

GameViewPool13HeadInfo::GameViewPool13HeadInfo(Node* root) : GameViewHeadInfo(root) {
    kPoolHead.Find(root, *this);
}

void GameViewPool13HeadInfo::SetHead(WarpPlayer* player) {
    GameViewHeadInfo::SetHead(player);
    const auto* info = InfoOf(player);
    if (mHead) mHead->SetColor(Color::White());
    if (pointRoot) {
        pointRoot->SetActive(player);
        // The own purse lies below the head: the total stands over the points of the hand, without a name. What the
        // round costs floats where the cards were.
        if (info && RoleInfo::Instance()->isSelfId(info->roleid())) {
            pointRoot->SetLocalPosition({-4, 105, 0});
            pointRoot->SetSize({136, 30});
            if (pointTxt) pointTxt->GetNode()->SetAnchoredPosition({0, 4});
            if (mLostPointTxt) mLostPointTxt->GetNode()->SetLocalPosition({130, 0, 0});
        }
    }
    // Only switched off here, for an empty seat. HeadState decides when the sign appears.
    if (mState && !player) mState->GetNode()->SetActive(false);
    if (mLostPointTxt) mLostPointTxt->GetNode()->SetActive(player);
}

// --- Signs

HeadState::eState HeadState::GetPlayerState(const WarpPlayer& player) {
    // Asked first, because a winner has usually declared as well and would otherwise get the sign
    // for that.
    if (player.mWinState == ePlayerWinState::eWin) return eWiner;
    switch (player.mActionState()) {
        case ePlayerActionState::eDroped:
            return eDrop;
        case ePlayerActionState::eDeclaring:
            return eDeclaring;
        case ePlayerActionState::eDeclared:
            return eDeclared;
        default:
            return eNone;
    }
}

/// Above or below the face. It is stamped large, and reaches towards the middle of the screen: heads sit at the edges.
static void PlaceSign(Node& sign, const GameViewHeadInfo& head, float y) {
    const Camera* camera = SceneUIInfoMgr::Instance()->mUiCamera();
    const float x = camera ? camera->ToScreen(head.mRoot->GetPosition()).x / Engine::Get().GetScreenSize().x : .5f;
    // The place across the screen, with a tenth cut off at each edge: .1 gives 0, .5 gives .5 and
    // .9 gives 1.
    const float side = std::clamp((x - .1f) / .8f, 0.f, 1.f);
    sign.SetPivot({side, .5f});
    // Makes up for the moved pivot, so at normal size the sign stays centred on the head. A sign
    // 200 wide at the left edge has its pivot at -100 and covers -100 to 100; at double size it
    // covers -100 to 300 and so grows inwards only.
    sign.SetAnchoredPosition({(side - .5f) * sign.GetSize().x, y});
}

// Expects a player with a game player and a head with a state image; FreshHeadState sorts out the
// others beforehand.
void HeadState::SetState(GameViewHeadInfo& head, const WarpPlayer& player) {
    // Indexed by eState, so the order has to follow that enum.
    static constexpr const char* kSigns[] = {"", "sign_drop", "sign_winner", "sign_declaring", "sign_declared"};
    const eState state = player.mGamePlayer->info().iswatcher() ? eNone : GetPlayerState(player);
    Node* sign = head.mState->GetNode();
    sign->SetActive(state != eNone);
    if (state == eNone) {
        // Forgotten, so that the same sign is stamped afresh when it comes up again, as in the
        // next round.
        mHeadStateShow.erase(player.GetRoleId());
        return;
    }
    // The winner is seen whole, the others lie in the shade.
    if (head.mHead) head.mHead->SetColor(state == eWiner ? Color::White() : kGray);
    // Stores the new state and hands back the old one. If they are equal the sign already hangs
    // there, and a second stamping would only make it jump.
    if (std::exchange(mHeadStateShow[player.GetRoleId()], state) == state) return;
    head.mState->SetSprite(fmt::format("ui_atlas/cards/{}", kSigns[state]));
    head.mState->SetNativeSize();
    PlaceSign(*sign, head, state == eWiner ? 70.f : -40.f);
    if (auto* word = sign->GetInChildren<SignWord>()) word->OnLateUpdate();  // together with its picture
    sign->SetLocalRotation(Quat(1, 0, 0, 0));
    if (Gin13Rummy::Instance()->isRebuild()) {  // it was stamped before the link was lost
        SingleAnimation::Get(sign)->ClearAni();
        return sign->SetLocalScale(1);
    }
    // Starts at double size, waits .1 and shrinks to normal within .3.
    sign->SetLocalScale(2);
    SingleAnimation::Get(sign)->ShowAni(ScaleTo(sign, Vec3(1), .3f).SetEase(eEase::eOutBounce).SetDelay(.1f));
}

// --- The seats

void GinPoolHead::FreshHeadState() {
    auto* game = IGameData::Get();
    if (!game) return;
    for (auto& player : game->mWarpPlayers()) {
        // Empty seats are passed over without an error; only a player with no head is worth a log
        // line.
        if (!InfoOf(player.get())) continue;
        auto* head = GetHeadInfoById(player->GetRoleId());
        if (!head || !head->mState) {
            LogError("当前牌局没有此角色：{}", player->GetRoleId());
            continue;
        }
        mHeadState.SetState(*head, *player);
        ShowPoints(*head, *player);
    }
}

void GinPoolHead::ShowPoints(GameViewHeadInfo& head, const WarpPlayer& player) {
    // Gold heads come through here as well and have no such texts, so for them the cast gives
    // null.
    auto* pool = dynamic_cast<GameViewPool13HeadInfo*>(&head);
    if (!pool) return;
    // A loss of 0 is left blank, while the total below is written even at 0.
    if (pool->mLostPointTxt)
        pool->mLostPointTxt->SetText(player.mLostPoint ? std::to_string(player.mLostPoint) : std::string());
    if (pool->pointTxt)
        pool->pointTxt->SetText(Localization::GetStr("GV_21") +
                                std::to_string(PoolPointData::Get()->GetPoint(player.GetRoleId())));
}

// Both events are needed on top of the base class's: one brings the loss of a declared rival, the
// other the end of the round.
Gin13Head::Gin13Head() : GinPoolHead({eMsg::eRivalDeclaredShowChipDown, eMsg::eGameOverCallback}) {}

void Gin13Head::OnMsg(eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::ePlayerDroped:
            return ShowDropNumber(Read<eMsg::ePlayerDroped>(extra));
        case eMsg::eRivalDeclaredShowChipDown:
            return ShowDropNumber(Read<eMsg::eRivalDeclaredShowChipDown>(extra));
        case eMsg::eGameOverCallback:
            return ShowWinNumberAni();
        default:
            return GinPoolHead::OnMsg(id, extra);
    }
}

void Gin13Head::ShowDropNumber(std::string_view roleId) {
    auto* game = IGameData::Get();
    if (!game) return;
    const auto player = game->GetPlayerById(roleId);
    if (!player) return LogWarning("player 不存在：{}", roleId);
    // With a point worth 5 gold, 20 points cost 100, and a player with 1000 is left with 900. The
    // subtraction runs in 64 bits and stops at 0 before it is narrowed to the message's 32.
    const int64_t lost = Gin13Rummy::Instance()->GetGoldFromPoint(player->mMisc);
    auto& info = *player->mGamePlayer->mutable_info();
    // The player's gold is written before the head is looked up, so it is right even where no head
    // can show it.
    info.set_gold(static_cast<int32_t>(std::max<int64_t>(0, info.gold() - lost)));
    auto* head = GetHeadInfoById(roleId);
    if (!head || !head->mCoinTex) return LogWarning("head 不存在：{}", roleId);
    auto* money = NumberShowAni::Get(head->mCoinTex->GetNode());
    // After a reconnect the loss is old news: the number is set at once, without an animation.
    if (game->isRebuild()) return money->InitFromNum(info.gold());
    money->SetCurrentAddNum(-lost);
    money->ShowAni();
}

void Gin13Head::ShowWinNumberAni() {
    auto* game = IGameData::Get();
    const auto over = Gin13Rummy::Instance()->mGameOverData();
    if (!game || !over) return;
    // The server has told the own gold already, and it is shown beside the hand.
    if (RoleInfo::Instance()->isSelfId(over->winerid())) return;
    const auto winner = game->GetPlayerById(over->winerid());
    auto* head = winner ? GetHeadInfoById(over->winerid()) : nullptr;
    if (!head || !head->mCoinTex) return LogWarning("在head中没有对应的id:{}", over->winerid());
    auto* money = NumberShowAni::Get(head->mCoinTex->GetNode());
    // The gold is already the server's total, written by the handler of the result, so nothing is
    // added here.
    money->SetToNum(winner->mGamePlayer->info().gold());
    money->ShowAni(3.5f);  // when the coins arrive
}

}  // namespace cr
