#pragma once
#include <memory>

namespace gin::role {
class PrixState;
class QuizSeasonState;
}  // namespace gin::role

namespace cr {

/// The competitions that run beside the tables; their states are none until the server speaks.
struct Contests {
    static Contests& Get();

    static constexpr int kPlaying = 2;             ///< of PSinfo's states: the tournament's tables are open
    std::shared_ptr<gin::role::PrixState> PSinfo;  ///< the daily tournament
    bool tournamentActive = false;                 ///< it has an open stake
    std::shared_ptr<gin::role::QuizSeasonState> quizInfo;
};

}  // namespace cr
