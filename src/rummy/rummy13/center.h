#pragma once
#include "rummy/table/center_panel.h"

namespace cr {

/// What the round is played for. Points: the worth of one; tournament: the same in chips.
class GameCenterInfo : public CenterPanel {
public:
    explicit GameCenterInfo(bool isPrix = false) : CenterPanel("game_info0", .5f), mIsPrix(isPrix) {}

private:
    void Fill(Node* panel) override;
    const bool mIsPrix;
};

/// Pool: the entry, the prize and the round.
class pool_game_center : public CenterPanel {
public:
    pool_game_center() : CenterPanel("pool_game_center", .3f) {}

private:
    void Fill(Node* panel) override;
};

}  // namespace cr
