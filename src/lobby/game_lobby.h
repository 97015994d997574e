#pragma once
#include <array>
#include <cstdint>
#include <ctime>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "boot/i_lobby.h"
#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "lobby/lobby_types.h"
#include "net/net_mgr.h"

namespace gin::common {
class PlayerInfo;
}
namespace gin::role {
class LoginRsp;
}

namespace cr {

class WebSocketConnect;
struct Contests;
struct GameChoice;
struct Offers;
struct People;
struct Rewards;

/// Makes this room known to those below: the log-in, the heartbeats, the scripts, the views. Once, at the start.
void RegistLobby();

/// The logged-in player's lobby: the connection kept whatever is played, and all that the server said over it. What
/// it said stands in records by theme (game_choice.h, people.h, offers.h, rewards.h, contests.h), beside the
/// handlers of its pushes. A log-out ends it: keep no pointer to it, ask Instance() each time.
class GameLobby : public Singleton<GameLobby>,
                  public ILobby,
                  public IMsg,
                  public IWebConfig,
                  public IWebStateCallBack,
                  public IWebUserInterface {
public:
    ~GameLobby() override;

    // --- The player

    static bool IsLoggedIn();  ///< asking makes no lobby where there is none
    /// Never none; empty before the first answer. Pushes keep its player information up to date.
    std::shared_ptr<gin::role::LoginRsp> mLoginRsp;
    std::shared_ptr<gin::role::LoginRsp> mlastLoginRsp;  ///< the same as it was before the last push; never none
    gin::common::PlayerInfo& GetPlayer() const;          ///< of mLoginRsp
    float GetGemNum() const;                             ///< the gems in thousands, two decimals
    static float ChangeNumTwo(int64_t num);
    /// A player's name on one line; single: also short.
    static std::string ShowpPlayerName(std::string_view orgName, bool single);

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

    // --- Notices

    std::deque<std::string> mHorseLampCons;  ///< lines that wait for the marquee
    static bool GetIsShowNotice(int64_t version);
    static void needUpdate(const std::string& url);  ///< its page, and the end of this run
    bool IsNotification = false;                     ///< push messages are welcome
    int mNotificationAsks = 0;                       ///< to turn that; the server has yet to answer
    bool isDeliver = false;                          ///< parts of the profile and the settings stay hidden

    // --- The connection

    void SetLoginAccount(const gin::account::LoginRsp& answer) override;
    void LobbyEnter() override;
    bool IsConnecting() const override;
    /// Dropped while there is no connection.
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) override;
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract, int count);
    void SendNetMsg(int id, std::string body);
    bool HasLink() const;    ///< however slow
    bool IsGivenUp() const;  ///< the link is gone for good, not only slow: the player is told to log in again

    void Init() override;
    void ReleaseIns() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    bool OnReConnect() override;
    eMsgId GetS2CHeart() override { return eMsgId::CMD_S2C_ROLE_KEEPALIVE; }
    std::string GetHost() override;
    void OnConnectSuc() override;
    std::string GetWebUniqueName() override { return "LobbyNet_____"; }
    void TryTimeOutCallBack() override;
    void CallState(int state) override;

private:
    friend Singleton;
    GameLobby();
    void ReleaseData();
    void ReConnectReleaseData();
    void LobbyConnectServerCallBack(const S2CMsgData& data);
    void ConnectErrorControl(const S2CMsgData& data);
    bool ReBuildGame();
    bool TryNewLogin();
    void TableChatInfo(const globalChatDataItem& line);
    void GetFaceBookFriendsData(const std::vector<std::string>& ids);

    using NamedActions = std::vector<std::pair<std::string, Action>>;
    static void Keep(NamedActions& actions, std::string_view name, Action ac);
    static void RunOnce(NamedActions& actions);

    friend GameChoice;
    friend People;
    friend Offers;
    friend Rewards;
    friend Contests;
    struct Records;
    std::unique_ptr<Records> mRecords;
    std::shared_ptr<WebSocketConnect> mWeb;
    std::vector<std::pair<eMsgId, NetMgr::Handler>> mMsgCallBacks;
    NamedActions mBackLobbyInvoke, mShowLobbyViewInvoke;
    int64_t serverTime = 0;
    double syncTime = 0;
};

}  // namespace cr
