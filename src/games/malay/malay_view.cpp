/*
 * Binds the nodes of the table's scene to typed members and joins the finished view to the shared
 * record. The tables of paths are constants, and OnCreate resolves them against the real node
 * tree, stores the view in MalayRyData and starts the banner. Its last step tells the bus that the
 * view exists, so whoever hears it can already use the nodes. GetHead later turns a seat of the
 * game into the head shown for it.
 */
#include "games/malay/malay_view.h"

#include "core/view_nodes.h"
#include "games/malay/malay_data.h"
#include "lobby/help_pages.h"

namespace cr {
namespace {

// A macro and not a constant, because neighbouring string literals are joined when compiling:
// TABLE "cardsArea_tr" becomes "contentNode/tableNode_tr/cardsArea_tr".
#define TABLE "contentNode/tableNode_tr/"
#define HAND "contentNode/handAreaNode_tr/"
using N = malayRy_view::Nodes;
// The braces in a path stand for an element's number, so one row fills a whole array, such as the
// nine choices. Arrays for the same items go by one index: places, frames and newWords at i belong
// to the same meld. A node renamed in the scene must be renamed here too.
const ViewNodes<N> kNodes("malayRy_view", {
                                              {TABLE "tableContent_tr/tabItem_{}", &N::places},
                                              {TABLE "tableContent_tr/tabItem_{}/frame", &N::frames},
                                              {TABLE "tableContent_tr/tabItem_{}/frame/new_txt", &N::newWords},
                                              {TABLE "flagRoot_tr/mark{}", &N::marks},
                                              {TABLE "cardsArea_tr", &N::cardsArea_tr},
                                              {TABLE "badgeLayer_tr/badge{}", &N::badges},
                                              {TABLE "fingerLayer_tr", &N::fingerLayer_tr},
                                              {TABLE "fingerLayer_tr/finger{}", &N::fingers},
                                              {TABLE "aniMidderLayer/midderLayer_tr", &N::midderLayer_tr},
                                              {TABLE "boomLayer_tr", &N::boomLayer_tr},
                                              {TABLE "flyBoom_tr", &N::flyBoom_tr},
                                              {TABLE "boomEffect", &N::boomEffect},
                                              {HAND "handCardsArea_tr", &N::handCardsArea_tr},
                                              {HAND "vsBtns_tr", &N::vsBtns_tr},
                                              {HAND "vsBtns_tr/btnHint_tr", &N::btnHint_tr},
                                              {HAND "vsBtns_tr/btnSort_tr", &N::btnSort_tr},
                                              {HAND "vsBtns_tr/btnSort_tr/label_txt", &N::sortLabel},
                                              {"contentNode/gold/gold_txt", &N::gold_txt},
                                              {"contentNode/tips_tr", &N::tips_tr},
                                              {"contentNode/tips_tr/tips_txt", &N::tips_txt},
                                              {"Down_tr/btnBack_tr", &N::btnBack_tr},
                                              {"popNode_tr", &N::popNode_tr},
                                              {"popNode_tr/boom_txt", &N::boom_txt},
                                              {"boomTipNode_tr", &N::boomTipNode_tr},
                                              {"selPage_tr", &N::selPage_tr},
                                              {"selPage_tr/shade_tr", &N::selShade},
                                              {"selPage_tr/panel_tr/close_tr", &N::selClose},
                                              {"selPage_tr/panel_tr/selCont_tr", &N::selCont_tr},
                                              {"selPage_tr/panel_tr/selCont_tr/selItem_{}", &N::choices},
                                              {"selPage_tr/panel_tr/selCont_tr/selItem_{}/cardsArea", &N::choiceCards},
                                              {"willBegin_tr", &N::banner},
                                              {"PopEmojiShow_tr", &N::PopEmojiShow_tr},
                                              {"popShow_tr", &N::popShow_tr},
                                              {"trusteeship_tr", &N::trusteeship_tr},
                                              {"trusteeship_tr/mask/trusteCancel_tr", &N::trusteCancel_tr},
                                              {"btnsParent/wifi", &N::wifi},
                                          });
// Apart from kNodes because mHeads is a member of the view itself, and a table holds members of
// one class.
const ViewNodes<malayRy_view> kHeads("malayRy_view",
                                     {{"contentNode/headNode_tr/malayRy_head_{}", &malayRy_view::mHeads}});
const ViewNodes<MalayCardParts> kCard("malayRy_card", {{"Card", &MalayCardParts::face},
                                                       {"pre", &MalayCardParts::standsFor},
                                                       {"tip", &MalayCardParts::tip}});

}  // namespace

// These are plain pointers into the card's own nodes, so they must not be kept longer than the
// card.
MalayCardParts MalayCardParts::Find(Node* card) {
    return kCard.Find(card);
}

void malayRy_view::OnCreate() {
    TableView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    kHeads.Find(GetNode(), *this);
    LeanOverTable();
    MakeBar(GetNode(), eRulesPage::eMalay);
    // Without a record the view is still built, but no system can reach it and the banner shows no
    // count.
    if (const auto data = MalayRyData::Get()) data->mView = this;
    // Needs the nodes found above.
    mBanner = RoundBanner(mNodes.banner.Get());
    // Looks the record up at each call instead of holding it, so the count follows the players and
    // becomes 0 when the table is gone.
    auto here = [] {
        const auto data = MalayRyData::Get();
        return data ? static_cast<int>(data->mPlayers.size()) : 0;
    };
    if (const auto data = MalayRyData::Get()) mBanner.ShowCount(here, data->GetSeats());
    Tell(eMsg::eGameViewCreate);
}

// Null without a record or for a seat outside the table. With three seats, 0, 1 and 2 give the
// heads 0, 1 and 3, so head 2 stays unused; with four, seat and head are the same number. The
// range check also keeps the index inside the four heads.
Node* malayRy_view::GetHead(int pos) const {
    const auto data = MalayRyData::Get();
    if (!data || pos < 0 || pos >= data->GetSeats()) return nullptr;
    return mHeads[static_cast<size_t>(GetPlace(pos, data->mIsFourTable))].Get();
}

}  // namespace cr
