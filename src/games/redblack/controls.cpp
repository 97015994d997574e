/*
 * Turns the player's clicks into choices, bets and the wish to leave, and keeps chips, rate bar
 * and choice frame in step with the round's data. HandleMsgSub is the way in: once the view is
 * made it wires the clicks, and later messages redraw what they touch. A click on a chip changes
 * mData and tells eFreshUI with 1, which comes back here and leads to ShowChoice. A click on an
 * area is judged by mData.Bet; a bet that is taken goes to the bus and then to the server.
 */
#include "games/redblack/controls.h"

#include "contracts/common.pb.h"
#include "contracts/game_redblack.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "games/redblack/red_black_view.h"
#include "games/redblack/seats.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "table/table_web.h"
#include "table/way_out.h"

namespace cr {
namespace {

const Color kChosen{1, .886f, .356f, 1}, kPlain = Color::White(), kTooDear{1, .42f, .36f, 1};
void OpenList() {
    TableWeb::Send(eMsgId::CMD_C2S_GAME_BLACKRED_REQPLAYERLIST, gin::common::EmptyMessage());
    UIManager::Instance()->OpenView("rb_list_view");
}

void OpenTrend() {
    UIManager::Instance()->OpenView("trend_view");
}

/// Bets are open for seconds.
void Refuse(const std::string& words) {
    constexpr float kSeconds = 2;
    TipsMessage::Answer(words, kSeconds);
}

}  // namespace

std::span<const eMsg> RedBlackFightBtnListenerSystem::Hears() const {
    // The span points into the array, so it has to be static to outlive the call.
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eRBBeginAniDown, eMsg::eFreshUI,
                                    eMsg::eFreshPlayer,    eMsg::eRBFreshGolds,   eMsg::eRBShowWinGolds};
    return kBus;
}

bool RedBlackFightBtnListenerSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    // Before the view check, so that the flag is right even while there is no view. A round that
    // is already closed does not open again.
    if (id == eMsg::eRBBeginAniDown) mData.mIsBetting = !mData.mIsClosed;
    if (!mData.mView) return false;
    if (id == eMsg::eGameViewCreate) RegistBtnClick();
    // Any number but 0 means that the choice has changed; 0, or a message without a number,
    // redraws the rates and the chip amounts.
    if (id == eMsg::eFreshUI) Read<eMsg::eFreshUI>(extra).value_or(0) ? ShowChoice() : ShowInitData();
    ShowAffordable();
    return false;
}

void RedBlackFightBtnListenerSystem::RegistBtnClick() {
    auto& view = *mData.mView;
    for (int i = 0; i < static_cast<int>(view.mChips.size()); ++i) {
        Node* chip = view.mChips[static_cast<size_t>(i)].Get();
        ButtonWarp::Get(chip, kClick)->SetClickFunc(WhileHere([this, i] { ChipNumberOnClick(i); }));
        // A quick finger slides: no click, and the next bet would be another one than was meant.
        EventListener::get(chip)->onDragBegin = WhileHere([this, i] { ChipNumberOnClick(i); });
    }
    for (int i = 0; i < static_cast<int>(view.mAreas.size()); ++i) {
        const Ref<Node>& area = view.mAreas[static_cast<size_t>(i)];
        EventListener::get(area.Get())->onClick = WhileHere([this, i] { AreaOnClick(i); });
    }
    ButtonWarp::Get(view.mNodes.BtnClose_tr.Get(), kClick)
        ->SetClickFunc({this, &RedBlackFightBtnListenerSystem::GameCloseOnClick});
    ButtonWarp::Get(view.mHeades[RedBlackFightData::kOthers].Get(), kClick)->SetClickFunc(OpenList);
    ButtonWarp::Get(view.mNodes.trend_tr.Get(), kClick)->SetClickFunc(OpenTrend);
}

/// Also before bets are open: it is seen, and the first bet goes by it.
void RedBlackFightBtnListenerSystem::ChipNumberOnClick(int chip) {
    mData.SetCurrentSelectChip(chip, true);
    Tell(eMsg::eFreshUI, 1);
}

