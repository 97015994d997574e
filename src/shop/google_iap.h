#pragma once
#include "boot/plugins.h"
#include "engine/tween.h"
#include "shop/i_store.h"

namespace cr {

/// The bridge to the phone's store. It decides nothing: the store takes the money, the server says what it was worth.
/// What is lost on the way stays with the phone's store, and is handed in again by SelfCheck. It outlives log-out.
class GoogleIAP : public MonoSingleton<GoogleIAP>, public IStore {
public:
    void OnCreate() override;
    void ReleaseIns() override {}

    void Init() override;
    void GetGoods() override;
    void Connect() override;
    void Consume(const std::string& purchaseToken) override;
    void SelfCheck() override;
    void Buy(const std::string& accountId, const std::string& goodsId) override;

    // The phone's answers. "0" and what belongs to it is a success, all else a failure.
    void ConnectMothod(const std::string& text);
    void GetGoodsMethod(const std::string& text);
    void ConsumeMethod(const std::string& text);
    void SelfCheckMethod(const std::string& text);
    void BuyMethod(const std::string& text);

private:
    void Receive(const std::string& method, const std::string& text);
    bool ConsumeToken(const std::string& purchase);

    std::string mGoodsContent;
    PluginPtr jOb;
    int mConnectFailTime_ = 0;  ///< in a row
    Tween mRetry, mRecheck;
    bool mIsBuying = false;   ///< a payment is open
    bool mMustCheck = false;  ///< since the last log-in
};

}  // namespace cr
