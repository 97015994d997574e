/*
 * Sells time at private tables on two screens, a page in the lobby and an overlay under the top
 * view, both filled from the same four packages in the Lua tables. A click leads to a check of the
 * player's gold, then to a confirmation, and only its yes sends the package's id to the server;
 * the time itself is not added here. The overlay is looked up among the top view's children
 * whenever it is needed, so no pointer to it has to be kept in step.
 */
#include "lobby/private_table_purchase.h"

#include "contracts/common.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/top_view.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "lobby/game_lobby.h"
#include "lobby/money_check.h"
#include "lobby/offers.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

constexpr int kPackages = 4;

struct Package {
    int id;  ///< for the server, from 1
    int price, days;
    std::string title;
    double rate;  ///< what a second costs

    // Position counts from 0, the table's rows from 10 and the server's ids from 1: position 2
    // reads row 12 and gets id 3. Days come from the item's seconds by whole division, so 604,800
    // gives 7 and a part of a day is dropped.
    static Package Read(int position) {
        constexpr int kFirstRow = 10, kDay = 86'400;
        auto* x = XLuaMgr::Instance();
        const int row = kFirstRow + position;
        auto get = [&](const char* field) { return x->buyPrivateChat.GetInt(row, field); };
        const int days = x->item.GetInt(get("item_id"), "time") / kDay;
        // The cast comes before the division to keep the fraction. A row without time gets the
        // largest double: this avoids dividing by zero, and the search for the lowest rate cannot
        // choose it.
        return {position + 1, get("diamond_demand"), days,
                Localization::Format(x->buyPrivateChat.GetStr(row, "language_id"), days),
                get("time") ? double(get("diamond")) / get("time") : std::numeric_limits<double>::max()};
    }

    /// Asks first.
    void Buy(const char* tooPoorKey, const std::string& priceText, const std::string& daysText) const {
        // Gold equal to the price is enough. Each screen brings its own text for the player who
        // has less.
        if (GameLobby::Instance()->GetPlayer().gold() < price)
            return OpenTipsWhenMoneyLess(eMoneyEnum::eGold, tooPoorKey, true);
        // Takes the id alone, by value: the box is answered later, when the overlay that held this
        // package may already be destroyed.
        const Action send = [id = id] {
            gin::role::BuyPrivateRoomTime buy;
            buy.set_role_id(GameLobby::Instance()->GetPlayer().roleid());
            buy.set_id(id);
            GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME, buy);
        };
        UIManager::Instance()->OpenMessageBox(Localization::GetStr("SHARED_22"),
                                              Localization::Format("TIPS_BUY_PRITAB", priceText, daysText), send,
                                              Localization::GetStr("SHARED_9"));
    }
};

struct PurchaseNodes {
    Node *close, *known, *isNew;
    std::array<Node*, kPackages> packages;
    std::array<Text*, kPackages> prices, titles;
    std::array<Node*, kPackages> best;
};
const ViewNodes<PurchaseNodes> kPurchase("privateTablePurchase_view",
                                         {{"btnClose_tr", &PurchaseNodes::close},
                                          {"ConstNode/pri_words1_tr", &PurchaseNodes::known},
                                          {"ConstNode/pri_words2_tr", &PurchaseNodes::isNew},
                                          {"ContentNode/item_{}", &PurchaseNodes::packages},
                                          {"ContentNode/item_{}/btnItem/labelBg/valueLabel", &PurchaseNodes::prices},
                                          {"ContentNode/item_{}/btnItem/titleLabel", &PurchaseNodes::titles},
                                          {"ContentNode/item_{}/exclusive", &PurchaseNodes::best}});
struct OverlayNodes {
    Node *mask, *close;
    std::array<Node*, kPackages> packages;
    std::array<Text*, kPackages> prices, titles;
};
const ViewNodes<OverlayNodes> kOffer("innerPrivatePurchase_view",
                                     {{"mask_tr", &OverlayNodes::mask},
                                      {"buygems_bluebar/constNode/btnClose_tr", &OverlayNodes::close},
                                      {"buygems_bluebar/contentsNode/item_{}", &OverlayNodes::packages},
                                      {"buygems_bluebar/contentsNode/item_{}/image/num", &OverlayNodes::prices},
                                      {"buygems_bluebar/contentsNode/item_{}/title", &OverlayNodes::titles}});

}  // namespace

