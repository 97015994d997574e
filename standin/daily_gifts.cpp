/*
 * Hands out gold for signing in, for rounds played, to players who are broke and for joining the
 * group. What a player has already had is kept in the player's own annex: each request marks it
 * there through Give, which saves the mark and then pays. OnPlayed counts rounds and starts the
 * sign-in row; BeginDay mails what was left uncollected and clears the day's counters. The group's
 * mark is not cleared, so that gift comes once.
 */
#include <tuple>

#include "contracts/common.pb.h"
#include "contracts/role_rewards.pb.h"
#include "standin/daily_service.h"
#include "standin/mailbox.h"

namespace cr::standin {
namespace {

using enum eMsgId;

// As clients know them.
constexpr int kSignIn[] = {1000, 1500, 2000, 3000, 4000, 5000, 10000};
// Clients name a step by its index here, and the same index is its bit in onlinereward, so the
// order must not change.
constexpr struct { int rounds, gold; } kSteps[] = {{1, 500}, {3, 1000}, {5, 1500}, {10, 3000}, {20, 6000}};
constexpr int kHelp = 2000, kMostHelp = 3;
// One bit of reward; the other bits are left as they are.
constexpr int kGroup = 10000, kGroupTaken = 16;

/// For signing in, for rounds played, for who is broke; and once for joining the group.
class DailyGifts : public DailyService {
public:
    explicit DailyGifts(LobbyServer& lobby) : DailyService(lobby, "gifts") {
        On<gin::role::GetSignIn, gin::role::RetSignIn>(CMD_C2S_ROLE_GET_SIGN_IN, CMD_S2C_ROLE_RET_SIGN_IN,
                                                       [this](auto& role, auto& ask, auto& answer) {
                                                           const int gold = Give(role, [&](gin::common::Annex& a) {
                                                               // sendtype says that a sign-in gift waits.
                                                               // OfferSignIn sets it only after sevenday has become
                                                               // 1 to 7, which keeps the index below in range. On
                                                               // day 3 with a video it is 2000 * 2 = 4000.
                                                               if (!a.sendtype()) return 0;
                                                               a.set_sendtype(false);
                                                               return kSignIn[a.sevenday() - 1] * (ask.video() ? 2 : 1);
                                                           });
                                                           // Here 0 means given, unlike the help for the broke,
                                                           // where success is true.
                                                           answer.set_success(gold ? 0 : 1);
                                                           answer.set_golds(gold);
                                                       });
        On<gin::role::OnlineReward, gin::role::ReOnlineReward>(
            CMD_C2S_ROLE_ONLINE_REWARD, CMD_S2C_ROLE_ONLINE_REWARD, [this](auto& role, auto& ask, auto& answer) {
                const int step = ask.num();
                const int gold = Give(role, [&](gin::common::Annex& a) {
                    if (!IsWaiting(a, step)) return 0;
                    a.set_onlinereward(a.onlinereward() | 1 << step);
                    return kSteps[step].gold;
                });
                // Step 0 is a real step, so a refusal is -1.
                answer.set_num(gold ? step : -1);
            });
        On<gin::role::AskBankrupt, gin::role::Retbankrupt>(
            CMD_C2S_ROLE_BANKRUPT_PROTECTION, CMD_S2C_ROLE_BANKRUPT_PROTECTION,
            [this](auto& role, auto&, auto& answer) {
                // Asked before Give, so a player who still has enough doesn't use up one of the
                // day's three.
                const int gold = IsBroke(role) ? Give(role,
                                                      [&](gin::common::Annex& a) {
                                                          if (a.backroptnum() >= kMostHelp) return 0;
                                                          a.set_backroptnum(a.backroptnum() + 1);
                                                          return kHelp;
                                                      })
                                               : 0;
                answer.set_success(gold > 0);
                answer.set_reward(gold);
            });
        On<gin::common::EmptyMessage, gin::role::AddGroupReward>(
            CMD_C2S_ROLE_ADD_GROUP_REWARD, CMD_S2C_ROLE_ADD_GROUP_REWARD, [this](auto& role, auto&, auto& answer) {
                const int gold = Give(role, [&](gin::common::Annex& a) {
                    if (a.reward() & kGroupTaken) return 0;
                    a.set_reward(a.reward() | kGroupTaken);
                    return kGroup;
                });
                answer.set_rewardnum(gold ? gold : -1);
            });
        constexpr const char* kQuiet = "no gift opens a page by itself from tomorrow on, nor for who is new";
        mLobby.GetCommands().Add("quiet", kQuiet, [this](auto&) {
            SetQuiet();
            return Commands::kDone;
        });
    }

