/*
 * Shows the profile of one player, the own or another's, and sends what can be asked there: to
 * befriend, unfriend, block or give gems. OnCreate settles whom it shows in mShown and connects
 * buttons and answers. OnShow fills the card at once for the own player and known friends; for
 * others the view stays unseen until OnFriendStatus. Fill sets mIsFilled, on which updates,
 * messages, folding and release depend, and asks for the season that OnSeason draws. Message boxes
 * may be answered after the view has gone, so their actions carry copies or a Ref.
 */
#include "profile/role_view.h"

#include <limits>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_social.pb.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/tween.h"
#include "lobby/count_down.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/people.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "profile/head_panel.h"
#include "profile/season_page.h"

namespace cr {
namespace {

constexpr float kPatience = 5;  // for the answer whether they are friends
constexpr int kDay = 24 * 60 * 60;

// Picked by eTabEnum, so the order has to be that of the tabs in kNodes.
constexpr const char* kTitles[] = {"LOBBY_PERSONAL_2", "LOBBY_PERSONAL_14", "LOBBY_PERSONAL_15",
                                   "HEAD_SEND_GIFT_TITLE_1"};

std::string Whole(int64_t n) {
    return NumberShow::GetShowNumber(n, false, false);
}
void Toast(const char* key) {
    TipsMessage::Open(Localization::GetStr(key), 5);
}
std::string WithK(int64_t n) {
    return NumberShow::GetShowNumber(n, true, true);
}
// The rows of the table count from 1 and the gifts from 0: gift 0 reads row 1.
int GetGiftGems(int index) {
    return XLuaMgr::Instance()->send_gems.GetInt(index + 1, "send_number");
}

}  // namespace

// Tabs, tabMarks and pages are reached with the same index, so their three lists of names must
// keep one order.
const ViewNodes<roleinfo_view_v2::Nodes> roleinfo_view_v2::kNodes(
    "roleinfo_view_v2",
    {{"maskBg_tr", &Nodes::mask},
     {"ViewNode_tr", &Nodes::card},
     {"ViewNode_tr/btnClose_tr", &Nodes::close},
     {"ViewNode_tr/titleNode/title_txt", &Nodes::title},
     {"ViewNode_tr/tabsNode/{}",
      &Nodes::tabs,
      {"tabInformation_tr", "tabPerformance_tr", "tabSeason_tr", "tabSendGift_tr"}},
     {"ViewNode_tr/tabsNode/{}/choose",
      &Nodes::tabMarks,
      {"tabInformation_tr", "tabPerformance_tr", "tabSeason_tr", "tabSendGift_tr"}},
     {"ViewNode_tr/{}", &Nodes::pages, {"informationNode_tr", "performanceNode_tr", "seasonNode_tr", "giftNode_tr"}},
     {"ViewNode_tr/tabsNode/tabSeason_tr/tabSeasonRedPoint_tr", &Nodes::seasonPoint},
     {"ViewNode_tr/informationNode_tr/headMask", &Nodes::head},
     {"ViewNode_tr/informationNode_tr/headMask/head_img", &Nodes::picture},
     {"ViewNode_tr/informationNode_tr/edit_img", &Nodes::edit},
     {"ViewNode_tr/informationNode_tr/userName_txt", &Nodes::name},
     {"ViewNode_tr/informationNode_tr/id_txt", &Nodes::id},
     {"ViewNode_tr/informationNode_tr/lvStar_tr", &Nodes::star},
     {"ViewNode_tr/informationNode_tr/lvStar_tr/lv_txt", &Nodes::level},
     {"ViewNode_tr/informationNode_tr/btnAddFriend_tr", &Nodes::befriend},
     {"ViewNode_tr/informationNode_tr/btnRemoveFriend_tr", &Nodes::unfriend},
     {"ViewNode_tr/informationNode_tr/btnAddBlackList_tr", &Nodes::block},
     {"ViewNode_tr/informationNode_tr/{}", &Nodes::purses, {"coins", "gems"}},
     {"ViewNode_tr/informationNode_tr/coins/value", &Nodes::gold},
     {"ViewNode_tr/informationNode_tr/gems/value", &Nodes::gems},
     {"ViewNode_tr/informationNode_tr/highestWin/value", &Nodes::bestWin},
     {"ViewNode_tr/informationNode_tr/roundDetail/value", &Nodes::rounds},
     {"ViewNode_tr/informationNode_tr/PrivateTable/value", &Nodes::tableTime},
     {"ViewNode_tr/informationNode_tr/grading_img", &Nodes::tier},
     {"ViewNode_tr/informationNode_tr/grad_title_txt", &Nodes::tierName},
     {"ViewNode_tr/performanceNode_tr/played/value", &Nodes::played},
     {"ViewNode_tr/performanceNode_tr/won/value", &Nodes::won},
     {"ViewNode_tr/performanceNode_tr/lost/value", &Nodes::lost},
     {"ViewNode_tr/performanceNode_tr/rate/value", &Nodes::rate},
     {"ViewNode_tr/giftNode_tr/gift_{}/back", &Nodes::gifts},
     {"ViewNode_tr/giftNode_tr/gift_{}/back/num", &Nodes::giftGems},
     {"levelTips_tr", &Nodes::aboutLevel},
     {"levelTips_tr/panel_tr/levelInfo_txt", &Nodes::levelWords},
     {"chooseHeadIcon_tr", &Nodes::heads}});

// --- Opening and closing

void roleinfo_view_v2::OnCreate() {
    PopPage::OnCreate();
    // Has to come first, as IsSelf compares the id in mShown. The view keeps this player even if
    // another is selected later.
    mShown = RoleDisplayInfo::GetSelected();
    // A table knows the own player as he was when he sat down.
    if (IsSelf()) mShown = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
    mNodes = kNodes.Find(GetNode());
    for (int i = 0; i < kTabs; ++i)
        ButtonWarp::Get(mNodes.tabs[i].Get(), kClick)->SetClickFunc([this, i] {
            OnClickTab(static_cast<eTabEnum>(i));
        });
    CloseBy({mNodes.mask, mNodes.close});
    auto bind = [this](const Ref<Node>& button, void (roleinfo_view_v2::*click)()) {
        ButtonWarp::Get(button.Get(), kClick)->SetClickFunc({this, click});
    };
    bind(mNodes.star, &roleinfo_view_v2::OnClickLevel);
    bind(mNodes.befriend, &roleinfo_view_v2::AddFriend);
    bind(mNodes.unfriend, &roleinfo_view_v2::RemoveFriend);
    bind(mNodes.block, &roleinfo_view_v2::AddBlackList);
    // Head and pencil do the same. The conditions are tested at the tap, since a game may have
    // begun after the view was created. The card makes room for the panel; mHeads is set further
    // down, before a tap can come.
    for (const auto& part : {mNodes.head, mNodes.edit})
        EventListener::get(part.Get())->onClick = [this] {
            if (!IsSelf() || GameLobby::InGame()) return;
            ShowCard(false);
            mHeads->Open();
        };
    BackKey::Hides(mNodes.aboutLevel.Get(), {mNodes.aboutLevel});
    for (int i = 0; i < std::ssize(mNodes.gifts); ++i)
        ButtonWarp::Get(mNodes.gifts[i].Get(), kClick)->SetClickFunc([this, i] { Give(i); });

    mAnswers = std::make_unique<Answers>();
    mAnswers->On(eMsgId::CMD_S2C_ROLE_RET_FRIEND_STATUS, this, &roleinfo_view_v2::OnFriendStatus);
    mAnswers->On(eMsgId::CMD_S2C_ROLE_DELETE_FRIEND_RETURN, this, &roleinfo_view_v2::OnFriendRemoved);
    mAnswers->On(eMsgId::CMD_S2C_ROLE_GET_SEASON_DATA, this, &roleinfo_view_v2::OnSeason);
    // The friends' view below goes on listening for these.
    mAnswers->On(eMsgId::CMD_S2C_ROLE_BLACKLIST_RESULT, this, &roleinfo_view_v2::OnBlackList, false);
    // OnGift takes the raw message, because it has to look at the error code before reading the
    // answer.
    mAnswers->Add(eMsgId::CMD_S2C_ROLE_SEND_FRIEND_GIFT, {this, &roleinfo_view_v2::OnGift}, false);
    for (eMsg id : {eMsg::eFreshRedPoint, eMsg::eRefreshHeadInfo}) MsgMgr::Instance()->Regist(id, this);
    mHeads = mNodes.heads->Add<HeadPanel>();
    // Others have no season page here, so mSeason is tested before each use.
    if (IsSelf()) mSeason = mNodes.pages[eSeason]->Add<SeasonPage>();
    for (int page = 0; page < std::ssize(mNodes.purses); ++page)
        ButtonWarp::Get(mNodes.purses[page].Get(), kClick)->SetClickFunc([this, page] {
            // The place in purses is also the page of the store: 0 for coins, 1 for gems. The
            // profile closes only if the store did open.
            if (IsSelf() && !GameLobby::InGame() && UIManager::Instance()->OpenView("store_view", {page})) Close();
        });
}

void roleinfo_view_v2::OnRelease() {
    PopPage::OnRelease();
    // Fill does this when the card appears. A view that goes before then has to do it itself, or
    // the flag would stay as it was.
    if (!mIsFilled) RoleDisplayInfo::CanBeAsked() = true;
    // The removal was sent but not answered, so the list is fetched anew instead of taking out one
    // entry as OnFriendRemoved does.
    if (mRemoves && GameLobby::Exists())  // nobody will hear the answer
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_FRIEND_LIST, gin::common::EmptyMessage());
    mAnswers.reset();
    for (eMsg id : {eMsg::eFreshRedPoint, eMsg::eRefreshHeadInfo}) MsgMgr::Instance()->UnRegist(id, this);
}

