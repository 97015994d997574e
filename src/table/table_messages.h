#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/log.h"
#include "net/frame.h"
#include "net/net_mgr.h"
#include "net/web_function.h"
#include "table/rebuild.h"

namespace gin::common {
class PlayerHeadInfo;
}
namespace gin::game {
class EnterGame;
class EnterGameRsp;
class GamePlayer;
class RoomChat;
class SeasonInfoUpdateData;
class SwitchTableRsp;
}  // namespace gin::game

namespace cr {

/// What the messages that all tables share need to know of a game. Any call may end the table.
struct ITable : IWebUserInterface {
    virtual ~ITable() = default;
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) override;
    virtual void LeaveTable();                                             ///< to the lobby; the server knows
    virtual std::string GetPlayerName(std::string_view roleId) const = 0;  ///< empty: sits not here
    virtual bool isWatcher() const = 0;
    virtual bool IsFull() const { return false; }  ///< nobody else can sit down
    /// The player sits at another table now, with its players.
    virtual void TakeOtherTable(const gin::game::SwitchTableRsp& table) = 0;
    virtual bool IsForGems() const { return false; }
    virtual int64_t GetSpareGold() const;  ///< what doesn't lie on the table
    virtual void KeepChat(const std::shared_ptr<gin::game::RoomChat>&) {}
    using ChatLines = std::vector<std::shared_ptr<gin::game::RoomChat>>;
    virtual const ChatLines& GetChatData() const;  ///< what was kept
    /// Key of what is said when the server sends the player home for want of money, if that isn't all there is to it.
    virtual std::string_view GetWhyPoor() const { return {}; }
    virtual void OnRankUpdate(const gin::game::SeasonInfoUpdateData& update);  ///< told to the seasons' room
};

/// The ears of one table: how it hears its server, from entering to leaving, or for one round where a game builds its
/// parts anew for each. With it, its handlers end.
class TableMessages {
public:
    TableMessages() = default;
    ~TableMessages() { End(); }
    TableMessages(const TableMessages&) = delete;

    /// Chat, emoji, seasons, automatic play, switching, the ways out that the server knows, and the replay. A game
    /// that takes one of them otherwise adds its own after this: the last one counts.
    void AddShared(ITable& table, ReplayState& replay, std::string name);
    void AddShared(ITable& table, std::string name);  ///< of the table that is being entered

    /// What is added from now on is written down as the server says it, for who looks into a complaint.
    bool mIsLogged = false;
    void Add(eMsgId id, NetMgr::Handler handler);
    template <class Game, class M>
    void On(Game& game, eMsgId id, void (*handle)(Game&, const std::shared_ptr<M>&)) {
        Add(id, [&game, id, handle, isLogged = mIsLogged](const S2CMsgData& data) {
            auto message = std::make_shared<M>();
            if (!data.Read(*message)) return LogError("the table's {} is damaged", MsgName(id));
            if (isLogged) Log(id, *message);
            handle(game, message);
        });
    }
    /// The message says all by its coming, or the handler wants its error.
    template <class Game>
    void On(Game& game, eMsgId id, void (*handle)(Game&, const S2CMsgData&)) {
        Add(id, [&game, handle](const S2CMsgData& data) { handle(game, data); });
    }
    void End();

    /// Sends chat, a face or a wish to the table where the player sits. False: there is none.
    static bool Say(eMsgId id, const google::protobuf::Message& words);
    static bool SitsHere(std::string_view roleId) { return sNow && !sNow->mTable->GetPlayerName(roleId).empty(); }
    static bool IsFull() { return sNow && sNow->mTable->IsFull(); }
    static const ITable* GetTable() { return sNow ? sNow->mTable : nullptr; }  ///< where the player sits

    /// A dialog; title, content and button are keys of the language.
    static void OpenBox(std::string_view title, std::string_view content, std::string_view button, Action sure = {});
    /// The player is sent home for want of money, and told so.
    static void NoMoney(ITable& table, const S2CMsgData& data);
    /// Somebody has come, and greets the table.
    static void SendPlayerEnter(const gin::game::GamePlayer& player);
    /// Other players may call themselves anything: what heads and results can show of it.
    static void CutName(gin::common::PlayerHeadInfo* head);
    /// The request to enter: who the player is. Which table it is, the game adds.
    static gin::game::EnterGame MakeEnter();
    /// Its answer, with which the player is in. False: nothing is left to do; who was refused has left, and knows.
    static bool ReadEnter(const S2CMsgData& message, gin::game::EnterGameRsp& answer);

private:
    struct Shared;
    static void Log(eMsgId id, const google::protobuf::Message& message);
    std::vector<std::pair<eMsgId, NetMgr::Handler>> mHandlers;
    ITable* mTable = nullptr;
    static inline TableMessages* sNow = nullptr;  ///< the table where the player sits
};

}  // namespace cr
