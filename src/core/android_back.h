#pragma once
#include <vector>

#include "core/global_data.h"
#include "core/msg_mgr.h"

namespace cr {

/// Who answers the phone's back key: the newest first, until one takes it.
class AndroidBackInvoke : public IGlobalData {
public:
    /// The handler gets eAndroidBack. It stands once.
    static void Regist(IMsg* ms);
    static void Unregist(IMsg* ms);
    static void DoBack();
    int getGlobalDataKey() const override { return eAndroidBack; }

private:
    /// Kept beyond a log-out, which empties the registry.
    static AndroidBackInvoke& mInvoke();
    std::vector<Ref<IMsg>> ms;
};

/// Looks for the key.
class AndroidBackCheck : public Component {
public:
    void OnUpdate() override;
};

}  // namespace cr
