#pragma once
#include <functional>
#include <map>

#include "core/button_warp.h"
#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "lobby/lobby_types.h"

namespace cr {

struct S2CMsgData;

/// The room everyone comes back to: the player, the games, and how it stands with all that runs beside them. It keeps
/// nothing itself but shows what GameLobby holds, anew whenever the bus says that it changed.
class lobby_view_v2 : public UIBase, public IMsg {
public:
    static inline bool mFirstOpen = true;  ///< in this run

    static inline Vec3 inboxPosition{0};  ///< where mail lies: rewards fly there

    static inline TexturePtr lobbyBackground;  ///< a still picture of the screen, blurred; none until it is taken
    static void RenderLobbyBackgound();

    void DisplayAni();  ///< comes softly
    void UpdateBlessRedPoint(bool on);
    void RewardsFromAdsDispear() { rewardFromAdsTween.Kill(); }

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnRelease() override;
    void OnUpdate() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void BindButtons();
    void FindInbox();
    void InitLobbyItems();
    void ShowTableScene(bool on);
    void FadeChat(float alpha);
    void OnClickHeadInfo();
    void OnClickGlobalChat();
    void UpdateHeadInfo();
    void RefreshMailRedPoint();
    void RefreshRedPoints();
    void RefUnread();

    // What runs down with time (lobby_panels.cpp).
    void InitDailyPrix();
    void ShowDailyPrixTime();
    void OnClickSignUpGame();
    void RefreshRewardFromAdState();
    void RefreshGoldToGemDoor();
    void FreshCoolTime();
    void OnClickPlayPrivateGame();
    void WinningGoalsPoint(const S2CMsgData& data);
    void GoalTournamentMethod();  ///< what is special about its tile
    void ShowSeason(Text* time) const;
    void InitStr();

    struct Nodes {
        Ref<Node> all;
        Ref<Text> name;
        Ref<Image> head;
        Ref<Node> headPoint;
        Ref<Text> level;
        Ref<Node> goldPlace;
        Ref<Text> gold;
        Ref<Node> gemPlace;
        Ref<Text> gems;
        Ref<Node> store, matches, videos, videoReady, videoWaits;
        Ref<Text> videoTime;
        Ref<Node> friends, friendsPoint, mail, mailPoint, help, settings, chat;
        Ref<Node> unreadBadge;
        Ref<Text> unread;
        Ref<Node> games, tile, tiles, rewards, gemsForGold;
        Ref<Text> gemsForGoldTime;
        Ref<Node> tournament;
        Ref<Node> tournamentName;
        Ref<Text> tournamentTime;
        Ref<Node> tournamentPrize;
        Ref<Node> football, footballPoint;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::map<PlayMethodType, std::function<void(Node*)>> mItemInit_;
    std::map<PlayMethodType, Action> mItemClick_;
    std::map<int, Action> mUiClose;  ///< run when the screen ends
    Tween _uiShowAni, _gobalChatIconAni, rewardFromAdsTween;
    Ref<ButtonWarp> tournament;
    int64_t _timeDailyPrix = -1, mSurCoolTime = -1;  ///< when they end, by the server's clock
    float mulOneTime = 0;
    bool _canGold2Gem = false, mHasShownTournament = false;
    SpritePtr _gold2GemOpenSp, _gold2GemCloseSp;
    std::string mOpenSoonTxt_, mTimeShowTxt_;
};

}  // namespace cr