bool roleinfo_view_v2::IsSelf() const {
    return mShown.roleId == GameLobby::Instance()->GetPlayer().roleid();
}

void roleinfo_view_v2::OnShow(const Args&) {
    PageView::OnShow({});  // it unfolds once it is filled
    // The view can be shown again after it was filled, and then there is nothing left to ask.
    if (mIsFilled) return;
    static Ref<roleinfo_view_v2> last;  // while it is unseen, heads can be tapped again
    // The exchange makes this view the last one and hands back the one before. If that is another
    // view still waiting unseen for its answer, it is closed, so that only the latest tap brings
    // up a card. Comparing with last keeps a view that is shown twice from closing itself.
    if (const auto before = std::exchange(last, this); before && before != last && !before->mIsFilled)
        UIManager::Instance()->CloseView("roleinfo_view_v2", before.Get());
    auto* lobby = GameLobby::Instance();
    // Whoever gets here is either the player himself or a friend, so "not self" means friend.
    if (IsSelf() || People::Get().IsContainFriend(mShown.roleId)) return Fill(!IsSelf());
    // Unseen until the server knows whether they are friends.
    ShowNode(mNodes.mask, false);
    ShowCard(false);
    gin::common::FriendRequest ask;
    ask.set_fid(mShown.roleId);
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_FRIEND_STATUS, ask);
    // Without an answer within kPatience the unseen view is closed, or it would stay around
    // hidden. If the answer came in time, mIsFilled is set and this does nothing.
    After(kPatience, [self = Ref(this)] {
        if (self && !self->mIsFilled) UIManager::Instance()->CloseView("roleinfo_view_v2", self.Get());
    }).SetOwner(GetNode());
}

