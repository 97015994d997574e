/*
 * Makes up a player who fits the table: a name and a picture are drawn until no seat objects, then
 * the rest of the record is filled from that name, from chance and from the table's stake.
 */
#include "standin/rivals.h"

#include <algorithm>

namespace cr::standin {

// Men and women in turn, as are the pictures of heads.
static constexpr const char* kRivals[] = {"Aarav",  "Priya", "Imran",  "Meera", "Kabir", "Zoya",  "Rohan",  "Ananya",
                                          "Omar",   "Leela", "Dev",    "Sana",  "Arjun", "Tara",  "Farhan", "Maya",
                                          "Nikhil", "Hina",  "Vikram", "Isha",  "Rahul", "Nadia", "Sameer", "Kavya"};

Players::Info MakeRival(const std::vector<Seat>& seats, const Game::Stake& stake, int64_t now,
                        std::mt19937_64& random) {
    auto below = [&](int n) { return static_cast<int>(random() % n); };
    int name, icon, tries = 0;
    // A name counts as taken even if its seat is free but still holds that player; a picture only
    // where somebody sits.
    auto isTaken = [&](const Seat& s) {
        return s.player.headinfo().name() == kRivals[name] || (!s.IsFree() && s.player.headinfo().icon() == icon);
    };
    do {  // in a crowd, some look alike
        name = below(std::size(kRivals));
        // Odd names get even pictures from 0 to 10, even names odd ones from 1 to 9.
        icon = name % 2 ? 2 * below(6) : 1 + 2 * below(5);
    } while (++tries < 100 && std::ranges::any_of(seats, isTaken));

    Players::Info player;
    auto& head = *player.mutable_headinfo();
    head.set_name(kRivals[name]);
    head.set_icon(icon);
    head.set_avator("");
    player.set_area(name % 2 << 6);  // women speak with a woman's voice
    player.set_room_time(static_cast<int32_t>(now + name * 86'400));
    player.set_exp(below(20000));
    player.set_win(below(300));
    player.set_lost(below(400));
    // Three to 22 times the least stake, capped: 1000 gives 3000 to 22,000.
    const int64_t money = std::min<int64_t>(stake.most, int64_t{stake.least} * (3 + below(20)));
    player.set_gold(static_cast<int32_t>(money));
    player.set_gem(player.gold());
    player.set_prixscore(player.gold());
    return player;
}

}  // namespace cr::standin
