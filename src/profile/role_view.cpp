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
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "lobby/count_down.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/people.h"
#include "lobby/rewards.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "profile/head_panel.h"
#include "profile/season_page.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/roleinfo_view_v2", {"maskBg_tr",
                                                      "ViewNode_tr/titleNode/title_txt",
                                                      "ViewNode_tr/btnClose_tr",
                                                      "ViewNode_tr/informationNode_tr/headMask",
                                                      "ViewNode_tr/informationNode_tr/edit_img",
                                                      "ViewNode_tr/informationNode_tr/userName_txt",
                                                      "ViewNode_tr/informationNode_tr/id_txt",
                                                      "ViewNode_tr/informationNode_tr/lvStar_tr/lv_txt",
                                                      "ViewNode_tr/informationNode_tr/coins/value",
                                                      "ViewNode_tr/informationNode_tr/gems/value",
                                                      "ViewNode_tr/informationNode_tr/highestWin/value",
                                                      "ViewNode_tr/informationNode_tr/roundDetail/value",
                                                      "ViewNode_tr/informationNode_tr/PrivateTable/value",
                                                      "ViewNode_tr/informationNode_tr/btnRemoveFriend_tr",
                                                      "ViewNode_tr/informationNode_tr/btnAddFriend_tr",
                                                      "ViewNode_tr/informationNode_tr/btnAddBlackList_tr",
                                                      "ViewNode_tr/informationNode_tr/grading_img",
                                                      "ViewNode_tr/informationNode_tr/grad_title_txt",
                                                      "ViewNode_tr/performanceNode_tr/played/value",
                                                      "ViewNode_tr/performanceNode_tr/won/value",
                                                      "ViewNode_tr/performanceNode_tr/lost/value",
                                                      "ViewNode_tr/performanceNode_tr/rate/value",
                                                      "ViewNode_tr/giftNode_tr/gift_0/back/num",
                                                      "levelTips_tr/panel_tr/levelInfo_txt"});

constexpr float kPatience = 5;  // for the answer whether they are friends
constexpr int kGifts = 4;
constexpr int kDay = 24 * 60 * 60;

struct RoleTab {
    const char *button, *page, *title;
};
constexpr RoleTab kTabNodes[] = {{"tabInformation_tr", "informationNode_tr", "LOBBY_PERSONAL_2"},
                                 {"tabPerformance_tr", "performanceNode_tr", "LOBBY_PERSONAL_14"},
                                 {"tabSeason_tr", "seasonNode_tr", "LOBBY_PERSONAL_15"},
                                 {"tabSendGift_tr", "giftNode_tr", "HEAD_SEND_GIFT_TITLE_1"}};

std::string Whole(int64_t n) {
    return NumberShow::GetShowNumber(n, false, false);
}
void Toast(const char* key) {
    TipsMessage::Open(Localization::GetStr(key), 5);
}
int GetGiftGems(int index) {
    return XLuaMgr::Instance()->send_gems.GetInt(index + 1, "send_number");
}

}  // namespace

// --- Opening and closing

void roleinfo_view_v2::OnCreate() {
    PopPage::OnCreate();
    mShown = RoleDisplayInfo::GetSelected();
    Node* n = GetNode();
    for (int i = 0; i < kTabs; ++i)
        ButtonWarp::Get(n->Find(std::string("ViewNode_tr/tabsNode/") + kTabNodes[i].button), kClick)
            ->SetClickFunc([this, i] { OnClickTab(static_cast<eTabEnum>(i)); });
    CloseBy({"maskBg_tr", "ViewNode_tr/btnClose_tr"});
    Bind("lvStar_tr", &roleinfo_view_v2::OnClickLevel);
    Bind("btnAddFriend_tr", &roleinfo_view_v2::AddFriend);
    Bind("btnRemoveFriend_tr", &roleinfo_view_v2::RemoveFriend);
    Bind("btnAddBlackList_tr", &roleinfo_view_v2::AddBlackList);
    for (const char* part : {"headMask", "edit_img"})
        EventListener::get(n->Find("ViewNode_tr/informationNode_tr")->Find(part))->onClick = [this] {
            if (!IsSelf() || GameLobby::InGame()) return;
            ShowCard(false);
            mHeads->Open();
        };
    BackKey::Hides(n->Find("levelTips_tr"), {""});
    for (int i = 0; i < kGifts; ++i)
        ButtonWarp::Get(n->Find(fmt::format("ViewNode_tr/giftNode_tr/gift_{}/back", i)), kClick)
            ->SetClickFunc([this, i] { Give(i); });

    mAnswers = std::make_unique<Answers>();
    mAnswers->On(eMsgId::CMD_S2C_ROLE_RET_FRIEND_STATUS, this, &roleinfo_view_v2::OnFriendStatus);
    mAnswers->On(eMsgId::CMD_S2C_ROLE_DELETE_FRIEND_RETURN, this, &roleinfo_view_v2::OnFriendRemoved);
    mAnswers->On(eMsgId::CMD_S2C_ROLE_GET_SEASON_DATA, this, &roleinfo_view_v2::OnSeason);
    // The friends' view below goes on listening for these.
    mAnswers->On(eMsgId::CMD_S2C_ROLE_BLACKLIST_RESULT, this, &roleinfo_view_v2::OnBlackList, false);
    mAnswers->Add(eMsgId::CMD_S2C_ROLE_SEND_FRIEND_GIFT, {this, &roleinfo_view_v2::OnGift}, false);
    for (eMsg id : {eMsg::eFreshRedPoint, eMsg::eRefreshHeadInfo}) MsgMgr::Instance()->Regist(id, this);
    mHeads = n->Find("chooseHeadIcon_tr")->Add<HeadPanel>();
    if (IsSelf()) mSeason = n->Find("ViewNode_tr/seasonNode_tr")->Add<SeasonPage>();
    for (int page : {0, 1}) {  // of the store: gold, gems
        Node* purse = GetNode()->Find(std::string("ViewNode_tr/informationNode_tr/") + (page ? "gems" : "coins"));
        ButtonWarp::Get(purse, kClick)->SetClickFunc([this, page] {
            if (IsSelf() && !GameLobby::InGame() && UIManager::Instance()->OpenView("store_view", {page})) Close();
        });
    }
}

