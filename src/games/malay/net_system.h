#pragma once
#include "engine/tween.h"
#include "games/malay/malay_data.h"
#include "table/table_messages.h"

namespace cr {

/// How the table hears its server, and what the player asks of it. What the messages mean, the record knows; the other
/// systems look there when the bus says so.
class MalayRyNetSystem : public SystemBase, public ITable {
public:
    explicit MalayRyNetSystem(MalayRyData& data) : mData(data) {}
    ~MalayRyNetSystem() override { mLook.Kill(); }
    std::span<const eMsg> Hears() const override;
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

    std::string GetPlayerName(std::string_view roleId) const override;
    bool isWatcher() const override { return mData.IsWatcher(); }
    bool IsFull() const override { return mData.IsFull(); }
    void TakeOtherTable(const gin::game::SwitchTableRsp& table) override;

    /// What the player lays; nothing when it is not allowed now.
    static void StickCards(MalayRyData& data, const MalayRyTableItem& meld);
    static bool MayLeave();  ///< nobody leaves others alone in a round
    static void AskToLeave();

private:
    struct Messages;
    template <class, int>
    friend struct SeatedMessages;
    void Open();
    void LookForMove();
    MalayRyData& mData;
    TableMessages mMessages;
    Tween mLook;
};

}  // namespace cr
