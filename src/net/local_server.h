#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/singleton.h"
#include "engine/tween.h"
#include "net/web_function.h"

// For developers: a table's messages are recorded and played back to the client as if a server sent them.

namespace cr {

enum eServerHandleType {
    eClientTrigger,  ///< goes out when the client has sent clientMs
    eTimeTrigger,    ///< goes out waitTime after its turn came
};

/// One message of a script; the names are its keys.
struct MsgData {
    eServerHandleType handleType = eClientTrigger;
    eMsgId clientMs{};
    int waitTime = 0;              ///< milliseconds
    std::string onlineChangeData;  ///< how it is fitted to who watches
    eMsgId msg{};
    std::string data;  ///< the body, hexadecimal
    uint16_t errorCode = 0;
};

struct LocalServerData {
    std::string mSelfId;  ///< the recorded player
    std::vector<MsgData> mDatas;
};

/// Plays a script, 30 steps a second.
class LocalServer : public Singleton<LocalServer> {
public:
    void Init() override;
    int BeginGuid(int type, const std::string& dataPath);      ///< 0: started
    int ParseJsonData(int type, const std::string& dataPath);  ///< 0: loaded; 1: missing; 2: damaged or empty
    void ClientSend(eMsgId id);
    void EndGuid() { ClearProgressData(); }
    void ClearProgressData();
    void ReleaseIns() override;

private:
    friend Singleton;
    LocalServer() = default;
    void Step();
    void Send();

    std::map<int, LocalServerData> mDatas_;
    LocalServerData mServerData_;
    size_t mStarIdx_ = 0;
    bool mTaken = false;  ///< the entry at that place is waiting for its moment
    Tween mFrameTween_, mDelay;
    std::optional<eMsgId> mClientCurrentSend_;  ///< since the last entry went out
};

/// Fits recorded messages to the player who watches.
class LocalServerChangeDataOnline : public Singleton<LocalServerChangeDataOnline> {
public:
    int initGold = 6000;
    std::string guidSelfId = "guid";
    bool isSelfId(std::string_view id) const { return id == "guid" || id == guidSelfId; }
    void ChangeMsgData(MsgData& data) const;

private:
    friend Singleton;
    LocalServerChangeDataOnline() = default;
};

/// Records a connection.
struct LocalServerUtil {
    /// Writes the script when the message `saveMsg` comes.
    static void SaveWebInfo(IWebFuction& connection, const std::string& fileName, eMsgId saveMsg);
    static int SaveMsgs(const std::vector<MsgData>& entries, const std::string& fileName);  ///< 1: none; 2: not written
    static int Save(const LocalServerData& script, const std::string& fileName);            ///< 1: not written
    /// Takes the recording player's id out.
    static void Change2GuidData(LocalServerData& script);
    static MsgData ToMsgData(const S2CMsgData& data);
    static std::string byte2HexString(std::string_view bytes);
    static std::string hexString2Byte(std::string_view text);
};

/// A fixed deal, as the offline table reads it.
struct SaveCardData {
    std::vector<int> mValue;
    static SaveCardData Load();
};

}  // namespace cr
