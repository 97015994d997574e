#pragma once
#include "core/pop_page.h"
#include "core/view_nodes.h"

namespace cr {

/// A new season has begun. Dismissed, it flies to the head, where the profile is.
class newseasontip_view : public PageView {
public:
    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnCreate() override;

private:
    void Fold(Action gone) override;

    struct Nodes {
        Ref<Node> mask, head, panel, close, confirm;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
};

/// Opens it in the lobby when a player comes back to another season than last time. From now on.
void WatchSeasons();

}  // namespace cr
