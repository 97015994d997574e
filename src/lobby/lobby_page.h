#pragma once

namespace cr {

class Node;

/// For the gallery: the lobby's views that nothing opens yet.
void MakeLobbyPage(Node* page);

}  // namespace cr
