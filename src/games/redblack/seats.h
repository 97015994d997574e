#pragma once
#include "engine/image.h"
#include "engine/text.h"
#include "games/redblack/red_black_data.h"

namespace cr {

/// A chip that flies from a seat at once, posted with eRBShowGolds.
struct RBThrow {
    size_t seat;
    int area, chip;
};

/// The heads around the table, and the chips that they throw.
class RedBlackFightPlayerSystem : public SystemBase {
public:
    explicit RedBlackFightPlayerSystem(RedBlackFightData& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    struct Seat {
        Ref<Node> root;  ///< shakes
        Ref<Image> head;
        Ref<Text> name, gold, win;
        Vec2 rest{0};  ///< from its anchor, which moves with the window
        Vec3 shake{0};
        std::string shown;     ///< whose gold it is
        RBChipCounts queue{};  ///< chips still to be thrown
    };
    void CreateSeats();
    void CreateHead(size_t seat);
    void FreshHead(size_t seat);
    void FreshGold(size_t seat, bool quietly);
    void ShowWin(size_t seat);
    void Queue();
    void Tick();
    void Throw(size_t seat, int area, int chip, bool isOwn);
    void Shake(Seat& seat);

    RedBlackFightData& mData;
    std::array<Seat, RedBlackFightData::kSeats> mSeats;
    double mLastSound = 0;
};

}  // namespace cr
