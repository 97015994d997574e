/*
 * Tells a round's messages again by hearer bits: whoever newly sits down inherits the latecomers'
 * bit in each word, and the retelling copies, in order, the words whose bit is set for that seat.
 */
#include "standin/replay.h"

#include "contracts/game_table.pb.h"

namespace cr::standin {

void Replay::Seat(int seat) {
    for (Word& word : mWords) word.hearers[seat] = word.hearers[kLater];
}

gin::game::GamePlay Replay::Tell(int seat, const std::string& role, int64_t table) const {
    gin::game::GamePlay play;
    play.set_game_id(table);
    play.set_role_id(role);
    for (const Word& word : mWords) {
        if (!word.hearers[seat]) continue;
        auto& item = *play.add_list();
        item.set_inout("out");
        // Addressed to everybody only if every bit is set, the latecomers' too.
        item.set_role_id(word.hearers.all() ? "-1" : role);
        item.mutable_pack()->set_cmd(static_cast<int>(word.id));
        item.mutable_pack()->set_code(0);
        item.mutable_pack()->set_msg(word.body);
    }
    return play;
}

}  // namespace cr::standin
