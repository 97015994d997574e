#pragma once
#include <span>

#include "engine/node.h"
#include "games/redblack/red_black_data.h"

namespace cr {

/// The chips on the table. There is a limit to what an area can hold; the oldest make room, and the amounts beside them
/// stay right.
class RBChips : public Component {
public:
    static RBChips* Of(const RedBlackFightData& data);  ///< none without a view

    void OnCreate() override;
    void Setup(std::span<const Ref<Node>> areas);
    /// From a place in the world to somewhere in the area.
    void Throw(Vec3 from, size_t area, int chip, bool isOwn);
    void TakeBack(size_t area, int chip);  ///< an own one, which did not count
    size_t GetCount(size_t area) const;

    // After the result, each phase from wherever the chips are.
    void LostToEmblem(int winner, Vec3 emblem);
    void LostToWinner(int winner);
    void ToSeats(const std::vector<Vec3>& seats);
    void Clear();

private:
    /// A picture each: while a few fly, those that lie there need not be drawn again.
    struct Chip {
        Ref<Node> node;
        int area, kind;
        bool isOwn;
        Vec2 part;  ///< where in its area, from 0 to 1
    };
    void Measure();
    Vec2 GetPlace(size_t area, Vec2 part) const;
    void KeepLast(size_t count, size_t area);
    void Remove(std::vector<Chip>::iterator chip);

    std::vector<Chip> mChips;  ///< in the order in which they came
    std::vector<Ref<Node>> mAreaNodes;
    std::array<Rect, kRBAreas> mAreas{};
    bool mAreLeaving = false;
};

/// Brings the server's reports to the table: amounts, and chips from the seats.
class RedBlackFightChipSystem : public SystemBase {
public:
    explicit RedBlackFightChipSystem(RedBlackFightData& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void ShowAmounts();
    RedBlackFightData& mData;
};

}  // namespace cr
