#pragma once
#include "games/redblack/red_black_data.h"
#include "table/table_messages.h"

namespace cr {

/// How a round hears the server. What the messages mean, the round's data knows; the other systems learn it from the
/// bus.
class RedBlackFightNetSystem : public SystemBase, public ITable {
public:
    std::span<const eMsg> Hears() const override;
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

    std::string GetPlayerName(std::string_view roleId) const override;
    bool isWatcher() const override { return false; }
    void TakeOtherTable(const gin::game::SwitchTableRsp&) override {}  // there is one table for all

private:
    struct Messages;
    TableMessages mMessages;
};

}  // namespace cr
