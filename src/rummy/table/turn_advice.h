#pragma once
#include <string>

#include "rummy/table/bus_model.h"

namespace cr {

/// Tells who plays, and what the player can do.
class TurnAdvice : public BusModel {
public:
    TurnAdvice();

private:
    void OnMsg(eMsg id, const Extra& extra) override;
    std::string GetWords() const;

    bool mCanShow = false;  ///< the button that ends the round is there
};

}  // namespace cr
