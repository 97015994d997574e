/*
 * Declares the system that keeps a head for each seat at the table and redraws the heads from the
 * shared data when messages arrive.
 */
#pragma once
#include <array>

#include "games/rummy500/rummy500_data.h"

namespace cr {

struct Rummy500HeadUi;

/// The players around the table.
class Rummy500PlayerSystem : public SystemBase {
public:
    explicit Rummy500PlayerSystem(Rummy500Data& data);
    ~Rummy500PlayerSystem() override;
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void CreateHeadUi();
    void Bind(int pos, const std::shared_ptr<double>& lastTouch);
    void ShowProfile(int pos) const;
    void Remove(int pos) const;
    void Fresh();
    void ShowTurn();
    void ShowWinner();

    Rummy500Data& mData;
    // By place, the own player first; the pointers are null until the view has been created.
    std::array<std::unique_ptr<Rummy500HeadUi>, Rummy500Data::kSeats> mHeads;
};

}  // namespace cr
