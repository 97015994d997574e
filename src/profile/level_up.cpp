/*
 * Notices when the player's experience reaches a new level and celebrates it on a page. LevelWatch
 * compares levels at each eRefreshHeadInfo, writes the range into the static fields before and
 * level, and opens the page now or, during a game, hands the opening to the lobby. The page runs
 * as a chain in which each animation starts the next: the card grows, the rewards fade in,
 * everything waits for a tap or five seconds, then the rewards fly off and the view closes. The
 * static fields have to be set before OnShow reads them.
 */
#include "profile/level_up.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/localization.h"
#include "core/msg_mgr.h"
#include "core/small_widgets.h"
#include "core/sounds.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/graphic.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/lobby_view.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

constexpr float kLevelFade = .5f;

OpacityGroup* Hide(Node* n) {
    auto* group = n->GetOrAdd<OpacityGroup>();
    group->SetAlpha(0);
    return group;
}

}  // namespace

const ViewNodes<lvup_view::Nodes> lvup_view::kNodes(
    "lvup_view", {{"maskUI_tr", &Nodes::mask},
                  {"btnClose_tr", &Nodes::close},
                  {"viewNode_tr", &Nodes::card},
                  {"viewNode_tr/startsEffect_tr", &Nodes::stars},
                  {"viewNode_tr/level_txt", &Nodes::level},
                  {"rewardNode_tr", &Nodes::all},
                  {"rewardNode_tr/{}", &Nodes::rewards, {"coinNode_tr", "privateNode_tr", "chatNode_tr"}},
                  {"rewardNode_tr/{}",
                   &Nodes::words,
                   {"coinNode_tr/coin_txt", "privateNode_tr/private_txt", "chatNode_tr/chat_txt"}}});

void lvup_view::OnCreate() {
    UIBase::OnCreate();
    mNodes = kNodes.Find(GetNode());
    BackKey::Set(GetNode(), {this, &lvup_view::OnClickClose}, {mNodes.close, mNodes.mask});
}

void lvup_view::OnShow(const Args&) {
    UIBase::OnShow({});
    InitData();
    for (auto& reward : mNodes.rewards) ShowNode(reward, false);
    ShowNode(mNodes.close, false);
    ShowNode(mNodes.stars, false);
    Node* card = mNodes.card.Get();
    card->SetLocalScale(Vec3(0));
    SingleAnimation::Get(card)->ShowAni(
        ScaleTo(card, Vec3(1.2f), .5f).SetEase(eEase::eOutBack).OnComplete({this, &lvup_view::ShowRewards}));
    PlaySound(eSound::eLevelUp);
}

void lvup_view::InitData() {
    showRewardNodes.clear();
    if (level < 0) return;
    const auto& rows = XLuaMgr::Instance()->lvup_reward;
    const auto& items = XLuaMgr::Instance()->item;
    int64_t gold = 0;
    int table = -1, chat = -1;
    const int last = std::exchange(before, -1);
    // With before = 7 and level = 10 this adds up the gold of levels 8, 9 and 10 and keeps the
    // highest table and chat item among them. With before = -1 it covers level 10 alone. The
    // exchange above clears before, so the same levels are not summed again at the next opening.
    for (int i = last < 0 ? level : last + 1; i <= level; ++i) {
        gold += rows.GetInt(i, "gold_arg");
        table = std::max(table, rows.GetInt(i, "private"));
        chat = std::max(chat, rows.GetInt(i, "chat"));
    }
    ShowText(mNodes.level, std::to_string(level));
    ShowText(mNodes.words[0], Amount(gold));
    showRewardNodes.push_back(mNodes.rewards[0]);
    auto add = [&](int item, size_t reward) {
        // Negative means that no level in the range brings such an item; 0 counts as one.
        if (item < 0) return;
        ShowText(mNodes.words[reward], Localization::GetStr(items.GetStr(item, "language_id")));
        showRewardNodes.push_back(mNodes.rewards[reward]);
    };
    add(table, 1);
    add(chat, 2);
    const float apart = showRewardNodes.size() == 2 ? 300 : 285;
    // Centres the row on 0: three rewards stand at -285, 0 and 285, two at -150 and 150, a single
    // one at 0.
    const float first = -apart * static_cast<float>(showRewardNodes.size() - 1) / 2;
    for (size_t i = 0; i < showRewardNodes.size(); ++i) {
        Node* reward = showRewardNodes[i].Get();
        reward->SetLocalPosition(Vec3(Mirrored::Place(reward, {first + apart * static_cast<float>(i), -11.3f}), 0));
    }
}