void RedBlackFightBtnListenerSystem::AreaOnClick(int area) {
    using Data = RedBlackFightData;
    // Only eTaken goes on past the switch. A closed table refuses without a word; the other
    // refusals tell the player why.
    switch (mData.Bet(area)) {
        case Data::eClosed:
            return;
        case Data::eAtLimit:
            return Refuse(Localization::Format("TIPS_BET_REDANDBLUE_3",
                                               NumberShow::GetShowNumber(mData.GetLimit(), false, false)));
        case Data::eTooPoor:
            return Refuse(Localization::GetStr("GV_35"));
        case Data::eOtherColor:
            return Refuse(Localization::GetStr("TIPS_BET_REDANDBLUE_1"));
        case Data::eTaken:
            break;
    }
    const int chip = mData.mCurrentSelChip;
    Tell(eMsg::eRBShowGolds, RBThrow{Data::kSelf, area, chip});
    gin::game::onceRaise bet;
    // Plain casts: the order of mAreas and mChips in the view has to be that of RaiseType and
    // BetIndex in the contract.
    bet.set_type(static_cast<gin::game::onceRaise::RaiseType>(area));
    bet.set_index(static_cast<gin::game::onceRaise::BetIndex>(chip));
    TableWeb::Send(eMsgId::CMD_C2S_GAME_BLACKRED_BET, bet);
}

// With no bet on the table the player leaves at once, and OpenBroke is queued among the lobby's
// actions first. With a bet, the menu closes and a question comes before the leave.
void RedBlackFightBtnListenerSystem::GameCloseOnClick() {
    if (!mData.HasBet()) {
        GameLobby::Instance()->onOpenAction.push_back([] { Rewards::Get().OpenBroke(); });
        return TableWeb::Leave(true);
    }
    mData.mView->CloseMenu();
    WayOut::AskFor(Localization::GetStr("RB_LEAVE"), [] {
        // The question can stay open for a while, and the player may be out of the game by the
        // time it is answered.
        if (NetMgr::Instance()->isInGame()) TableWeb::Leave(true);
    });
}

// --- What they show

void RedBlackFightBtnListenerSystem::ShowInitData() {
    constexpr float kWidth = 759;
    auto& view = *mData.mView;
    // Blue's share of the full width; red gets the rest. At 30 percent blue is 227.7 wide and red
    // 531.3, and the texts say 30% and 70%.
    const float blue = static_cast<float>(mData.mBlueWinRate) * kWidth * .01f;
    auto set = [](const Ref<Image>& bar, float width) {
        bar->GetNode()->SetSize({width, bar->GetNode()->GetSize().y});
    };
    set(view.mNodes.bluePro_img, blue);
    set(view.mNodes.redPro_img, kWidth - blue);
    view.mNodes.blueRate_txt->SetText(fmt::format("{}%", mData.mBlueWinRate));
    view.mNodes.redRate_txt->SetText(fmt::format("{}%", 100 - mData.mBlueWinRate));
    for (size_t i = 0; i < view.mChipText.size(); ++i) view.mChipText[i]->SetText(Amount(mData.mChipNums[i]));
}

// A negative choice means none: the frame shrinks to nothing and its turning stops. Otherwise it
// takes only the x of the chosen chip and keeps its own height.
void RedBlackFightBtnListenerSystem::ShowChoice() {
    constexpr float kTurn = 3;
    auto& view = *mData.mView;
    Node* frame = view.mNodes.choose_tr.Get();
    const int chosen = mData.mCurrentSelChip;
    for (int i = 0; i < static_cast<int>(view.mChipSels.size()); ++i)
        view.mChipSels[static_cast<size_t>(i)]->SetLocalScale(i == chosen ? 1 : 0);
    frame->SetLocalScale(chosen < 0 ? 0 : 1);
    if (chosen < 0) return KillTweens(frame);
    const Vec3 at = view.mChipSels[static_cast<size_t>(chosen)]->GetLocalPosition();
    frame->SetLocalPosition({at.x, frame->GetLocalPosition().y, 0});
    // A frame that turns already has just moved; a second tween would fight over its angle.
    if (mTurn.IsAlive()) return;
    // Linear, so that the step from 360 back to 0 is not seen: 120 degrees a second, without end.
    mTurn = NumberTo(0, 360, kTurn,
                     [n = Ref<Node>(frame)](int64_t angle) {
                         if (n) n->SetLocalEuler({0, 0, static_cast<float>(angle)});
                     })
                .SetEase(eEase::eLinear)
                .SetLoops(-1)
                .SetOwner(frame);
}

/// Red: more than the player has. The chosen one is golden.
void RedBlackFightBtnListenerSystem::ShowAffordable() {
    const RBHeadData* self = mData.GetHeadData(RedBlackFightData::kSelf);
    if (!self || !mData.mView) return;
    for (size_t i = 0; i < mData.mChipNums.size(); ++i) {
        const bool isChosen = static_cast<int>(i) == mData.mCurrentSelChip;
        // Too dear wins over chosen. With 4,000 gold a chosen 5,000 is red and a chosen 3,000
        // golden; a chip worth exactly 4,000 is not too dear.
        mData.mView->mChipText[i]->SetColor(mData.mChipNums[i] > self->mGold() ? kTooDear
                                            : isChosen                         ? kChosen
                                                                               : kPlain);
    }
}

}  // namespace cr
