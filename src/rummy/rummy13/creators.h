#pragma once
#include "rummy/table/game_view.h"

namespace cr {

/// What the table of a 13-card game is put together from: the points game, and what the others make in another way.
class Gin13GameViewCreator : public IGameViewCreator {
public:
    void Init(game_view& view) override;
    HeadInfos CreateHead(const HeadParents& parents) override;

protected:
    using Part = std::shared_ptr<IGameViewFunctionModel>;
};

class GinPool13GameViewCreator : public Gin13GameViewCreator {
public:
    HeadInfos CreateHead(const HeadParents& parents) override;
};

class GinPRIX13GameViewCreator : public Gin13GameViewCreator {
public:
    void Init(game_view& view) override;
    HeadInfos CreateHead(const HeadParents& parents) override;
};

}  // namespace cr
