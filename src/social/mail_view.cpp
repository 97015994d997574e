#include "social/mail_view.h"

#include <algorithm>
#include <set>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "lobby/view_parts.h"
#include "social/mail_text.h"
#include "social/people_rows.h"

namespace cr {
namespace {

using enum eMsgId;

/// The last one: also when friends have come, whose gifts can be taken then.
constexpr eMsg kBus[] = {eMsg::eRefreshMailCollectCoins, eMsg::eLobbyReconnect,
                         eMsg::eRefreshLobbyFriendFunctionRedPoint};

const ViewPaths kBox("prefab/ui/mail_view",
                     {"constNode/btnClose_tr", "contentBg/list_tr", "contentBg/row_tr", "contentBg/empty_tr",
                      "contentBg/empty_tr/collectCoinsbtnInvite_tr", "collectAllNode/btnCollectAll_tr",
                      "collectAllNode/btnCollectAll_tr/btnCollectAllRedPoint_tr/btnCollectAllRedPoint_txt"});
const ViewPaths kDetail("prefab/ui/mailDetail_view",
                        {"bgmask_tr", "ViewNode_tr/icon_close_tr", "ViewNode_tr/title_txt",
                         "ViewNode_tr/sv_tr/Viewport/content_txt", "ViewNode_tr/award_tr/award/re_coin_tr/amount_txt",
                         "ViewNode_tr/award_tr/award/re_gem_tr/amount_txt",
                         "ViewNode_tr/award_tr/award/re_score_tr/amount_txt", "ViewNode_tr/award_tr/btnGet_tr",
                         "ViewNode_tr/time_txt"});

void OpenRankUpdate() {
    if (RoomHooks::Get().profile.isRankUpdateDue()) UIManager::Instance()->OpenView("rankUpdate_view");
}

void TellChange() {
    for (eMsg id : {eMsg::eRefreshMailCollectCoins, eMsg::eRefreshLobbyMailFunctionRedPoint})
        MsgMgr::Instance()->SendMsg(0, id);
}

void ShowBanner(Image* image, const MailText& text) {
    if (!image) return;
    const auto sender = People::Get().GetFriendItemData(text.sender);
    if (sender) {
        AvatorSetUtil::Instance()->SetImage(image, sender->headinfo().icon(), sender->headinfo().avator(), false);
    } else {
        AvatorSetUtil::Instance()->Forget(image);
        image->SetSprite("ui_atlas/mail/" + text.banner);
    }
}

}  // namespace

// --- The box

void mail_view::OnCreate() {
    PageView::OnCreate();
    CloseBy({"constNode/btnClose_tr"});
    SetThen([] { MsgMgr::Instance()->SendMsg(0, eMsg::eRefreshLobbyMailFunctionRedPoint); });
    Node* n = GetNode();
    SetupRows(n->Find("contentBg"), [this](Node* row, int i) { ShowRow(row, i); });
    ButtonWarp::Get(n->Find("collectAllNode/btnCollectAll_tr"), kClick)->SetClickFunc({this, &mail_view::CollectAll});
    ButtonWarp::Get(n->Find("contentBg/empty_tr/collectCoinsbtnInvite_tr"), kClick)->SetClickFunc([] {
        UIManager::Instance()->OpenView("share_view");
    });
}

void mail_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    for (eMsg id : kBus) MsgMgr::Instance()->Regist(id, this);
    mRows.clear();
    RefreshDisplayList();
}

void mail_view::OnHide() {
    UIBase::OnHide();
    for (eMsg id : kBus) MsgMgr::Instance()->UnRegist(id, this);
}

bool mail_view::HandleMsg(int, eMsg id, const Extra&) {
    if (id == eMsg::eLobbyReconnect) {  // the answers are lost, and all mails come again
        sAsked.clear();
        mRows.clear();
    }
    RefreshDisplayList();
    return false;
}

