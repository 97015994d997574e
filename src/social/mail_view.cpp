/*
 * Shows the lobby's collectable mails as rows and collects them, one at a time or all at once. The
 * rows in mRows follow People's collectCoinsList, and RefreshDisplayList brings the two together.
 * A request changes nothing on the screen. Its static answer handler takes the mail out of the
 * lobby's list and tells so on the message bus, and an open box hears that in HandleMsg and
 * refreshes. A mail that has left the list keeps its row for a moment, marked as collected. The
 * detail page is handed its mail as an argument and collects through the same static function.
 */
#include "social/mail_view.h"

#include <algorithm>
#include <set>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "lobby/view_parts.h"
#include "social/mail_text.h"
#include "social/people_rows.h"

namespace cr {
namespace {

using enum eMsgId;

/// The last one: also when friends have come, whose gifts can be taken then.
constexpr eMsg kMailBus[] = {eMsg::eRefreshMailCollectCoins, eMsg::eLobbyReconnect,
                             eMsg::eRefreshLobbyFriendFunctionRedPoint};

struct MailRow {
    Node *waiting, *collected;
    Image* banner;
    Text *title, *words, *date;
    Node *collect, *details;
};
const ViewNodes<MailRow> kMailRow("mail_view", "contentBg/row_tr",
                                  {{"noGainedNode", &MailRow::waiting},
                                   {"gainedNode", &MailRow::collected},
                                   {"noGainedNode/banner_img", &MailRow::banner},
                                   {"noGainedNode/noGainedTitle_txt", &MailRow::title},
                                   {"noGainedNode/noGainedContent_txt", &MailRow::words},
                                   {"noGainedNode/time_txt", &MailRow::date},
                                   {"noGainedNode/btn_rewards", &MailRow::collect},
                                   {"noGainedNode/details_btn", &MailRow::details}});
struct MailNodes {
    Node *mask, *close;
    Text* title;
    Node* scroll;
    Text *words, *date;
    Node *reward, *collect;
    std::array<Node*, 3> rewards;
    std::array<Text*, 3> amounts;
};
// The {} stands for the names listed after it, and the arrays are filled in that order: coin, gem,
// score. The amounts in mailDetail_view::OnShow have to keep to it.
const ViewNodes<MailNodes> kMail(
    "mailDetail_view",
    {{"bgmask_tr", &MailNodes::mask},
     {"ViewNode_tr/icon_close_tr", &MailNodes::close},
     {"ViewNode_tr/title_txt", &MailNodes::title},
     {"ViewNode_tr/sv_tr", &MailNodes::scroll},
     {"ViewNode_tr/sv_tr/Viewport/content_txt", &MailNodes::words},
     {"ViewNode_tr/time_txt", &MailNodes::date},
     {"ViewNode_tr/award_tr", &MailNodes::reward},
     {"ViewNode_tr/award_tr/btnGet_tr", &MailNodes::collect},
     {"ViewNode_tr/award_tr/award/{}", &MailNodes::rewards, {"re_coin_tr", "re_gem_tr", "re_score_tr"}},
     {"ViewNode_tr/award_tr/award/{}/amount_txt", &MailNodes::amounts, {"re_coin_tr", "re_gem_tr", "re_score_tr"}}});

void OpenRankUpdate() {
    if (RoomHooks::Get().profile.isRankUpdateDue()) UIManager::Instance()->OpenView("rankUpdate_view");
}

void TellChange() {
    Tell(eMsg::eRefreshMailCollectCoins);
    Tell(eMsg::eRefreshLobbyMailFunctionRedPoint);
}

// Rows are used again for other mails, so the image may have shown a friend's head before. That is
// why Forget comes ahead of the sprite.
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

const ViewNodes<mail_view::Nodes> mail_view::kNodes(
    "mail_view",
    {{"constNode/btnClose_tr", &Nodes::close},
     {"contentBg", &Nodes::page},
     {"contentBg/empty_tr/collectCoinsbtnInvite_tr", &Nodes::invite},
     {"collectAllNode/btnCollectAll_tr", &Nodes::collectAll},
     {"collectAllNode/btnCollectAll_tr/btnCollectAllRedPoint_tr", &Nodes::point},
     {"collectAllNode/btnCollectAll_tr/btnCollectAllRedPoint_tr/btnCollectAllRedPoint_txt", &Nodes::count}});

// --- The box

void mail_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.close});
    SetThen([] { Tell(eMsg::eRefreshLobbyMailFunctionRedPoint); });
    SetupRows(
        mNodes.page.Get(), [this](Node* row, int i) { ShowRow(row, i); },
        [this](int i) { return std::to_string(mRows[static_cast<size_t>(i)].mail->id()); });
    ButtonWarp::Get(mNodes.collectAll.Get(), kClick)->SetClickFunc({this, &mail_view::CollectAll});
    ButtonWarp::Get(mNodes.invite.Get(), kClick)->SetClickFunc([] { UIManager::Instance()->OpenView("share_view"); });
}

