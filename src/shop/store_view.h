#pragma once
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "net/answers.h"
#include "shop/store_rows.h"

namespace gin::role {
class ExchangeRet;
}

namespace cr {

/// Gold and gems for money, and gold for gems. Opened with the page to show first, by its number.
class store_view : public PageView, public IMsg {
public:
    enum pageType { BuyGolds, BuyGems, GemToGold };

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void SetTabs(pageType page);
    void ChoosePage(pageType page);
    void MovePage(pageType page, bool shows);
    void BuildRows();
    void ShowBalances();
    void ShowPrices(const PurchaseMgr::Prices& prices);
    void OnExchange(const gin::role::ExchangeRet& answer);
    void SetGemMask(bool on);

    struct Nodes {
        Ref<Node> close, offer, lying, chosen;  ///< the tabs lie below the page or over it
        std::array<Ref<Node>, 3> tabs, pages, rows;
        std::array<Ref<Text>, 3> labels, balances;
        Ref<Node> gemViewport;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static const ViewPaths kAtTable;
    pageType mCurPageType = BuyGolds;
    std::vector<Ref<storeBuyGoldsItem>> goldsItemList;
    std::vector<Ref<storeBuyGemsItem>> gemsItemList;
    std::vector<Ref<storeBuyGemToGoldItem>> gemToGoldItemList;
    std::unique_ptr<Answers> mAnswers;
};

/// The same above a table, which goes on below it.
class innerStore_view : public store_view {
public:
    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnShow(const Args& args) override;

    static void Open(int page);  ///< nothing when it is open
};

}  // namespace cr
