#pragma once
#include <array>
#include <cstdint>
#include <ctime>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "boot/i_lobby.h"
#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "engine/tween.h"
#include "lobby/lobby_types.h"
#include "net/heart.h"
#include "net/net_mgr.h"

namespace gin::common {
class PlayerInfo;
}
namespace gin::role {
class ActiveType;
class CollcetMsg;
class FriendList;
class LoginRsp;
class NotifySpecialOffer;
class PrixState;
class QuizSeasonState;
class RewardItem;
class RoomChipControlRes;
class S2CLuckySpinData;
class SpecialInfo;
}  // namespace gin::role

namespace cr {

class WebSocketConnect;

/// Makes this room known to those below: the log-in, the heartbeats, the scripts, the views. Once, at the start.
void RegistLobby();

/// The logged-in player's lobby: the connection kept whatever is played, and all that the server said over it. Views
/// and tables read the state here; the handlers of the pushes stand in lobby_*.cpp by theme. A log-out ends it: keep
/// no pointer to it, ask Instance() each time.
class GameLobby : public Singleton<GameLobby>,
                  public ILobby,
                  public IMsg,
                  public IWebConfig,
                  public IWebStateCallBack,
                  public IWebUserInterface {
public:
    template <class T>
    using List = std::vector<std::shared_ptr<T>>;

    // --- The player

    /// Never none; empty before the first answer. Pushes keep its player information up to date.
    std::shared_ptr<gin::role::LoginRsp> mLoginRsp;
    std::shared_ptr<gin::role::LoginRsp> mlastLoginRsp;  ///< the same as it was before the last push; never none
    gin::common::PlayerInfo& GetPlayer() const;          ///< of mLoginRsp
    float GetGemNum() const;                             ///< the gems in thousands, two decimals
    static float ChangeNumTwo(int64_t num);
    /// A player's name on one line; single: also short.
    static std::string ShowpPlayerName(std::string_view orgName, bool single);

    // --- The choice of a game

    bool isConnectMatch = false;  ///< a match request is on its way
    PlayMethodType mCurChooseGameType = PlayMethodType::Play_13;
    cr::ePrivateGameState ePrivateGameState = cr::ePrivateGameState::NoPrivate;
    cr::ePrivateGameType ePrivateGameType = cr::ePrivateGameType::Play_13;
    int mCurPointIndex = 0;  ///< the row of the stake, which match requests send
    int mCurPointScore = 0;  ///< its value, as the table shows it
    int mCurAllowJoker = 0, mCurKnockAndGin = 0, mCurSettleCondition = 50;

    /// The stakes of a game; none yet: they are asked for, and eRefGameChipsData tells when they are there.
    std::shared_ptr<const gin::role::RoomChipControlRes> GetGameChipsDataCarry(PlayMethodType type);
    void UpdataGameChipsControl(const gin::role::RoomChipControlRes& table);
    std::map<PlayMethodType, std::shared_ptr<const gin::role::RoomChipControlRes>> mGameChipsControl;
    bool tournamentActive = false;  ///< the tournament has an open stake

    void EnterTutorialGame();

    // --- Tables and the way back from them

    static bool IsInGame(bool showLog);  ///< at any table
    static bool InGame() { return IsInGame(false); }
    /// Runs once when the player is back from the table; of actions with one name, only the last.
    void AddEnterLobbyAction(std::string_view actionName, Action ac);
    /// The same, when the lobby's screen is shown.
    void AddShowLobbyViewAction(std::string_view actionName, Action ac);
    void EnterLobby();
    void ShowLobbyView();
    std::vector<Action> onOpenAction;                    ///< the lobby's screen runs them when it opens
    bool mIsInLobby = true;                              ///< the lobby's screen is shown
    float mGamesPlace = 0;                               ///< how far its games were scrolled, 0 to 1
    const std::array<int, 3> mEnterContentIdx{1, 3, 8};  ///< chat lines by which a player greets a table

    // --- The server's clock, in seconds

    int64_t ServerTime() const;
    void SetServerTime(int64_t seconds);
    static std::tm GetDateTime(int64_t seconds);  ///< the day and time that the servers live by

    // --- Friends, chat, mail

    List<gin::role::FriendList> friendsList;
    std::vector<std::string> facebookFriendsList;
    std::shared_ptr<gin::role::FriendList> GetFriendItemData(std::string_view id) const;
    bool IsContainFriend(std::string_view id) const { return GetFriendItemData(id) != nullptr; }
    void UpdateFriendsSendGoldState(const List<gin::role::FriendList>& friends, bool isSend);
    void UpdateFriendsSendGoldState(std::string_view id, bool isSend);

    std::vector<std::string> mBlackList;
    void AnalysisBlackList(std::string_view text);
    bool IsContainInBlackList(std::string_view role) const;
    bool IsEmptyBlackList() const { return mBlackList.empty(); }
    void AddBlackList(const std::string& role);
    void RemoveBlackList(std::string_view role);

    using ChatLines = std::deque<globalChatDataItem>;
    static constexpr size_t kMostChatLines = 50;
    ChatLines lobbyChatBackupsDatas, lobbyChatDatas, tableChatDatas;
    int unread = 0;  ///< lines of the lobby's chat
    eChatColor mColorSetting = eChatColor::eWhite;

    List<gin::role::CollcetMsg> collectCoinsList;  ///< mails with something in them
    bool CanBeCollected(const gin::role::CollcetMsg& mail) const;
    List<gin::role::SpecialInfo> exclusiveItemsList;
    std::vector<int> mBuyedEmojis;
    bool blessRedPoint() const { return _blessRedPoint; }
    void SetBlessRedPoint(bool on);
    std::string mInviteCode;
    static inline std::string sInvitationMark = "<CARDROOM";  ///< how an invitation begins
    void InvitationCode();  ///< redeems the invitation on the clipboard, if there is one

    // --- Rewards, offers and competitions

    int brokenValue() const;  ///< who has less gold is bankrupt
    bool BrokeHelp() const;   ///< help is due
    void OpenBroke();         ///< offers it, at once or after the table
    void AddBrokeHelp();      ///< after the table

    std::map<ActivityType, std::shared_ptr<gin::role::ActiveType>> openActivityItemDic;
    std::vector<Tween> activityTweens;  ///< they count the seconds down
    bool IsOpenSpinActivity() const { return openActivityItemDic.count(ActivityType::LuckSpin) > 0; }

    List<gin::role::RewardItem> mCurRewardFromAdsItemList;
    bool mCurRewardFromAdsGainedFinish = false;
    int mRewardFromAdsTotalSurplusTime = 0;  ///< seconds until they start anew
    Tween totalSurplusTime_RewardFromAds, mCurItemSurplusTime_RewardFromAds;
    void UpdateCurrentTween_RewardFromAds(Tween countdown);
    void ReleaseDataWhenRewardsFromAdsFinsihed();

    std::shared_ptr<gin::role::S2CLuckySpinData> _curLuckSpinData;  ///< these four: none until the server speaks
    std::shared_ptr<gin::role::NotifySpecialOffer> SpecialOffer;
    std::shared_ptr<gin::role::PrixState> PSinfo;
    std::shared_ptr<gin::role::QuizSeasonState> quizInfo;
    std::vector<eSkipDetail> mMaskSkipDetails{eSkipDetail::SpecialSale, eSkipDetail::Prix};  ///< not offered now
    std::map<eRedPointEnum, bool> mRedPointFreshs;
    bool GetRedPointShow(eRedPointEnum point) const;
    std::vector<int> spinTaskStateList, lastRewardIndexList;
    bool spinFinish = false;
    int64_t mCoolEndTime = -1;        ///< of the exchange of gold for gems
    int64_t PrivateRoomTime() const;  ///< seconds of private tables left

    // --- Notices

    std::deque<std::string> mHorseLampCons;  ///< lines that wait for the marquee
    static bool GetIsShowNotice(int64_t version);
    static void needUpdate(const std::string& url);  ///< its page, and the end of this run
    bool IsNotification = false;                     ///< push messages are welcome
    bool isDeliver = false;                          ///< parts of the profile and the settings stay hidden

    // --- The connection

    void SetLoginAccount(const gin::account::LoginRsp& answer) override;
    void LobbyEnter() override;
    bool IsConnecting() const override;
    /// Dropped while there is no connection.
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) override;
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract, int count);
    void SendNetMsg(int id, std::string body);
    uint32_t Ask(eMsgId id, const google::protobuf::Message& contract);  ///< returns the session of its answer
    /// How quickly the server answers; lost without a link.
    eNetQuality GetQuality() const;

    void Init() override;
    void ReleaseIns() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    bool OnReConnect() override;
    eMsgId GetS2CHeart() override { return eMsgId::CMD_S2C_ROLE_KEEPALIVE; }
    std::string GetHost() override;
    void OnConnectSuc() override;
    std::string GetWebUniqueName() override { return "LobbyNet_____"; }
    void TryTimeOutCallBack() override;
    void CallState(int state) override { mWebStateCallBack(state); }

private:
    friend Singleton;
    GameLobby();
    void ReleaseData();
    void ReConnectReleaseData();
    void LobbyConnectServerCallBack(const S2CMsgData& data);
    void ConnectErrorControl(const S2CMsgData& data);
    bool ReBuildGame();
    void TableChatInfo(const globalChatDataItem& line);
    void GetFaceBookFriendsData(const std::vector<std::string>& ids);

    using NamedActions = std::vector<std::pair<std::string, Action>>;
    static void Keep(NamedActions& actions, std::string_view name, Action ac);
    static void RunOnce(NamedActions& actions);

    std::shared_ptr<WebSocketConnect> mWeb;
    std::vector<std::pair<eMsgId, NetMgr::Handler>> mMsgCallBacks;
    NamedActions mBackLobbyInvoke, mShowLobbyViewInvoke;
    int64_t serverTime = 0;
    double syncTime = 0;
    bool _blessRedPoint = false;
};

}  // namespace cr
