#pragma once
#include <string_view>

#include "engine/graphic.h"

namespace cr {

/// A table with its room, for a canvas that stands in the world. Everything lies in the plane of its own node: x to
/// the right, y away from the player, -z up; lengths are design pixels. It is drawn back to front and lit when it is
/// built, for a camera that looks down from the player's side.
struct TableModel {
    Vec2 felt{520, 290};  ///< from the middle to the edge of the felt
    static constexpr float kRim = 74;
    static constexpr float kRoundness = 2.5f;  ///< of the felt: 2 is an ellipse, more is squarer

    /// First the floor, then what stands around the table, then the table itself.
    void MakeFloor(Node* parent) const;
    void MakeTable(Node* parent) const;
    /// Turned to the table at a direction; to be made before the table.
    Node* MakeChair(Node* parent, float degrees) const;
    /// The felt's edge in a direction, moved outwards. 0 degrees is the right, 90 the far side.
    Vec2 GetEdge(float degrees, float outwards = 0) const;
};

// The room around it: for a node that stands upright, its middle at that of the table.
void MakeWall(Node* parent);
void MakeLamp(Node* parent, Vec3 place, float pitch);  ///< the pitch of the camera that sees it

/// A pile of chips with its shadow; the color is a name of the common chips: "red", "blue", …
Node* MakeChips(Node* parent, Vec2 place, std::string_view color, int count);

}  // namespace cr
