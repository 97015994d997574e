#pragma once
#include "core/pop_page.h"
#include "lobby/view_inputs.h"

namespace cr {

/// Something was given: one sentence, one amount. ShowAward (lobby/award.h) opens it.
class award_view : public PopPage {
public:
    using eRewardType = cr::eRewardType;
    using innerD = AwardData;

    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Notice; }
    void OnCreate() override;

private:
    void Enter();

    innerD mCurrentData_;  ///< the next award may come while this one is shown
};

}  // namespace cr
