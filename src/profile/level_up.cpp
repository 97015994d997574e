#include "profile/level_up.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/localization.h"
#include "core/msg_mgr.h"
#include "core/sounds.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/graphic.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/lobby_view.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/lvup_view",
                       {"maskUI_tr", "viewNode_tr/effectBg_tr", "viewNode_tr/startsEffect_tr", "viewNode_tr/level_txt",
                        "rewardNode_tr/coinNode_tr/coin_txt", "rewardNode_tr/privateNode_tr/private_txt",
                        "rewardNode_tr/chatNode_tr/chat_txt", "btnClose_tr"});

constexpr const char* kRewards[] = {"rewardNode_tr/coinNode_tr", "rewardNode_tr/privateNode_tr",
                                    "rewardNode_tr/chatNode_tr"};  // in the order in which they come
constexpr float kFade = .5f;

OpacityGroup* Hide(Node* n) {
    auto* group = n->GetOrAdd<OpacityGroup>();
    group->SetAlpha(0);
    return group;
}

}  // namespace

void lvup_view::OnCreate() {
    UIBase::OnCreate();
    BackKey::Set(GetNode(), {this, &lvup_view::OnClickClose}, {"btnClose_tr", "maskUI_tr"});
}

void lvup_view::OnShow(const Args&) {
    UIBase::OnShow({});
    InitData();
    for (const char* path : kRewards) ShowPart(GetNode(), path, false);
    ShowPart(GetNode(), "btnClose_tr", false);
    ShowPart(GetNode(), "viewNode_tr/startsEffect_tr", false);
    Node* card = GetNode()->Find("viewNode_tr");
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
    for (int i = last < 0 ? level : last + 1; i <= level; ++i) {
        gold += rows.GetInt(i, "gold_arg");
        table = std::max(table, rows.GetInt(i, "private"));
        chat = std::max(chat, rows.GetInt(i, "chat"));
    }
    ShowText(GetNode(), "viewNode_tr/level_txt", std::to_string(level));
    ShowText(GetNode(), "rewardNode_tr/coinNode_tr/coin_txt", Amount(gold));
    showRewardNodes.push_back(GetNode()->Find(kRewards[0]));
    auto add = [&](int item, const char* path, const char* text) {
        if (item < 0) return;
        ShowText(GetNode(), text, Localization::GetStr(items.GetStr(item, "language_id")));
        showRewardNodes.push_back(GetNode()->Find(path));
    };
    add(table, kRewards[1], "rewardNode_tr/privateNode_tr/private_txt");
    add(chat, kRewards[2], "rewardNode_tr/chatNode_tr/chat_txt");
    const float apart = showRewardNodes.size() == 2 ? 300 : 285;
    const float first = -apart * static_cast<float>(showRewardNodes.size() - 1) / 2;
    for (size_t i = 0; i < showRewardNodes.size(); ++i)
        showRewardNodes[i]->SetLocalPosition({first + apart * static_cast<float>(i), -11.3f, 0});
}

void lvup_view::ShowRewards() {
    Node* stars = GetNode()->Find("viewNode_tr/startsEffect_tr");
    stars->SetActive(true);
    SingleAnimation::Get(stars)->ShowAni(FadeTo(Hide(stars), 1, 1).SetLoops(-1));
    for (auto& reward : showRewardNodes) reward->SetActive(true);
    ShowPart(GetNode(), "btnClose_tr", true);
    Sequence s;
    for (const char* path : {kRewards[0], kRewards[1], kRewards[2], "btnClose_tr"})
        s.Append(FadeTo(Hide(GetNode()->Find(path)), 1, kFade));
    s.Call([this] {
        canBeClose = true;
        ClosePageAnimation(5);
    });
    SingleAnimation::Get(GetNode()->Find("rewardNode_tr"))->ShowAni(s);
}

void lvup_view::OnClickClose() {
    if (!std::exchange(canBeClose, false)) return;  // once: a second tap would start it all again
    PlaySound(kCloseSound);
    ClosePageAnimation(0);
}

void lvup_view::ClosePageAnimation(float delay) {
    Node* card = GetNode()->Find("viewNode_tr");
    Node* button = GetNode()->Find("btnClose_tr");
    SingleAnimation::Get(card)->ShowAni(FadeTo(card->GetOrAdd<OpacityGroup>(), 0, kFade).SetDelay(delay));
    SingleAnimation::Get(button)->ShowAni(
        FadeTo(button->GetOrAdd<OpacityGroup>(), 0, kFade).SetDelay(delay).OnComplete({this, &lvup_view::Fly}));
}

void lvup_view::Fly() {
    canBeClose = false;
    PlaySound(eSound::eRewardFlies);
    Sequence s;
    for (auto& reward : showRewardNodes) {
        s.Insert(0, MoveTo(reward.Get(), lobby_view_v2::inboxPosition, kFade));
        s.Insert(0, ScaleTo(reward.Get(), Vec3(0), kFade));
    }
    s.CallAt(kFade, [this] { UIManager::Instance()->CloseView("lvup_view", this); });
    SingleAnimation::Get(GetNode()->Find("rewardNode_tr"))->ShowAni(s);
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
            mLevel = LevelFormula::TranslateExp2Lv((before.roleid() == mRole ? before : now).exp());
        }
        const int level = LevelFormula::TranslateExp2Lv(now.exp());
        const int last = std::exchange(mLevel, level);
        if (last >= level) return false;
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
    watch = {};
    MsgMgr::Instance()->Regist(eMsg::eRefreshHeadInfo, &watch);
}

}  // namespace cr
