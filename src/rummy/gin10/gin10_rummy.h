#pragma once
#include <memory>
#include <string>

#include "core/singleton.h"
#include "rummy/cards/gin_strategy.h"
#include "rummy/gin10/results/gin_results.h"
#include "rummy/table/rummy_game.h"

namespace cr {

/// A table of 10-card gin for two. It lives as Gin13Rummy does: keep no pointer to it.
class Gin10Rummy : public Singleton<Gin10Rummy>, public RummyGame, public IGinResults {
public:
    static bool mIsInGame();  ///< a 10-card table runs
    void EnterGame();
    void QuitGame() override { QuitGame(true); }
    void QuitGame(bool isQuit) override;
    void EnterNewGame() override { RummyGame::EnterNewGame(); }
    GinStakes GetStakes() const override;
    bool isGameIn() const { return mIsGameIn; }                     ///< a rival has come, and the game is not over
    bool isStakePaid() const { return mIsGameIn && mIsStakePaid; }  ///< with the first deal: who leaves loses it
    int mEnterGameCoinNum() const { return mEnterGameCoinNum_; }    ///< the own gold when this round was entered
    bool isWatcher() const override { return false; }

    // --- The own hand, as CalcStrategy judged it last

    void CalcStrategy() override;
    const VodiList& mCalResult() const { return mCalResult_; }
    bool mIsGen() const { return mIsGen_; }
    bool mIsKike() const { return mIsKike_; }
    int mKikeNum() const { return mKikeNum_; }  ///< points of the deadwood; 0 with gin
    CardValue mGinOrKikeDiscardCard() const { return mGinOrKikeDiscardCard_; }
    CardValue GetWillThrowCard() const;  ///< what is missed least; -1: nothing
    int mCanDiscardCardsNums() const override { return 11; }
    bool HasWildCards() const override { return false; }
    static bool CanKnock();  ///< else this table allows gin only
    std::string GetHandWords() const override;

    std::string GetWebUniqueName() override { return "gin10rummy"; }
    void ReleaseIns() override;

private:
    friend Singleton;
    Gin10Rummy();

    struct Messages;  ///< the handlers: gin10_messages.cpp
    void RegistMsgEvents() override;
    void EnterGameAction() override;
    void OnPicked() override;
    bool HasEnded() const override { return IsRelease(); }
    void End() override { StaticRelease(); }
    void TakeOtherTable(const gin::game::SwitchTableRsp& table) override;
    PlayMethodType GetLobbyPage() const override;
    void SaveNowCoin();
    void CreateStrategy();

    std::unique_ptr<VodiStrategy> mStrategy;
    VodiList mCalResult_;
    bool mIsGen_ = false, mIsKike_ = false;
    int mKikeNum_ = 0;
    CardValue mGinOrKikeDiscardCard_ = -1;
    bool mIsGameIn = false, mIsStakePaid = false;
    int mEnterGameCoinNum_ = 0;
};

}  // namespace cr