void roleinfo_view_v2::Bind(const char* path, void (roleinfo_view_v2::*click)()) {
    ButtonWarp::Get(GetNode()->Find("ViewNode_tr/informationNode_tr")->Find(path), kClick)->SetClickFunc({this, click});
}

void roleinfo_view_v2::OnRelease() {
    PopPage::OnRelease();
    if (!mIsFilled) RoleDisplayInfo::CanBeAsked() = true;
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
    if (mIsFilled) return;
    static Ref<roleinfo_view_v2> last;  // while it is unseen, heads can be tapped again
    if (const auto before = std::exchange(last, this); before && before != last && !before->mIsFilled)
        UIManager::Instance()->CloseView("roleinfo_view_v2", before.Get());
    auto* lobby = GameLobby::Instance();
    if (IsSelf() || People::Get().IsContainFriend(mShown.roleId)) return Fill(!IsSelf());
    // Unseen until the server knows whether they are friends.
    ShowPart(GetNode(), "maskBg_tr", false);
    ShowCard(false);
    gin::common::FriendRequest ask;
    ask.set_fid(mShown.roleId);
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_FRIEND_STATUS, ask);
    After(kPatience, [self = Ref(this)] {
        if (self && !self->mIsFilled) UIManager::Instance()->CloseView("roleinfo_view_v2", self.Get());
    }).SetOwner(GetNode());
}

void roleinfo_view_v2::OnFriendStatus(const gin::common::FriendRequestStatus& answer) {
    if (!mIsFilled) Fill(answer.success() == 1);
}

void roleinfo_view_v2::Fill(bool isFriend) {
    auto* lobby = GameLobby::Instance();
    mIsFilled = true;
    RoleDisplayInfo::CanBeAsked() = true;
    ShowPart(GetNode(), "maskBg_tr", true);
    ShowCard(true);
    PopUIAnimation::Instance()->OpenAnimation(GetNode());

    Node* tabs = GetNode()->Find("ViewNode_tr/tabsNode");
    ShowPart(tabs, "tabSeason_tr", IsSelf());
    ShowPart(tabs, "tabSendGift_tr", !IsSelf() && !lobby->isDeliver);
    SelectTab(_curTab);

    Node* page = GetNode()->Find("ViewNode_tr/informationNode_tr");
    ShowHead();
    ShowText(page, "userName_txt", PlayerName(mShown.name, 60));
    ShowText(page, "id_txt", IsSelf() ? "ID: " + mShown.roleId : "");
    ShowText(page, "lvStar_tr/lv_txt", std::to_string(LevelFormula::TranslateExp2Lv(mShown.exp)));
    ShowPart(page, "edit_img", IsSelf() && !GameLobby::InGame());
    const auto known = People::Get().GetFriendItemData(mShown.roleId);
    ShowPart(page, "btnAddFriend_tr", !IsSelf() && !isFriend);
    ShowPart(page, "btnRemoveFriend_tr", isFriend && !(known && known->from()));
    ShowPart(page, "btnAddBlackList_tr", !IsSelf() && !People::Get().IsContainInBlackList(mShown.roleId));
    ShowAmounts();
    ShowTableTime();
    ShowGifts();
    ShowRedPoints();

    gin::role::CommonRole ask;
    ask.set_role(mShown.roleId);
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_SEASON_DATA, ask);
}

