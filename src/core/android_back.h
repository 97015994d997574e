#pragma once
#include <vector>

#include "core/global_data.h"
#include "core/msg_mgr.h"

namespace cr {

/// Who answers the phone's back key, until one takes it: components as they lie on the screen, from the front and only
/// while they are shown; then whoever has no place there, the newest first.
class AndroidBackInvoke : public IGlobalData {
public:
    /// The handler gets eAndroidBack. It stands once.
    static void Regist(IMsg* ms);
    static void Unregist(IMsg* ms);
    static void DoBack();
    static Ref<IMsg> GetFront();  ///< who would be asked first
    int getGlobalDataKey() const override { return eAndroidBack; }

private:
    /// Kept beyond a log-out, which empties the registry.
    static AndroidBackInvoke& mInvoke();
    std::vector<Ref<IMsg>> GetInOrder() const;
    std::vector<Ref<IMsg>> ms;
};

/// Looks for the key. It isn't meant for what has just come to the front.
class AndroidBackCheck : public Component {
public:
    void OnUpdate() override;
};

}  // namespace cr
