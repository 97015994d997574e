#pragma once

namespace cr {

class Node;
class game_view;

/// What is printed on the felt in the middle of a table.
struct CenterPanel {
    /// Below everything else that lies on the table; unseen until it is shown.
    static Node* Make(const char* name, game_view& view);
    static void Place(Node* panel, game_view& view);
    static void Fade(Node* panel, float alpha, float seconds);
};

}  // namespace cr
