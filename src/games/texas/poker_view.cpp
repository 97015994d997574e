/*
 * Binds the nodes of the table to typed fields, sets heads, cards and bets around the chairs, and
 * keeps track of which cards lie open, shine or are in the shade. OnCreate goes in a fixed order:
 * the path tables fill the fields, the bets are found below their roots, TakePlaces moves them,
 * and only then does TexasData get the view and the others hear of it. Later SetFace notes which
 * node shows a card, and Light finds it by that note, so a card needs its face before it can
 * shine.
 */
#include "games/texas/poker_view.h"

#include "core/back_key.h"
#include "core/ui_render_util.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/when_resized.h"
#include "games/texas/table_data.h"
#include "lobby/help_pages.h"
#include "lobby/view_parts.h"
#include "table/card_single_get.h"
#include "table/scene.h"

namespace cr {
namespace {

using N = poker_view::Nodes;
// Each path leads from the view's node to the member beside it, so a node renamed in the prefab
// must be renamed here too. Where names are listed, they take the place of {} in turn and their
// order is the order of the array: turnButtons[2] is actions_tr/call_tr/btnroot. {0} puts the same
// number in twice, as in settleCard2_tr/settleCard2_txt.
const ViewNodes<N> kNodes(
    "poker_view", {
                      {"turnNumber/betTotal1_tr", &N::betTotal1_tr},
                      {"turnNumber/betTotal1_tr/pile1", &N::pile1},
                      {"turnNumber/betTotal1_tr/pile2", &N::pile2},
                      {"turnNumber/betTotal1_tr/pile3", &N::pile3},
                      {"turnNumber/betTotal1_tr/bet/betTotalNum1_txt", &N::betTotalNum1_txt},
                      {"settleNum_txt", &N::settleNum_txt},
                      {"SettleResult/SettleBack_tr", &N::SettleBack_tr},
                      {"SettleResult/potName_tr", &N::potName_tr},
                      {"SettleResult/potName_tr/potName_txt", &N::potName_txt},
                      {"SettleResult/group/texasTypeInfo_txt", &N::texasTypeInfo_txt},
                      {"SettleResult/group/cardAdd_tr", &N::cardAdd_tr},
                      {"RatioTexasTypeShow_tr", &N::RatioTexasTypeShow_tr},
                      {"RatioTexasTypeShow_tr/type_txt", &N::type_txt},
                      {"actions_tr", &N::actions_tr},
                      {"actions_tr/fold_tr", &N::fold_tr},
                      {"actions_tr/check_tr", &N::check_tr},
                      {"actions_tr/call_tr", &N::call_tr},
                      {"actions_tr/call_tr/btnroot/callNum_txt", &N::callNum_txt},
                      {"actions_tr/add_tr", &N::add_tr},
                      {"actions_tr/allIn_tr", &N::allIn_tr},
                      {"actions_tr/allIn_tr/btnroot/allInNum_txt", &N::allInNum_txt},
                      {"actions_tr/predicFold_tr", &N::predicFold_tr},
                      {"actions_tr/predicFold_tr/btnroot/predicFoldChoose_tr", &N::predicFoldChoose_tr},
                      {"actions_tr/predicCheck_tr", &N::predicCheck_tr},
                      {"actions_tr/predicCheck_tr/btnroot/predicCheckChoose_tr", &N::predicCheckChoose_tr},
                      {"actions_tr/predicCall_tr", &N::predicCall_tr},
                      {"actions_tr/predicCall_tr/btnroot/predicCallChoose_tr", &N::predicCallChoose_tr},
                      {"actions_tr/predicCall_tr/btnroot/predicCallNum_txt", &N::predicCallNum_txt},
                      {"actions_tr/predicAnyCall_tr", &N::predicAnyCall_tr},
                      {"actions_tr/predicAnyCall_tr/btnroot/predicAnyCallChoose_tr", &N::predicAnyCallChoose_tr},
                      {"commonBtns_tr", &N::commonBtns_tr},
                      {"commonBtns_tr/TopEv_tr", &N::TopEv_tr},
                      {"commonBtns_tr/addCoinRoot_tr", &N::addCoinRoot_tr},
                      {"commonBtns_tr/addCoinRoot_tr/addPro_tr", &N::addPro_tr},
                      {"commonBtns_tr/addCoinRoot_tr/addPro_tr/slider0_txt", &N::slider0_txt},
                      {"commonBtns_tr/addCoinRoot_tr/addPro_tr/slider1_txt", &N::slider1_txt},
                      {"commonBtns_tr/addCoinRoot_tr/addPro_tr/slider2_txt", &N::slider2_txt},
                      {"commonBtns_tr/addCoinRoot_tr/addBtn_tr", &N::addBtn_tr},
                      {"commonBtns_tr/addCoinRoot_tr/subBtn_tr", &N::subBtn_tr},
                      {"commonBtns_tr/addCoinRoot_tr/halfPoolBtn_tr", &N::halfPoolBtn_tr},
                      {"commonBtns_tr/addCoinRoot_tr/AllPoolBtn_tr", &N::AllPoolBtn_tr},
                      {"commonBtns_tr/addCoinRoot_tr/AllInBtn_tr", &N::AllInBtn_tr},
                      {"commonBtns_tr/addCoinRoot_tr/backBtn_tr", &N::backBtn_tr},
                      {"commonBtns_tr/addCoinRoot_tr/confire_tr", &N::confire_tr},
                      {"commonBtns_tr/addCoinRoot_tr/confire_tr/label_txt", &N::confire_txt},
                      {"commonBtns_tr/addCoinRoot_tr/chosen/AddBetShow_txt", &N::AddBetShow_txt},
                      {"commonBtns_tr/ratioResultShow_tr", &N::ratioResultShow_tr},
                      {"commonBtns_tr/ratioShowBtn_tr", &N::ratioShowBtn_tr},
                      {"commonBtns_tr/ratioShowBtn_tr/root", &N::ratioBtn},
                      {"commonBtns_tr/ratioShowBtn_tr/root/eyeShow_tr", &N::eyeShow_tr},
                      {"commonBtns_tr/AutoBuy_tr", &N::AutoBuy_tr},
                      {"commonBtns_tr/AutoBuy_tr/halfOneBetNum_txt", &N::halfOneBetNum_txt},
                      {"commonBtns_tr/AutoBuy_tr/buyInNum_txt", &N::buyInNum_txt},
                      {"commonBtns_tr/AutoBuy_tr/AutoBuyIn_tr/tick", &N::tick},
                      {"commonBtns_tr/waitingPlayer_tr", &N::waitingPlayer_tr},
                      {"commonBtns_tr/waitingPlayer_tr/text/waitingPlayer_txt", &N::waitingPlayer_txt},
                      {"commonBtns_tr/beginsSoon_tr", &N::beginsSoon_tr},
                      {"commonBtns_tr/selfcoin", &N::selfcoin},
                      {"commonBtns_tr/selfcoin/remainCoin_txt", &N::remainCoin_txt},
                      {"commonBtns_tr/robot_tr", &N::robot_tr},
                      {"commonBtns_tr/robot_tr/robotBtn_tr", &N::robotBtn_tr},
                      {"commonBtns_tr/Down_tr", &N::Down_tr},
                      {"commonBtns_tr/Down_tr/BtnClose_tr", &N::BtnClose_tr},
                      {"commonBtns_tr/Down_tr/BtnSwitchTable_tr", &N::BtnSwitchTable_tr},
                      {"commonBtns_tr/btnsParent/wifi", &N::wifi},
                      {"PopEmojiShow_tr", &N::PopEmojiShow_tr},
                      {"tip_tr", &N::tip_tr},
                      {"actions_tr/{}_tr/btnroot", &N::turnButtons, {"fold", "check", "call", "add", "allIn"}},
                      {"actions_tr/predic{}_tr/btnroot", &N::earlyButtons, {"Fold", "Check", "Call", "AnyCall"}},
                      {"commonBtns_tr/ratioResultShow_tr/row{}", &N::oddsRows, 1},
                      {"commonBtns_tr/ratioResultShow_tr/row{}/ItemInfo", &N::oddsNames, 1},
                      {"commonBtns_tr/ratioResultShow_tr/row{}/ItemRatio", &N::oddsChances, 1},
                      {"SettleResult/group/settleCard{}_tr", &N::settleCards},
                      {"SettleResult/group/settleCard{0}_tr/settleCard{0}_txt", &N::settleRanks},
                      {"SettleResult/group/subCard{}_tr", &N::subCards},
                      {"SettleResult/group/subCard{0}_tr/subCard{0}_txt", &N::subRanks},
                  });
using Bet = poker_view::Bet;
// The paths are written for the bet of seat 0, but OnCreate uses them below every seat's root, so
// all five must be built alike.
const ViewNodes<Bet> kBet("poker_view", "bets_tr/turnNumber0_tr",
                          {{"", &Bet::root},
                           {"ground", &Bet::ground},
                           {"chip", &Bet::chip},
                           {"num", &Bet::num},
                           {"turnState", &Bet::turnState}});
using Head = poker_view::Head;
const ViewNodes<Head> kHead("texas_head", {{"", &Head::root},
                                           {"bar", &Head::bar},
                                           {"coinControl", &Head::coinControl},
                                           {"coinControl/coinRoot/coinNum", &Head::coinNum},
                                           {"plate", &Head::plate},
                                           {"fold", &Head::fold},
                                           {"observer", &Head::observer},
                                           {"allIn", &Head::allIn},
                                           {"dark", &Head::dark},
                                           {"flame", &Head::flame},
                                           {"win", &Head::win}});
// Filled for a single lookup in Light, hence the plain pointer; what stays lit is held by mLit.
struct CardNodes {
    Node* light;
};
const ViewNodes<CardNodes> kCard("texas_card", {{"highLight", &CardNodes::light}});

/// Over which chair a head floats, and where beside it lie the cards and the bet.
struct Place {
    e3DPos head;
    Vec2 cards, bet;
};
// For seats 1 to 4, in this order; the own seat has no entry. The two sides mirror each other:
// seats 1 and 4 have their bets at -178 and 178, seats 2 and 3 at -150 and 150, with the same
// heights.
constexpr Place kPlaces[] = {{e3DPos::pos5, {-104, -2}, {-178, -74}},
                             {e3DPos::pos4, {-104, -2}, {-150, -84}},
                             {e3DPos::pos2, {104, -2}, {150, -84}},
                             {e3DPos::pos1, {104, -2}, {178, -74}}};

}  // namespace

// A member of the class, as it fills private fields that kNodes cannot reach. The cards are
// numbered on from seat to seat, two for each: seat 3 has dealCard6 and dealCard7, which are
// mDealCards[6] and [7].
const ViewNodes<poker_view> poker_view::kCounted(
    "poker_view",
    {{"heads_tr/head{}_tr", &poker_view::mHeads},
     {"bets_tr/turnNumber{}_tr", &poker_view::mBetRoots},
     {"cards/DeskCard{}_tr/card", &poker_view::mDeskCards},
     {"hands_tr/{}_tr",
      &poker_view::mDealCards,
      {"deal0_tr/dealCard0/card0", "deal0_tr/dealCard1/card1", "deal1_tr/dealCard2/card2", "deal1_tr/dealCard3/card3",
       "deal2_tr/dealCard4/card4", "deal2_tr/dealCard5/card5", "deal3_tr/dealCard6/card6", "deal3_tr/dealCard7/card7",
       "deal4_tr/dealCard8/card8", "deal4_tr/dealCard9/card9"}}});

void poker_view::OnCreate() {
    TableView::OnCreate();
    kNodes.Find(GetNode(), mNodes);
    kCounted.Find(GetNode(), *this);
    // Needs mBetRoots, which kCounted has just filled; TakePlaces in turn needs the roots found
    // here.
    for (size_t seat = 0; seat < mBets.size(); ++seat) mBets[seat] = kBet.Find(mBetRoots[seat].Get());
    TakePlaces();
    GetNode()->Add<WhenResized>(Action(this, &poker_view::TakePlaces));
    MakeBar(mNodes.commonBtns_tr.Get(), eRulesPage::eTexas, mNodes.TopEv_tr.Get());
    // GetPanels asks the bar, so MakeBar has to come first; without a bar the back key is not set.
    // For each of these panels the key hides all of them.
    if (auto* panels = GetPanels())
        for (auto& panel : {mNodes.AutoBuy_tr, mNodes.addCoinRoot_tr, mNodes.ratioResultShow_tr})
            BackKey::Set(panel.Get(), {panels, &WarpTransePress::HideAll});
    // Comes before Tell, so that whoever hears of the new view finds it in the data. Without data
    // the view stands alone and is still announced.
    if (auto table = TexasData::Get()) table->mView = this;
    Tell(eMsg::eGameViewCreate);
}

/// The heads are placed as seen from the table, whence the camera may yet be on its way.
void poker_view::TakePlaces() {
    auto* scene = SceneUIInfoMgr::Instance();
    scene->ComeToTable({0, 1, 2, 4, 5}, [&] {
        // Seat 0 is the player's own and stays where the prefab has it, hence seat - 1 for the
        // entry.
        for (int seat = 1; seat < kSeats; ++seat) {
            const Place& place = kPlaces[seat - 1];
            Node *head = GetHead(seat), *bet = GetBet(seat).root.Get(), *card = GetDealCard(2 * seat);
            // If one of the three is missing the whole seat stays as it was, so a head does not
            // move without its cards and bet.
            if (!head || !bet || !card) continue;
            GameViewUtil::SetScrPos(scene->mScenePos()[static_cast<size_t>(place.head)].pos, head);
            // Read only after SetScrPos has moved the head, as the rest is placed from it. With
            // the head of seat 1 at (300, 200), its cards go to (196, 198) and its bet to (122,
            // 126). The three lie under different parents, so those must share origin and scale
            // for the sums to fit.
            const Vec3 p = head->GetLocalPosition();
            // Two levels up is the node that holds both cards of the seat: for seat 3, card6 lies
            // in dealCard6, and that in deal3_tr.
            card->GetParent()->GetParent()->SetLocalPosition(p + Vec3(place.cards, 0));
            bet->SetLocalPosition(p + Vec3(place.bet, 0));
        }
    });
}

/// The menu lies over everything at the table.
void poker_view::OnShow(const Args& args) {
    TableView::OnShow(args);
    // A view sorted at 200 has its menu at 210, so whatever else has a canvas at the table must
    // stay less than 10 above the view. GetOrAdd keeps to one canvas however often the view is
    // shown.
    constexpr int kAbove = 10;
    if (mNodes.Down_tr) mNodes.Down_tr->GetOrAdd<Canvas>()->SetOrder(GetSortingOrder() + kAbove);
}

// Each call makes another head at the seat and points the stored fields to it; GetHeadUi gives the
// one already made. If the prefab cannot be made, the fields stay as they were, which is empty
// before the first success.
const poker_view::Head& poker_view::MakeHead(int seat) {
    Head& ui = mHeadUis[static_cast<size_t>(seat)];
    if (Node* head = Engine::Get().GetAssets().Make("prefab/ui/texas_head", GetHead(seat))) {
        // The name is part of paths that start at the seat's place, such as
        // head/coinControl/coinRoot/coinNum, so changing it breaks those lookups.
        head->SetName("head");
        head->SetLocalPosition(Vec3(0));
        kHead.Find(head, ui);
    }
    return ui;
}

// --- Cards

void poker_view::SetFace(Node* card, CardValue value) {
    CardObjects::InitCard(card, "Card", value);
    // One node for each value: the last that was given this face is the one FindCard returns.
    mOpenCards[value] = card;
}

// Looks with find, as [] would add an empty entry for each card that is asked for and not open.
Node* poker_view::FindCard(CardValue value) const {
    const auto card = mOpenCards.find(value);
    return card == mOpenCards.end() ? nullptr : card->second.Get();
}

void poker_view::Light(std::span<const CardValue> cards) {
    // The old lights go out before the new ones go on, so a card in both sets ends up lit. With no
    // cards given, this only puts out the old.
    for (auto& light : std::exchange(mLit, {})) ShowNode(light, false);
    for (CardValue value : cards)
        if (Node* card = FindCard(value)) ShowNode(mLit.emplace_back(kCard.Find(card).light), true);
}

void poker_view::Darken(std::vector<Ref<Node>> nodes) {
    // exchange hands back the old nodes while mDark takes the new. From {a, b} to {b, c}, a and b
    // get their colours back first, then b and c are darkened, so b ends up dark.
    for (auto& node : std::exchange(mDark, std::move(nodes)))
        if (node) UIRenderUtil::ChangeAll(node.Get(), UIRenderUtil::eMulColor, false);
    // Goes through mDark, since nodes has been moved from.
    for (auto& node : mDark)
        if (node) UIRenderUtil::ChangeAll(node.Get(), UIRenderUtil::eMulColor, true);
}

}  // namespace cr
