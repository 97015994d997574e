/*
 * Builds the result of a round as a list of rows, one for each settled player, and offers what
 * comes next. RoundList does the common work: OnShow hands the data to SetPara, which sorts the
 * players and calls ShowNext, and OnUpdate then makes and fills the rows frame by frame until
 * BindButtons ends the building. jiesuan_view fills in the hooks for points and pool tables: a
 * countdown to the next round, the way out, and closing itself when the player is awaited. The
 * rows point into the result kept in mControlData_, so both must be replaced together.
 */
#include "rummy/rummy13/results/jiesuan_view.h"

#include <algorithm>
#include <cmath>

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/msg_id.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "engine/when_resized.h"
#include "engine/widgets.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/horse_lamp.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rummy/rummy13/results/player_item.h"
#include "rummy/rummy13/results/pool_result.h"
#include "table/gold_offer.h"
#include "table/presence.h"
#include "table/rank_rise.h"
#include "table/share_link.h"
#include "table/tutorial.h"
#include "table/way_out.h"

namespace cr {
namespace {

/// The winner first, the own row next, who left last.
int GetWeight(const gin::game::PlayerSettle& settle) {
    // The own winning row gets 96, another winner 64, the own losing row 32, other losers 0 and a
    // loser who left -10. A winner who left still has 54 and stays above the own losing row.
    return (settle.winstate() == 0 ? 64 : 0) + (RoleInfo::Instance()->mSelfId() == settle.id() ? 32 : 0) -
           (settle.actionstate() == static_cast<int>(ePlayerActionState::eLeaveTable) ? 10 : 0);
}

}  // namespace

const ViewNodes<RoundList::Nodes> RoundList::kNodes("jiesuan_view",
                                                    {{"winback_tr", &Nodes::wonGround},
                                                     {"lostback_tr", &Nodes::lostGround},
                                                     {"winout_tr", &Nodes::wonTitle},
                                                     {"lostout_tr", &Nodes::lostTitle},
                                                     {"title1_tr", &Nodes::title},
                                                     {"title1_tr/nowRound_tr", &Nodes::nextRound},
                                                     {"title1_tr/gold_tr", &Nodes::gold},
                                                     {"title1_tr/secondInfo_tr/time_txt", &Nodes::seconds},
                                                     {"title2_txt", &Nodes::before},
                                                     {"Scroll View/Viewport/scrollContent_tr", &Nodes::list},
                                                     {"Item_tr", &Nodes::row},
                                                     {"parent/share_tr", &Nodes::share},
                                                     {"parent/levelParent_tr", &Nodes::leave},
                                                     {"parent/levelParent_tr/levelBtn_tr", &Nodes::leaveButton},
                                                     {"parent/levelParent_tr/levelBtn_tr/label_txt",
                                                      &Nodes::leaveWord}});
// Reads kNodes while it is being initialised, so it must stay below it: statics of one file are
// set up in the order of their definitions.
const ViewPaths RoundList::kInPrix("prefab/ui/jiesuan_prix_view", kNodes.GetPaths());

void RoundList::OnCreate() {
    UIBase::OnCreate();
    mNodes = kNodes.Find(GetNode());
    HorseLampTips::WaitWhileShown(GetNode());
    ShareLink::Bind(mNodes.share.Get());
    // AskToLeave is virtual, so the key runs the derived view's version. It works from the start,
    // while the buttons wait for BindButtons.
    BackKey::Set(GetNode(), {this, &RoundList::AskToLeave});
    GetNode()->Add<WhenResized>(Action(this, &RoundList::Fit));
}

void RoundList::OnShow(const Args& args) {
    UIBase::OnShow(args);
    // Without data nothing is built, and OnUpdate stays idle because mIsBuilding is set in
    // SetPara.
    const auto* data = args.As<JieSuanData>(0);
    if (!data) return;
    SetPara(*data);
    if (data->mShowTitle) ShowRankRise();
}

void RoundList::SetPara(const JieSuanData& data) {
    // This may release the previous result, to which the old entries of mPlayers_ still point.
    // Read none of their mData until the list is cleared below.
    mControlData_ = data;
    // An empty result stands in for a missing one, so that later steps can read settles() and
    // wildjocker() without asking. The list then simply has no rows.
    if (!mControlData_.mOverData) mControlData_.mOverData = std::make_shared<gin::game::Over>();
    const auto& settles = mControlData_.mOverData->settles();

    const auto own = std::ranges::find_if(settles, [](auto& s) { return RoleInfo::Instance()->isSelfId(s.id()); });
    const bool isWatcher = Gin13Rummy::mIsInGame() && Gin13Rummy::Instance()->isWatcher();
    const bool hasPlayed = own != settles.end() && !isWatcher;  // an earlier round was perhaps only watched
    const bool isWon = own != settles.end() && own->winstate() == 0;
    // The grounds are opposites: who has no row of his own sees the lost one. The titles can both
    // be hidden, as they are for a watcher.
    ShowNode(mNodes.wonGround, isWon);
    ShowNode(mNodes.lostGround, !isWon);
    ShowNode(mNodes.wonTitle, hasPlayed && isWon);
    ShowNode(mNodes.lostTitle, hasPlayed && !isWon);
    if (mNodes.title) mNodes.title->SetLocalScale(data.mShowTitle ? 1.f : 0.f);
    ShowText(mNodes.before, data.mShowTitle ? "" : Localization::GetStr("CAL_SCO_01"));

    // An entry has no item yet if new data comes before its row was made.
    for (auto& item : mPlayers_)
        if (item.mPlayerItem) item.mPlayerItem->GetNode()->Destroy();
    mPlayers_.clear();
    // The pointers stay valid as long as mControlData_ holds the result, so its settles must not
    // be changed meanwhile.
    for (auto& settle : settles) mPlayers_.push_back({&settle, {}});
    // Stable, so players of equal weight keep the order in which the result lists them.
    std::ranges::stable_sort(mPlayers_, std::greater(), [](auto& item) { return GetWeight(*item.mData); });
    mStep = 0;
    mIsBuilding = true;
    ShowNext();
}

// The step counts through two passes over the players. With three of them, steps 0 to 2 make the
// rows, 3 to 5 fill them, and step 6 ends the building and binds the buttons. With none, step 0
// does that at once.
void RoundList::OnUpdate() {
    if (!mIsBuilding) return;
    const size_t count = mPlayers_.size(), step = mStep++;
    // AddRow places its row by mRowStep and mFirstRow, so these must be known before the first
    // one.
    if (step == 0) Fit();
    if (step < count) return AddRow(mPlayers_[step]);
    if (step < 2 * count) {
        auto& item = mPlayers_[step - count];
        if (item.mPlayerItem) {
            // The row was made at scale 0 and is seen from the frame in which it gets its player.
            item.mPlayerItem->GetNode()->SetLocalScale(1);
            item.mPlayerItem->SetPlayerData(*item.mData, mControlData_.mNeedAni, mControlData_.mOverData->wildjocker(),
                                            static_cast<int>(GameChoice::Get().mCurChooseGameType));
            // SetPlayerData returns before it touches a winner's note, so the words turned on here
            // are those the row came with.
            if (item.mData->winstate() == 0 && mControlData_.mOverData->commistion() > 0)
                item.mPlayerItem->ShowHouseShare();
        }
        return;
    }
    mIsBuilding = false;
    BindButtons();
}

/// All rows are seen at once; a few lie further apart.
void RoundList::Fit() {
    // Take a room of 500 and rows of 100. Four rows would have 23.25 between them, which is cut to
    // 22: the step is 122, the content 495 high and the scale 1. Six rows get the least gap of 5,
    // so 637 is scaled by .785 to fit. Seven need 742 and stop at .77, which is still higher than
    // the room.
    constexpr float kEdge = 7, kMostApart = 22, kSmallest = .77f;
    Node *content = mNodes.list.Get(), *pattern = mNodes.row.Get();
    if (!content || !pattern) return;
    // At least one row is counted, so an empty list does not divide by zero.
    const float room = content->GetParent()->GetRect().h, height = pattern->GetSize().y,
                count = std::max(1.f, static_cast<float>(mPlayers_.size()));
    mRowStep = height + std::clamp((room - kEdge) / count - height, 5.f, kMostApart);
    mFirstRow = kEdge + height / 2;
    const float size = kEdge + mRowStep * count;
    content->SetSize({content->GetSize().x, size});
    content->SetLocalScale(std::clamp(room / size, kSmallest, 1.f));
    // Rows that are already there move along when the size changes. Those still to come take the
    // new values in AddRow.
    for (size_t i = 0; i < mPlayers_.size(); ++i)
        if (auto& row = mPlayers_[i].mPlayerItem)
            row->GetNode()->SetAnchoredPosition({0, -mFirstRow - mRowStep * static_cast<float>(i)});
}

void RoundList::AddRow(itemInfo& item) {
    Node *content = mNodes.list.Get(), *pattern = mNodes.row.Get();
    if (!content || !pattern) return;
    Node* row = pattern->Clone(content);
    row->SetLocalScale(0);  // a row without its player looks broken
    // OnUpdate has already raised mStep, so mStep - 1 is this row's index. The formula must match
    // the one in Fit.
    row->SetAnchoredPosition({0, -mFirstRow - mRowStep * static_cast<float>(mStep - 1)});
    row->SetActive(true);
    item.mPlayerItem = MakeItem(row);
}

// A button that the template lacks is passed over. The action is copied into the handler, so the
// caller need not keep it.
void RoundList::Click(const Ref<Node>& button, Action then) {
    if (button) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc([then](PointerEvent&, Node*) { then(); });
}

// The message goes out through the running game, so it is sent before QuitGame.
void RoundList::Leave() {
    if (!Gin13Rummy::mIsInGame()) return;
    Gin13Rummy::Instance()->SendNetMsg(eMsgId::CMD_C2S_GAME_QUIT, gin::game::Quit());
    Gin13Rummy::Instance()->QuitGame();
}

// --- Points and pool

void jiesuan_view::OpenView(const JieSuanData& data) {
    const bool isPool = GameChoice::Get().mCurChooseGameType == PlayMethodType::Play_Pool;
    // At a pool table this needs a running game, from which the number of players is read.
    if (isPool && Gin13Rummy::Instance()->GetPlayerCount() <= 1) return;
    // An answer about the last round comes too late when the next result is there already.
    if (mIns && mIns->GetPara().mShowTitle && !data.mShowTitle) return;
    CloseView();
    UIManager::Instance()->OpenView("jiesuan_view", {data});
}

void jiesuan_view::CloseView() {
    UIManager::Instance()->CloseView("jiesuan_view");
}

void jiesuan_view::OnCreate() {
    RoundList::OnCreate();
    mIns = this;
    const auto self = Gin13Rummy::mIsInGame() ? Gin13Rummy::Instance()->mSelfPlayer() : nullptr;
    if (self && self->mGamePlayer->info().trusteeship()) GetNode()->Add<Presence>();
    // Either message is just a prompt: HandleMsg ignores which one came and reads the state from
    // the game.
    for (eMsg id : {eMsg::eFreshTurn, eMsg::eDeclaringTime}) MsgMgr::Instance()->Regist(id, this);
}

bool jiesuan_view::HandleMsg(int, eMsg, const Extra&) {
    const auto* game = Gin13Rummy::mIsInGame() ? Gin13Rummy::Instance() : nullptr;
    const auto self = game ? game->mSelfPlayer() : nullptr;
    const bool isAwaited = self && (game->mIsMyTurn() || self->mActionState() == ePlayerActionState::eDeclaring);
    // Only a view opened with mCloseDestory gives way. The result of the round that has just ended
    // stays.
    if (isAwaited && GetPara().mCloseDestory) CloseView();
    return false;
}

PlayerItem* jiesuan_view::MakeItem(Node* row) {
    return row->Add<PlayerItem>();
}

void jiesuan_view::ShowNext() {
    const bool isPool = GameChoice::Get().mCurChooseGameType == PlayMethodType::Play_Pool;  // which is paid for
    const bool isPrivate = GameChoice::Get().ePrivateGameState != ePrivateGameState::NoPrivate;
    // Pool and private tables offer no button here, unless the view is a look back, where the same
    // button just closes it.
    ShowNode(mNodes.leave, (!isPool && !isPrivate) || GetPara().mCloseDestory);
    ShowText(mNodes.leaveWord, Localization::GetStr(GetPara().mCloseDestory ? "JS_BACK" : "ROOM_LEAVE"));
    Text* seconds = mNodes.seconds.Get();
    if (!seconds) return;
    auto* clock = SingleAnimation::Get(seconds->GetNode());
    // A countdown left from an earlier show must not run on, as its end would call EnterNewGame.
    if (!GetPara().mShowTitle) return clock->ClearAni();
    const auto* game = Gin13Rummy::mIsInGame() ? Gin13Rummy::Instance() : nullptr;
    const bool isPoolOver = game && game->mCurPoolCoreResultData && game->mCurPoolCoreResultData->big_settle();
    ShowText(mNodes.nextRound, Localization::GetStr(isPoolOver ? "JS_FINAL" : "JS_NEXT"));
    if (!isPool && mNodes.nextRound) GoldOffer::Show(mNodes.gold.Get(), mNodes.nextRound->GetNode());
    const auto begin = game ? game->mBeginInfo() : nullptr;
    // The server's waiting time, never below 0, or 10 if nothing is known about the next round.
    const float wait = begin ? static_cast<float>(std::max(0, begin->nextround())) : 10;
    // Rounded up, so 2.3 seconds left read as 3 and 0 appears only at the very end.
    auto show = [seconds](float left) { seconds->SetText(std::to_string(static_cast<int>(std::ceil(left)))); };
    show(wait);
    // The value falls evenly from wait to 0 in wait seconds, so the number shown is the time left.
    // With a wait of 8 it starts at 8 and EnterNewGame follows after 8 seconds.
    clock->ShowAni(
        ValueTo(wait, 0, wait, show).SetEase(eEase::eLinear).OnComplete({this, &jiesuan_view::EnterNewGame}));
}

/// A pool goes on by itself. The next round of points begins when the server says so.
void jiesuan_view::EnterNewGame() {
    if (Tutorial::IsInTutorial() || !Gin13Rummy::mIsInGame()) return;
    const auto pool = Gin13Rummy::Instance()->mCurPoolCoreResultData;
    if (!pool) return;
    // big_settle ends the whole pool, so its final result opens. Otherwise the next round of the
    // same pool begins.
    pool->big_settle() ? poolJiesuanResult_view::OpenView() : Gin13Rummy::Instance()->EnterNewGame();
}

void jiesuan_view::BindButtons() {
    Click(mNodes.leaveButton, {this, &jiesuan_view::AskToLeave});
}

/// By the key, too, and where no button offers it.
void jiesuan_view::AskToLeave() {
    // The order matters: a look back only closes and never leaves the table, and a finished pool
    // shows its result without a question. Only then is the player asked, the host of a private
    // table in other words.
    if (GetPara().mCloseDestory) return CloseView();
    if (!Gin13Rummy::mIsInGame()) return;
    const auto pool = Gin13Rummy::Instance()->mCurPoolCoreResultData;
    if (pool && pool->big_settle()) return poolJiesuanResult_view::OpenView();
    if (GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateMaster)
        return WayOut::AskFor(Localization::GetStr("EXIT_HOST"), {this, &jiesuan_view::Leave});
    // The price is worked out when the function is called, not now. By then the game may be gone,
    // and an empty price is returned.
    WayOut::Ask(WayOut::eLeave,
                [] { return Gin13Rummy::mIsInGame() ? Gin13Rummy::Instance()->GetLeavingPrice() : LeavingPrice(); },
                {this, &jiesuan_view::Leave});
}

void jiesuan_view::OnHide() {
    RoundList::OnHide();
    // The question holds an action bound to this view, so it must not outlast it.
    WayOut::Close();
}

}  // namespace cr
