#pragma once
#include <vector>

#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/text.h"

namespace cr {

/// A new level, and what comes with it: it flies to the mail.
class lvup_view : public UIBase {
public:
    static inline int level = -1;   ///< set it, then open the view; -1: none
    static inline int before = -1;  ///< the level that was celebrated last, when it is further below; -1: the one below

    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    void InitData();
    void ShowRewards();
    void OnClickClose();
    void ClosePageAnimation(float delay);
    void Fly();

    struct Nodes {
        Ref<Node> mask, close, card, stars;
        Ref<Text> level;
        Ref<Node> all;
        std::array<Ref<Node>, 3> rewards;  ///< in the order in which they come
        std::array<Ref<Text>, 3> words;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    bool canBeClose = false;
    std::vector<Ref<Node>> showRewardNodes;
};

/// Opens it whenever the player has risen, as soon as the lobby is there to be seen. From now on.
void WatchLevels();

}  // namespace cr
