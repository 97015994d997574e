#pragma once
#include <array>
#include <memory>

#include "rummy/table/game_view.h"

namespace cr {

struct GuidHelper;

/// What a new player is shown once at the first 13-card tables: where to pick, how to move a card, which one to
/// discard, and when to declare. One at a time, and never in a lesson or while a round is told again.
class Gin13GuidModel : public IGameViewFunctionModel {
public:
    struct IGuidNode {
        virtual ~IGuidNode() = default;
        virtual void Init(const std::shared_ptr<GuidHelper>& helper) = 0;
        virtual void Close() = 0;
    };
    void Init(game_view& view) override;
    void Close() override;

private:
    std::array<std::unique_ptr<IGuidNode>, 4> mNodes_;  ///< of one message, the first hears first
};

}  // namespace cr
