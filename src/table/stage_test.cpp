/*
 * Checks in which order a stage manager begins and ends its stages. The fake stages write + or -
 * and their number into one text that they share, and Take empties it, so an expectation covers
 * just the calls since the last Take.
 */
#include "table/stage.h"

#include <gtest/gtest.h>

#include <string>

namespace cr {
namespace {

struct Told : StageMgrBase {
    struct Stage : IGameStage {
        Told* told;
        int id;
        int next;  ///< asked for in its own begin; -1: none
        Stage(Told* told, int id, int next) : told(told), id(id), next(next) {}
        int stageName() const override { return id; }
        void begin() override {
            told->text += fmt::format("+{}", id);
            if (next >= 0) told->PlayStage(next);
        }
        void end() override { told->text += fmt::format("-{}", id); }
        bool CanRepeat() const override { return id == 4; }
    };
    std::string text;
    int recover = 0;
    void InitStage() override {
        // Stage 3 asks for 4 from inside its own begin, so PlayStage is entered again before the
        // first call has returned.
        for (int i = 0; i < 5; ++i) mStages.push_back(std::make_unique<Stage>(this, i, i == 3 ? 4 : -1));
    }
    int GetRecoverStage() const override { return recover; }
    std::string Take() { return std::exchange(text, {}); }
};

TEST(StageMgr, OneStageAtATime) {
    auto stages = MakeStageMgr<Told>();
    stages->PlayStage(1);
    // Stage 1 runs already and can't repeat, and there is no stage 9, so neither call ends or
    // begins anything.
    stages->PlayStage(1);
    stages->PlayStage(9);
    EXPECT_EQ(stages->Take(), "+1");
    stages->PlayStage(2);
    EXPECT_EQ(stages->Take(), "-1+2");
    stages->PlayStage(3);  // goes on to 4 by itself
    EXPECT_EQ(stages->Take(), "-2+3-3+4");
    EXPECT_EQ(stages->GetCurrentStage()->stageName(), 4);
    stages->PlayStage(4);
    EXPECT_EQ(stages->Take(), "-4+4");
    stages->EndStage();
    stages->EndStage();
    EXPECT_EQ(stages->Take(), "-4");
    EXPECT_EQ(stages->GetCurrentStage(), nullptr);
}

TEST(StageMgr, RecoveryPlaysUpToTheGivenStage) {
    auto stages = MakeStageMgr<Told>();
    stages->PlayStage(2);
    stages->Recovery();
    EXPECT_EQ(stages->Take(), "+2-2+0");
    stages->recover = 2;
    // The running 0 ends first, then 0, 1 and 2 are played in turn, each ended before the next
    // begins.
    stages->Recovery();
    EXPECT_EQ(stages->Take(), "-0+0-0+1-1+2");
}

}  // namespace
}  // namespace cr
