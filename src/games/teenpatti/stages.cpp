#include "games/teenpatti/stages.h"

#include "contracts/game_teenpatti.pb.h"
#include "core/system_base.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "games/teenpatti/entries.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/view.h"
#include "net/net_mgr.h"
#include "table/stage.h"

namespace cr {
namespace {

using enum eTeenPattiStage;

void Fresh(eTeenPattiUI part) {
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshUI, part);
}

template <eTeenPattiStage Stage>
struct TeenPattiStage : IGameStage {
    int stageName() const override { return static_cast<int>(Stage); }
    void end() override {}
    TeenPattiData* const mTable = TeenPattiData::Get().get();  ///< which owns it
};

struct TeenPattiEnterGame : TeenPattiStage<eEnterGame> {
    void begin() override {
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("teenPatti_view");
        mTable->mIsInGame = true;
    }
};

/// The boots fly to the pot, and the cards are dealt.
struct TeenPattiRoundBegin : TeenPattiStage<eRoundBegin> {
    void begin() override {
        if (mTable->mView) mTable->mView->HideBeginBanner();
        auto& bets = mTable->mUiData.mAddBetsInfos;
        for (auto* p : mTable->mPlayers.GetTabelPosList()) bets.push_back({p->RoleId(), mTable->GetBoot(), {}});
        if (!bets.empty())
            bets.back().mEvent = [view = mTable->mView] {
                if (view) view->ShowPot();
                Fresh(eDeskBets);
            };
        Fresh(eDealingCards);
    }
    void end() override { MsgMgr::Instance()->SendMsg(0, eMsg::eForceFreshUI, eDealingCards); }
};

struct TeenPattiStagePlay : TeenPattiStage<ePlay> {
    void begin() override { mTable->mIsPlayStage = true; }
    void end() override { mTable->mIsPlayStage = false; }
};

/// The hands are shown, then the pot goes to the winner.
struct TeenPattiSettlement : TeenPattiStage<eSettlement> {
    ~TeenPattiSettlement() override { mTween.Kill(); }
    void begin() override {
        mTable->mIsSettleStage = true;
        if (!mTable->mIsForceSettle) return ShowResult();
        mTable->mUiData.mSettleEvent = [this] {
            if (mTable->mIsSettleStage) ShowResult();
        };
        Fresh(eForceResult);
    }
    void end() override {
        mTween.Kill();
        mTable->mIsSettleStage = false;
        MsgMgr::Instance()->SendMsg(0, eMsg::eForceFreshUI, eHandCardsAni);
    }

private:
    void ShowResult() {
        Fresh(eHandCards);
        Fresh(eHandCardsAni);
        if (mTable->IsRebuild()) return ShowWinner();
        mTween = After(1, [this] { ShowWinner(); });
    }
    void ShowWinner() {
        MsgMgr::Instance()->SendMsg(0, eMsg::eFreshHeadResult, ResuitFreshType::LastWin);
        Fresh(eCardsType);
        Fresh(eSettlementFre);
    }
    Tween mTween;
};

struct TeenPattiReadyNextRound : TeenPattiStage<eNextRoundReady> {
    void begin() override {
        EndTeenPattiRound();
        if (mTable->mIsGemTable)
            TeenPattiGemEntry().EnterGame();
        else
            TeenPattiGoldEntry().EnterGame();
    }
};

struct TeenPattiBack2Lobby : TeenPattiStage<eBack2Lobby> {
    void begin() override {
        MsgMgr::Instance()->SendMsg(0, eMsg::eQuitGame);
        if (auto* web = TeenpattiWeb::Now()) web->GetReplay().mIsRebuild = false;  // ends a replay that is left
        EndTeenPattiRound();
        NetMgr::Instance()->CloseGameWeb();
        mTable->mIsInGame = false;
        ShowLobby(PlayMethodType::Play_TeenPatti);
    }
};

class TeenPattiStageMgrSystem : public SystemBase, public StageMgrBase {
public:
    void RegistMsg() override {
        SystemBase::RegistMsg();
        MsgMgr::Instance()->Regist(eMsg::ePlayStage, this);
    }
    void UnRegistMsg() override {
        SystemBase::UnRegistMsg();
        MsgMgr::Instance()->UnRegist(eMsg::ePlayStage, this);
    }
    bool HandleMsgSub(int, eMsg, const Extra& stage) override {
        if (mStages.empty()) InitStage();
        PlayStage(stage.Int());
        return false;
    }
    void EndGame() override {
        SystemBase::EndGame();
        EndStage();
    }
    void InitStage() override {
        mStages.push_back(std::make_unique<TeenPattiEnterGame>());
        mStages.push_back(std::make_unique<TeenPattiRoundBegin>());
        mStages.push_back(std::make_unique<TeenPattiStagePlay>());
        mStages.push_back(std::make_unique<TeenPattiSettlement>());
        mStages.push_back(std::make_unique<TeenPattiReadyNextRound>());
        mStages.push_back(std::make_unique<TeenPattiBack2Lobby>());
    }
};

}  // namespace

std::shared_ptr<SystemBase> MakeStages() {
    return MakeSystem<TeenPattiStageMgrSystem>();
}

void EndTeenPattiRound() {
    MsgMgr::Instance()->SendMsg(0, eMsg::eGameOver);
    UIManager::Instance()->CloseAll(false);
}

}  // namespace cr
