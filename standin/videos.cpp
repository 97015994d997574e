/*
 * Gives five rewards a day in a fixed order, each after a wait that starts when the one before is
 * taken. A stored Ladder says how many a player has and when the next is due. Give checks it,
 * moves it on and pays, while TellDay turns it into the list that clients show.
 */
#include <algorithm>
#include <tuple>

#include "contracts/role_rewards.pb.h"
#include "standin/daily_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

constexpr struct {
    int isGems, amount, wait;  ///< seconds after the one before
} kSteps[] = {{0, 500, 0}, {0, 1000, 5 * 60}, {1, 2, 10 * 60}, {0, 3000, 15 * 60}, {1, 5, 30 * 60}};
constexpr int kCount = std::size(kSteps);

struct Ladder {
    int got = 0;
    // 0 at the start of a day, so the first reward can be had at once.
    int64_t next = 0;  ///< when the next one can be had
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Ladder, got, next)

/// Rewards for watching, one after the other, anew each day.
class Videos : public DailyService {
public:
    explicit Videos(LobbyServer& lobby) : DailyService(lobby, "videos") {
        On<gin::common::EmptyMessage, gin::role::RewardAdsType>(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM,
                                                                CMD_S2C_ROLE_RET_REWARD_ADS_TYPE,
                                                                [this](auto& role, auto&, auto& answer) {
                                                                    answer.set_success(Give(role));
                                                                    // A refused client gets the whole list again, with
                                                                    // the waits as they stand here.
                                                                    if (!answer.success())
                                                                        TellDay(role);  // they know an old one
                                                                });
    }
    void Welcome(const std::string& role) override {
        DailyService::Welcome(role);
        TellDay(role);
    }

private:
    void BeginDay(const std::string& role) override { mLadder.Set(role, {}); }
    void TellDay(const std::string& role) override {
        const Ladder ladder = mLadder.Get(role);
        gin::role::RewardFromAds news;
        for (int i = 0; i < kCount; ++i) {
            auto& step = *news.add_itemlist();
            step.set_rewardtype(kSteps[i].isGems);
            step.set_rewardnum(kSteps[i].amount);
            step.set_isgained(i < ladder.got);
            // Only the current step has a running clock; later ones show their full wait. Who took
            // the first reward 100 seconds ago sees 0, 200, 600, 900 and 1800.
            const int64_t wait = i == ladder.got ? ladder.next - GetSeconds() : i < ladder.got ? 0 : kSteps[i].wait;
            step.set_surplustime(static_cast<int>(std::max<int64_t>(wait, 0)));
        }
        news.set_gainfinsh(ladder.got == kCount);
        news.set_resetsurplustime(GetSecondsLeft());
        mLobby.Send(role, CMD_S2C_ROLE_RET_REWARD_FORM_ADS, news);
    }
    bool Give(const std::string& role) {
        constexpr int kHaste = 2;  // clients count their seconds themselves
        Ladder ladder = mLadder.Get(role);
        // With a next of 1000, a request is accepted from 998 on.
        if (ladder.got >= kCount || GetSeconds() + kHaste < ladder.next) return false;
        const auto& step = kSteps[ladder.got++];
        // got now points to the step after the one being paid. After the fifth there is none, and
        // reading on would leave kSteps.
        if (ladder.got < kCount) ladder.next = GetSeconds() + kSteps[ladder.got].wait;
        mLadder.Set(role, ladder);
        std::ignore = mLobby.GetPlayers().Pay(role, step.isGems ? 0 : step.amount, step.isGems ? step.amount : 0);
        return true;
    }
    Kept<Ladder> mLadder{mLobby, "video ladder"};
};

const AddLobbyService<Videos> kVideos;

}  // namespace
}  // namespace cr::standin
