/*
 * Binds the buttons that the rummy tables share and carries out their clicks. OnInit finds the
 * nodes, binds them, and then sets the rewards and the texts. The menu, the table info and the
 * rewards are panels: a click toggles them in mPanels, which calls the matching Show method back.
 * Clicks on the stock and on the pile both end in Pick, which stores the wanted card in the game
 * and then tells of the click.
 */
#include "rummy/table/table_buttons.h"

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
#include "lobby/view_parts.h"

namespace cr {
namespace {

// In seconds, and counted separately for the pile and for the stock.
constexpr double kPickGap = .4;

using ButtonNodes = GinBtnsListenerBase::Nodes;
// The paths must match the node names in the view's tree. Bind and BindSwitch pass over a node
// that is empty.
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
    // The view opens from the callback, so the hook decides when, and whether, that happens.
    RoomHooks::Get().people.OpenChat([] {
        UIManager::Instance()->OpenView("globalChat_view", {false});
        LogInfo("world chat");
    });
}

void BuyGoldBtnClick() {
    LogClick(GeneralDataPoint::Store_Inner);
    RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::eGold);
}

// Getter and setter come as member pointers, so that sound and vibration share this code. The
// settings are fetched anew at each call and not kept.
void BindSwitch(const Ref<Node>& n, bool (SystemSetting::*get)() const, void (SystemSetting::*set)(bool),
                GeneralDataPoint what, int sound) {
    if (!n) return;
    n->GetOrAdd<SwitchBtn>()->Init([get] { return (SystemSetting::Instance()->*get)(); },
                                   [set](bool on) { (SystemSetting::Instance()->*set)(on); }, static_cast<int>(what),
                                   sound);
}

/// The discards come from behind the edge of their frame, and go back there.
void Slide(Node* info, bool show) {
    // Without this, hiding a frame that is already off would switch it on below and show it
    // sliding away.
    if (!show && !info->IsSelfActive()) return;
    info->SetActive(true);
    const Vec2 place{show ? 0.f : 424.f, info->GetAnchoredPosition().y};
    SingleAnimation::Get(info)->ShowAni(
        Sequence().Append(MoveAnchoredTo(info, place, .3f).SetEase(eEase::eOutCubic)).Call([info, show] {
            // Runs when the slide is over, so a frame that goes away stays visible for its whole
            // .3 seconds and is switched off only then.
            info->SetActive(show);
        }));
}

}  // namespace

void GinBtnsListenerBase::OnInit(game_view& view) {
    // Has to come first, since the calls below work on the nodes found here.
    kButtonNodes.Find(view.GetNode(), mNodes);
    RegistBtnEvent();
    RefOlRewardsState();
    SetBtnText();
}

void GinBtnsListenerBase::Bind(const Ref<Node>& button, PointerCall click, int sound) {
    if (button) ButtonWarp::Get(button.Get(), sound)->SetClickFunc(std::move(click));
}

// An override that adds a game's buttons must call this one as well, or the shared buttons stay
// unbound.
void GinBtnsListenerBase::RegistBtnEvent() {
    auto& n = mView->mNodes;
    BindSwitch(mNodes.switchSound_tr, &SystemSetting::Sound, &SystemSetting::SetSound, GeneralDataPoint::Sounds, -1);
    BindSwitch(mNodes.switchVib_tr, &SystemSetting::Vibration, &SystemSetting::SetVibration,
               GeneralDataPoint::Vibration, 2);
    Bind(n.emojiBtn_tr, EmojiBtnClick);
    Bind(n.chatBtn_tr, ChatBtnClick);
    Bind(mNodes.btnBack_tr, {this, &GinBtnsListenerBase::Exit2LobbyClick});
    BindPanels();
    // The pile and the stock take their clicks straight from EventListener and not through Bind,
    // so no click sound is given for them.
    if (mNodes.throwTouch_tr)
        EventListener::get(mNodes.throwTouch_tr.Get())->onClick = {this, &GinBtnsListenerBase::PickFromPile};
    if (n.pileCard_tr) EventListener::get(n.pileCard_tr.Get())->onClick = {this, &GinBtnsListenerBase::PickFromStock};
}

void GinBtnsListenerBase::Exit2LobbyClick() {
    // Closed first, so that no panel is left open if the player stays at the table after all.
    ClosePanel();
    LogClick(GeneralDataPoint::Exit);
    Tell(eMsg::eClickExitGame);
}

