#pragma once
#include <string>
#include <vector>

#include "standin/kept.h"

namespace cr::standin {

/// What lies in a letter, and what clients need to word it: its kind, and the fields that this kind has.
struct Letter {
    enum eKind { eGold = 1, eLevel, eInvitation, eWords, eTournament, eSeason = 7, eMatch, eGems = 11 };
    int kind = eWords;
    int gold = 0, gems = 0, points = 0;
    int hours = 0;     ///< at private tables
    std::string more;  ///< the sender, the level, or "title##text"
    int64_t id = 0, time = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Letter, kind, gold, gems, points, hours, more, id, time)
};

/// Every player's letters, until they are collected. Services that write letters have one each; it is the same box.
class Mailbox {
public:
    explicit Mailbox(LobbyServer& lobby) : mLobby(lobby) {}

    /// False: the box is full.
    bool Post(const std::string& role, Letter letter);
    /// What the player has earned. Whose box is full gets it at once.
    void Reward(const std::string& role, const Letter& letter);
    /// Once: takes it out, and the player owns what lay in it. An id of 0: all.
    std::vector<Letter> Open(const std::string& role, int64_t id);
    void TellAll(const std::string& role) { Tell(role, mBoxes.Get(role).letters); }

    /// A name as letters can carry it, which have their own use for this sign.
    static std::string Spell(std::string name) {
        std::erase(name, '#');
        return name;
    }

private:
    struct Box {
        int64_t last = 0;
        std::vector<Letter> letters;
        NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Box, last, letters)
    };
    void Pay(const std::string& role, const Letter& letter);
    void Tell(const std::string& role, const std::vector<Letter>& letters);

    LobbyServer& mLobby;
    Kept<Box> mBoxes{mLobby, "mail"};
};

}  // namespace cr::standin
