#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "standin/matching.h"
#include "standin/table.h"

namespace cr::standin {

/// All tables, and what links them with the clients: each frame is carried to the table of its player.
class Tables {
public:
    static constexpr const char* kPath = "/game";

    /// With all games that were made known.
    Tables(Host& host, Players& players, uint64_t seed);
    ~Tables();  ///< all get their money back

    /// Before the first match; tests bring their own.
    void Add(int gameType, Game game) { mGames[gameType] = std::move(game); }
    const Game* Find(int gameType) const;

    // Who sits with whom; matching.h has the rules.
    using Wish = Matching::Wish;
    using Place = Matching::Place;
    eServerError Match(const std::string& role, const Wish& wish, Place& found) {
        return mMatching.Match(role, wish, found);
    }
    void CancelMatch(const std::string& role) { mMatching.Cancel(role); }
    std::optional<Place> FindPlace(const std::string& role) const { return mMatching.FindPlace(role); }
    void Invite(int64_t table, const Players::Info& guest) { mMatching.Invite(table, guest); }

    struct Played {
        int gameType = 0;
        bool hasWon = false;
        int64_t money = 0;
    };
    /// A game has counted for this player, who has an account.
    std::function<void(const std::string& role, const Played&)> mOnPlayed;
    /// Who joins this player at a table; nobody in particular: no role id.
    std::function<Players::Info(const std::string& role, int gameType)> mChooseRival;
    /// This player's money has changed, perhaps in the shop: the table knows and shows it at once.
    void LookAtAccount(const std::string& role);
    void CloseAll();
    /// Tells everyone, and ends the games.
    void CloseForMaintenance(const std::string& text);

    void Handle(const LinkPtr& link, const Frame& frame);
    void LinkClosed(const LinkPtr& link);

    // For tests, and to show things.
    double mPace = 1;  ///< how many times as quickly pauses pass and simple players think
    int mCrowd = 9;    ///< simple players that may come to a table
    /// Deals the player the winning hand in as many rounds. No role: the first who is no simple player. From now on,
    /// that hand is one to knock with, where the game knows it.
    void SetLuck(const std::string& role, int rounds, bool isToKnock = false) {
        rounds ? void(mLuck[role] = rounds) : void(mLuck.erase(role));
        mIsLuckToKnock = isToKnock;
    }
    /// The table refuses as many requests of this kind, and does nothing.
    void Deny(eMsgId id, int times) { mDenied[id] = times; }
    std::vector<Table::Truth> GetTruth() const;

private:
    friend class Table;
    friend class Matching;
    struct Chair {
        int64_t table;
        int seat;
    };
    void Enter(const LinkPtr& link, const Frame& ask);
    Table* FindTable(int64_t id) const;
    Table* FindTable(const LinkPtr& link, int& seat) const;

    Host& mHost;
    Players& mPlayers;
    std::map<int, Game> mGames;
    std::map<int64_t, std::unique_ptr<Table>> mTables;
    Matching mMatching;
    std::map<std::string, int> mLuck;
    bool mIsLuckToKnock = false;
    std::map<eMsgId, int> mDenied;
};

}  // namespace cr::standin