// An answer that comes after the card was filled changes nothing. Here 1 means yes, unlike in
// OnFriendRemoved and OnGift.
void roleinfo_view_v2::OnFriendStatus(const gin::common::FriendRequestStatus& answer) {
    if (!mIsFilled) Fill(answer.success() == 1);
}

// The caller says whether they are friends, because the server's answer can be ahead of the list
// in People.
void roleinfo_view_v2::Fill(bool isFriend) {
    auto* lobby = GameLobby::Instance();
    mIsFilled = true;
    RoleDisplayInfo::CanBeAsked() = true;
    ShowNode(mNodes.mask, true);
    ShowCard(true);
    PopUIAnimation::Instance()->OpenAnimation(GetNode());

    // The own profile has the pages for information, performance and season. Another's has
    // information and, unless isDeliver is set, gifts.
    for (int tab : {ePerformance, eSeason}) ShowNode(mNodes.tabs[tab], IsSelf());
    ShowNode(mNodes.tabs[eSendGift], !IsSelf() && !lobby->isDeliver);
    // OnClickTab would return at once for the current tab and leave marks, pages and title unset.
    SelectTab(_curTab);

    ShowHead();
    ShowText(mNodes.name, PlayerName(mShown.name, 60));
    ShowText(mNodes.id, IsSelf() ? "ID: " + mShown.roleId : "");
    ShowText(mNodes.level, std::to_string(LevelFormula::TranslateExp2Lv(mShown.exp)));
    ShowNode(mNodes.edit, IsSelf() && !GameLobby::InGame());
    const auto known = People::Get().GetFriendItemData(mShown.roleId);
    ShowNode(mNodes.befriend, !IsSelf() && !isFriend);
    // A friend whose entry has from() set can't be removed here. One who is missing from the local
    // list can, as known is then null.
    ShowNode(mNodes.unfriend, isFriend && !(known && known->from()));
    ShowNode(mNodes.block, !IsSelf() && !People::Get().IsContainInBlackList(mShown.roleId));
    ShowAmounts();
    ShowTableTime();
    ShowGifts();
    ShowRedPoints();

    // Asked for every profile, not just the own: the tier on the information page comes from this
    // answer.
    gin::role::CommonRole ask;
    ask.set_role(mShown.roleId);
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_SEASON_DATA, ask);
}

