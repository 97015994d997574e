/*
 * Shows the store's three pages, building their rows at each opening and destroying them at each
 * closing. While it is open it listens to the message bus for balances, prices and finished
 * purchases, and to the server for the answer to an exchange. Tabs, pages, rows and balances are
 * arrays indexed by pageType, and mCurPageType says which page is in front. SetTabs changes what
 * is visible, MovePage runs the rows' animations, and ChoosePage does both. The variant at a table
 * adds only its own entrance and a check against opening twice.
 */
#include "shop/store_view.h"

#include "contracts/common.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/sounds.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/image.h"
#include "lobby/award.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "shop/promotion_view.h"

namespace cr {
namespace {

// Indexed by pageType, so the gold tab gets tab_select2; the order must follow the enum.
constexpr const char* kChosenTabs[] = {"tab_select2", "tab_select1", "tab_select3"};  // their pictures

// Registering and unregistering both walk this list, so a message added here is also released on
// hiding.
constexpr eMsg kBus[] = {eMsg::eRefreshHeadInfo, eMsg::eFreshStore, eMsg::eFreshStoreWhenRechargeGold,
                         eMsg::eFreshStoreWhenRechargeGem};

// A row that is already gone is skipped, and the list ends up empty either way.
template <class Row>
void Clear(std::vector<Ref<Row>>& rows) {
    for (const auto& row : rows)
        if (row) row->GetNode()->Destroy();
    rows.clear();
}

}  // namespace

// Each list of three names must keep the order of pageType, because the code picks its entries by
// page number. The offer button is the one entry marked as allowed to be absent.
const ViewNodes<store_view::Nodes> store_view::kNodes(
    "store_view",
    {{"btnClose_tr", &Nodes::close},
     {"offer_tr", &Nodes::offer, kMayLack},
     {"normalNode_tr", &Nodes::lying},
     {"selectNode_tr", &Nodes::chosen},
     {"selectNode_tr/{}", &Nodes::tabs, {"tabBuyGolds_tr", "tabBuyGems_tr", "tabGemToGold_tr"}},
     {"selectNode_tr/{}",
      &Nodes::labels,
      {"tabBuyGolds_tr/goldsLabel_tr", "tabBuyGems_tr/gemsLabel_tr", "tabGemToGold_tr/gemToGoldLabel_tr"}},
     {"selectNode_tr/{}",
      &Nodes::balances,
      {"tabBuyGolds_tr/coins_txt", "tabBuyGems_tr/gems_txt", "tabGemToGold_tr/gemtogold_txt"}},
     {"{}", &Nodes::pages, {"buyGoldsNode_tr", "buyGemsNode_tr", "buyGemToGoldNode_tr"}},
     {"{}",
      &Nodes::rows,
      {"buyGoldsNode_tr/bar_darkbrown2/Scroll View/buyGoldsViewport_tr/buyGoldsContent_tr",
       "buyGemsNode_tr/bar_darkbrown2/Scroll View/gemViewport_tr/buyGemsContent_tr",
       "buyGemToGoldNode_tr/bar_darkbrown2/Scroll View/gemToGoldViewport_tr/buyGemToGoldContent_tr"}},
     {"buyGemsNode_tr/bar_darkbrown2/Scroll View/gemViewport_tr", &Nodes::gemViewport}});
// It takes its paths from kNodes, which must therefore be defined above it: statics in one source
// file are built in order of definition.
const ViewPaths store_view::kAtTable("prefab/ui/innerStore_view", kNodes.GetPaths());

void store_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    for (int page : {BuyGolds, BuyGems, GemToGold})
        ButtonWarp::Get(mNodes.tabs[page].Get(), kClick)->SetClickFunc([this, page] {
            ChoosePage(static_cast<pageType>(page));
        });
    if (Node* offer = mNodes.offer.Get())
        ButtonWarp::Get(offer, kClick)->SetClickFunc([] { UIManager::Instance()->OpenView("promotion_view"); });
    CloseBy({mNodes.close});
}

void store_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(eMsgId::CMD_S2C_ROLE_GEM_TO_GOLD, this, &store_view::OnExchange);
    // Listening starts before the store is asked for its goods below, so an early answer is not
    // lost.
    for (eMsg id : kBus) MsgMgr::Instance()->Regist(id, this);
    const int page = args.Int(0, BuyGolds);
    // Without an argument the gold page opens. A number other than 0 or 1, be it 2 or 7, opens the
    // exchange page.
    SetTabs(page == BuyGolds || page == BuyGems ? static_cast<pageType>(page) : GemToGold);
    PlaySound(eSound::eStoreOpen);
    BuildRows();
    ShowOfferSigns();
    // This comes after BuildRows, so that prices arriving at once already find their rows.
    if (IStore* store = PurchaseMgr::Instance()->mCurrentStore) {
        store->GetGoods();
        store->SelfCheck();
    }
}

