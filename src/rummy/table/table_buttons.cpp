#include "rummy/table/table_buttons.h"

#include <algorithm>

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/room_hooks.h"
#include "core/system_setting.h"
#include "core/trans_press.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "lobby/click_log.h"

namespace cr {
namespace {

constexpr double kPickGap = .4;

using ButtonNodes = GinBtnsListenerBase::Nodes;
const ViewNodes<ButtonNodes> kButtonNodes(
    "game_view", {
                     {"secondView_tr/TableBtnRoot_tr/TableBtn_tr", &ButtonNodes::TableBtn_tr},
                     {"secondView_tr/Table_tr/throwTouch_tr", &ButtonNodes::throwTouch_tr},
                     {"firstView_tr/OutBtns_tr/rightTopBtn_tr/Ol_rewards_tr", &ButtonNodes::Ol_rewards_tr},
                     {"firstView_tr/OutBtns_tr/rightTopBtn_tr/Ol_rewards_tr/Ol_rewards_schedule_txt",
                      &ButtonNodes::Ol_rewards_schedule_txt},
                     {"firstView_tr/OutBtns_tr/rightTopBtn_tr/BtnDown_tr", &ButtonNodes::BtnDown_tr},
                     {"firstView_tr/Down_tr/switch/switchSound_tr", &ButtonNodes::switchSound_tr},
                     {"firstView_tr/Down_tr/switch/switchVib_tr", &ButtonNodes::switchVib_tr},
                     {"firstView_tr/Down_tr/BtnStore_tr", &ButtonNodes::BtnStore_tr},
                     {"firstView_tr/Down_tr/btnBack_tr", &ButtonNodes::btnBack_tr},
                     {"firstView_tr/Ol_rewards_win_tr", &ButtonNodes::Ol_rewards_win_tr},
                     {"firstView_tr/trusteeship_tr", &ButtonNodes::trusteeship_tr},
                     {"firstView_tr/trusteeship_tr/mask/trusteCancel_tr", &ButtonNodes::trusteCancel_tr},
                 });

void EmojiBtnClick() {
    LogClick(GeneralDataPoint::Emoji);
    UIManager::Instance()->OpenView("gamechat_view_v1");
}

void ChatBtnClick() {
    LogClick(GeneralDataPoint::Chat);
    RoomHooks::Get().people.OpenChat([] {
        UIManager::Instance()->OpenView("globalChat_view", {false});
        LogInfo("world chat");
    });
}

void BuyGoldBtnClick() {
    LogClick(GeneralDataPoint::Store_Inner);
    RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::eGold);
}

void BindSwitch(const Ref<Node>& n, bool (SystemSetting::*get)() const, void (SystemSetting::*set)(bool),
                GeneralDataPoint what, int sound) {
    if (!n) return;
    n->GetOrAdd<SwitchBtn>()->Init([get] { return (SystemSetting::Instance()->*get)(); },
                                   [set](bool on) { (SystemSetting::Instance()->*set)(on); }, static_cast<int>(what),
                                   sound);
}

/// The discards come from behind the edge of their frame, and go back there.
void Slide(Node* info, bool show) {
    if (!show && !info->IsSelfActive()) return;
    info->SetActive(true);
    const Vec2 place{show ? 0.f : 424.f, info->GetAnchoredPosition().y};
    SingleAnimation::Get(info)->ShowAni(
        Sequence().Append(MoveAnchoredTo(info, place, .3f).SetEase(eEase::eOutCubic)).Call([info, show] {
            info->SetActive(show);
        }));
}

}  // namespace

void GinBtnsListenerBase::OnInit(game_view& view) {
    kButtonNodes.Find(view.GetNode(), mNodes);
    RegistBtnEvent();
    RefOlRewardsState();
    SetBtnText();
}

void GinBtnsListenerBase::Bind(const Ref<Node>& button, PointerCall click, int sound) {
    if (button) ButtonWarp::Get(button.Get(), sound)->SetClickFunc(std::move(click));
}

void GinBtnsListenerBase::RegistBtnEvent() {
    auto& n = mView->mNodes;
    BindSwitch(mNodes.switchSound_tr, &SystemSetting::Sound, &SystemSetting::SetSound, GeneralDataPoint::Sounds, -1);
    BindSwitch(mNodes.switchVib_tr, &SystemSetting::Vibration, &SystemSetting::SetVibration,
               GeneralDataPoint::Vibration, 2);
    Bind(n.emojiBtn_tr, EmojiBtnClick);
    Bind(n.chatBtn_tr, ChatBtnClick);
    Bind(mNodes.btnBack_tr, {this, &GinBtnsListenerBase::Exit2LobbyClick});
    BindPanels();
    if (mNodes.throwTouch_tr)
        EventListener::get(mNodes.throwTouch_tr.Get())->onClick = {this, &GinBtnsListenerBase::PickFromPile};
    if (n.pileCard_tr) EventListener::get(n.pileCard_tr.Get())->onClick = {this, &GinBtnsListenerBase::PickFromStock};
}

void GinBtnsListenerBase::Exit2LobbyClick() {
    ClosePanel();
    LogClick(GeneralDataPoint::Exit);
    Tell(eMsg::eClickExitGame);
}

