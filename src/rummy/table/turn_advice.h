#pragma once
#include <string>

#include "engine/graphic.h"
#include "rummy/table/bus_model.h"

namespace cr {

/// Words above the hand: gone while a card is held, which passes below them.
class YieldsToHeldCard : public Component {
public:
    void OnCreate() override { mGroup = GetNode()->GetOrAdd<OpacityGroup>(); }
    void OnUpdate() override;

private:
    Ref<OpacityGroup> mGroup;
};

/// Tells who plays, and what the player can do.
class TurnAdvice : public BusModel {
public:
    TurnAdvice();

private:
    void OnInit(game_view& view) override;
    void OnMsg(eMsg id, const Extra& extra) override;
    std::string GetWords() const;

    bool mCanShow = false;  ///< the button that ends the round is there
};

}  // namespace cr
