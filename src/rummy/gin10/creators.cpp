/*
 * Puts the 10-card gin table together from parts shared with other tables and parts of its own.
 * Init hides the nodes this game has no use for, then hands the view its parts. The sound and
 * blink parts get callbacks that ask Gin10Rummy for the state when they are called, so they follow
 * the current hand and not the one at creation.
 */
#include "rummy/gin10/creators.h"

#include "lobby/view_parts.h"
#include "rummy/gin10/hand_model10.h"
#include "rummy/gin10/view_parts10.h"
#include "rummy/table/knock.h"
#include "rummy/table/pop_ups.h"
#include "rummy/table/sounds.h"

namespace cr {
namespace {

using Part = std::shared_ptr<IGameViewFunctionModel>;

Part MakeCardSounds() {
    constexpr int kManyPoints = eSound::eSequence;
    HandleCardSound::Parts parts;
    parts.push_back(std::make_unique<GinGenSounds>([] { return Gin10Rummy::Instance()->mIsGen(); }));
    parts.push_back(std::make_unique<GinPointSounds>([] { return Gin10Rummy::Instance()->mKikeNum(); }, kManyPoints));
    return std::make_shared<HandleCardSound>(std::move(parts));
}

Part MakeCardBlink() {
    // The player has to discard when the hand holds exactly as many cards as mCanDiscardCardsNums
    // says.
    auto mustDiscard = [] {
        auto* game = Gin10Rummy::Instance();
        return std::ssize(game->mCards()) == game->mCanDiscardCardsNums();
    };
    auto getCard = [] {
        auto* game = Gin10Rummy::Instance();
        return GetCardToThrow(game->GetWillThrowCard(), game->mCards());
    };
    return std::make_shared<GinThrowCardBlink>(mustDiscard, getCard);
}

}  // namespace

// The parts hear the bus in this order.
void Gin10GameViewCreator::Init(game_view& view) {
    auto& n = view.mNodes;
    // The view is shared, so what this game doesn't show is switched off here, before any part is
    // added.
    for (auto* hidden : {&n.Drop_tr, &n.RecordBtn_tr, &n.switchAssist_tr}) ShowNode(*hidden, false);
    view.HideSideSeats();

    // The own bubble stands above the hand.
    const GameViewShowPopModel::Seat own{PopShowModel::eLeft, {60, 114, 0}}, rival{PopShowModel::eLeft, {60, 30, 0}};
    // The bubble seats go in as own first, then rival; they differ only in height, 114 against 30.
    view.AddGameViewFunction({
        std::make_shared<Gin10Head>(),
        std::make_shared<Gin10BtnsListener>(),
        std::make_shared<Gin10ViewHandleModel>(),
        std::make_shared<CardGroupFunctionModel>(),
        std::make_shared<gin10game_center>(),
        MakeCardSounds(),
        MakeCardBlink(),
        std::make_shared<Gin10CoinModel>(),
        std::make_shared<GameViewShowPopModel>(std::vector{own, rival}),
        std::make_shared<GinKikeInfoShowModel>(Gin10Rummy::CanKnock),
        std::make_shared<GinShowPickWarn>(),
    });
}

HeadInfos Gin10GameViewCreator::CreateHead(const HeadParents& parents) {
    return GameViewUtil::CreateHeadTool<GameViewHeadInfo>(parents, "gin10_head");
}

}  // namespace cr
