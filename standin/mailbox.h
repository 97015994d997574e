#pragma once
#include <ctime>

#include "contracts/role_social.pb.h"
#include "standin/kept.h"

namespace cr::standin {

/// What lies in a letter, and what clients need to word it: its kind, and the fields that this kind has.
struct Letter {
    enum eKind { eGold = 1, eWords = 4, eGems = 11 };
    int kind = eWords;
    int gold = 0, gems = 0, points = 0;
    std::string more;  ///< the sender, or "title##text"
    int64_t id = 0, time = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Letter, kind, gold, gems, points, more, id, time)
};

/// Every player's letters, until they are collected. Services that write letters have one each; it is the same box.
class Mailbox {
public:
    explicit Mailbox(LobbyServer& lobby) : mLobby(lobby) {}

    /// False: the box is full.
    bool Post(const std::string& role, Letter letter) {
        constexpr size_t kMost = 100;
        Box box = mBoxes.Get(role);
        if (box.letters.size() >= kMost) return false;
        letter.id = ++box.last;
        letter.time = std::time(nullptr);
        box.letters.push_back(letter);
        mBoxes.Set(role, box);
        Tell(role, {letter});
        return true;
    }
    /// Once: takes it out. An id of 0: all.
    std::vector<Letter> Take(const std::string& role, int64_t id) {
        Box box = mBoxes.Get(role);
        std::vector<Letter> taken;
        std::erase_if(box.letters, [&](auto& letter) {
            if (id && letter.id != id) return false;
            taken.push_back(letter);
            return true;
        });
        mBoxes.Set(role, box);
        return taken;
    }
    void TellAll(const std::string& role) { Tell(role, mBoxes.Get(role).letters); }

private:
    struct Box {
        int64_t last = 0;
        std::vector<Letter> letters;
        NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Box, last, letters)
    };
    void Tell(const std::string& role, const std::vector<Letter>& letters) {
        if (letters.empty()) return;
        gin::role::SetCollectMail mails;
        for (auto& letter : letters) {
            std::string reward;
            for (auto [amount, currency] : {std::pair(letter.gold, 0), {letter.gems, 1}, {letter.points, 8}})
                if (amount) reward += fmt::format("{}{}##{}", reward.empty() ? "" : "##", amount, currency);
            auto& mail = *mails.add_data();
            mail.set_id(letter.id);
            mail.mutable_annexs()->set_times(letter.time);
            mail.mutable_annexs()->set_fomattext(
                fmt::format("{}#*{}#*{}", letter.kind, reward.empty() ? "0##0" : reward, letter.more));
        }
        mLobby.Send(role, eMsgId::CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
    }

    LobbyServer& mLobby;
    Kept<Box> mBoxes{mLobby, "mail"};
};

}  // namespace cr::standin
