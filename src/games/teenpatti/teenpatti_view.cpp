/*
 * Finds the nodes of the table's prefab, puts heads and cards where the room has its seats, and
 * gives the systems access by seat number. OnCreate sets the order: nodes, cards of each seat,
 * places, banner, and only then is the view entered in TeenPattiData and announced. Seat 0 is the
 * own player and stays where the prefab has it; seats 1 to 4 are placed by TakePlaces, again after
 * each resize. Lookups by seat accept a wrong number and give back something empty, so callers
 * check the node and not the number.
 */
#include "games/teenpatti/teenpatti_view.h"

#include "core/view_nodes.h"
#include "engine/canvas.h"
#include "engine/graphic.h"
#include "engine/when_resized.h"
#include "games/teenpatti/table_data.h"
#include "table/scene.h"

namespace cr {
namespace {

using N = teenPatti_view::Nodes;
// Ties paths in the prefab to members, so a node renamed there has to be renamed here too. The
// braces stand for the seat number and fill the arrays of five.
const ViewNodes<N> kNodes("teenPatti_view",
                          {
                              {"constNode/willBegin_tr", &N::banner},
                              {"dealCardRoot_tr", &N::dealCardRoot_tr},
                              {"operatorNode_tr", &N::operatorNode_tr},
                              {"operatorNode_tr/BtnPack_tr", &N::BtnPack_tr},
                              {"operatorNode_tr/btnShow_tr", &N::btnShow_tr},
                              {"operatorNode_tr/btnShow_tr/btnShow_txt", &N::btnShow_txt},
                              {"operatorNode_tr/BtnBlind_tr", &N::BtnBlind_tr},
                              {"operatorNode_tr/BtnBlind_tr/BtnBlind_label_txt", &N::BtnBlind_label_txt},
                              {"operatorNode_tr/turn_tr", &N::turn_tr},
                              {"operatorNode_tr/btnReduce_tr", &N::btnReduce_tr},
                              {"operatorNode_tr/btnAdd_tr", &N::btnAdd_tr},
                              {"operatorNode_tr/chipArea/chipContent_txt", &N::chipContent_txt},
                              {"operatorNode_tr/chipArea/chipContent_txt/chip_coin_tr", &N::chip_coin_tr},
                              {"operatorNode_tr/chipArea/chipContent_txt/chip_gem_tr", &N::chip_gem_tr},
                              {"infoShowAreaNode_tr", &N::infoShowAreaNode_tr},
                              {"infoShowAreaNode_tr/blinds_txt", &N::blinds_txt},
                              {"infoShowAreaNode_tr/bootValue_txt", &N::bootValue_txt},
                              {"infoShowAreaNode_tr/maxChaal_txt", &N::maxChaal_txt},
                              {"infoShowAreaNode_tr/maxPot_txt", &N::maxPot_txt},
                              {"cardsGroupParent_tr/thanCard_tr", &N::thanCard_tr},
                              {"cardsGroupParent_tr/cardGroup_{}", &N::hands},
                              {"headParent_tr/head{}_tr", &N::heads},
                              {"chipsNodeParent_tr", &N::chipsNodeParent_tr},
                              {"deskChips_tr", &N::deskChips_tr},
                              {"deskChips_tr/deskNode_tr", &N::deskNode_tr},
                              {"deskChips_tr/deskNode_tr/pile_tr", &N::pile_tr},
                              {"deskChips_tr/deskNode_tr/totalChips_txt", &N::totalChips_txt},
                              {"won_tr", &N::won_tr},
                              {"won_tr/won_txt", &N::won_txt},
                              {"won_tr/share_txt", &N::share_txt},
                              {"awaited_tr", &N::awaited_tr},
                              {"awaited_tr/awaited_txt", &N::awaited_txt},
                              {"effectNode/forceResultTopBg_tr", &N::forceResultTopBg_tr},
                              {"effectNode/forceResultDownBg_tr", &N::forceResultDownBg_tr},
                              {"effectNode/forceResult_txt", &N::forceResult_txt},
                              {"affirmThanCard_tr", &N::affirmThanCard_tr},
                              {"affirmThanCard_tr/ask_txt", &N::ask_txt},
                              {"affirmThanCard_tr/btn_no_tr", &N::btn_no_tr},
                              {"affirmThanCard_tr/btn_yes_tr", &N::btn_yes_tr},
                              {"btnsParent/wifi", &N::wifi},
                              {"Down_tr", &N::Down_tr},
                              {"Down_tr/btnBack_tr", &N::btnBack_tr},
                              {"Down_tr/BtnSwitchTable_tr", &N::BtnSwitchTable_tr},
                              {"firstView_tr", &N::firstView_tr},
                              {"popShow_tr", &N::popShow_tr},
                              {"trusteeship_tr", &N::trusteeship_tr},
                              {"trusteeship_tr/mask/trusteCancel_tr", &N::trusteCancel_tr},
                          });

// The paths start at a card group and are written down for group 0, but OnCreate uses them on
// every group it has found. The five groups therefore need the same children. The empty path is
// the group itself.
const ViewNodes<N::Cards> kCardNodes("teenPatti_view", "cardsGroupParent_tr/cardGroup_0",
                                     {{"", &N::Cards::root},
                                      {"parent", &N::Cards::parent},
                                      {"btnSee", &N::Cards::see},
                                      {"stateLabel", &N::Cards::packed},
                                      {"ThanCardEffect", &N::Cards::compared},
                                      {"handType", &N::Cards::kind},
                                      {"handType/type", &N::Cards::kindWord},
                                      {"resultTypeNode", &N::Cards::won},
                                      {"resultTypeNode/result", &N::Cards::wonWord}});

/// Where the others sit in the room, and where on the table their cards lie; nobody sits across.
struct Place {
    // The head takes its position from the scene under this key, while the cards have a fixed
    // point of their own. Both go through SetScrPos.
    e3DPos head;
    Vec3 cards;
};
// The index is the seat minus 1, as the own seat has no entry: seat 1 takes the first row, with
// its cards at x 1.15, and seat 4 the last, at -1.15. More seats would need more rows here, since
// TakePlaces runs up to kSeats.
constexpr Place kPlaces[] = {{e3DPos::pos5, {1.15f, 0, -.3f}},
                             {e3DPos::pos4, {.8f, 0, .28f}},
                             {e3DPos::pos2, {-.8f, 0, .28f}},
                             {e3DPos::pos1, {-1.15f, 0, -.3f}}};

}  // namespace

const teenPatti_view::Nodes::Cards& teenPatti_view::GetCards(int pos) const {
    // It is static because a reference to it is handed out and must outlive the call. For seat -1
    // or 5 the caller gets this set of empty references.
    static const Nodes::Cards kNone;
    return pos < 0 || pos >= kSeats ? kNone : mCards[static_cast<size_t>(pos)];
}

Node* teenPatti_view::GetHeadPlace(int pos) const {
    return pos < 0 || pos >= kSeats ? nullptr : mNodes.heads[static_cast<size_t>(pos)].Get();
}

Vec3 teenPatti_view::GetHeadPlaceIn(int pos, const Node* node) const {
    const Node* head = GetHeadPlace(pos);
    // The head's position is carried over into the node's own space, since the two may have
    // different parents. Depth is dropped, so what is placed there stays flat in its layer;
    // without a head the result is 0, 0, 0.
    const Vec3 at = head ? node->ToLocal(head->GetPosition()) : Vec3(0);
    return {at.x, at.y, 0};
}

void teenPatti_view::OnCreate() {
    TableView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    // A group missing in the prefab leaves its entry empty, and the seat then counts as one
    // without cards.
    for (size_t i = 0; i < mCards.size(); ++i)
        if (mNodes.hands[i]) mCards[i] = kCardNodes.Find(mNodes.hands[i].Get());
    // Needs the heads in mNodes and the roots in mCards, so it can't move above the two lookups.
    TakePlaces();
    // Positions worked out for one screen size don't fit another, so they are worked out again.
    GetNode()->Add<WhenResized>(Action(this, &teenPatti_view::TakePlaces));
    MakeBar(GetNode(), eRulesPage::eTeenPatti);
    // The banner has to be set up before ShowWaiting, which starts the count on it.
    mBanner = RoundBanner(mNodes.banner.Get());
    ShowWaiting();
    // The resting place is noted while the pot still lies where the prefab put it; ShowPot brings
    // it back there.
    if (mNodes.deskChips_tr) mPotPlace = mNodes.deskChips_tr->GetLocalPosition();
    // The view is entered before the message goes out, so that whoever hears it can already reach
    // the view through the table. TeenPattiUIFreshSystem, for one, ignores messages while mView is
    // empty.
    if (auto table = TeenPattiData::Get()) table->mView = this;
    Tell(eMsg::eGameViewCreate);
}

/// The heads float over the room's chairs. They are placed as seen from the table, whence the camera may yet be on its
/// way.
void teenPatti_view::TakePlaces() {
    auto* scene = SceneUIInfoMgr::Instance();
    scene->ComeToTable({0, 1, 2, 4, 5}, [&] {
        // Starts at 1 because the own head and cards are not tied to a chair.
        for (int pos = 1; pos < kSeats; ++pos) {
            const Place& place = kPlaces[pos - 1];
            if (Node* head = GetHeadPlace(pos))
                GameViewUtil::SetScrPos(scene->mScenePos()[static_cast<size_t>(place.head)].pos, head);
            if (Node* cards = GetCards(pos).root.Get()) GameViewUtil::SetScrPos(place.cards, cards);
        }
    });
}

/// The menu lies over everything at the table.
void teenPatti_view::OnShow(const Args& args) {
    TableView::OnShow(args);
    constexpr int kAbove = 10;
    // The order is counted from the view's own, so the menu stays 10 above it wherever the view is
    // put.
    if (mNodes.Down_tr) mNodes.Down_tr->GetOrAdd<Canvas>()->SetOrder(GetSortingOrder() + kAbove);
}

// --- Until the round begins

void teenPatti_view::ShowWaiting() {
    // The banner is given a function and not a number, so the count can follow players who come
    // and go. It looks the table up on each call and gives 0 when there is none; watchers are not
    // counted.
    auto here = [] {
        const auto table = TeenPattiData::Get();
        return table ? static_cast<int>(table->GetTabelPosList().size()) : 0;
    };
    mBanner.ShowCount(here, kSeats);
}

void teenPatti_view::ShowPot(bool on) {
    if (!mNodes.deskChips_tr || !mNodes.deskNode_tr) return;
    // Place and alpha are restored even when the pot is being hidden, so a pot that was moved or
    // faded starts the next showing whole and at home.
    mNodes.deskChips_tr->SetLocalPosition(mPotPlace);
    mNodes.deskChips_tr->GetOrAdd<OpacityGroup>()->SetAlpha(1);
    mNodes.deskNode_tr->SetActive(on);
}

}  // namespace cr
