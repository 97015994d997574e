#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
namespace gin::common {
class PlayerInfo;
}

namespace cr::standin {

class Host;

std::string MakeSecret();  ///< nobody guesses it; empty when there is no chance to be had

enum eMoney { eGold, eGems, eChips };  ///< chips: of the daily tournament

int64_t GetMoney(const gin::common::PlayerInfo& player, eMoney kind);

/// As clients reckon it.
inline int GetLevel(int64_t exp) {
    int level = 1;
    while (level < 200 && exp >= 10LL * (level + 1) * (level + 2) - 20) ++level;
    return level;
}

/// Who has an account, what they own, and what they may show to be let in. All of it in one file, written before a
/// call returns.
class Players {
public:
    using Info = gin::common::PlayerInfo;

    static constexpr int kHeads = 12;  ///< pictures that come with the client

    Players(const Host& host, const std::string& file);  ///< no file: kept in memory
    ~Players();
    Players(const Players&) = delete;
    bool IsOpen() const { return mDb && !mHasFailed; }  ///< false: the file cannot be used; said why
    /// The disk is full or takes nothing any more; called once, in the middle of whatever wanted to write. Room that
    /// was set aside may still take what lies on the tables.
    std::function<void()> mOnCannotWrite;

    /// The player of this account, who is made when new. A new social account becomes one more way in for the guest of
    /// that device, who keeps everything.
    std::string GetRole(int loginType, std::string_view account, std::string_view device = {});
    std::optional<Info> Find(std::string_view role) const;
    std::vector<Info> GetNewest(int most) const;  ///< those who came last
    /// Everything but the money, which only Pay changes.
    void Save(Info info);
    /// Negative amounts are taken away: false, and nothing happens, when there is not that much.
    [[nodiscard]] bool Pay(std::string_view role, int64_t gold, int64_t gem = 0, int64_t chips = 0);
    std::function<void(const Info&)> mOnPaid;  ///< once it is written down
    /// So much of the gold lies on a table: still the player's, but not to be spent meanwhile.
    void Hold(const std::string& role, int64_t gold) { mHeld[role] = gold; }

    /// Out of a table's pot, or into it when it is below 0. What a player has paid in is written beside the account in
    /// the same step: however the servers end, it is back at the next start, unless EndStakes was called.
    [[nodiscard]] bool PayFromPot(int64_t pot, std::string_view role, eMoney kind, int64_t money);
    struct Stake {
        int64_t pot;
        std::string role;
        eMoney kind;
        int64_t money;
    };
    std::vector<Stake> GetStakes(int64_t pot) const;           ///< pot 0: all
    bool EndStakes(int64_t pot, std::string_view role = "%");  ///< "%": everybody's

    /// What else is to be remembered of a player, by name. Empty: nothing.
    std::string GetNote(std::string_view role, std::string_view name) const;
    void SetNote(std::string_view role, std::string_view name, std::string_view text);

    /// All that f writes, or nothing of it when f says false or the machine fails.
    bool Together(const std::function<bool()>& f);

    std::string MakeToken(std::string_view role);         ///< lets the player in for a month
    std::string FindToken(std::string_view token) const;  ///< whose it is; empty: nobody's

private:
    class Query;
    bool Write(const Info& info);
    bool Run(Query& query);
    void TellPaid();
    void FreeSpare();

    const Host& mHost;
    const std::string mFile;
    sqlite3* mDb = nullptr;
    int mSpare = -1;  ///< a file without a name, which holds that room
    bool mHasFailed = false;
    std::map<std::string, int64_t, std::less<>> mHeld;
    std::set<std::string> mPaid;  ///< who has yet to hear of it
};

}  // namespace cr::standin
