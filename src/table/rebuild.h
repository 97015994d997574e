#pragma once
#include <string_view>
#include <vector>

#include "net/frame.h"

namespace gin::game {
class GamePlayItem;
}

namespace cr {

using GamePlayItems = std::vector<gin::game::GamePlayItem>;

/// Chooses what is replayed of a recorded round. Any table game may use these, or add its own.
struct IRebuildFilter {
    virtual ~IRebuildFilter() = default;
    virtual GamePlayItems FilterItems(GamePlayItems items) const = 0;
};

/// What the own player was told, from the last time somebody was sent away. Without what is only said once.
struct NormalFilter : IRebuildFilter {
    GamePlayItems FilterItems(GamePlayItems items) const override;
};

/// For a player who left a running round and comes back to watch it: without the own cards of before.
class WatcherFilter : public IRebuildFilter {
public:
    explicit WatcherFilter(const IRebuildFilter& decord) : mDecord_(decord) {}
    GamePlayItems FilterItems(GamePlayItems items) const override;

private:
    const IRebuildFilter& mDecord_;
};

/// Takes part in a replay.
struct IRebuildFunction {
    virtual ~IRebuildFunction() = default;
    virtual void BeginRebuild() = 0;
    virtual void EndRebuild() = 0;
};

/// What a replay tells its table. Kept by whoever lasts as long as the connection, since some games build their parts
/// anew each round.
struct ReplayState {
    bool mStopSendMsg = false;  ///< nothing reaches the server
    bool mIsRebuild = false;    ///< everything takes its last place at once. A game that ends clears it
};

struct ReBuildGameUtil {
    /// Brings a table to where the server's round is: gives the recorded messages to the handlers of the live ones, all
    /// within this call, silently. It ends early once mIsRebuild is cleared. The state must last until the frame ends.
    static void ReBuildGame(const S2CMsgData& data, ReplayState& state, std::string_view name,
                            const IRebuildFilter& filter, const std::vector<IRebuildFunction*>& functions = {});
    /// With the usual filter for a player, or for who watches.
    static void ReBuildGame(const S2CMsgData& data, ReplayState& state, std::string_view name, bool isWatcher,
                            const std::vector<IRebuildFunction*>& functions = {});
};

}  // namespace cr
