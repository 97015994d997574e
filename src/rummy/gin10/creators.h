#pragma once
#include "rummy/table/game_view.h"

namespace cr {

/// What the table of 10-card gin is put together from.
class Gin10GameViewCreator : public IGameViewCreator {
public:
    void Init(game_view& view) override;
    HeadInfos CreateHead(const HeadParents& parents) override;
};

}  // namespace cr
