#pragma once
#include "core/system_base.h"
#include "table/table_messages.h"

namespace gin::game {
class GoldCoinChange;
}

namespace cr {

class TexasData;

/// The table's door to its server: what it says goes into the record, and the other systems hear of the moment.
class TexasNetSystem : public SystemBase, public ITable {
public:
    explicit TexasNetSystem(TexasData& data) : mData(data) {}
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int, eMsg, const Extra&) override { return false; }

    std::string GetPlayerName(std::string_view roleId) const override;
    bool isWatcher() const override;
    bool IsFull() const override;
    std::string_view GetWhyPoor() const override;
    int64_t GetSpareGold() const override;
    void LeaveTable() override;
    void TakeOtherTable(const gin::game::SwitchTableRsp& table) override;

private:
    struct Messages;
    template <class, int>
    friend struct SeatedMessages;
    void Open();
    TexasData& mData;  ///< of this hand: a message may begin the next one
    TableMessages mMessages;
    std::shared_ptr<gin::game::GoldCoinChange> mLaterGold;  ///< shown once the pots are
    bool mArePotsShown = false;
};

}  // namespace cr
