/*
 * Sets up the stages of a round and supplies three of them: dealing, throwing and the end effect.
 * When the throwing stage ends it plays the end effect, which hides the buttons, lays out the
 * hand, turns the camera and fades in the result's board. With no board or no round result, it
 * goes straight on to the game's result or to a new game. InitStage() and StageName() list the
 * stages in the same order, with the end effect last.
 */
#include "rummy/gin10/stages.h"

#include "core/view_nodes.h"
#include "engine/assets.h"
#include "rummy/gin10/gin10_rummy.h"
#include "rummy/gin10/results/gin_jiesuan_view.h"
#include "table/scene.h"

namespace cr {
namespace {

/// Where the result's board and the cards laid out for it stand.
struct EndNodes {
    Node *board, *cards;
};
const ViewNodes<EndNodes> kEnd("game_view", {{"firstView_tr/JiesuanViewParent_tr", &EndNodes::board},
                                             {"firstView_tr/CardsJiesuanHold_tr", &EndNodes::cards}});

class Gin10DealingCardStage : public DealingCardStage {
    void OnBegin(game_view& view) override {
        if (auto* gold = view.mCoinTxt()) gold->ShowAni();
        Tell(eMsg::eGin10GameBegin);
    }
};

class Gin10ThrowCardStage : public ThrowCardStage {
    void begin() override {
        // The camera comes nearer: what stands on the felt would slide under the buttons.
        if (game_view::mIns) game_view::mIns->ShowGameCenter(false);
        ThrowCardStage::begin();
    }
    ThrowCardAni::Show GetShow() const override {
        auto show = ThrowCardStage::GetShow();
        // Both flags are switched off on the base's finished answer, so the rest of it stays as
        // the base chose.
        show.mNeedHideHandCard = show.mTellsWinner = false;  // the board lays it out and counts
        return show;
    }
    void OnEnd() override { GameStageUtil::Play(Gin10GameStageMgr::eEndEffect); }
};

/// The table clears, the camera looks straight down, and the board tells the result.
class Gin10EndEffectStage : public IGameStage {
public:
    int stageName() const override { return Gin10GameStageMgr::eEndEffect; }
    void begin() override {
        // Without a game view no step is scheduled and mOb_ isn't made, which is why end() checks
        // it.
        if (!GameStageUtil::CheckGameView()) return;
        mOb_ = Node::Create(std::to_string(stageName()));
        Tell(eMsg::eJiesuanViewOpen);
        auto& n = game_view::mIns->mNodes;
        // The hand's cards go under the holder that ShowBoard() moves later, so they travel with
        // it.
        n.CardPos_tr->SetParent(kEnd.Find(game_view::mIns->GetNode()).cards);
        n.Head3_tr->SetActive(false);
        Own(FadeTo(n.OutBtns_tr->GetOrAdd<OpacityGroup>(), 0, 1));
        // Made now but transparent, so that ShowBoard() only has to fill it and fade it in.
        if (Gin10Rummy::Instance()->mCurGinRoundJiesuanData) MakeBoard();

        // The times fit the tweens they start. The fade begun at .1 lasts .5 and is over at .6,
        // when LookDown() switches that view off; the camera then moves for 1 second and arrives
        // at 1.6, when the board appears.
        Sequence s;
        s.CallAt(.1f, [this] { LayHandOut(); });
        s.CallAt(.6f, [this] { LookDown(); });
        s.CallAt(1.6f, [this] { ShowBoard(); });
        Own(s);
    }
    // Kills the pending steps before their owner goes: their callbacks hold this stage and would
    // otherwise still act on the table after it has ended.
    void end() override {
        if (!mOb_) return;
        KillTweens(mOb_.Get());
        mOb_->Destroy();
    }

private:
    // Ties a tween to mOb_, so that the one KillTweens() in end() reaches it.
    void Own(const Tween& t) { t.SetOwner(mOb_.Get()); }

