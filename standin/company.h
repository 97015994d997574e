#pragma once
#include <optional>
#include <string>
#include <vector>

#include "contracts/common.pb.h"
#include "standin/players.h"

namespace cr::standin {

class LobbyServer;

/// Whom players meet: each other, and the regulars, whom the servers play.
class Company {
public:
    explicit Company(const LobbyServer& lobby);

    const std::vector<Players::Info>& GetRegulars() const { return mRegulars; }
    static bool IsRegular(const std::string& role);
    bool IsHere(const std::string& role) const;
    /// One of the regulars at a time; the others are here.
    const std::string& GetAway() const { return mAway; }
    void SetAway(const std::string& regular) { mAway = regular; }
    std::optional<Players::Info> Find(const std::string& role) const;
    /// Those who are here first, the regulars last.
    std::vector<Players::Info> GetOthers(const std::string& role) const;

private:
    const LobbyServer& mLobby;
    std::vector<Players::Info> mRegulars;
    std::string mAway;
};

}  // namespace cr::standin
