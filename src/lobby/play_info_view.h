#pragma once
#include <vector>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "lobby/lobby_types.h"

namespace cr {

class GameDetailBase;

/// The choice of a stake: one more tap, and the player is on the way to a table. Opened with the game's type; with
/// Play_Private it offers private tables.
class PlayInfo_view : public PopPage {
public:
    /// The games that always have a tab. Another one gets its own when it is opened.
    std::vector<PlayMethodType> types{PlayMethodType::Play_13, PlayMethodType::Play_MalayRy_4, PlayMethodType::Play_Gin,
                                      PlayMethodType::Play_Texas, PlayMethodType::Play_TeenPatti};

    void OnShow(const Args& args) override;
    void OnHide() override;

private:
    void AddTab(PlayMethodType type);
    void OnSwitchTab(int index);
    void MarkTab(int index);
    struct Nodes {
        Ref<Node> mask, close, tabs;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    Ref<GameDetailBase> _Base;
};

}  // namespace cr
