/*
 * Answers a client that asks for the lesson server with the port its own link came in on, and pays
 * a fixed sum when a client reports a finished lesson. Both handlers are registered in the
 * constructor. The games already rewarded are kept for each player as a set, so a second report of
 * the same game ends without pay or message.
 */
#include <algorithm>
#include <set>

#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

/// Says where a server leads lessons (lesson_tables.h). Whoever ends a game's lesson is rewarded, once.
class Lessons : public LobbyService {
public:
    explicit Lessons(LobbyServer& lobby) : LobbyService(lobby) {
        lobby.On(eMsgId::CMD_C2S_ROLE_GET_BEGINNER_IP, [](auto&, auto& link, auto& ask) {
            gin::role::ResultBeginnerIP answer;
            answer.set_ip("127.0.0.1:" + std::to_string(link->GetPort()));
            link->Answer(ask, eMsgId::CMD_S2C_ROLE_RESULT_BEGINNER_IP, answer);
        });
        On<gin::role::BeginnerOver>(eMsgId::CMD_C2S_ROLE_BEGINNER_OVER, [this](auto& role, auto& over) {
            enum { eRummy13 = 2, eGin = 3, eRummy500 = 4, eMalayForFour = 10 };
            constexpr int kTaught[] = {eRummy13, eGin, eRummy500, eMalayForFour};
            constexpr int kCompleted = 3, kReward = 2000;
            if (over.buttonclick() != kCompleted || !std::ranges::count(kTaught, over.gametype())) return;
            auto done = mDone.Get(role);
            // insert changes a local copy. If Pay fails, the set is not stored, and a later report
            // of the same game can still be rewarded.
            if (!done.insert(over.gametype()).second || !mLobby.GetPlayers().Pay(role, kReward)) return;
            mDone.Set(role, done);
            gin::role::BeginnerReward reward;
            reward.set_gametype(over.gametype());
            reward.set_rewardnum(kReward);
            mLobby.Send(role, eMsgId::CMD_S2C_ROLE_BEGINNER_REWARD, reward);
        });
    }

private:
    Kept<std::set<int>> mDone{mLobby, "lessons"};
};

const AddLobbyService<Lessons> kLessons;

}  // namespace
}  // namespace cr::standin