void store_view::OnHide() {
    UIBase::OnHide();
    Clear(goldsItemList);
    Clear(gemsItemList);
    Clear(gemToGoldItemList);
    // Dropping the object ends the wait for exchange answers; the next opening makes a new one.
    mAnswers.reset();
    for (eMsg id : kBus) MsgMgr::Instance()->UnRegist(id, this);
}

// --- Pages

void store_view::SetTabs(pageType page) {
    constexpr Vec2 tabSelect{300, 113}, tabNormal{290, 113};
    constexpr float tabSelectPos_y = 223, tabNormalPos_y = 211, choosePos_y = 20, normalPos_y = 15;
    mCurPageType = page;
    for (int i : {BuyGolds, BuyGems, GemToGold}) {
        const bool on = i == page;
        Node* tab = mNodes.tabs[i].Get();
        // The tab keeps its local placement when it changes parent. Only its size and height are
        // set afterwards, so x stays as the prefab has it.
        tab->SetParent((on ? mNodes.chosen : mNodes.lying).Get(), false);
        tab->SetSizeDelta(on ? tabSelect : tabNormal);
        tab->SetAnchoredPosition({tab->GetAnchoredPosition().x, on ? tabSelectPos_y : tabNormalPos_y});
        tab->Get<Image>()->SetSprite(std::string("ui_atlas/ranklist/") + (on ? kChosenTabs[i] : "tab_normal"));
        Node* label = mNodes.labels[i]->GetNode();
        label->SetAnchoredPosition({label->GetAnchoredPosition().x, on ? choosePos_y : normalPos_y});
        mNodes.labels[i]->SetColor(on ? Color::Hex(0x43260f) : Color::Hex(0xfff6e2));
        mNodes.balances[i]->GetNode()->SetActive(on);
        ShowNode(mNodes.pages[i], on);
    }
}

void store_view::ChoosePage(pageType page) {
    // A tap on the open page is ignored; otherwise its rows would slide in again.
    if (page == mCurPageType) return;
    SetTabs(page);
    ComeUp(mNodes.pages[page].Get());  // other prices lie where the last page's did
    // The two pages left behind are reset as well, so each begins with hidden rows when it is next
    // chosen.
    for (pageType p : {BuyGolds, BuyGems, GemToGold}) MovePage(p, p == page);
}

/// What is shown slides in; what is not waits at its beginning.
void store_view::MovePage(pageType page, bool shows) {
    if (!shows) {
        Node* rows = mNodes.rows[page].Get();
        const Vec2 at = rows->GetAnchoredPosition();
        // Gold scrolls vertically and gems horizontally, so each goes back to 0 on its own axis.
        // The exchange list keeps its position.
        if (page == BuyGolds) rows->SetAnchoredPosition({at.x, 0});
        if (page == BuyGems) rows->SetAnchoredPosition({0, at.y}), SetGemMask(false);
    }
    // SlideOut returns nothing, so an empty tween stands in to give both branches the same type.
    auto move = [shows](StoreRow* row, int i) { return shows ? row->SlideIn(i) : (row->SlideOut(), Tween()); };
    constexpr int kLastInSight = 3;
    int i = 0;
    if (page == BuyGolds)
        for (auto& row : goldsItemList) move(row.Get(), i++);
    if (page == BuyGems)
        for (auto& row : gemsItemList) {
            const Tween slide = move(row.Get(), i);
            // The fourth pack, index 3, turns the mask on again when it has arrived, 1.6 s after
            // the start: 0.6 s of waiting and 1 s of sliding. The counter advances only while
            // showing. The Ref guards against the view having gone before the slide ends.
            if (shows && i++ == kLastInSight)
                slide.OnComplete([self = Ref(this)] {
                    if (self) self->SetGemMask(true);
                });
        }
    if (page == GemToGold)
        for (auto& row : gemToGoldItemList) shows ? row->Show(i++) : row->Reset();
}

/// Off while the packs come in.
void store_view::SetGemMask(bool on) {
    if (auto* mask = mNodes.gemViewport->Get<Mask>()) mask->SetEnabled(on);
}

