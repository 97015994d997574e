#pragma once
#include <span>

#include "engine/graphic.h"
#include "games/redblack/red_black_data.h"

namespace cr {

/// All chips on the table, as one picture: a crowd throws hundreds. There is a limit to what an area can hold; the
/// oldest make room, and the amounts beside them stay right.
class RBChips : public Graphic {
public:
    static constexpr size_t kMost = 110;                ///< in an area
    static RBChips* Of(const RedBlackFightData& data);  ///< none without a view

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

    void Build(Mesh& mesh) override;
    TexturePtr GetTexture() const override;
    void OnUpdate() override;

private:
    struct Chip {
        Vec2 from, to;
        float age, seconds;
        int area, kind;
        bool isOwn;
        Vec2 At() const;
    };
    Vec2 GetPlace(size_t area) const;
    static void Fly(Chip& chip, Vec2 to, float speed);

    std::vector<Chip> mChips;  ///< in the order in which they came
    std::array<Rect, kRBAreas> mAreas{};
    std::array<SpritePtr, kRBChips> mSprites;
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
