#pragma once
#include <array>
#include <memory>
#include <set>
#include <string>

#include "core/system_base.h"
#include "games/teenpatti/table_data.h"
#include "table/seat_head.h"

namespace cr {

class TeenPattiHeadUi;

/// The five seats: who sits there, whose turn it is, and what has become of them.
class TeenPattiPlayerSystem : public SystemBase {
public:
    TeenPattiPlayerSystem();
    ~TeenPattiPlayerSystem() override;
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    TeenPattiHeadUi* Find(std::string_view roleId) const;  ///< none: sits not here
    void CreateHeadUi();
    void Fresh();
    void FreshWon();
    void ShowTurn();
    void ShowResult(ResuitFreshType type);
    void ShowAsked();
    void ShowThought(bool on);
    void ShowDecision(bool isYes);

    std::array<std::unique_ptr<TeenPattiHeadUi>, TeenPattiData::kSeats> mHeads;
    std::set<std::string> mInits;  ///< whose money was shown
    TeenPattiHeadUi* mTimed = nullptr;
};

}  // namespace cr
