#pragma once
#include <map>
#include <memory>

#include "standin/kit.h"
#include "standin/players.h"

namespace cr::standin {

/// Lessons that a server leads, by the scripts that lead them inside the client. Each is a table for one player, for no
/// money, and ends with its link.
class LessonTables {
public:
    LessonTables(Host& host, Players& players) : mHost(host), mPlayers(players) {}

    /// False: it is for the real tables, which also answer heartbeats and farewells.
    bool Handle(const LinkPtr& link, const Frame& frame);
    void LinkClosed(const LinkPtr& link) { mLessons.erase(link); }

private:
    class Lesson;
    Host& mHost;
    Players& mPlayers;
    std::map<LinkPtr, std::shared_ptr<Lesson>> mLessons;
};

}  // namespace cr::standin
