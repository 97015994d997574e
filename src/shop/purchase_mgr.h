#pragma once
#include <string>

#include "core/msg_id.h"
#include "shop/i_store.h"

namespace cr {

/// What is for sale, and the way to pay of the moment.
class PurchaseMgr : public Singleton<PurchaseMgr> {
public:
    using Prices = cr::Prices;
    static constexpr const char* SPLIT = "X-X";  ///< between the words that the phone's store hears

    const Prices& mDefaultPrice();  ///< the table's, until the phone's store has named its own
    void Learn(Prices prices);
    /// Every product, each followed by SPLIT.
    const std::string& GetGoodsContent(bool firstUpper);
    static std::string UpperFirstLetter(std::string text);

    IStore* mCurrentStore = nullptr;  ///< none before the lobby's log-in
    void SetCurrentPurchase();        ///< the phone's, readied anew at each log-in
    void SetCurrentPurchase(IStore* store) { mCurrentStore = store; }

    int mShownOffer = 0;  ///< the special offer that the player has seen; who closed it has decided

private:
    friend Singleton;
    PurchaseMgr() = default;
    void InitGoodsInfo();
    std::string goodsContent_, goodsContentUper_;
    Prices mDefaultPrice_;
};

}  // namespace cr
