#pragma once

namespace cr {

class Node;

/// A button that shares the game with the player's friends. It shows only to who has logged in with their network.
struct ShareLink {
    static void Bind(Node* button);
};

}  // namespace cr
