#pragma once
#include "lobby/visit.h"

namespace cr {

/// For tests: a table that is nothing but the player's seat.
///     FakeTable table;  …  table = true;
class FakeTable {
public:
    FakeTable() = default;
    ~FakeTable() { *this = false; }
    FakeTable(const FakeTable&) = delete;
    FakeTable& operator=(bool sits) {
        Visit& visit = Visit::Get();
        if (!sits) {
            visit.Rise(this, {});
        } else if (!visit.SitsAt(this)) {
            visit.Offer(PlayMethodType::Play_13);
            visit.Sit(this);
            visit.Go(Visit::eIn);
        }
        return *this;
    }
};

}  // namespace cr