void roleinfo_view_v2::Fold(Action gone) {
    // A view that was never filled has no card to fold, so gone is called straight away.
    mIsFilled ? PopPage::Fold(gone) : gone();
}

void roleinfo_view_v2::ShowCard(bool on) {
    ShowNode(mNodes.card, on);
}

// --- Pages

void roleinfo_view_v2::OnClickTab(eTabEnum tab) {
    if (tab == _curTab) return;
    SelectTab(tab);
    // The season page asks only when its tab is tapped, not while the card is being filled.
    if (tab == eSeason && mSeason) mSeason->Ask();
    // Called just for its message. The page opens in any case, and Give tests again.
    if (tab == eSendGift) MayGive();
}

void roleinfo_view_v2::SelectTab(eTabEnum tab) {
    _curTab = tab;
    for (int i = 0; i < kTabs; ++i) {
        ShowNode(mNodes.tabMarks[i], i == tab);
        ShowNode(mNodes.pages[i], i == tab);
    }
    // Until they are friends the gift page has a title of its own.
    const bool isToStranger = tab == eSendGift && !People::Get().IsContainFriend(mShown.roleId);
    ShowText(mNodes.title, Localization::GetStr(isToStranger ? "HEAD_SEND_GIFT_1" : kTitles[tab]));
}

void roleinfo_view_v2::ShowHead() {
    const auto& own = GameLobby::Instance()->GetPlayer().headinfo();
    // The own picture can change while the view is open, so it is taken from the player again each
    // time and kept in mShown.
    if (IsSelf()) mShown.icon = own.icon(), mShown.avator = own.avator();
    AvatorSetUtil::Instance()->SetImage(mNodes.picture.Get(), mShown.icon, mShown.avator, false);
}

/// What others own, and how they play, is their own affair.
void roleinfo_view_v2::ShowAmounts() {
    const auto& own = GameLobby::Instance()->GetPlayer();
    // Every caller passes the real value, and for other players the mask is shown in its place.
    // The backslash in the mask for the rounds keeps two question marks and a slash from being
    // read as a trigraph.
    auto show = [this](const Ref<Text>& text, const std::string& value, const char* mask) {
        ShowAside(text, IsSelf() ? value : mask);
    };
    show(mNodes.gold, Whole(own.gold()), "??????");
    show(mNodes.gems, Whole(own.gem()), "??????");
    show(mNodes.bestWin, Amount(mShown.winMax), "????");
    // The spaces keep what was won first, also where one reads from the right.
    show(mNodes.rounds, Amount(mShown.win) + " / " + Amount(mShown.lost), "?\?/??");
    // What follows belongs to the performance page, whose tab only the own profile shows.
    if (!IsSelf()) return;
    // Widened before the addition, so that two large counts can't overflow.
    const int64_t played = int64_t{mShown.win} + mShown.lost;
    ShowAside(mNodes.played, Whole(played));
    ShowAside(mNodes.won, Whole(mShown.win));
    ShowAside(mNodes.lost, Whole(mShown.lost));
    // Rounded down: 2 won and 1 lost give 200 / 3, so "66%". Without a game there is no rate, and
    // the test also keeps the division from a zero.
    ShowAside(mNodes.rate, played > 0 ? fmt::format("{}%", 100LL * mShown.win / played) : "--");
}

