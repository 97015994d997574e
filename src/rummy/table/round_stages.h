#pragma once
#include "engine/tween.h"
#include "rummy/table/dealing.h"
#include "rummy/table/shared_stages.h"
#include "rummy/table/throw_card.h"

namespace cr {

/// How the rounds of the 13- and the 10-card game begin, until somebody shows.
struct RoundStages {
    enum { eEnterGame, eWaitRival, eDealingCard, ePlayCard, eThrowCard };
};

/// The camera comes to the table.
class EnterGameStage : public IGameStage {
public:
    explicit EnterGameStage(std::vector<int> chairs) : mChairs(std::move(chairs)) {}
    int stageName() const override { return RoundStages::eEnterGame; }
    void begin() override;
    void end() override;

private:
    const std::vector<int> mChairs;
    Tween mTween_;
};

class DealingCardStage : public ListeningStage {
public:
    int stageName() const override { return RoundStages::eDealingCard; }
    void begin() override;
    void end() override;

protected:
    virtual void OnBegin(game_view&) {}

private:
    void OnMsg(eMsg, const Extra&) override { Down(); }
    static void Down();
    StageAnimation<DealingCardAni> mAni_;
};

class PlayCardStage : public IGameStage {
public:
    int stageName() const override { return RoundStages::ePlayCard; }
    void begin() override;
    void end() override {}

protected:
    virtual void OnBegin(game_view&) {}
};

/// The card that was shown with flies to the table.
class ThrowCardStage : public IGameStage {
public:
    int stageName() const override { return RoundStages::eThrowCard; }
    void begin() override;
    void end() override;

protected:
    virtual ThrowCardAni::Show GetShow() const;
    virtual void OnEnd() {}

private:
    StageAnimation<ThrowCardAni> mAni_;
};

}  // namespace cr
