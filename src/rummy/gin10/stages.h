#pragma once
#include "rummy/table/round_stages.h"

namespace cr {

/// The stages of a round of 10-card gin.
class Gin10GameStageMgr : public StageMgrBase, public RoundStages {
public:
    enum { eEndEffect = eThrowCard + 1 };
    void InitStage() override;

protected:
    const char* StageName(int stage) const override;
};

}  // namespace cr