void roleinfo_view_v2::ShowTableTime() {
    constexpr int kForEver = std::numeric_limits<int32_t>::max();
    // Kept for OnUpdate, which compares it with the seconds then left. The order of the cases
    // matters: the largest int stands for no end at all and must be caught before it is counted in
    // days. Less than a second left counts as over. From a day on whole days are shown, so 180000
    // seconds read as 2; below that the time itself is shown.
    mTableTime = SecondsUntil(mShown.root_time);
    ShowAside(mNodes.tableTime, mShown.root_time == kForEver ? Localization::GetStr("CHAT_buy_4")
                                : mTableTime < 1             ? Localization::GetStr("SHARED_40")
                                : mTableTime >= kDay         ? Localization::Format("ROLE_19", mTableTime / kDay)
                                                             : TranslateTimeStr(mTableTime));
}

void roleinfo_view_v2::OnUpdate() {
    // Runs all the time but writes the text only when the number of seconds has changed. Once
    // ShowTableTime has stored less than 1, it stops.
    if (mIsFilled && mTableTime > 0 && SecondsUntil(mShown.root_time) != mTableTime) ShowTableTime();
}

void roleinfo_view_v2::OnClickLevel() {
    const int level = LevelFormula::TranslateExp2Lv(mShown.exp);
    // The words get the level, the experience so far, and what GetUpLevelExp gives for the next
    // level: at level 7 it is asked for 8.
    ShowText(mNodes.levelWords, Localization::Format("LOBBY_PERSONAL_12", level, Whole(mShown.exp),
                                                     Whole(LevelFormula::GetUpLevelExp(level + 1))));
    ShowNode(mNodes.aboutLevel, true);
}

void roleinfo_view_v2::ShowRedPoints() {
    ShowNode(mNodes.seasonPoint, IsSelf() && Rewards::Get().GetRedPointShow(eRedPointEnum::eSeasonRewards));
}

bool roleinfo_view_v2::HandleMsg(int, eMsg id, const Extra&) {
    // Nothing is drawn yet, and Fill will read the current state anyway.
    if (!mIsFilled) return false;
    if (id == eMsg::eFreshRedPoint) ShowRedPoints();
    if (id == eMsg::eRefreshHeadInfo) {
        if (IsSelf()) ShowHead();
        // Amounts and gift buttons read the player's gold and gems, so they are redrawn together
        // with the head, on another's profile too.
        ShowAmounts();
        ShowGifts();
    }
    return false;
}

void roleinfo_view_v2::OnSeason(const gin::role::GetSeasonData& answer) {
    if (answer.role() != mShown.roleId) return;  // of a profile that was closed
    if (mSeason) mSeason->SetBoxes(answer.seasonreward());
    const auto* season = SeasonManager::Instance();
    // The server sends a single row, from which tier and stars are derived. Without a tier above 0
    // both picture and name are hidden.
    const int row = answer.seanson().seasonlev(), tier = season->GetRank(row);
    mNodes.tier->GetNode()->SetActive(tier > 0);
    mNodes.tierName->GetNode()->SetActive(tier > 0);
    mNodes.tier->SetSprite(SeasonManager::GetSprite(tier));
    ShowText(mNodes.tierName, Localization::Format("SEASON_RULE_4", SeasonManager::GetName(tier),
                                                   SeasonManager::GetStars(season->GetStarsNum(row))));
}

// --- Friends, and others

void roleinfo_view_v2::AddFriend() {
    gin::common::FriendRequest ask;
    ask.set_fid(mShown.roleId);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_RECEIVE_FRIEND_REQUESTS, ask);
    Toast("PROFILE_ASKED");
    // Closes without waiting for an answer; the message only says that the request was sent.
    Close();
}

void roleinfo_view_v2::RemoveFriend() {
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("PROFILE_REMOVE"), Localization::Format("PROFILE_REMOVE_ASK", PlayerName(mShown.name, 30)),
        [self = Ref(this)] {
            // The box can outlive the profile. If the view is gone nothing is sent, since mRemoves
            // could not be set for the answer.
            if (!self) return;
            gin::common::FriendRequest ask;
            ask.set_fid(self->mShown.roleId);
            GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_DELETE_FRIEND_REQ, ask);
            // Marks the next answer as one to this view's request. OnFriendRemoved takes the mark
            // back, and OnRelease looks whether it is still there.
            self->mRemoves = true;
        },
        Localization::GetStr("SHARED_9"), [] {}, Localization::GetStr("SHARED_10"));
}

