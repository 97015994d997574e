#pragma once
#include "core/system_base.h"
#include "engine/tween.h"
#include "table/table_messages.h"

namespace cr {

class TeenPattiData;

/// The table's door to its server: what it says goes into the record and on the bus, what the player asks for goes out.
class TeenPattiNetSystem : public SystemBase, public ITable {
public:
    explicit TeenPattiNetSystem(TeenPattiData& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

    std::string GetPlayerName(std::string_view roleId) const override;
    bool isWatcher() const override;
    bool IsFull() const override;
    void TakeOtherTable(const gin::game::SwitchTableRsp& table) override;
    bool IsForGems() const override;

private:
    struct Messages;
    template <class, int>
    friend struct SeatedMessages;
    void Open() {}
    void AddMessages();
    bool IsGoldLack() const;  ///< and says so
    void Choose(eMsgId id, const google::protobuf::Message& choice);
    void ChooseAnew();

    TeenPattiData& mData;
    TableMessages mMessages;
    Tween mAnswer;
    double mLastSee = -100;
};

}  // namespace cr
