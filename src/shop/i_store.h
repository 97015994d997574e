#pragma once
#include <string>

#include "core/msg_mgr.h"
#include "core/singleton.h"

namespace cr {

/// A way to pay with real money. Nothing is answered here: prices come over the bus, purchases from the server.
struct IStore {
    virtual ~IStore() = default;
    virtual void Init() = 0;
    virtual void GetGoods() = 0;  ///< eFreshStore tells the prices
    virtual void Connect() = 0;
    virtual void Consume(const std::string& purchaseToken) = 0;  ///< the server has credited it
    virtual void SelfCheck() = 0;                                ///< hands in what was paid and not credited
    virtual void Buy(const std::string& accountId, const std::string& goodsId) = 0;
};

/// For builds that sell nothing: shows prices all the same.
class DumbIAP : public Singleton<DumbIAP>, public IStore {
public:
    void Init() override {}
    void GetGoods() override;
    void Connect() override {}
    void Consume(const std::string&) override {}
    void SelfCheck() override {}
    void Buy(const std::string&, const std::string&) override {}

private:
    friend Singleton;
    DumbIAP() = default;
};

/// The same with the real prices of another.
class GetGoodsDumbIAP : public IStore {
public:
    explicit GetGoodsDumbIAP(IStore& store) : mStore_(store) {}
    void Init() override { mStore_.Init(); }
    void GetGoods() override { mStore_.GetGoods(); }
    void Connect() override {}
    void Consume(const std::string&) override {}
    void SelfCheck() override {}
    void Buy(const std::string&, const std::string&) override {}

private:
    IStore& mStore_;
};

}  // namespace cr