void roleinfo_view_v2::OnFriendRemoved(const gin::common::FriendRequestStatus& answer) {
    if (!std::exchange(mRemoves, false)) return;  // it does not say whom: somebody whose profile was closed
    // A success() other than 0 means that it failed; 0 means the friend is gone.
    Toast(answer.success() ? "PROFILE_NOT_REMOVED" : "PROFILE_REMOVED");
    if (!answer.success()) {
        // Taken out before the messages are sent, so that whoever redraws on them finds the list
        // without him.
        std::erase_if(People::Get().friendsList, [this](auto& f) { return f->role() == mShown.roleId; });
        Tell(eMsg::eRefreshLobbyFriendFunctionRedPoint);
        Tell(eMsg::eRefreshFriendListWhenDelete, mShown.roleId);
    }
    Close();
}

void roleinfo_view_v2::AddBlackList() {
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("PROFILE_BLOCK"), Localization::GetStr("PROFILE_BLOCK_ASK"),
        [role = mShown.roleId] {
            gin::role::AddBlackList ask;
            ask.set_role(role);
            GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_BLACKLIST_ADD, ask);
        },
        Localization::GetStr("SHARED_18"));
}

void roleinfo_view_v2::OnBlackList(const gin::role::ResultBlackList& answer) {
    if (answer.result() == -1) return LogError("添加黑名单失败");
    // Answers to other changes of the blacklist arrive here as well and are passed over.
    if (answer.type() != gin::role::ResultBlackList::OptAdd) return;
    Toast("PROFILE_BLOCKED");
    // This answer names its player. Somebody else may have been blocked, and then the button
    // stays.
    if (answer.targetrole() == mShown.roleId) ShowNode(mNodes.block, false);
}

// --- Gems for a friend

void roleinfo_view_v2::ShowGifts() {
    const int gems = GameLobby::Instance()->GetPlayer().gem();
    for (int i = 0; i < std::ssize(mNodes.gifts); ++i) {
        ShowText(mNodes.giftGems[i], WithK(GetGiftGems(i)));
        ButtonWarp::Get(mNodes.gifts[i].Get(), kClick)
            ->SetBtnState(gems < GetGiftGems(i) ? ButtonWarp::eDisable : ButtonWarp::eNormal);
    }
}

// Tells the reason when it says no. Not being friends comes first, so a stranger met during a game
// gets that message and not the one about the game.
bool roleinfo_view_v2::MayGive() {
    const bool isFriend = People::Get().IsContainFriend(mShown.roleId);
    if (isFriend && !GameLobby::InGame()) return true;
    Toast(isFriend ? "HEAD_SEND_GIFT_TIPS_2" : "HEAD_SEND_GIFT_TIPS_1");
    return false;
}

void roleinfo_view_v2::Give(int index) {
    // Tested anew at each tap, as a friendship or a game may have changed since the tab was
    // opened.
    if (!MayGive()) return;
    const int gems = GetGiftGems(index);
    // The last amount in the question is nine tenths of the gift, rounded down: 15 gems give 135 /
    // 10, so 13. It is widened first so that the product can't overflow.
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("HEAD_SEND_GIFT_TITLE_2"),
        Localization::Format("HEAD_SEND_GIFT_CONTENT_2", WithK(gems), PlayerName(mShown.name, 30),
                             WithK(int64_t{gems} * 9 / 10)),
        [role = mShown.roleId, index] {
            gin::role::SendFriendGiftReq gift;
            gift.set_frole(role);
            gift.set_gifttype(1);  // gems
            // Sends the level of the gift, not its amount. Levels count from 1 like the rows read
            // by GetGiftGems, so gift 0 is level 1.
            gift.set_gemlev(index + 1);
            GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift);
        },
        Localization::GetStr("SHARED_9"), [] {}, Localization::GetStr("SHARED_10"));
}

void roleinfo_view_v2::OnGift(const S2CMsgData& data) {
    // With an error code the answer is not read at all; the common error text is shown instead.
    if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
    gin::role::SendFriendGiftRes answer;
    // As with a removal, a success() other than 0 means that the gift did not go through.
    if (data.Read(answer)) Toast(answer.success() ? "PROFILE_NO_GIFT" : "LOBBY_SEND_GEMS_TIPS_1");
}

}  // namespace cr
