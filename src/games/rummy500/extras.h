#pragma once
#include <memory>

#include "games/rummy500/rummy500_data.h"
#include "table/watcher_tip.h"

namespace cr {

/// Tells who only watches that they can wait, or go to another table.
class Rummy500ObserverSystem : public SystemBase {
public:
    explicit Rummy500ObserverSystem(Rummy500Data& data) : mData(data) {}
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    Rummy500Data& mData;
    std::unique_ptr<ObserverTips> mUIs;
};

}  // namespace cr
