#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/global_data.h"
#include "core/system_base.h"

namespace gin::common {
class PlayerHeadInfo;
}
namespace gin::game {
class BeginGameShow;
class BlackRedOtherPlayerList;
class BlackRedSettle;
class PerPlayerInfo;
class TotalInfoPerSecond;
}  // namespace gin::game

namespace cr {

class red_black_view;

/// Where chips lie. Servers call the blue side black, and so do players.
enum eRBRaiseType { eRBBlue, eRBRed, eRBLuck, eRBNone };
inline constexpr size_t kRBAreas = 3, kRBChips = 5;
inline constexpr size_t kRBLongestName = 24;

/// Chips by area, then by value.
using RBChipCounts = std::array<int, kRBAreas * kRBChips>;

/// A player as the seats show them. Every number here is what the server said last, never a sum of differences: a
/// message that comes twice or never does no lasting harm.
struct RBHeadData {
    std::string mID, mPlayerName, mAvator;
    int mIcon = 0;
    int64_t mBase = 0;    ///< gold when the round began
    int64_t mStaked = 0;  ///< in this round
    int64_t mWinNum = 0;  ///< paid back by the result, the stake included
    int64_t mGold() const { return std::max<int64_t>(0, mBase - mStaked + mWinNum); }
};

/// One round at the table: all that its systems and its view share. The next round has a new one.
class RedBlackFightData : public IGlobalData {
public:
    /// Three of the richest, three who won most, the own player, all others together.
    static constexpr size_t kSeats = 8, kBestWinner = 3, kSelf = 6, kOthers = 7;
    static constexpr const char* kOtherPlayers = "other";

    RedBlackFightData();
    ~RedBlackFightData() override;
    int getGlobalDataKey() const override { return eRedBlackFight; }
    static std::shared_ptr<RedBlackFightData> Get();  ///< none before the first round

    // --- The round

    int mBetTime = 0;         ///< seconds
    int64_t mBetEndTime = 0;  ///< milliseconds by the server's clock; 0: bets have not been opened
    bool mIsBetting = false;  ///< the player may bet now
    bool mIsClosed = false;   ///< and not again in this round
    int mBlueWinRate = 50;    ///< per cent
    std::array<int, kRBChips> mChipNums{};
    std::shared_ptr<const gin::game::BlackRedSettle> mSettle;  ///< none before the result
    std::vector<gin::game::PerPlayerInfo> mPlayerList;         ///< the top winner, the richest, then all who bet
    /// The last show, also for the first moments of the next round. Dropped with the connection.
    static inline std::shared_ptr<gin::game::BeginGameShow> mShowData;
    /// The last round that began before the player's eyes, by the end of its bets. Forgotten by who leaves.
    static inline int64_t mSeenRound = 0;

    // --- Players. One who stands on two seats has one record

    const std::string& GetHeadId(size_t seat) const { return mHeadIds[seat]; }  ///< empty: nobody
    const RBHeadData* GetHeadData(const std::string& role) const;
    const RBHeadData* GetHeadData(size_t seat) const { return GetHeadData(mHeadIds[seat]); }
    /// The own seat first, since the ranked may sit there too. -1: none.
    int FindSeat(const std::string& role) const;
    /// Seats that a player takes twice throw no chips.
    bool IsRepeated(size_t seat) const;

    // --- Bets

    const RBChipCounts& GetBets(size_t seat) const { return mBets[seat]; }  ///< so far; the others' too
    int64_t GetGold(const RBChipCounts& chips, size_t area) const;
    int64_t GetGold(const RBChipCounts& chips) const;
    int64_t GetOwn(size_t area) const { return GetGold(mBets[kSelf], area); }
    int64_t GetTotal(size_t area) const { return GetGold(mTotal, area); }
    int64_t mSelfTotalBetCoin() const { return GetGold(mBets[kSelf]); }
    /// And the result is still to come.
    bool HasBet() const { return !mSettle && (!mPending.empty() || mSelfTotalBetCoin() > 0); }
    int mRaiseType() const { return mRaiseType_; }  ///< the one colour that the player may bet on; eRBNone: either
    int GetLimit() const;                           ///< of the own bets in a round

    int mCurrentSelChip;  ///< -1: none
    void SetCurrentSelectChip(int chip, bool save);

    enum eAnswer { eTaken, eClosed, eAtLimit, eTooPoor, eOtherColor };
    /// Bets the chosen chip, as far as the client can know that the server agrees.
    eAnswer Bet(int area);

    /// What the last report brought, for the seats to throw.
    std::array<RBChipCounts, kSeats> mNewChips{};
    RBChipCounts mRefused{};  ///< own chips that lie on the table, but the server did not take

    // --- What the server says

    void TakeShow();  ///< mShowData
    /// The account has changed: also by what was bought meanwhile, or by bets that a player who left comes back to.
    /// True: the own gold has, too.
    bool TakeAccount();
    /// The result is seen, and the account has it. True as above.
    bool TakeWin();
    void TakeBets(const gin::game::TotalInfoPerSecond& report);
    void TakeSettle(std::shared_ptr<const gin::game::BlackRedSettle> settle);
    void TakeList(const gin::game::BlackRedOtherPlayerList& list);

    // --- The table

    Ref<red_black_view> mView;
    std::vector<std::shared_ptr<SystemBase>> mSystems;  ///< they hear the bus in this order

private:
    struct Pending {
        size_t cell;
        int reports = 0;
    };
    void SetHead(size_t seat, const std::string& role, const gin::common::PlayerHeadInfo& head, int64_t gold);
    void CountStakes();
    void KeepGold();  ///< the next round begins with what they have now
    int64_t GetPending() const;

    std::array<std::string, kSeats> mHeadIds;
    std::map<std::string, RBHeadData> mId2HeadData;
    std::array<RBChipCounts, kSeats> mBets{};
    std::array<std::string, kSeats> mBetters;  ///< whose bets they are
    RBChipCounts mTotal{};
    int mRaiseType_ = eRBNone;
    bool mHasNews = false, mIsWinShown = false;
    std::vector<Pending> mPending;  ///< own bets that no report has shown yet
};

}  // namespace cr