void roleinfo_view_v2::Fold(Action gone) {
    mIsFilled ? PopPage::Fold(gone) : gone();
}

void roleinfo_view_v2::ShowCard(bool on) {
    ShowPart(GetNode(), "ViewNode_tr", on);
}

// --- Pages

void roleinfo_view_v2::OnClickTab(eTabEnum tab) {
    if (tab == _curTab) return;
    SelectTab(tab);
    if (tab == eSeason && mSeason) mSeason->Ask();
    if (tab == eSendGift) MayGive();
}

void roleinfo_view_v2::SelectTab(eTabEnum tab) {
    _curTab = tab;
    for (int i = 0; i < kTabs; ++i) {
        ShowPart(GetNode(), std::string("ViewNode_tr/tabsNode/") + kTabNodes[i].button + "/choose", i == tab);
        ShowPart(GetNode(), std::string("ViewNode_tr/") + kTabNodes[i].page, i == tab);
    }
    const bool isToStranger = tab == eSendGift && !People::Get().IsContainFriend(mShown.roleId);
    ShowText(GetNode(), "ViewNode_tr/titleNode/title_txt",
             Localization::GetStr(isToStranger ? "HEAD_SEND_GIFT_1" : kTabNodes[tab].title));
}

void roleinfo_view_v2::ShowHead() {
    const auto& own = GameLobby::Instance()->GetPlayer().headinfo();
    if (IsSelf()) mShown.icon = own.icon(), mShown.avator = own.avator();
    AvatorSetUtil::Instance()->SetImage(GetNode()->Find<Image>("ViewNode_tr/informationNode_tr/headMask/head_img"),
                                        mShown.icon, mShown.avator, false);
}

/// What others own, and how they play, is their own affair.
void roleinfo_view_v2::ShowAmounts() {
    const auto& own = GameLobby::Instance()->GetPlayer();
    auto show = [this](const char* path, const std::string& value, const char* mask) {
        ShowAside(GetNode()->Find("ViewNode_tr"), path, IsSelf() ? value : mask);
    };
    const int64_t played = int64_t{mShown.win} + mShown.lost;
    show("informationNode_tr/coins/value", Whole(own.gold()), "??????");
    show("informationNode_tr/gems/value", Whole(own.gem()), "??????");
    show("informationNode_tr/highestWin/value", Amount(mShown.winMax), "????");
    show("informationNode_tr/roundDetail/value", Amount(mShown.win) + "/" + Amount(mShown.lost), "??/??");
    show("performanceNode_tr/played/value", Whole(played), "??");
    show("performanceNode_tr/won/value", Whole(mShown.win), "??");
    show("performanceNode_tr/lost/value", Whole(mShown.lost), "??");
    show("performanceNode_tr/rate/value", played > 0 ? fmt::format("{}%", 100LL * mShown.win / played) : "--", "??");
}

void roleinfo_view_v2::ShowTableTime() {
    constexpr int kForEver = std::numeric_limits<int32_t>::max();
    mTableTime = SecondsUntil(mShown.root_time);
    ShowAside(GetNode(), "ViewNode_tr/informationNode_tr/PrivateTable/value",
              mShown.root_time == kForEver ? Localization::GetStr("CHAT_buy_4")
              : mTableTime < 1             ? Localization::GetStr("SHARED_40")
              : mTableTime >= kDay         ? Localization::Format("ROLE_19", mTableTime / kDay)
                                           : TranslateTimeStr(mTableTime));
}

void roleinfo_view_v2::OnUpdate() {
    if (mIsFilled && mTableTime > 0 && SecondsUntil(mShown.root_time) != mTableTime) ShowTableTime();
}

void roleinfo_view_v2::OnClickLevel() {
    const int level = LevelFormula::TranslateExp2Lv(mShown.exp);
    ShowText(GetNode(), "levelTips_tr/panel_tr/levelInfo_txt",
             Localization::Format("LOBBY_PERSONAL_12", level, Whole(mShown.exp),
                                  Whole(LevelFormula::GetUpLevelExp(level + 1))));
    ShowPart(GetNode(), "levelTips_tr", true);
}

void roleinfo_view_v2::ShowRedPoints() {
    ShowPart(GetNode(), "ViewNode_tr/tabsNode/tabSeason_tr/tabSeasonRedPoint_tr",
             IsSelf() && Rewards::Get().GetRedPointShow(eRedPointEnum::eSeasonRewards));
}

bool roleinfo_view_v2::HandleMsg(int, eMsg id, const Extra&) {
    if (!mIsFilled) return false;
    if (id == eMsg::eFreshRedPoint) ShowRedPoints();
    if (id == eMsg::eRefreshHeadInfo) {
        if (IsSelf()) ShowHead();
        ShowAmounts();
        ShowGifts();
    }
    return false;
}

