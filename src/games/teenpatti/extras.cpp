#include "games/teenpatti/extras.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/picture_effects.h"
#include "core/room_hooks.h"
#include "core/system_setting.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/platform.h"
#include "games/teenpatti/sounds.h"
#include "games/teenpatti/view.h"
#include "lobby/game_lobby.h"

namespace cr {
namespace {

TeenPattiData& Data() {
    return *TeenPattiData::Get();
}

template <size_t N>
void Regist(const eMsg (&ids)[N], SystemBase* system) {
    for (eMsg id : ids) MsgMgr::Instance()->Regist(id, system);
}
template <size_t N>
void UnRegist(const eMsg (&ids)[N], SystemBase* system) {
    for (eMsg id : ids) MsgMgr::Instance()->UnRegist(id, system);
}

constexpr eMsg kFresh[] = {eMsg::eFreshUI, eMsg::eForceFreshUI, eMsg::eFreshTurn, eMsg::eTPSingleGameEnd};
constexpr eMsg kPop[] = {eMsg::eHeadCreateDown, eMsg::eShowGameChatPop};
constexpr eMsg kEmoji[] = {eMsg::eGameEmoji};
constexpr eMsg kWatcher[] = {eMsg::eObserver, eMsg::eFreshPlayer};

}  // namespace

// --- The parts of the table

void TeenPattiUIFreshSystem::RegistMsg() {
    SystemBase::RegistMsg();
    Regist(kFresh, this);
}

void TeenPattiUIFreshSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    UnRegist(kFresh, this);
    mRankUpdate.Kill();
    mCards.Clear();
}

bool TeenPattiUIFreshSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    if (!Data().mView) return false;
    if (id == eMsg::eFreshUI) Fresh(extra.Int());
    if (id == eMsg::eForceFreshUI) ForceFresh(extra.Int());
    if (id == eMsg::eFreshTurn || id == eMsg::eTPSingleGameEnd) {
        Data().mUiData.mInLight.clear();
        mShow.FreshSpotlight();
    }
    if (id == eMsg::eTPSingleGameEnd) mCards.HideSeeButtons();
    return false;
}

void TeenPattiUIFreshSystem::Fresh(int part) {
    switch (part) {
        case eDeskBets:
            return mChips.FreshPot();
        case eHandCards:
            return mCards.FreshStates();
        case eHandCardsAni:
            mShow.FreshSpotlight();
            return mCards.Turn();
        case eAddBets:
            return mChips.FlyBets();
        case ThanCardFollow:
            return mShow.ShowCompared();
        case eDealingCards:
            return mCards.Deal();
        case eCardsType:
            return mCards.ShowType();
        case eForceResult:
            return mChips.ShowForced();
        case eSettlementFre:
            return mChips.PayWinner();
        case eFreshSingleCardsGrp:
            return mCards.RemoveLeft();
        case eThanCardBrand:
            return mShow.ShowRequest();
        case eRankInfoUpdate:
            mRankUpdate.Kill();
            if (Data().IsRebuild()) return;
            mRankUpdate = After(3, [] {
                if (RoomHooks::Get().profile.isRankUpdateDue()) UIManager::Instance()->OpenView("rankUpdate_view");
            });
            return;
        default:
            return;
    }
}

void TeenPattiUIFreshSystem::ForceFresh(int part) {
    if (part == eDealingCards) mCards.EndDeal();
    if (part == eHandCardsAni) mCards.EndTurn();
    if (part == eAddBets) mChips.EndBets();
}

// --- Chat

void TeenPattiShowPopSystem::RegistMsg() {
    SystemBase::RegistMsg();
    Regist(kPop, this);
}

void TeenPattiShowPopSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    UnRegist(kPop, this);
}

bool TeenPattiShowPopSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    using enum PopShowModel::eDir;
    static constexpr float kOffsets[] = {90, -90, -90, 90, 90};
    if (id == eMsg::eHeadCreateDown) {
        auto place = [](int seat, const std::string&) -> std::optional<Vec3> {
            const auto view = Data().mView;
            const Node* head = view ? view->GetHeadPlace(seat) : nullptr;
            if (!head) return {};
            return head->ToWorld({kOffsets[seat], 25, 0});
        };
        auto getGender = [](int, const std::string& role) {
            const auto* player = Data().mPlayers.GetPlayerById(role);
            return player && IsWoman(*player) ? 1 : 0;
        };
        mShow = std::make_unique<PopShowModel>(place, std::vector{eLeft, eRight, eRight, eLeft, eLeft},
                                               Data().mView->mNodes.popShow_tr.Get(), getGender);
        return false;
    }
    const auto* chat = extra.As<gin::game::RoomChat>();
    const auto* player = chat ? Data().mPlayers.GetPlayerById(chat->id()) : nullptr;
    if (mShow && player && player->mPos >= 0) mShow->ShowPop(*chat, player->mPos);
    return false;
}

// --- Emoji

void TeenPattiEmojiSystem::RegistMsg() {
    SystemBase::RegistMsg();
    Regist(kEmoji, this);
}

void TeenPattiEmojiSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    UnRegist(kEmoji, this);
}

bool TeenPattiEmojiSystem::HandleMsgSub(int, eMsg, const Extra& extra) {
    constexpr float kSeconds = 5;
    const auto* emoji = extra.As<gin::game::DynamicChat>();
    const auto* player = emoji ? Data().mPlayers.GetPlayerById(emoji->id()) : nullptr;
    const auto view = Data().mView;
    if (!player || player->mPos < 0 || !view) return false;
    if (!mShow) {
        auto place = [](int seat, const std::string&) -> std::optional<Vec3> {
            const auto view = Data().mView;
            Node* layer = view ? view->mNodes.popShow_tr.Get() : nullptr;
            if (!layer) return {};
            return layer->ToWorld(view->GetHeadPlaceIn(seat, layer));
        };
        mShow = std::make_unique<EmojiShowModelSeq>(place, view->mNodes.popShow_tr.Get());
    }
    mShow->ShowEmoji(*emoji, player->mPos, kSeconds);
    return false;
}

// --- Who only watches

void TeenPattiObserverSystem::RegistMsg() {
    SystemBase::RegistMsg();
    Regist(kWatcher, this);
}

void TeenPattiObserverSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    UnRegist(kWatcher, this);
}

bool TeenPattiObserverSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (id == eMsg::eFreshPlayer) {
        if (mUIs && !Data().mPlayers.GetIsWatcher()) mUIs->Hide();
        return false;
    }
    const auto view = Data().mView;
    if (mUIs || !view) return false;
    Node* tip = Engine::Get().GetAssets().Make("prefab/ui/observer_tip", view->mNodes.firstView_tr.Get());
    if (!tip) return false;
    mUIs = std::make_unique<ObserverTips>(tip);
    mUIs->AskToSwitch([] { MsgMgr::Instance()->SendMsg(0, eMsg::eSwitchTable); });
    return false;
}

}  // namespace cr