// --- The panels

void GinBtnsListenerBase::BindPanels() {
    auto& n = mView->mNodes;
    mPanels = WarpTransePress::GetTranse(n.TopEv_tr.Get());
    // Ties a panel to its button. The click only toggles; mPanels then calls the Show method. A
    // missing button is passed over, and the other panels still work.
    auto add = [this](const Ref<Node>& button, void (GinBtnsListenerBase::*show)(bool)) {
        if (!mPanels || !button) return;
        mPanels->RegistHideShow(button.Get(), {this, show});
        Bind(button, [this, button] {
            if (mPanels) mPanels->Toggle(button.Get());
        });
    };
    add(mNodes.BtnDown_tr, &GinBtnsListenerBase::ShowMenu);
    add(mNodes.TableBtn_tr, &GinBtnsListenerBase::ShowTableInfo);
    add(mNodes.Ol_rewards_tr, &GinBtnsListenerBase::ShowRewards);
    // Switched off without a slide. Slide reads this state later to know that the frame is closed.
    if (n.TableInfo_tr) n.TableInfo_tr->SetActive(false);
    Bind(mNodes.BtnStore_tr, [this] {
        ClosePanel();
        BuyGoldBtnClick();
    });
    if (mNodes.Ol_rewards_win_tr) RoomHooks::Get().onlineRewards.add(mView->GetNode());
    for (auto& panel : {n.Down_tr, mNodes.Ol_rewards_win_tr}) BackKey::Set(panel.Get(), [this] { ClosePanel(); });
}

bool GinBtnsListenerBase::ClosePanel() {
    if (!mPanels || !mPanels->IsAnyOpen()) return false;
    mPanels->HideAll();
    return true;
}

bool GinBtnsListenerBase::IsTableInfoOpen() const {
    return mPanels && mPanels->IsOpen(mNodes.TableBtn_tr.Get());
}

void GinBtnsListenerBase::ShowMenu(bool show) {
    ShowNode(mView->mNodes.Down_tr, show);
}

void GinBtnsListenerBase::ShowTableInfo(bool show) {
    if (Node* info = mView->mNodes.TableInfo_tr.Get()) Slide(info, show);
    if (show) OnTableInfoOpens();
}

void GinBtnsListenerBase::ShowRewards(bool show) {
    // Refreshed on closing as well as on opening, since rewards taken in the window change the
    // schedule and may hide the button.
    RefOlRewardsState();
    ShowNode(mNodes.Ol_rewards_win_tr, show);
    RoomHooks::Get().onlineRewards.show(mView->GetNode(), show);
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
    // In pickCardType, mPile stands for the stock and mDiscardPile for the open pile. With a joker
    // on top, the card cached is the stock's, while the views still hear of a click on the open
    // pile.
    auto* game = IGameData::Get();
    const auto* turn = game ? game->GetTurnData() : nullptr;
    const bool isJoker = turn && IGameData::MakeCard(turn->upcard()).IsJoker();
    Pick(isJoker ? pickCardType::mPile : pickCardType::mDiscardPile, pickCardType::mDiscardPile, mPileClick);
}

void GinBtnsListenerBase::PickFromStock() {
    Pick(pickCardType::mPile, pickCardType::mPile, mStockClick);
}

// pickType selects the card to cache, clicked is what the views are told, and last is the time of
// the latest click on that place.
void GinBtnsListenerBase::Pick(int pickType, int clicked, double& last) {
    const double now = Engine::Get().GetRealTime();
    auto* game = IGameData::Get();
    const auto* turn = game ? game->GetTurnData() : nullptr;
    // Stands before the time check, so a click without turn data doesn't start the gap.
    if (!turn) return;
    // The time is stored even for a click that is turned down. Of clicks at 10.0, 10.3 and 10.6
    // seconds only the first counts, as each later one follows its predecessor by .3.
    if (now - std::exchange(last, now) <= kPickGap) return;
    // Cached before the Tell, so that whoever handles the click finds the card in the game.
    game->SetCachePickCard(pickType, pickType == pickCardType::mPile ? turn->pilecard() : turn->upcard());
    Tell(eMsg::ePickCardClick, clicked);
}

}  // namespace cr