void roleinfo_view_v2::OnSeason(const gin::role::GetSeasonData& answer) {
    if (answer.role() != mShown.roleId) return;  // of a profile that was closed
    if (mSeason) mSeason->SetBoxes(answer.seasonreward());
    const auto* season = SeasonManager::Instance();
    const int row = answer.seanson().seasonlev(), tier = season->GetRank(row);
    Node* page = GetNode()->Find("ViewNode_tr/informationNode_tr");
    ShowPart(page, "grading_img", tier > 0);
    ShowPart(page, "grad_title_txt", tier > 0);
    page->Find<Image>("grading_img")->SetSprite(SeasonManager::GetSprite(tier));
    ShowText(page, "grad_title_txt",
             Localization::Format("SEASON_RULE_4", SeasonManager::GetName(tier),
                                  SeasonManager::GetStars(season->GetStarsNum(row))));
}

// --- Friends, and others

void roleinfo_view_v2::AddFriend() {
    gin::common::FriendRequest ask;
    ask.set_fid(mShown.roleId);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_RECEIVE_FRIEND_REQUESTS, ask);
    Toast("PROFILE_ASKED");
    Close();
}

void roleinfo_view_v2::RemoveFriend() {
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("PROFILE_REMOVE"), Localization::Format("PROFILE_REMOVE_ASK", PlayerName(mShown.name, 30)),
        [self = Ref(this)] {
            if (!self) return;
            gin::common::FriendRequest ask;
            ask.set_fid(self->mShown.roleId);
            GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_DELETE_FRIEND_REQ, ask);
            self->mRemoves = true;
        },
        Localization::GetStr("SHARED_9"), [] {}, Localization::GetStr("SHARED_10"));
}

void roleinfo_view_v2::OnFriendRemoved(const gin::common::FriendRequestStatus& answer) {
    if (!std::exchange(mRemoves, false)) return;  // it does not say whom: somebody whose profile was closed
    Toast(answer.success() ? "PROFILE_NOT_REMOVED" : "PROFILE_REMOVED");
    if (!answer.success()) {
        std::erase_if(People::Get().friendsList, [this](auto& f) { return f->role() == mShown.roleId; });
        MsgMgr::Instance()->SendMsg(0, eMsg::eRefreshLobbyFriendFunctionRedPoint);
        MsgMgr::Instance()->SendMsg(0, eMsg::eRefreshFriendListWhenDelete, mShown.roleId);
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
    if (answer.type() != gin::role::ResultBlackList::OptAdd) return;
    Toast("PROFILE_BLOCKED");
    if (answer.targetrole() == mShown.roleId)
        ShowPart(GetNode(), "ViewNode_tr/informationNode_tr/btnAddBlackList_tr", false);
}

// --- Gems for a friend

void roleinfo_view_v2::ShowGifts() {
    const int gems = GameLobby::Instance()->GetPlayer().gem();
    for (int i = 0; i < kGifts; ++i) {
        Node* gift = GetNode()->Find(fmt::format("ViewNode_tr/giftNode_tr/gift_{}/back", i));
        ShowText(gift, "num", Amount(GetGiftGems(i)));
        ButtonWarp::Get(gift, kClick)->SetBtnState(gems < GetGiftGems(i) ? ButtonWarp::eDisable : ButtonWarp::eNormal);
    }
}

bool roleinfo_view_v2::MayGive() {
    const bool isFriend = People::Get().IsContainFriend(mShown.roleId);
    if (isFriend && !GameLobby::InGame()) return true;
    Toast(isFriend ? "HEAD_SEND_GIFT_TIPS_2" : "HEAD_SEND_GIFT_TIPS_1");
    return false;
}

void roleinfo_view_v2::Give(int index) {
    if (!MayGive()) return;
    const int gems = GetGiftGems(index);
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("HEAD_SEND_GIFT_TITLE_2"),
        Localization::Format("HEAD_SEND_GIFT_CONTENT_2", Amount(gems), PlayerName(mShown.name, 30),
                             Amount(int64_t{gems} * 9 / 10)),
        [role = mShown.roleId, index] {
            gin::role::SendFriendGiftReq gift;
            gift.set_frole(role);
            gift.set_gifttype(1);  // gems
            gift.set_gemlev(index + 1);
            GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift);
        },
        Localization::GetStr("SHARED_9"), [] {}, Localization::GetStr("SHARED_10"));
}

void roleinfo_view_v2::OnGift(const S2CMsgData& data) {
    if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
    gin::role::SendFriendGiftRes answer;
    if (data.Read(answer)) Toast(answer.success() ? "PROFILE_NO_GIFT" : "LOBBY_SEND_GEMS_TIPS_1");
}

}  // namespace cr
