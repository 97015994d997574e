#pragma once
#include "games/rummy500/rummy500_data.h"
#include "table/table_messages.h"

namespace cr {

/// How the table hears its server, and what the player asks of it. What the messages mean, the record knows; the other
/// systems look there when the bus says so.
class Rummy500NetSystem : public SystemBase, public ITable {
public:
    explicit Rummy500NetSystem(Rummy500Data& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

    std::string GetPlayerName(std::string_view roleId) const override;
    bool isWatcher() const override { return mData.IsWatcher(); }
    bool IsFull() const override { return mData.IsFull(); }
    void TakeOtherTable(const gin::game::SwitchTableRsp& table) override;

    // --- What the player does; nothing when it is not allowed now

    static void PickStock(Rummy500Data& data);
    static void PickPile(Rummy500Data& data, CardValue card);
    /// place: what the spare jokers stand for.
    static void Lay(Rummy500Data& data, int slot, const R500Cards& place);
    static void Discard(Rummy500Data& data);
    static void TellOrder(const Rummy500Data& data);  ///< of the hand, for who comes back

private:
    struct Messages;
    template <class, int>
    friend struct SeatedMessages;
    void Open();
    Rummy500Data& mData;
    TableMessages mMessages;
};

}  // namespace cr
