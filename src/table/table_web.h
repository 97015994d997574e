#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "lobby/entry_base.h"
#include "lobby/lobby_types.h"
#include "lobby/visit.h"
#include "net/web_function.h"
#include "table/own_tween.h"
#include "table/rebuild.h"
#include "table/turn_clock.h"

namespace cr {

struct ILocalServer;

/// The link of a visit (lobby/visit.h) to its table, the same at all games. It stands from entering to leaving, while
/// most games build the rest anew for each round.
///
/// Who enters counts as being there. The link may break, the server may refuse or say nothing, the player may leave at
/// any moment: each road ends at the table or, with a word, in the lobby. A game fills the hooks, and keeps no state,
/// no retry and no way out of its own. The player's table is the one that the lobby's server answered last.
class TableWeb : public IWebConfig, public IWebEntryConnect, public IWebUserInterface {
public:
    ~TableWeb() override;  ///< a log-out lets go of the table without a word
    /// Of the table where the player sits, or sat last; none before the first.
    static TableWeb* Now() { return sNow; }
    static bool IsHere() { return sNow && Visit::Get().SitsAt(sNow); }
    static bool IsIn() { return Visit::Get().Where() == Visit::eIn; }  ///< the server has let the player in
    static bool IsRebuild() { return sNow && sNow->mReplay.mIsRebuild; }

    /// To the lobby, from wherever the player is. "tells": the server does not know yet. Once is enough, and who has
    /// sent a goodbye need not tell. The lobby sees to it that the server hears it (lobby/lost_seat.h).
    static void Leave(bool tells);
    /// The same, where something went wrong: keys of a box that tells it.
    static void Fail(std::string_view title, std::string_view text);
    /// The server does not let the player in. Who was on his way back may sit elsewhere by now, and goes there.
    static void TurnAway(int error);

    /// The server's answer to who asked to enter. wasHere: as the server knows. False: the player is back, and a table
    /// that was built anew for it has taken the answer.
    bool LetIn(const S2CMsgData& answer, bool wasHere = false);
    /// The player had the seat before, and it is yet to be told whether a round runs.
    bool IsBack() const { return mIsDue && !Visit::Get().mHasHeard; }
    /// The link alone ends: the game has ended by itself, or takes another.
    void LetGo();
    /// The next round: all systems end and are built anew, on the same link.
    void Renew();
    /// The player sits at another table now: there leads the way back.
    static void SetGameId(int64_t id);

    void EntryConnect() override;
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) override;  ///< not during a replay
    static void Send(eMsgId id, const google::protobuf::Message& contract);          ///< lost without a table
    ReplayState& GetReplay() { return mReplay; }
    const TurnClock& GetTurns() const { return mTurns; }
    void Hear(const S2CMsgData& message);  ///< whatever the table's server says
    const std::shared_ptr<IWebFuction>& GetTransport() const { return mWeb; }

    // --- What the link asks of its owner

    eMsgId GetS2CHeart() override { return eMsgId::CMD_S2C_GAME_KEEPALIVE; }
    std::string GetHost() override;
    void OnConnectSuc() override;  ///< asks to enter
    std::string GetWebUniqueName() override { return mName; }
    bool OnReConnect() override;  ///< the same link tries again; it knows when to give up
    void TryTimeOutCallBack() override;

protected:
    /// Takes the place of the last game's connection. lesson: the script that is the server of a tutorial's table.
    /// server: one inside the client, for developers.
    explicit TableWeb(std::string name, std::string_view lesson = {}, std::shared_ptr<ILocalServer> server = {});

    virtual PlayMethodType GetGame() const = 0;  ///< as it was entered; the lobby shows it afterwards
    /// False: the game takes the answer of a server that it comes back to as it is.
    virtual bool IsBuiltAnew() const { return true; }
    virtual void EndGame();  ///< all that belongs to the table

private:
    void Drop();
    void AwaitRecord();

    const std::string mName;
    std::shared_ptr<IWebFuction> mWeb;
    ReplayState mReplay;
    TurnClock mTurns;
    bool mIsDue = false;  ///< the record of the round: the server tells it to who has been here
    OwnTween mSilence;
    static inline TableWeb* sNow = nullptr;
};

}  // namespace cr