// --- The panels

void GinBtnsListenerBase::BindPanels() {
    auto& n = mView->mNodes;
    Bind(mNodes.BtnDown_tr, [this] { Toggle(eMenu); });
    Bind(mNodes.TableBtn_tr, [this] { Toggle(eTableInfo); });
    Bind(mNodes.Ol_rewards_tr, [this] { Toggle(eRewards); });
    if (n.TableInfo_tr) {
        n.TableInfo_tr->SetActive(false);
        // Nothing in it can be pressed.
        EventListener::get(n.TableInfo_tr.Get())->onClick = [this] { ClosePanel(); };
    }
    Bind(mNodes.BtnStore_tr, [this] {
        CloseAll();
        BuyGoldBtnClick();
    });
    if (mNodes.Ol_rewards_win_tr) RoomHooks::Get().onlineRewards.add(mView->GetNode());
    for (auto& panel : {n.Down_tr, mNodes.Ol_rewards_win_tr}) BackKey::Set(panel.Get(), [this] { ClosePanel(); });

    // A press beside the open panel closes it and still does what it does. Only on the panel's own button it would
    // open it again.
    auto* layer = TransePress::Get(n.TopEv_tr.Get());
    if (!layer) return;
    layer->Catch(false);
    layer->mNeedTranse = [this](Node* target, PointerEvent&) {
        const ePanel panel = GetPanelOf(target);
        return panel == eNone || !mIsOpen[panel];
    };
    layer->mFunc = [this] { CloseAll(); };
}

GinBtnsListenerBase::ePanel GinBtnsListenerBase::GetPanelOf(const Node* touched) const {
    for (; touched; touched = touched->GetParent()) {
        if (touched == mNodes.BtnDown_tr.Get()) return eMenu;
        if (touched == mNodes.TableBtn_tr.Get()) return eTableInfo;
        if (touched == mNodes.Ol_rewards_tr.Get()) return eRewards;
    }
    return eNone;
}

void GinBtnsListenerBase::Toggle(ePanel panel) {
    CloseAll(panel);
    const bool open = mIsOpen[panel] = !mIsOpen[panel];
    if (auto* layer = TransePress::Get(mView->mNodes.TopEv_tr.Get()); layer && open) layer->Catch(true);
    Show(panel, open);
}

bool GinBtnsListenerBase::ClosePanel() {
    if (std::ranges::count(mIsOpen, true) == 0) return false;
    if (auto* layer = TransePress::Get(mView->mNodes.TopEv_tr.Get())) layer->Catch(false);
    CloseAll();
    return true;
}

void GinBtnsListenerBase::CloseAll(ePanel except) {
    for (ePanel panel : {eMenu, eTableInfo, eRewards}) {
        if (panel != except) mIsOpen[panel] = false;
        Show(panel, false);
    }
}

void GinBtnsListenerBase::Show(ePanel panel, bool show) {
    auto& n = mView->mNodes;
    switch (panel) {
        case eMenu:
            if (n.Down_tr) n.Down_tr->SetActive(show);
            return;
        case eTableInfo:
            if (n.TableInfo_tr) Slide(n.TableInfo_tr.Get(), show);
            if (show) OnTableInfoOpens();
            return;
        case eRewards:
            RefOlRewardsState();
            if (mNodes.Ol_rewards_win_tr) mNodes.Ol_rewards_win_tr->SetActive(show);
            RoomHooks::Get().onlineRewards.show(mView->GetNode(), show);
            return;
        case eNone:
            return;
    }
}

/// Hidden until somebody gives these rewards, and when all are taken.
void GinBtnsListenerBase::RefOlRewardsState() {
    const auto& rewards = RoomHooks::Get().onlineRewards;
    if (mNodes.Ol_rewards_schedule_txt) {
        mNodes.Ol_rewards_schedule_txt->SetMarkup(true);
        mNodes.Ol_rewards_schedule_txt->SetText(rewards.getSchedule());
    }
    if (mNodes.Ol_rewards_tr) mNodes.Ol_rewards_tr->SetActive(rewards.IsOpen());
}

// --- Stock and pile

/// A joker on the pile is not for taking: the player gets a card of the stock.
void GinBtnsListenerBase::PickFromPile() {
    auto* game = IGameData::Get();
    const auto* turn = game ? game->GetTurnData() : nullptr;
    const bool isJoker = turn && IGameData::MakeCard(turn->upcard()).IsJoker();
    Pick(isJoker ? pickCardType::mPile : pickCardType::mDiscardPile, pickCardType::mDiscardPile, mPileClick);
}

void GinBtnsListenerBase::PickFromStock() {
    Pick(pickCardType::mPile, pickCardType::mPile, mStockClick);
}

void GinBtnsListenerBase::Pick(int pickType, int clicked, double& last) {
    const double now = Engine::Get().GetRealTime();
    auto* game = IGameData::Get();
    const auto* turn = game ? game->GetTurnData() : nullptr;
    if (!turn) return;
    if (now - std::exchange(last, now) <= kPickGap) return;
    game->SetCachePickCard(pickType, pickType == pickCardType::mPile ? turn->pilecard() : turn->upcard());
    Tell(eMsg::ePickCardClick, clicked);
}

}  // namespace cr
