/*
 * Builds the regulars once and mixes them with the lobby's real players. Lookups try the regulars
 * first and then the accounts; presence comes from the lobby, except for the regulars, who are
 * here unless marked as away.
 */
#include "standin/company.h"

#include <algorithm>
#include <limits>

#include "standin/lobby_server.h"
#include "standin/seasons.h"

namespace cr::standin {
namespace {

constexpr int kFirstRegular = 900'001;  // far from those who have accounts
constexpr const char* kRegulars[] = {"Asha", "Bilal", "Chitra", "Daniyal", "Esha", "Faisal", "Gauri", "Harish"};
constexpr int kMostPlayers = 100;  // that are looked at for a list

// The values fall or rise in steps with i, so the regulars differ in wealth and rank. The steps
// bound the table: a tenth name, i = 9, would have -370'000 gold and a season score of -300.
Players::Info MakeRegular(int i) {
    Players::Info info;
    info.set_roleid(std::to_string(kFirstRegular + i));
    info.set_gold(9'800'000 - 1'130'000 * i);
    info.set_gem(50'000);
    // The shift binds tighter than the or: i = 0 gives 64, i = 1 gives 1, i = 2 gives 66.
    info.set_area(i | (i + 1) % 2 << 6);  // women and men in turn
    info.set_prixscore(4'000 + 1'700 * i);
    info.set_exp(900 * (i + 1) * (i + 1));
    info.set_win(240 - 17 * i);
    info.set_lost(130 + 21 * i);
    info.set_winmax(90'000 - 8'000 * i);
    info.set_room_time(std::numeric_limits<int32_t>::max());  // at home here
    auto& season = *info.mutable_annexs()->mutable_seanson();
    season.set_score(3300 - 400 * i);
    // Reads the score back, so it has to be set first.
    season.set_seasonlev(GetSeasonRow(season.score()));
    auto& head = *info.mutable_headinfo();
    head.set_name(kRegulars[i]);
    head.set_icon(i % Players::kHeads);
    head.set_avator("");
    return info;
}

}  // namespace

Company::Company(const LobbyServer& lobby) : mLobby(lobby) {
    for (int i = 0; i < static_cast<int>(std::size(kRegulars)); ++i) mRegulars.push_back(MakeRegular(i));
}

bool Company::IsRegular(const std::string& role) {
    return role >= std::to_string(kFirstRegular) &&
           role < std::to_string(kFirstRegular + static_cast<int>(std::size(kRegulars)));
}

bool Company::IsHere(const std::string& role) const {
    return IsRegular(role) ? role != mAway : mLobby.IsHere(role);
}

std::optional<Players::Info> Company::Find(const std::string& role) const {
    auto regular = std::ranges::find(mRegulars, role, &Players::Info::roleid);
    return regular == mRegulars.end() ? mLobby.GetPlayers().Find(role) : *regular;
}

std::vector<Players::Info> Company::GetOthers(const std::string& role) const {
    std::vector<Players::Info> all = mLobby.GetPlayers().GetNewest(kMostPlayers);
    std::erase_if(all, [&](auto& p) { return p.roleid() == role; });
    // Stable, so the newest stay first both among those here and among the rest. The regulars are
    // added afterwards and don't count towards the limit.
    std::ranges::stable_partition(all, [&](auto& p) { return mLobby.IsHere(p.roleid()); });
    all.insert(all.end(), mRegulars.begin(), mRegulars.end());
    return all;
}

}  // namespace cr::standin