    void MakeBoard() {
        mJiesuan_ =
            Engine::Get().GetAssets().Make("prefab/ui/ginJiesuanView", kEnd.Find(game_view::mIns->GetNode()).board);
        if (!mJiesuan_) return;
        mJiesuan_->Stretch();
        mJiesuan_->GetOrAdd<OpacityGroup>()->SetAlpha(0);
    }

    void LayHandOut() {
        auto* game = Gin10Rummy::Instance();
        auto& n = game_view::mIns->mNodes;
        Own(MoveAnchoredTo(n.HeadParent_tr.Get(), {0, -172}, .5f, eAxis::eY).SetEase(eEase::eOutCirc));
        Own(FadeTo(n.secondView_tr->GetOrAdd<OpacityGroup>(), 0, .5f));
        // Melds go first, group by group, then the deadwood, so the hand shows what counted
        // against the player at its end. With melds of 3 and 4 cards, the deadwood starts at the
        // eighth place. Without a round result the hand stays as it was.
        if (const auto round = game->mCurGinRoundJiesuanData) {
            CardList cards;
            for (auto& meld : round->ownMeldGroupsDataList) cards.insert(cards.end(), meld.begin(), meld.end());
            cards.insert(cards.end(), round->ownDeadwoodGroupDataList.begin(), round->ownDeadwoodGroupDataList.end());
            game->SetCards(cards);
        }
        CardOperatorManager::Instance()->MaskAllCardsAction();
        for (auto& card : game->mCards())
            if (auto* widget = GinVodiMono::GetSingleCard(card)) widget->SetTranseColor();
    }

    void LookDown() {
        auto& n = game_view::mIns->mNodes;
        n.OutBtns_tr->SetActive(false);
        n.secondView_tr->SetActive(false);
        Node* rig = SceneUIInfoMgr::Instance()->mRoot();
        Own(MoveLocalTo(rig, {.28f, 5.62f, .62f}, 1));
        Own(RotateShortTo(rig, {90, 0, 0}, 1));
    }

    void ShowBoard() {
        game_view::mIns->DisableTopUIs();  // what was opened since the show
        const auto round = Gin10Rummy::Instance()->mCurGinRoundJiesuanData;
        // The board can be missing even with a result, if its prefab could not be made; the round
        // must go on in either case.
        if (!round || !mJiesuan_) return GoOn();
        Own(MoveAnchoredTo(kEnd.Find(game_view::mIns->GetNode()).cards, {0, -113}, .5f, eAxis::eY));
        FadeTo(mJiesuan_->Get<OpacityGroup>(), 1, .3f);
        mJiesuan_->GetOrAdd<ginJiesuanView>()->InitData(*round);
        CardOperatorManager::Instance()->CloseAllCardsTimer();
    }

    /// There is nothing to show.
    void GoOn() {
        auto* game = Gin10Rummy::Instance();
        // A finished game shows its own result; otherwise the next round would have nobody to
        // start it, since no board is there to lead on.
        if (game->mCurGinJiesuanResultData) return Tell(eMsg::eShowGinJiesuanResultView);
        game->EnterNewGame();
    }

    Ref<Node> mOb_, mJiesuan_;
};

}  // namespace

const char* Gin10GameStageMgr::StageName(int stage) const {
    static constexpr const char* kNames[] = {"eEnterGame", "eWaitRival", "eDealingCard",
                                             "ePlayCard",  "eThrowCard", "eEndEffect"};
    // Stage 5 gives "eEndEffect"; -1 and 6 give null, so a new stage needs its name here as well
    // as its entry in InitStage().
    return stage >= 0 && stage < static_cast<int>(std::size(kNames)) ? kNames[stage] : nullptr;
}

void Gin10GameStageMgr::InitStage() {
    mStages.clear();
    mStages.push_back(std::make_unique<EnterGameStage>(std::vector{0, 3}));
    mStages.push_back(std::make_unique<GinWaitRivalStage>());
    mStages.push_back(std::make_unique<Gin10DealingCardStage>());
    mStages.push_back(std::make_unique<PlayCardStage>());
    mStages.push_back(std::make_unique<Gin10ThrowCardStage>());
    mStages.push_back(std::make_unique<Gin10EndEffectStage>());
}

}  // namespace cr