void OpenPrivateTables() {
    // Asked at each opening, so time that has run out leads back to the offer.
    if (Offers::Get().PrivateRoomTime() > 0)
        UIManager::Instance()->OpenView("PlayInfo_view", {PlayMethodType::Play_Private});
    else
        UIManager::Instance()->OpenView("privateTablePurchase_view");
}

// --- In the lobby

void privateTablePurchase_view::OnCreate() {
    PageView::OnCreate();
    CloseBy({kPurchase.Find(GetNode()).close});
}

void privateTablePurchase_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    const PurchaseNodes n = kPurchase.Find(GetNode());
    // The strict comparison below lets the first of equal rates win: with 3, 2, 2 and 4 the second
    // package is marked.
    Node* best = nullptr;
    double bestRate = std::numeric_limits<double>::max();
    for (int i = 0; i < kPackages; ++i) {
        const Package package = Package::Read(i);
        ShowText(n.prices[i], Amount(package.price));
        ShowText(n.titles[i], package.title);
        // All marks are hidden before one is shown after the loop, so none is left over from an
        // earlier showing.
        ShowNode(n.best[i], false);
        // The handler holds its own copy of the package, as the local one ends with this turn of
        // the loop.
        EventListener::get(n.packages[i])->onClick =
            PointerCall([package] { package.Buy("GV_35", Amount(package.price), Amount(package.days)); });
        if (package.rate < bestRate) {
            bestRate = package.rate;
            best = n.best[i];
        }
    }
    ShowNode(best, true);
    constexpr int kKnowsTheRoom = 11;  // games won
    // Ten wins still count as new, eleven do not. Exactly one of the two texts is shown.
    const bool isNew = GameLobby::Instance()->GetPlayer().win() < kKnowsTheRoom;
    ShowNode(n.known, !isNew);
    ShowNode(n.isNew, isNew);
}

// --- Over everything

static constexpr const char* kOverlay = "innerPrivatePurchase_view";

// Null means either that there is no top view or that the overlay is not in it.
static innerPrivatePurchase_view* FindOverlay() {
    top_view* top = UIManager::Instance()->GetTopView();
    return top ? top->GetNode()->GetInChildren<innerPrivatePurchase_view>(true) : nullptr;
}

void innerPrivatePurchase_view::Open() {
    top_view* top = UIManager::Instance()->GetTopView();
    if (!top || FindOverlay()) return;
    // Closing destroys the prefab but not this parent, so a second opening finds the old one and
    // does not add another.
    Node* parent = top->GetNode()->Find(kOverlay);
    if (!parent) parent = top->GetNewChildRoot(kOverlay);
    if (Node* n = Engine::Get().GetAssets().Make(std::string("prefab/ui/") + kOverlay, parent))
        n->Add<innerPrivatePurchase_view>();
}

void innerPrivatePurchase_view::OnCreate() {
    Node* n = GetNode();
    const OverlayNodes nodes = kOffer.Find(n);
    BackKey::Set(n, Close, {nodes.close, nodes.mask});
    for (int i = 0; i < kPackages; ++i) {
        const Package package = Package::Read(i);
        ShowText(nodes.prices[i], Amount(package.price));
        ShowText(nodes.titles[i], package.title);
        ButtonWarp::Get(nodes.packages[i], kClick)->SetClickFunc([package] {
            package.Buy("TIPS_LACK_GOLD_4", std::to_string(package.price), std::to_string(package.days));
            // Runs whether Buy opened the confirmation or the hint about missing gold. The overlay
            // slides away while that box waits for its answer.
            Close();
        });
    }
    n->Stretch();
    // Starts 300 off its place and moves to 0 in half a second; eOutBack carries it a little too
    // far before it settles.
    n->SetAnchoredPosition({0, orgPosY});
    SingleAnimation::Get(n)->ShowAni(MoveAnchoredTo(n, Vec2(0), animationTime).SetEase(eEase::eOutBack));
}

void innerPrivatePurchase_view::Close() {
    auto* overlay = FindOverlay();
    // While it slides out the overlay can still be found, so finding it is not enough:
    // BeginClosing has to agree before the sound and the slide start.
    if (!overlay || !BackKey::BeginClosing(overlay->GetNode())) return;
    PlaySound(kCloseSound);
    Node* n = overlay->GetNode();
    // The node is destroyed when the slide ends, not before, or there would be nothing left to see
    // moving.
    SingleAnimation::Get(n)->ShowAni(
        MoveAnchoredTo(n, {0, orgPosY}, animationTime).OnComplete([n = Ref<Node>(n)] { n->Destroy(); }));
}

}  // namespace cr