void mail_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    for (eMsg id : kMailBus) MsgMgr::Instance()->Regist(id, this);
    mRows.clear();
    RefreshDisplayList();
}

void mail_view::OnHide() {
    UIBase::OnHide();
    for (eMsg id : kMailBus) MsgMgr::Instance()->UnRegist(id, this);
}

bool mail_view::HandleMsg(int, eMsg id, const Extra&) {
    if (id == eMsg::eLobbyReconnect) {  // the answers are lost, and all mails come again
        // Rows kept over a reconnect would be marked as collected while the lobby's list is still
        // empty. Requests kept in sAsked would make Collect ignore new taps on their mails until
        // the ten seconds are over.
        sAsked.clear();
        mRows.clear();
    }
    RefreshDisplayList();
    return false;
}

// Marking comes first, so that a mail which has just gone keeps its row by its mark. New mails are
// pushed to the front: a list of 1, 2, 3 gives the rows 3, 2, 1. If 2 is then collected, three
// rows remain for the moment, but count is 2, as it leaves out collected mails.
void mail_view::RefreshDisplayList() {
    MarkCollected();
    std::erase_if(mRows, [&](auto& row) { return !row.collected && !People::Get().CanBeCollected(*row.mail); });
    std::set<int64_t> shown;
    for (auto& row : mRows) shown.insert(row.mail->id());
    int count = 0;
    for (auto& mail : People::Get().collectCoinsList) {
        if (!People::Get().CanBeCollected(*mail)) continue;
        ++count;
        // The insertion fails for an id that already has a row. A mail that comes back while its
        // row still says collected therefore waits for the refresh that follows that row's
        // removal.
        if (shown.insert(mail->id()).second) mRows.push_front({mail});
    }
    ButtonWarp::Get(mNodes.collectAll.Get(), kClick)->SetBtnState(count ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    ShowNode(mNodes.point, count > 0);
    ShowText(mNodes.count, std::to_string(count));
    ShowRows(mNodes.page.Get(), mRows.size());
}

/// What the lobby no longer holds.
void mail_view::MarkCollected() {
    constexpr float kShown = 1.5f;
    std::set<int64_t> held;
    for (auto& mail : People::Get().collectCoinsList) held.insert(mail->id());
    // Rows that vanish together share a number, and mTimes takes it only if there was such a row.
    // With mTimes at 4, two vanished mails get 5 and one timer; a mail that goes a second later
    // gets 6 and its own full time. If nothing vanished, mTimes stays 4 and no timer starts.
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

void mail_view::ShowRow(Node* node, int index) {
    const MailRow row = kMailRow.Find(node);
    const auto& [mail, collected] = mRows[static_cast<size_t>(index)];
    const MailText text = MailText::Read(*mail, false);
    ShowNode(row.waiting, !collected);
    ShowNode(row.collected, collected);
    ShowBanner(row.banner, text);
    ShowText(row.title, text.title);
    SetFitting(row.words, text.content, 22);
    ShowText(row.date, text.date);
    // The taps hold the id and the mail, not the index, which shifts as rows come and go. The
    // copied shared_ptr keeps the mail alive for the detail page even when the lobby has dropped
    // it.
    ButtonWarp::Get(row.collect, kClick)->SetClickFunc([id = mail->id()] { Collect(id); });
    ButtonWarp::Get(row.details, kClick)->SetClickFunc([mail = mail] {
        UIManager::Instance()->OpenView("mailDetail_view", {mail});
    });
}

// --- Collecting

void mail_view::Collect(int64_t id) {
    constexpr double kPatience = 10;  // seconds; then there will be no answer
    const double now = Engine::Get().GetRealTime();
    // A second tap on the same mail is ignored while its answer may still come: asked at 100, a
    // tap at 106 does nothing and one at 111 sends again.
    const bool isUnderWay = std::ranges::any_of(
        sAsked, [&](auto& asked) { return asked.id == id && std::abs(now - asked.time) <= kPatience; });
    if (isUnderWay) return;
    NetMgr::Instance()->RegistHandle(CMD_S2C_ROLE_RET_DOLLOE_REWAD, &mail_view::OnCollected);
    gin::role::GetColloeRewad collect;
    collect.set_mailid(id);
    // The session number is read before and after sending, so that the request's own lies strictly
    // between. If the two reads give 7 and 9, the answer with session 8 belongs to this mail.
    // Nothing else may be sent between the reads.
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
    // Done before the answer is checked for errors, so that a mail whose collecting failed can be
    // tapped again at once. The id is copied first, because erasing invalidates the iterator.
    if (asked != sAsked.end()) sAsked.erase(asked);
    if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
    if (!data.Read(answer) || !answer.success()) return TipsMessage::Open(Localization::GetStr("EMAIL_FAILED"), 5);
    // Only the lobby's list is changed here. The row is marked by MarkCollected when the message
    // told below reaches an open box.
    std::erase_if(People::Get().collectCoinsList, [&](auto& mail) { return mail->id() == id; });
    TellChange();
    OpenRankUpdate();
}

void mail_view::OnAllCollected(const S2CMsgData& data) {
    gin::role::RetClickCoreward answer;
    if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
    if (!data.Read(answer) || !answer.success()) return TipsMessage::Open(Localization::GetStr("EMAIL_FAILED"), 5);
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
    // The rank view waits for the message box instead of covering it, and is considered only when
    // season points were among the rewards.
    const Action then = answer.seasonscore() > 0 ? Action(OpenRankUpdate) : Action();
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("EMAIL_REWARD_1"), sum, then,
                                          Localization::GetStr("SHARED_18"), {}, "", then);
}

// --- One mail

void mailDetail_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    const MailNodes n = kMail.Find(GetNode());
    CloseBy({n.mask, n.close});
    // The page can already be closed at this point, so without a mail it stays empty but does not
    // trap the player.
    const auto* mail = args.As<mail_view::Mail>(0);
    if (!mail || !*mail) return;

    const MailText text = MailText::Read(**mail, true);
    ShowText(n.title, text.title);
    ShowText(n.words, text.content);
    ShowText(n.date, text.date);
    ShowNode(n.reward, text.HasReward());
    if (!text.HasReward()) {
        constexpr float kRoom = 130;  // what the reward leaves to the text
        // With a centred pivot the upper edge stays where it is and only the lower one moves. A
        // height of 400 around y 0 reaches from 200 to -200; 530 around -65 reaches from 200 to
        // -330.
        n.scroll->SetSizeDelta(n.scroll->GetSizeDelta() + Vec2(0, kRoom));
        n.scroll->SetAnchoredPosition(n.scroll->GetAnchoredPosition() - Vec2(0, kRoom / 2));
    }
    const int64_t amounts[] = {text.gold, text.gems, text.points};
    for (size_t i = 0; i < n.rewards.size(); ++i) {
        ShowNode(n.rewards[i], amounts[i] > 0);
        ShowText(n.amounts[i], Amount(amounts[i]));
    }
    // The id is copied because mail points into args, which need not live until the tap.
    EventListener::get(n.collect)->onClick = [this, id = (*mail)->id()] {
        mail_view::Collect(id);
        Close();
    };
}

}  // namespace cr