void store_view::BuildRows() {
    ShowBalances();
    // Makes one prefab per table key, in the order of the keys, and sets it up at once. Old rows
    // are destroyed first, so building again gives no duplicates. If a prefab cannot be made,
    // building stops and that list keeps the rows it has so far.
    auto build = [this]<class Row>(std::vector<Ref<Row>>& rows, pageType page, const char* name,
                                   const lua_table_interface& table, auto setup) {
        Clear(rows);
        Node* parent = mNodes.rows[page].Get();
        for (int key : table.GetKeys()) {
            Node* n = Engine::Get().GetAssets().Make(std::string("prefab/ui/") + name, parent);
            if (!n) return;
            rows.push_back(n->GetOrAdd<Row>());
            setup(rows.back().Get(), key);
        }
    };
    const auto* tables = XLuaMgr::Instance();
    build(goldsItemList, BuyGolds, "storeBuyGoldsItem", tables->buy_gold, [](auto* row, int key) { row->Setup(key); });
    // The last key gets the frame. It is read only inside the setup of a row, so an empty table
    // never asks for it.
    const auto gems = tables->buying_diamonds.GetKeys();
    build(gemsItemList, BuyGems, "storeBuyGemsItem", tables->buying_diamonds,
          [&](auto* row, int key) { row->Setup(key, key == gems.back()); });
    build(gemToGoldItemList, GemToGold, "BuyGemToGoldItem", tables->exchange_gold,
          [](auto* row, int key) { row->Setup(key); });
    // Packs for money are hidden after their Setup and need this slide, even on the page that is
    // not in front. The exchange rows have already begun their fade in their own Setup.
    for (pageType page : {BuyGolds, BuyGems}) MovePage(page, true);
}

void store_view::ShowBalances() {
    const auto& player = GameLobby::Instance()->GetPlayer();
    ShowText(mNodes.balances[BuyGolds], Localization::Format("BUY_L_06", Amount(player.gold())));
    // Both pages deal in gems, so they show the same balance.
    for (pageType page : {BuyGems, GemToGold})
        ShowText(mNodes.balances[page], Localization::Format("BUY_L_07", Amount(player.gem())));
}

// --- News

bool store_view::HandleMsg(int, eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eRefreshHeadInfo:
            ShowBalances();
            for (auto& row : goldsItemList) row->Refresh();  // what was promised for the first purchase ends with it
            return false;
        case eMsg::eFreshStore:
            // A message without prices is ignored, and the rows keep what they show.
            if (const auto* prices = Read<eMsg::eFreshStore>(extra)) ShowPrices(*prices);
            return false;
        case eMsg::eFreshStoreWhenRechargeGold: {
            const std::string amount = Amount(Read<eMsg::eFreshStoreWhenRechargeGold>(extra));
            ShowAward(eRewardType::Gold, Localization::Format("SETTINGS_INVITE_CODE_6", amount), amount);
            return true;
        }
        case eMsg::eFreshStoreWhenRechargeGem: {
            const std::string amount = Amount(Read<eMsg::eFreshStoreWhenRechargeGem>(extra));
            ShowAward(eRewardType::Gem, Localization::Format("SETTINGS_INVITE_CODE_7", amount), amount);
            return true;
        }
        default:
            return false;
    }
}

void store_view::ShowPrices(const PurchaseMgr::Prices& prices) {
    for (auto& row : goldsItemList) row->ShowPrice(prices);
    for (auto& row : gemsItemList) row->ShowPrice(prices);
    // On the gem page the packs are hidden and slide in again with their new prices; on the other
    // pages only the texts change.
    if (mCurPageType != BuyGems) return;
    SetTabs(BuyGems);
    MovePage(BuyGolds, false);
    MovePage(BuyGems, true);
}

void store_view::OnExchange(const gin::role::ExchangeRet& answer) {
    // An answer with less than 1 gold is taken as a lack of gems, and the box offers the gem page.
    // The Ref is checked because the store may have closed while the box was open.
    if (answer.gold() < 1) {
        UIManager::Instance()->OpenMessageBox(
            Localization::GetStr("TIPS_LACK_GEM_1"), Localization::GetStr("TIPS_LACK_GEM_2"),
            [self = Ref(this)] {
                if (self) self->ChoosePage(BuyGems);
            },
            Localization::GetStr("BUY_L_05"));
        return;
    }
    const std::string amount = Amount(answer.gold());
    ShowAward(eRewardType::Gold, Localization::Format("SETTINGS_INVITE_CODE_6", amount), amount);
}

// --- At a table

void innerStore_view::OnShow(const Args& args) {
    constexpr float orgPosY = 300, animationTime = .5f;
    store_view::OnShow(args);
    Node* panel = GetNode();
    // The resting place is read before the panel is moved, as it is the target of the slide: a
    // panel at y 0 starts at 300 and comes down within half a second.
    const Vec2 place = panel->GetAnchoredPosition();
    panel->SetAnchoredPosition(place + Vec2(0, orgPosY));
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, place, animationTime));
}

// If the view is already in the scene the call does nothing, so the requested page is not switched
// to either.
void innerStore_view::Open(int page) {
    if (!Node::FindInScene("UGUI/Root/innerStore_view")) UIManager::Instance()->OpenView("innerStore_view", {page});
}

}  // namespace cr
