#pragma once
#include <array>

#include "games/malay/malay_data.h"

namespace cr {

struct MalayHead;

/// The players around the table.
class MalayRyPlayerSystem : public SystemBase {
public:
    explicit MalayRyPlayerSystem(MalayRyData& data);
    ~MalayRyPlayerSystem() override;
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void CreateHeadUi();
    void Fresh();
    void ShowTurn();
    void ShowProfile(int pos) const;

    MalayRyData& mData;
    std::array<std::unique_ptr<MalayHead>, 4> mHeads;
    std::array<bool, 4> mBlinks{};  ///< the count, when few cards are left
};

}  // namespace cr