void mail_view::RefreshDisplayList() {
    MarkCollected();
    std::erase_if(mRows, [&](auto& row) { return !row.collected && !People::Get().CanBeCollected(*row.mail); });
    std::set<int64_t> shown;
    for (auto& row : mRows) shown.insert(row.mail->id());
    int count = 0;
    for (auto& mail : People::Get().collectCoinsList) {
        if (!People::Get().CanBeCollected(*mail)) continue;
        ++count;
        if (shown.insert(mail->id()).second) mRows.push_front({mail});
    }
    Node* button = GetNode()->Find("collectAllNode/btnCollectAll_tr");
    ButtonWarp::Get(button, kClick)->SetBtnState(count ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    ShowPart(button, "btnCollectAllRedPoint_tr", count > 0);
    ShowText(button, "btnCollectAllRedPoint_tr/btnCollectAllRedPoint_txt", std::to_string(count));
    Node* page = GetNode()->Find("contentBg");
    ShowRows(page, mRows.size());
}

/// What the lobby no longer holds.
void mail_view::MarkCollected() {
    constexpr float kShown = 1.5f;
    std::set<int64_t> held;
    for (auto& mail : People::Get().collectCoinsList) held.insert(mail->id());
    const int now = mTimes + 1;
    for (auto& row : mRows)
        if (!row.collected && !held.contains(row.mail->id())) row.collected = mTimes = now;
    if (mTimes != now) return;
    After(kShown, [self = Ref(this), now] {
        if (!self) return;
        std::erase_if(self->mRows, [now](auto& row) { return row.collected == now; });
        self->RefreshDisplayList();
    }).SetOwner(GetNode());
}

void mail_view::ShowRow(Node* row, int index) {
    const auto& [mail, collected] = mRows[static_cast<size_t>(index)];
    const MailText text = MailText::Read(*mail, false);
    ShowPart(row, "noGainedNode", !collected);
    ShowPart(row, "gainedNode", collected);
    ShowBanner(row->Find<Image>("noGainedNode/banner_img"), text);
    ShowText(row, "noGainedNode/noGainedTitle_txt", text.title);
    SetFitting(row->Find<Text>("noGainedNode/noGainedContent_txt"), text.content, 22);
    ShowText(row, "noGainedNode/time_txt", text.date);
    ButtonWarp::Get(row->Find("noGainedNode/btn_rewards"), kClick)->SetClickFunc([id = mail->id()] { Collect(id); });
    ButtonWarp::Get(row->Find("noGainedNode/details_btn"), kClick)->SetClickFunc([mail = mail] {
        UIManager::Instance()->OpenView("mailDetail_view", {mail});
    });
}

// --- Collecting

void mail_view::Collect(int64_t id) {
    constexpr double kPatience = 10;  // seconds; then there will be no answer
    const double now = Engine::Get().GetRealTime();
    const bool isUnderWay = std::ranges::any_of(
        sAsked, [&](auto& asked) { return asked.id == id && std::abs(now - asked.time) <= kPatience; });
    if (isUnderWay) return;
    NetMgr::Instance()->RegistHandle(CMD_S2C_ROLE_RET_DOLLOE_REWAD, &mail_view::OnCollected);
    gin::role::GetColloeRewad collect;
    collect.set_mailid(id);
    const uint32_t after = NetMgr::GetSessionId();
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_GET_DOLLOE_REWAD, collect);
    sAsked.push_back({id, now, after, NetMgr::GetSessionId()});
}

void mail_view::CollectAll() {
    if (mRows.empty()) return;
    NetMgr::Instance()->RegistHandle(CMD_S2C_ROLE_RET_CLICK_COREWARD, &mail_view::OnAllCollected);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_GET_CLICK_COREWARD, gin::role::GetClickCoreward());
}

void mail_view::OnCollected(const S2CMsgData& data) {
    gin::role::RetColloeRewad answer;
    const auto asked =
        std::ranges::find_if(sAsked, [&](auto& a) { return data.session > a.after && data.session < a.before; });
    const int64_t id = asked == sAsked.end() ? -1 : asked->id;
    if (asked != sAsked.end()) sAsked.erase(asked);
    if (!data.Read(answer) || data.errorCode || !answer.success())
        return TipsMessage::Open(Localization::GetStr("EMAIL_FAILED"), 5);
    std::erase_if(People::Get().collectCoinsList, [&](auto& mail) { return mail->id() == id; });
    TellChange();
    OpenRankUpdate();
}

void mail_view::OnAllCollected(const S2CMsgData& data) {
    gin::role::RetClickCoreward answer;
    if (!data.Read(answer) || data.errorCode || !answer.success())
        return TipsMessage::Open(Localization::GetStr("EMAIL_FAILED"), 5);
    People::Get().collectCoinsList.clear();
    TellChange();

    std::string sum;
    auto add = [&](const char* key, int amount) {
        if (amount < 1) return;
        if (!sum.empty()) sum += "\n";
        sum += Localization::Format(key, Amount(amount));
    };
    add("EMAIL_REWARD_2", answer.chipreward());
    add("EMAIL_REWARD_3", answer.gemreward());
    add("EMAIL_REWARD_4", answer.seasonscore());
    if (sum.empty()) return;
    const Action then = answer.seasonscore() > 0 ? Action(OpenRankUpdate) : Action();
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("EMAIL_REWARD_1"), sum, then,
                                          Localization::GetStr("SHARED_18"), {}, "", then);
}

// --- One mail

void mailDetail_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    CloseBy({"bgmask_tr", "ViewNode_tr/icon_close_tr"});
    const auto* mail = args.As<mail_view::Mail>(0);
    if (!mail || !*mail) return;

    Node* view = GetNode()->Find("ViewNode_tr");
    const MailText text = MailText::Read(**mail, true);
    ShowText(view, "title_txt", text.title);
    ShowText(view, "sv_tr/Viewport/content_txt", text.content);
    ShowText(view, "time_txt", text.date);
    ShowPart(view, "award_tr", text.HasReward());
    if (!text.HasReward()) {
        constexpr float kRoom = 130;  // what the reward leaves to the text
        Node* scroll = view->Find("sv_tr");
        scroll->SetSizeDelta(scroll->GetSizeDelta() + Vec2(0, kRoom));
        scroll->SetAnchoredPosition(scroll->GetAnchoredPosition() - Vec2(0, kRoom / 2));
    }
    for (auto [path, amount] : {std::pair("award_tr/award/re_coin_tr", text.gold),
                                {"award_tr/award/re_gem_tr", text.gems},
                                {"award_tr/award/re_score_tr", text.points}}) {
        ShowPart(view, path, amount > 0);
        ShowText(view, std::string(path) + "/amount_txt", Amount(amount));
    }
    EventListener::get(view->Find("award_tr/btnGet_tr"))->onClick = [this, id = (*mail)->id()] {
        mail_view::Collect(id);
        Close();
    };
}

}  // namespace cr
