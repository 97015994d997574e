/*
 * Keeps the price of each product and the joined list of product names, both read from the two
 * goods tables when first asked for. An empty goodsContent_ means that the tables are still
 * unread, so the getters look at it first. Learn lays the store's prices over the table's.
 */
#include "shop/purchase_mgr.h"

#include <cctype>

#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "shop/google_iap.h"

namespace cr {

void DumbIAP::GetGoods() {
    Tell(eMsg::eFreshStore, &PurchaseMgr::Instance()->mDefaultPrice());
}

const PurchaseMgr::Prices& PurchaseMgr::mDefaultPrice() {
    if (goodsContent_.empty()) InitGoodsInfo();
    return mDefaultPrice_;
}

void PurchaseMgr::Learn(Prices prices) {
    // The call to mDefaultPrice() also makes sure that the tables are read first; otherwise
    // InitGoodsInfo would later take the learnt products for duplicates. merge adds missing keys
    // only, so a learnt gold_1 stays.
    prices.merge(Prices(mDefaultPrice()));  // a product that the store didn't name keeps its price
    mDefaultPrice_ = std::move(prices);
}

const std::string& PurchaseMgr::GetGoodsContent(bool firstUpper) {
    if (goodsContent_.empty()) InitGoodsInfo();
    return firstUpper ? goodsContentUper_ : goodsContent_;
}

std::string PurchaseMgr::UpperFirstLetter(std::string text) {
    if (!text.empty()) text[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(text[0])));
    return text;
}

void PurchaseMgr::InitGoodsInfo() {
    const auto* tables = XLuaMgr::Instance();
    for (const auto* goods : {&tables->buy_gold, &tables->buying_diamonds})
        for (int key : goods->GetKeys()) {
            const std::string product = goods->GetStr(key, "purchase_tiers");
            // A product met again keeps its first price and isn't listed twice. gold_1 and gold_2
            // give "gold_1X-Xgold_2X-X".
            if (!mDefaultPrice_.emplace(product, goods->GetStr(key, "price_default")).second) {
                LogError("the product {} is for sale twice", product);
                continue;
            }
            goodsContent_ += product + SPLIT;
            goodsContentUper_ += UpperFirstLetter(product) + SPLIT;
        }
}

void PurchaseMgr::SetCurrentPurchase() {
    mCurrentStore = GoogleIAP::Instance();
    mCurrentStore->Init();
}

}  // namespace cr
