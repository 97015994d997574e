#include "games/rummy500/extras.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/system_setting.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/platform.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/role_info.h"

namespace cr {
namespace {

constexpr eMsg kTalk[] = {eMsg::eHeadCreateDown, eMsg::eShowGameChatPop, eMsg::eGameEmoji};
constexpr eMsg kWatcher[] = {eMsg::eObserver, eMsg::eFreshPlayer, eMsg::eGameViewClose};

template <size_t N>
void Regist(const eMsg (&ids)[N], SystemBase* system) {
    for (eMsg id : ids) MsgMgr::Instance()->Regist(id, system);
}
template <size_t N>
void UnRegist(const eMsg (&ids)[N], SystemBase* system) {
    for (eMsg id : ids) MsgMgr::Instance()->UnRegist(id, system);
}

}  // namespace

// --- Talk

void Rummy500TalkSystem::RegistMsg() {
    SystemBase::RegistMsg();
    Regist(kTalk, this);
}

void Rummy500TalkSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    UnRegist(kTalk, this);
}

bool Rummy500TalkSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    using enum PopShowModel::eDir;
    if (!mData.mView) return false;
    if (id == eMsg::eHeadCreateDown) {
        const auto at = [view = mData.mView](int seat, Vec3 aside) -> std::optional<Vec3> {
            const bool isHere = view && seat >= 0 && seat < Rummy500Data::kSeats;
            const auto head = isHere ? view->mHeads[static_cast<size_t>(seat)] : Ref<Node>();
            if (!head) return {};
            return head->ToWorld(aside);
        };
        const auto beside = [at](int seat, const std::string&) { return at(seat, {seat == 1 ? -90 : 90, 25, 0}); };
        const auto over = [at](int seat, const std::string&) { return at(seat, Vec3(0)); };
        const auto getGender = [this](int, const std::string& role) {
            const auto* player = mData.Find(role);
            return player ? player->Info().area() >> 6 & 3 : 0;
        };
        Node* layer = mData.mView->mNodes.showPop_tr.Get();
        mPop = std::make_unique<PopShowModel>(beside, std::vector{eLeft, eRight, eLeft, eLeft}, layer, getGender);
        mEmoji = std::make_unique<EmojiShowModelSeq>(over, layer);
    } else if (const auto* chat = extra.As<gin::game::RoomChat>(); chat && mPop) {
        const auto* player = mData.Find(chat->id());
        if (player && player->mPos >= 0) mPop->ShowPop(*chat, player->mPos);
    } else if (const auto* emoji = extra.As<gin::game::DynamicChat>(); emoji && mEmoji) {
        constexpr float kSeconds = 5;
        const auto* player = mData.Find(emoji->id());
        if (player && player->mPos >= 0) mEmoji->ShowEmoji(*emoji, player->mPos, kSeconds);
    }
    return false;
}

// --- Who only watches

void Rummy500ObserverSystem::RegistMsg() {
    SystemBase::RegistMsg();
    Regist(kWatcher, this);
}

void Rummy500ObserverSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    UnRegist(kWatcher, this);
}

bool Rummy500ObserverSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (id == eMsg::eGameViewClose) mUIs.reset();
    if (id == eMsg::eFreshPlayer && mUIs && !mData.IsWatcher()) {
        mUIs->Destroy();
        mUIs.reset();
    }
    if (id != eMsg::eObserver || mUIs || !mData.mView || mData.mIsMatch) return false;
    Node* tip = Engine::Get().GetAssets().Make("prefab/ui/observer_tip", mData.mView->mNodes.topCanvas_tr.Get());
    if (!tip) return false;
    constexpr float kHand = 112;  // who watches has none; the pile stays in sight
    tip->SetLocalPosition({0, mData.mView->mNodes.topCanvas_tr->GetRect().y + kHand, 0});
    mUIs = std::make_unique<ObserverTips>(tip);
    mUIs->AskToSwitch([] { MsgMgr::Instance()->SendMsg(0, eMsg::eSwitchTable); });
    return false;
}

}  // namespace cr
