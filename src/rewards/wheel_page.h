#pragma once

namespace cr {

class Node;

/// For the gallery: what the wheel of fortune has, and no player sees.
void MakeWheelPage(Node* page);

}  // namespace cr
