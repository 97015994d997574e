/*
 * Lets a player give up the round, and shows who has declared. DropBtnModel listens to the bus and
 * decides when the button is there; a click either sends the drop or opens a question, which sends
 * it when confirmed. The state comes from the server's drop data, so the button changes when a
 * message arrives and not on the click. The question is kept in mQuestion so that a later turn can
 * close it. PoolDropDeclareShow handles declarations and leaves what is laid on the table to
 * OnDeclared.
 */
#include "rummy/rummy13/drop.h"

#include "contracts/game_table.pb.h"
#include "core/localization.h"
#include "core/message_box.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "table/tutorial.h"

namespace cr {
namespace {

constexpr const char* kDontAsk = "DonTipsDrop";
constexpr float kPlainWidth = 117, kToggleWidth = 148;

struct AskNodes {
    Node *ground, *no, *close, *yes, *toggle, *mark;
    Text* words;
};
const ViewNodes<AskNodes> kAskNodes("dropTipsWindow_view", {{"bgmask_tr", &AskNodes::ground},
                                                            {"ViewNode_tr/btnCancel_tr", &AskNodes::no},
                                                            {"ViewNode_tr/btnClose_tr", &AskNodes::close},
                                                            {"ViewNode_tr/btnSure_tr", &AskNodes::yes},
                                                            {"ViewNode_tr/toggle_img", &AskNodes::toggle},
                                                            {"ViewNode_tr/toggleicon_img", &AskNodes::mark},
                                                            {"ViewNode_tr/contentNode/content_txt", &AskNodes::words}});

bool IsGame(PlayMethodType type) {
    return GameChoice::Get().mCurChooseGameType == type;
}

int GetDropState() {
    const auto drop = Gin13Rummy::Instance()->mDropData();
    // Before the server has sent drop data, nothing is set.
    return drop ? drop->dropstate() : DropButton::eNormal;
}

/// Also from a dialog that has outlived its table.
void Drop() {
    // The dialog's button holds this function directly, so both the game and the own player are
    // checked again at the moment of sending.
    if (!Gin13Rummy::mIsInGame()) return;
    const auto self = Gin13Rummy::Instance()->mSelfPlayer();
    if (!self) return;
    gin::game::DropCurRound drop;
    drop.set_id(self->GetRoleId());
    Gin13Rummy::Instance()->SendNetMsg(eMsgId::CMD_C2S_GAME_DROP_CUR_ROUND, drop);
}

}  // namespace

// --- The button

const ViewNodes<DropButton::Nodes> DropButton::kNodes("game_view", "firstView_tr/OutBtns_tr/Drop_tr",
                                                      {{"toggleGreen", &Nodes::set},
                                                       {"toggleGray", &Nodes::unset},
                                                       {"back", &Nodes::ground},
                                                       {"drop_txt", &Nodes::price},
                                                       {"drop_txt/coin", &Nodes::coin}});

void DropButton::OnCreate() {
    mNodes = kNodes.Find(GetNode());
    if (!mNodes.price || !IsGame(PlayMethodType::Play_Pool)) return;
    // Points: no coin before them.
    Node* amount = mNodes.price->GetNode();
    ShowNode(mNodes.coin, false);
    // The price moves 14 to the left, into the room the coin leaves.
    amount->SetAnchoredPosition(amount->GetAnchoredPosition() - Vec2(14, 0));
}

void DropButton::FreshInfo(int state, bool showToggle) {
    auto* game = Gin13Rummy::Instance();
    // Until the round's data has come there is no price to work out, and the old text stays.
    if (game->mBeginInfo() && mNodes.price) {
        const int points = game->GetDropLostPoint();
        // A pool counts the points themselves, the other games their worth in gold or chips.
        mNodes.price->SetText(Amount(IsGame(PlayMethodType::Play_Pool) ? points : game->GetGoldFromPoint(points)));
    }
    SetBtnState(state == eDropped ? eDisable : ButtonWarp::eNormal);
    // The toggle shows one of two marks: eWillDrop with showToggle gives the green one and width
    // 148; without showToggle both shrink to 0 and the width is 117. Scale is used so that the
    // nodes stay active.
    const bool isToggle = showToggle && state != eDropped;
    if (mNodes.set) mNodes.set->SetLocalScale(isToggle && state == eWillDrop ? 1.f : 0.f);
    if (mNodes.unset) mNodes.unset->SetLocalScale(isToggle && state == eNormal ? 1.f : 0.f);
    if (mNodes.ground) mNodes.ground->SetSize({isToggle ? kToggleWidth : kPlainWidth, mNodes.ground->GetSize().y});
}

void DropButton::SetBtnState(eBtnState state) {
    // A lesson hides the button in any state, so callers need not ask for it.
    GetNode()->SetActive(state != eDisable && !Tutorial::IsInTutorial());
}

// --- When it is there

DropBtnModel::DropBtnModel()
    : BusModel({eMsg::eGameViewCreate, eMsg::eThrowCardEffect, eMsg::eGameDeclarCallBack, eMsg::eDrop, eMsg::ePickCard,
                eMsg::eFreshTurn, eMsg::eDeclaringTime}) {}

void DropBtnModel::OnInit(game_view& view) {
    if (!view.mNodes.Drop_tr) return;
    mDropBtn_ = view.mNodes.Drop_tr->Add<DropButton>();
    mDropBtn_->SetClickFunc({this, &DropBtnModel::DropBtnClick});
    // eDropped is used as the hidden state until a message says otherwise.
    mDropBtn_->FreshInfo(DropButton::eDropped, false);
}

void DropBtnModel::OnMsg(eMsg id, const Extra&) {
    auto* game = Gin13Rummy::Instance();
    // A watcher has no round to drop, and the parts below need the own player.
    if (!mDropBtn_ || !game->mSelfPlayer() || game->isWatcher()) return;
    // The question goes with the turn in which it was asked, or with the drop itself.
    const bool isSameTurn = id == eMsg::eFreshTurn && !std::exchange(mWasMyTurn, game->mIsMyTurn());
    if (!isSameTurn && id != eMsg::eDrop) CloseQuestion();
    switch (id) {
        case eMsg::ePickCard:
        case eMsg::eDrop:
        case eMsg::eFreshTurn:
            return FreshDropState();
        case eMsg::eGameDeclarCallBack:
        case eMsg::eGameViewCreate:
            return mDropBtn_->FreshInfo(DropButton::eDropped, false);
        default:
            // A thrown card or the declaring time hides the button and keeps its price and toggle
            // for the next refresh.
            return mDropBtn_->SetBtnState(ButtonWarp::eDisable);
    }
}

void DropBtnModel::FreshDropState() {
    auto* game = Gin13Rummy::Instance();
    // The toggle is for a drop set ahead or before picking; once a card is picked in the own turn
    // the button is plain.
    mDropBtn_->FreshInfo(GetDropState(), game->isTurnPickCard() || !game->mIsMyTurn());
    if (!game->isDroped()) return;
    mView->HideHandCard(game->isRebuild());
    for (auto* button : {&mView->mNodes.Sort_tr, &mView->mNodes.Group_tr})
        ShowNode(*button, false);  // no hand to arrange
}

void DropBtnModel::DropBtnClick() {
    // With a drop already set the same message is sent again without a question; otherwise SetDrop
    // asks first, in the way of the kind of table.
    GetDropState() == DropButton::eWillDrop ? Drop() : SetDrop();
}

void DropBtnModel::CloseQuestion() {
    // Name and instance are both given, so a newer window of the same name is not meant.
    if (mQuestion) UIManager::Instance()->CloseView(mQuestion->GetNode()->GetName(), mQuestion.Get());
}

void DropBtnModel::SetDrop() {
    // The player ticked not to be asked again; the pool's override does not look at this and asks
    // anyway.
    if (Engine::Get().GetStore().Has(kDontAsk)) return Drop();
    mQuestion = UIManager::Instance()->OpenView("dropTipsWindow_view");
}

void PoolDropBtnModel::SetDrop() {
    constexpr int kOut = 101;  // whoever has so many has paid for nothing
    const std::string drop = Localization::GetStr("GV_1");
    const int points = Gin13Rummy::Instance()->GetDropLostPoint();
    std::string words = Localization::Format("DROP_tips_2", points);
    const int total = points + PoolPointData::Get()->GetPoint(RoleInfo::Instance()->mSelfId());
    // The total includes this drop: 60 points and 25 more make 85, no warning; 76 and 25 make 101,
    // and the second line is added.
    if (total >= kOut) words += "\n" + Localization::Format("TIPS_POOL_LOST", total);
    mQuestion = UIManager::Instance()->OpenMessageBox(
        drop, words, Drop, drop, [] {}, Localization::GetStr("GV_PLAY_ON"));
    if (auto* box = dynamic_cast<comPopWindow_view*>(mQuestion.Get())) box->WarnOfSure();
}

// --- The question

void dropTipsWindow_view::OnCreate() {
    PopPage::OnCreate();
    const AskNodes n = kAskNodes.Find(GetNode());
    CloseBy({n.ground, n.no, n.close});
    EventListener::get(n.yes)->onClick = {this, &dropTipsWindow_view::OnClickSure};
    EventListener::get(n.toggle)->onClick = {this, &dropTipsWindow_view::OnClickSetSel};
}

void dropTipsWindow_view::OnShow(const Args&) {
    PopPage::OnShow({});
    auto* game = Gin13Rummy::Instance();
    // The price is worked out when the window shows, so it fits the state of the round at that
    // time.
    ShowText(kAskNodes.Find(GetNode()).words,
             Localization::Format(IsGame(PlayMethodType::Play_13PRIX) ? "PRIX_TIPS_15" : "DROP_tips_1",
                                  Amount(game->GetGoldFromPoint(game->GetDropLostPoint()))));
}

void dropTipsWindow_view::OnClickSure() {
    Drop();
    // The tick is stored on a yes alone; closing the window in another way forgets it.
    if (isSetSel) Engine::Get().GetStore().SetText(kDontAsk, "1");
    Close();
}

void dropTipsWindow_view::OnClickSetSel() {
    isSetSel = !isSetSel;
    ShowNode(kAskNodes.Find(GetNode()).mark, isSetSel);
}

// --- Who has declared

PoolDropDeclareShow::PoolDropDeclareShow(std::vector<eMsg> ms) : BusModel(std::move(ms)) {}

void PoolDropDeclareShow::OnMsg(eMsg id, const Extra& extra) {
    // One declaration names its player. Any other message that gets here means the round is being
    // settled, so open windows go and the whole table is gone through.
    if (id == eMsg::eRivalDeclared) return ShowDeclared(Read<eMsg::eRivalDeclared>(extra));
    mView->DisableTopUIs();
    for (auto& player : Gin13Rummy::Instance()->mWarpPlayers()) ShowDeclared(player->GetRoleId());
}

void PoolDropDeclareShow::ShowDeclared(std::string_view roleId) {
    const auto player = Gin13Rummy::Instance()->GetPlayerById(roleId);
    // The winner has nothing to lay down, and players who dropped or are still playing are passed
    // over, which is why the loop above can hand in everyone.
    if (!player || player->mWinState == ePlayerWinState::eWin ||
        player->mActionState() != ePlayerActionState::eDeclared)
        return;
    // The own hand goes before the head is looked up, so it is hidden even if that fails.
    if (RoleInfo::Instance()->isSelfId(roleId)) {
        mView->HideHandCard(false);
        if (mView->mNodes.selfDeclare_tr) mView->mNodes.selfDeclare_tr->SetActive(false);
    }
    auto* head = mView->mGameHead()->GetHeadInfoById(roleId);
    if (!head) return LogError("did't have this head info!!");
    head->DisableTime();
    // Reached with a head found and its clock stopped; the points game lays the chip here.
    OnDeclared(*player, *head);
}

}  // namespace cr
