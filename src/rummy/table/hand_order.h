#pragma once
#include <functional>

#include "cards/card_value.h"
#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "table/rebuild.h"

namespace cr {

/// Puts the own hand into the order that the server saved for the player: from the replay of a round until its result,
/// and only once the hand lies there.
class ReBuildCardSequence : public Singleton<ReBuildCardSequence>, public IMsg, public IRebuildFunction {
public:
    void SetUpdateSequenceAction(std::function<void(const CardList&)> ac) { mAc_ = std::move(ac); }
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void BeginRebuild() override;
    void EndRebuild() override {}
    void ReleaseIns() override;

private:
    friend Singleton;
    ReBuildCardSequence() = default;
    void UnregistEvent();
    std::function<void(const CardList&)> mAc_;
};

}  // namespace cr