    void OnPlayed(const std::string& role, const LobbyServer::Played&) override {
        Change(role, [this](gin::common::Annex& a) {
            a.set_todayboard(a.todayboard() + 1);
            // sevenday is 0 only until the first round ever played. From then on BeginDay moves
            // the row along.
            if (!a.sevenday()) OfferSignIn(a);
        });
    }

private:
    static constexpr const char* kForgotten =
        "Rounds of the day##Gold for the rounds that you played. It still waited at the tables.";

    /// A gift for so many rounds, which the player has reached and not collected.
    static bool IsWaiting(const gin::common::Annex& a, int step) {
        // With steps 0 and 2 taken, onlinereward is 1 + 4 = 5. Step 1 then reads 5 >> 1 & 1 = 0
        // and waits from the third round on. The range comes first, since the step is the client's
        // number.
        return step >= 0 && step < std::ssize(kSteps) && a.todayboard() >= kSteps[step].rounds &&
               !(a.onlinereward() >> step & 1);
    }
    /// From the first round on. Who missed a day goes on where they were.
    void OfferSignIn(gin::common::Annex& a) const {
        // Moves on only if the last gift was taken: after 7 comes 7 % 7 + 1 = 1. While quiet is
        // on, nothing is offered, yet the day still advances.
        if (!a.sendtype()) a.set_sevenday(a.sevenday() % static_cast<int>(std::size(kSignIn)) + 1);
        a.set_sendtype(!IsQuiet());
    }
    void BeginDay(const std::string& role) override {
        auto player = mLobby.GetPlayers().Find(role);
        if (!player) return;
        auto& a = *player->mutable_annexs();
        int left = 0;
        // Added up before the counters are cleared below, as it reads them. Five rounds with only
        // the first step collected leave 1000 + 1500 = 2500.
        for (int i = 0; i < std::ssize(kSteps); ++i) left += IsWaiting(a, i) ? kSteps[i].gold : 0;
        if (a.sevenday()) OfferSignIn(a);
        a.set_todayboard(0);
        a.set_onlinereward(0);
        a.set_backroptnum(0);
        // The cleared counters and the mail go together: one without the other would lose the gold
        // or leave it to be given twice.
        mLobby.GetPlayers().Together([&] {
            mLobby.GetPlayers().Save(*player);
            if (left) mMail.Reward(role, {.gold = left, .more = kForgotten});
            return true;
        });
    }
    void TellDay(const std::string& role) override { mLobby.TellPlayer(role); }

    template <class F>
    void Change(const std::string& role, F change) {
        // Works on a copy, which is saved whole after the change. An unknown player is skipped,
        // and Give then returns 0. The player is told even if nothing changed.
        auto player = mLobby.GetPlayers().Find(role);
        if (!player) return;
        change(*player->mutable_annexs());
        mLobby.GetPlayers().Save(*player);
        mLobby.TellPlayer(role);
    }
    /// take marks it as given and says how much it is; 0: there is nothing for this player.
    template <class F>
    int Give(const std::string& role, F take) {
        int gold = 0;
        // The mark is saved before the gold is paid, so asking again finds it already taken.
        Change(role, [&](gin::common::Annex& a) { gold = take(a); });
        if (gold) std::ignore = mLobby.GetPlayers().Pay(role, gold);  // what comes in always fits
        return gold;
    }
    /// Has too little for the smallest table of 13-card rummy.
    bool IsBroke(const std::string& role) const {
        constexpr int kRummy13 = 2;
        const auto player = mLobby.GetPlayers().Find(role);
        const Game* game = mLobby.GetTables().Find(kRummy13);
        // An unknown player or a missing game counts as not broke. Gold equal to the least stake
        // is enough to play.
        return player && game && player->gold() < game->stakes.front().least;
    }

    Mailbox mMail{mLobby};
};

// Built during static initialization. The class is local to this file, so this object is what
// carries it to the lobby.
const AddLobbyService<DailyGifts> kDailyGifts;

}  // namespace
}  // namespace cr::standin
