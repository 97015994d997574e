#pragma once
#include <string>
#include <vector>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"

namespace cr {

/// All that brings a reward, how far the player is, and the way there.
class allActive_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    void InitData();
    void RefAllActiveState();
    void Go(const std::string& target);

    struct Nodes {
        Ref<Node> mask, close, row, rows;
        Ref<Text> title;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::vector<std::pair<std::string, Ref<Node>>> _itemList;  ///< with where each leads
};

}  // namespace cr
