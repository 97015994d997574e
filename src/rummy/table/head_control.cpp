/*
 * Maps the seats of the game to the heads of the view and refills these on nearly every message.
 * The map is built as soon as the own player is known and rebuilt with each refresh; until then
 * lookups give null. Heads belong to the view and are only pointed to here. The time warning has
 * an audio source of its own, so that it can be cut off when the timers are stopped.
 */
#include "rummy/table/head_control.h"

#include "contracts/game_table.pb.h"
#include "core/system_setting.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"

namespace cr {
namespace {

constexpr int kSeats = 6;

WarpPlayerPtr SelfPlayer() {
    auto* game = IGameData::Get();
    return game ? game->GetPlayerById(RoleInfo::Instance()->mSelfId()) : nullptr;
}

bool IsMyTurn() {
    auto* game = IGameData::Get();
    return game && game->mIsMyTurn();
}

}  // namespace

GinHeadBase::GinHeadBase(const std::vector<eMsg>& more)
    : BusModel({eMsg::eTurnTimeWarn, eMsg::eNotifyGameBegin, eMsg::ePlayerDroped, eMsg::ePlayerLevelGame,
                eMsg::eGameViewCreate, eMsg::eFreshPlayer},
               more) {}

void GinHeadBase::OnInit(game_view&) {
    posHead();
    mTurnOverTimeAudio = AudioMgr::Instance()->CreateAudioSource("turnover_timeaudio", true);
}

void GinHeadBase::OnClose() {
    AudioMgr::Instance()->ReleaseAudioSource(mTurnOverTimeAudio.Get());
}

// Whatever is not named here refreshes the heads, including messages a derived class adds and
// passes on.
void GinHeadBase::OnMsg(eMsg id, const Extra&) {
    switch (id) {
        case eMsg::eTurnTimeWarn:
            return DoTimeWarn();
        case eMsg::eNotifyGameBegin:
            isStartGame = true;
            return HiddenRemoveBtn();
        default:
            return FreshHead();
    }
}

// --- Who sits where

void GinHeadBase::posHead() {
    const auto self = SelfPlayer();
    if (!self) return;
    mHeadInfos.resize(kSeats);
    const int own = std::clamp(self->GetPos(), 0, kSeats - 1);
    for (int place = 0; place < kSeats; ++place)
        Place(static_cast<size_t>((own + place) % kSeats), static_cast<size_t>(place));
}

void GinHeadBase::Place(size_t seat, size_t place) {
    auto* places = mView->GetFunctionModel<Gin3DPosModel>();
    GameViewHeadInfo* head = mView->mHeadInfo()[place].get();
    mHeadInfos[seat] = head;
    // IsMyTurn is handed over as a function, so the head can ask for the turn at a later time.
    if (head && places)
        head->InitChipAndCardPos(places->MChipPoses_()[place].pos, places->MCardPoses_()[place], IsMyTurn);
}

void GinHeadBase::FreshHead() {
    if (!SelfPlayer()) return;
    posHead();
    // All heads are emptied first, since the loop below visits only present players and would
    // leave those of the departed standing.
    for (auto* head : mHeadInfos)
        if (head) head->SetHead(nullptr);
    const bool isPrivate = GameChoice::Get().ePrivateGameState != ePrivateGameState::NoPrivate;
    if (isPrivate) HiddenRemoveBtn();
    for (auto& player : IGameData::Get()->mWarpPlayers()) {
        if (!player || !player->mGamePlayer) continue;
        GameViewHeadInfo* head = GetHeadInfoByPos(player->GetPos());
        if (!head) continue;
        // The head of a player who left stays empty; only its timer still has to be stopped.
        if (player->mActionState() == ePlayerActionState::eLeaveTable) {
            head->DisableTime();
            continue;
        }
        head->SetHead(player.get());
        const auto& info = player->mGamePlayer->info();
        head->SetRobotState(info.trusteeship() && !RoleInfo::Instance()->isSelfId(info.roleid()));
        // Once the game has begun, null keeps the button hidden through later refreshes.
        if (isPrivate) head->SetDecState(isStartGame ? nullptr : &info);
    }
    mView->RefPrivateGameBtn();
    FreshOtherInfo();
}

void GinHeadBase::HiddenRemoveBtn() {
    for (auto* head : mHeadInfos)
        if (head) head->CloseDecState();
}

// Compares with the parent of the head's node, so pass that parent; an unknown node gives an empty
// string.
std::string GinHeadBase::GetRoleId(const Node* node) const {
    for (auto* head : mHeadInfos)
        if (head && head->mHead && head->mHead->GetNode()->GetParent() == node) return head->mPlayerId;
    return {};
}

// A seat outside 0 to 5 is logged and answered with seat 0, which is place 0 only if the own seat
// is 0. Null still has to be expected: before the seats are mapped, or where the view has no head.
GameViewHeadInfo* GinHeadBase::GetHeadInfoByPos(int pos) const {
    if (mHeadInfos.empty()) return nullptr;
    if (pos >= 0 && pos < kSeats) return mHeadInfos[static_cast<size_t>(pos)];
    LogError("GetHeadInfoByPos：{}超过了数量", pos);
    return mHeadInfos[0];
}

GameViewHeadInfo* GinHeadBase::GetHeadInfoById(std::string_view roleId) const {
    auto* game = IGameData::Get();
    if (auto player = game ? game->GetPlayerById(roleId) : nullptr) return GetHeadInfoByPos(player->GetPos());
    LogError("游戏中没有对应角色：{}", roleId);
    return mHeadInfos.empty() ? nullptr : mHeadInfos[0];
}

// --- Turns

void GinHeadBase::DisableAllHeadTimerAndOverTimeAudio() {
    if (mTurnOverTimeAudio) mTurnOverTimeAudio->Stop();
    for (auto* head : mHeadInfos)
        if (head) head->DisableTime();
}

void GinHeadBase::SetRobotState(std::string_view roleId, bool on) {
    if (auto* head = GetHeadInfoById(roleId)) head->SetRobotState(on);
}

void GinHeadBase::DoTimeWarn() {
    if (SystemSetting::Instance()->Vibration()) Platform::Get().device->Vibrate(500);
    // Played on the own source, which DisableAllHeadTimerAndOverTimeAudio stops.
    if (mTurnOverTimeAudio) AudioMgr::Instance()->PlayOneShot(mTurnOverTimeAudio.Get(), eSound::eTimeRunsOut);
}

}  // namespace cr
