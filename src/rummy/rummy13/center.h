#pragma once
#include "rummy/table/game_view.h"

namespace cr {

/// In the middle of the table: what the round is played for. Points: the worth of one; tournament: the same in chips.
class GameCenterInfo : public IGameViewFunctionModel, public IGameCenter {
public:
    explicit GameCenterInfo(bool isPrix = false) : mIsPrix(isPrix) {}
    void Init(game_view& view) override;
    void Close() override {}
    void InitCenter(game_view& view) override;
    void Show() override;
    void Hide() override;

private:
    const bool mIsPrix;
    Ref<Node> mPanel;
};

/// Pool: the entry, the prize and the round.
class pool_game_center : public IGameViewFunctionModel, public IGameCenter {
public:
    void Init(game_view& view) override;
    void Close() override {}
    void InitCenter(game_view& view) override;
    void Show() override;
    void Hide() override;

private:
    Ref<Node> mPanel;
};

}  // namespace cr
