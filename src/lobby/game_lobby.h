#pragma once
#include <memory>

#include "boot/i_lobby.h"
#include "core/singleton.h"
#include "net/heart.h"
#include "net/net_mgr.h"

namespace cr {

class WebSocketConnect;

/// Makes this room known to those below: the log-in, the heartbeats, the scripts, the views. Once, at the start.
void RegistLobby();

/// The lobby's server: the connection that a logged-in player keeps, whatever is played.
class GameLobby : public Singleton<GameLobby>,
                  public ILobby,
                  public IWebConfig,
                  public IWebStateCallBack,
                  public IWebUserInterface {
public:
    void SetLoginAccount(const gin::account::LoginRsp& answer) override;
    void LobbyEnter() override;
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) override;
    void SendNetMsg(int id, std::string body);
    /// How quickly the server answers; lost without a link.
    eNetQuality GetQuality() const;

    void Init() override;
    void ReleaseIns() override;

    bool OnReConnect() override;
    eMsgId GetS2CHeart() override { return eMsgId::CMD_S2C_ROLE_KEEPALIVE; }
    std::string GetHost() override;
    void OnConnectSuc() override;
    std::string GetWebUniqueName() override { return "LobbyNet_____"; }
    void TryTimeOutCallBack() override;
    void CallState(int state) override { mWebStateCallBack(state); }

private:
    friend Singleton;
    GameLobby() = default;
    void LobbyConnectServerCallBack(const S2CMsgData& data);
    void ConnectErrorControl(const S2CMsgData& data);
    void ResponseCompareUpdateMsg(const S2CMsgData& data);

    std::shared_ptr<WebSocketConnect> mWeb;
};

}  // namespace cr
