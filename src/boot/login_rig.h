/*
 * Test fixture that runs the real client log-in against a local HTTP server whose answers the test
 * sets through answer and appCode. Each request to /loginsvr that decodes is recorded in asked and
 * answered on the host's thread, while the test drives the client and reads the record through
 * Asked(). A hook puts a recording lobby in place of the real one. The destructor stops the server
 * first, then releases singletons and resets the settings.
 */
#pragma once
#include <mutex>

#include "boot/i_lobby.h"
#include "boot/login_mgr.h"
#include "boot/login_views.h"
#include "boot/platform_bridges.h"
#include "boot/res_util.h"
#include "contracts/account.pb.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/shared_widgets.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "engine/text.h"
#include "net/net_test.h"

namespace cr {

// Bases are constructed in the order listed, so the folder exists before NetTest is given its
// path, and it is removed after NetTest has been destroyed.
struct DataFolder {
    TemporaryFolder data;
};

/// A client and a log-in server that does as it is told. The lobby is a list of calls, unless a test brings its own.
class LoginRig : public DataFolder, public NetTest {
protected:
    struct Lobby : ILobby {
        std::string token;
        int entered = 0;
        bool connecting = false;
        std::vector<eMsgId> sent;
        void SetLoginAccount(const gin::account::LoginRsp& answer) override { token = answer.token(); }
        void LobbyEnter() override { ++entered; }
        bool IsConnecting() const override { return connecting; }
        void SendNetMsg(eMsgId id, const google::protobuf::Message&) override { sent.push_back(id); }
    };
    // The hook reads this pointer at each call, so a test swaps the lobby by repointing it.
    static inline Lobby* sLobby = nullptr;

    Lobby lobby;
    /// Of the log-in server; host's thread.
    gin::account::LoginRsp answer;
    uint16_t appCode = 0;
    std::vector<gin::account::Login> asked;

    explicit LoginRig(EngineConfig c = {}) : NetTest(With(std::move(c), data.GetPath())) {
        SetConnectType(GameEnter::eLocalSelf);
        BootSettings::Get().mContentServer = fmt::format("http://127.0.0.1:{}/release/", port);
        sLobby = &lobby;
        RoomHooks::Get().lobby.find = []() -> ILobby* { return sLobby; };
        answer.set_token("lobby-token");
        answer.mutable_area()->set_ip("127.0.0.1");
        answer.mutable_area()->set_port(port);
        server.OnHttp("/loginsvr", [this](const standin::HttpAsk& ask) -> standin::HttpReply {
            gin::account::Login login;
            if (!Decode(ask.body, login)) return {400, "", {}};
            asked.push_back(login);
            // The HTTP status stays 200 even for an error: the number travels in the AppCode
            // header and the body is empty.
            return {200, appCode ? "" : *Encode(answer), {{"AppCode", std::to_string(appCode)}}};
        });
        RegisterCoreWidgets();
        XLuaMgr::Instance()->ReloadLua();  // it may have lived in another test's folder
        RegistLoginViews();
        Localization::ChangeLanguage("eng");
        Frame(1);
    }
    ~LoginRig() override {
        server.Stop();  // before what its handlers write
        UIManager::Instance()->CloseAll(true);
        LoginMgr::StaticRelease();
        FirebaseMessage::StaticRelease();
        MsgMgr::StaticRelease();  // with those that it knew
        RoomHooks::Get().lobby.find = nullptr;
        BootSettings::Get() = {};
    }

    // Copies the record on the host's thread, where the handler appends to it, so the two cannot
    // overlap.
    std::vector<gin::account::Login> Asked() {
        std::vector<gin::account::Login> all;
        host.Do([&] { all = asked; });
        return all;
    }
    static bool IsOpen(const std::string& view) { return Node::FindInScene("UGUI/Root/" + view) != nullptr; }
    // "(none)" tells an absent node from a text that is empty.
    static std::string TextAt(const std::string& path) {
        Node* n = Node::FindInScene("UGUI/Root/" + path);
        return n ? n->Get<Text>()->GetText() : "(none)";
    }
    static bool IsTold(const char* key) { return TipsMessage::IsHas(Localization::GetStr(key)); }

private:
    static EngineConfig With(EngineConfig c, const std::string& folder) {
        c.dataFolder = folder;
        return c;
    }
};

}  // namespace cr