void lvup_view::ShowRewards() {
    Node* stars = mNodes.stars.Get();
    stars->SetActive(true);
    SingleAnimation::Get(stars)->ShowAni(FadeTo(Hide(stars), 1, 1).SetLoops(-1));
    for (auto& reward : showRewardNodes) reward->SetActive(true);
    ShowNode(mNodes.close, true);
    Sequence s;
    // Takes all three rewards, also those that stay inactive, so the fades last 4 * 0.5 = 2
    // seconds with the button's, however many rewards are shown. Hide runs while the sequence is
    // built, so they all start out transparent together.
    for (auto& reward : mNodes.rewards) s.Append(FadeTo(Hide(reward.Get()), 1, kLevelFade));
    s.Append(FadeTo(Hide(mNodes.close.Get()), 1, kLevelFade));
    s.Call([this] {
        // From here on a tap can close the page; until then OnClickClose ignores it.
        canBeClose = true;
        ClosePageAnimation(5);
    });
    SingleAnimation::Get(mNodes.all.Get())->ShowAni(s);
}

void lvup_view::OnClickClose() {
    if (!std::exchange(canBeClose, false)) return;  // once: a second tap would start it all again
    PlaySound(kCloseSound);
    ClosePageAnimation(0);
}

void lvup_view::ClosePageAnimation(float delay) {
    Node *card = mNodes.card.Get(), *button = mNodes.close.Get();
    // Takes the group as it is, since Hide would blank the card before the delay is over.
    SingleAnimation::Get(card)->ShowAni(FadeTo(card->GetOrAdd<OpacityGroup>(), 0, kLevelFade).SetDelay(delay));
    // Both fades take equally long, but Fly hangs on one of them, so that it runs once.
    SingleAnimation::Get(button)->ShowAni(
        FadeTo(button->GetOrAdd<OpacityGroup>(), 0, kLevelFade).SetDelay(delay).OnComplete({this, &lvup_view::Fly}));
}

void lvup_view::Fly() {
    // The page may have left by itself with the flag still set; a tap during the flight must not
    // start the closing again.
    canBeClose = false;
    PlaySound(eSound::eRewardFlies);
    Sequence s;
    for (auto& reward : showRewardNodes) {
        // Moving and shrinking both start at 0, for all rewards at once; the view closes when they
        // end.
        s.Insert(0, MoveTo(reward.Get(), lobby_view_v2::inboxPosition, kLevelFade));
        s.Insert(0, ScaleTo(reward.Get(), Vec3(0), kLevelFade));
    }
    s.CallAt(kLevelFade, [this] { UIManager::Instance()->CloseView("lvup_view", this); });
    SingleAnimation::Get(mNodes.all.Get())->ShowAni(s);
}

// --- When

namespace {

class LevelWatch : public IMsg {
public:
    bool HandleMsg(int, eMsg, const Extra&) override {
        auto* lobby = GameLobby::Instance();
        const auto &now = lobby->GetPlayer(), &before = lobby->mlastLoginRsp->playeinfo();
        if (now.roleid() != mRole) {  // somebody else has logged in
            mRole = now.roleid();
            lvup_view::before = -1;
            // The login answer, if it is this player's, gives the level to start from, so a rise
            // since then is still noticed. Otherwise the present level is the start and nothing is
            // celebrated.
            mLevel = LevelFormula::TranslateExp2Lv((before.roleid() == mRole ? before : now).exp());
        }
        const int level = LevelFormula::TranslateExp2Lv(now.exp());
        const int last = std::exchange(mLevel, level);
        // mLevel has already taken the new value, also when the level fell.
        if (last >= level) return false;
        // Rising from 4 to 6 sets before = 4. If 7 follows while the page waits, before stays 4
        // and the page covers 5 to 7.
        if (lvup_view::before < 0) lvup_view::before = last;  // else its page still waits
        lvup_view::level = level;
        auto open = [] { StackUIManager::Instance()->AddUi("lvup_view"); };
        GameLobby::InGame() ? lobby->AddShowLobbyViewAction("lvup_view", open) : open();
        return false;
    }

private:
    std::string mRole;
    int mLevel = 0;
};

}  // namespace

void WatchLevels() {
    static LevelWatch watch;
    // Forgets the last player, so the next message sets a new starting level. The object is static
    // because it stays registered after this function returns.
    watch = {};
    MsgMgr::Instance()->Regist(eMsg::eRefreshHeadInfo, &watch);
}

}  // namespace cr
