#pragma once
#include <functional>
#include <string_view>

#include "core/view_nodes.h"

namespace cr {

/// What a table says while no cards are played: a dark band opens on the felt, then the words stand on it. Its
/// template is parts.round_banner.
class RoundBanner {
public:
    RoundBanner() = default;
    explicit RoundBanner(Node* banner) : mNodes(kNodes.Find(banner)) {}

    void Show(std::string_view key);                       ///< where the band is open already, only the words change
    void ShowCount(std::function<int()> here, int seats);  ///< how many have come, until the next words
    void Hide();
    Text* GetWords() const { return mNodes.words.Get(); }

private:
    struct Nodes {
        Ref<Node> band;
        Ref<Image> upper, lower;
        Ref<Text> words;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
};

}  // namespace cr
