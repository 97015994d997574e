#pragma once
#include <vector>

#include "games/redblack/red_black_view.h"
#include "games/redblack/steps.h"

// Plainer forms of what the table shows, to try in the place of its own.

namespace cr {

struct RBHeadData;

/// The chips hop, and fade on their way to the seats.
class RBWinGolds : public RBStep {
public:
    struct Data {
        std::vector<Ref<Node>> mCoins;
        std::vector<Vec3> mDeskPos;  ///< in the world
    };
    RBWinGolds(red_black_view* view, Data data) : mView(view), mData(std::move(data)) {}
    float GetAniTime() const override { return 1.8f; }
    void BeginAni() override;
    void EndAni() override;  ///< the places for chips go too, until the view is renewed

private:
    void Fly(const Ref<Node>& coin, Vec3 to) const;
    Ref<red_black_view> mView;
    Data mData;
};

/// A head's gold that never counts up or down.
struct UIHeadGoldOnlyAdd {
    Ref<Text> mGoldText;
    void Fresh(const RBHeadData& head) const;
};

}  // namespace cr
