/*
 * Stores each player's letters and pays what lies in them. Post numbers, dates, stores and sends a
 * letter; Open takes letters out and pays them. Each change reads the whole box, alters this copy
 * and writes it back.
 */
#include "standin/mailbox.h"

#include <tuple>

#include "contracts/role_social.pb.h"
#include "standin/seasons.h"

namespace cr::standin {

bool Mailbox::Post(const std::string& role, Letter letter) {
    constexpr size_t kMost = 100;
    Box box = mBoxes.Get(role);
    if (box.letters.size() >= kMost) return false;
    // The counter is stored with the box, so ids start at 1 and aren't used again after a letter
    // is gone. 0 stays free to mean all.
    letter.id = ++box.last;
    letter.time = mLobby.GetHost().GetDate();
    box.letters.push_back(letter);
    mBoxes.Set(role, box);
    Tell(role, {letter});
    return true;
}

void Mailbox::Reward(const std::string& role, const Letter& letter) {
    if (!Post(role, letter)) Pay(role, letter);
}

std::vector<Letter> Mailbox::Open(const std::string& role, int64_t id) {
    std::vector<Letter> opened;
    // Letters are removed and paid within one Together call; if that fails, the caller is told
    // that nothing was opened.
    const bool isDone = mLobby.GetPlayers().Together([&] {
        Box box = mBoxes.Get(role);
        std::erase_if(box.letters, [&](auto& letter) {
            if (id && letter.id != id) return false;
            opened.push_back(letter);
            return true;
        });
        mBoxes.Set(role, box);
        for (const Letter& letter : opened) Pay(role, letter);
        return true;
    });
    return isDone ? opened : std::vector<Letter>();
}

void Mailbox::Pay(const std::string& role, const Letter& letter) {
    if (letter.gold || letter.gems) std::ignore = mLobby.GetPlayers().Pay(role, letter.gold, letter.gems);  // fits
    if (letter.points) AddSeasonPoints(mLobby, role, letter.points);
    if (letter.hours) mLobby.AddTableTime(role, letter.hours * 60 * 60);
}

void Mailbox::Tell(const std::string& role, const std::vector<Letter>& letters) {
    if (letters.empty()) return;
    gin::role::SetCollectMail mails;
    for (auto& letter : letters) {
        std::string reward;
        // Amounts of 0 are left out: 500 gold and 20 points become "500##0##20##8", and with kind
        // 4 the text starts "4#*500##0##20##8#*".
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

}  // namespace cr::standin
