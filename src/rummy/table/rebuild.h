#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "net/frame.h"
#include "rummy/cards/card_value.h"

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

/// For a player who left a running round and comes back to watch it: without the cards and choices of before.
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

struct ReBuildGameUtil {
    /// Brings a table to where the server's round is: gives the recorded messages to the handlers of the live ones, all
    /// within this call, silently. Meanwhile both flags of the game are set; a game that ends clears isRebuild, which
    /// also ends the replay. The flags must last until the frame ends.
    static void ReBuildGame(const S2CMsgData& data, bool& stopSendMsg, bool& isRebuild, std::string_view name,
                            const IRebuildFilter& filter, const std::vector<IRebuildFunction*>& functions = {});
};

/// Puts the own hand into the order that the server saved for the player: from the replay of a round until its result,
/// and only once the hand lies there.
class ReBuildCardSequence : public Singleton<ReBuildCardSequence>, public IMsg, public IRebuildFunction {
public:
    void SetUpdateSequenceAction(std::function<void(const CardList&)> ac) { mAc_ = std::move(ac); }
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void BeginRebuild() override;
    void EndRebuild() override {}
    void ReleaseIns() override;

private:
    friend Singleton;
    ReBuildCardSequence() = default;
    void UnregistEvent();
    std::function<void(const CardList&)> mAc_;
};

}  // namespace cr
