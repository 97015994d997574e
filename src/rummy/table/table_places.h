#pragma once
#include "table/scene.h"

namespace cr::GameViewUtil {

/// What lies on a rummy table, in any view of it.
struct TableThings {
    Node *pileCard, *joker, *discards, *declareArea, *pointer, *glow, *ginLock;
    Node *buttons, *info;  ///< not flat: they stand over the discards
};
/// Once the camera has reached the table.
void PlaceOnTable(const TableThings& things);

}  // namespace cr::GameViewUtil
