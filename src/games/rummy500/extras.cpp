/*
 * Shows a tip to someone who only watches, with a way to ask for another table. eObserver makes
 * the tip, eFreshPlayer takes it away once the player no longer watches, and closing the view lets
 * go of it. These three messages are registered beside those of the base class, and have to be
 * taken back in the same way.
 */
#include "games/rummy500/extras.h"

#include "engine/assets.h"
#include "engine/engine.h"
#include "games/rummy500/rummy500_view.h"

namespace cr {
namespace {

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
    // There is at most one tip at a time, none without a view, and none at a match for two.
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
