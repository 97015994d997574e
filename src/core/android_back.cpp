#include "core/android_back.h"

#include "engine/input.h"

namespace cr {

AndroidBackInvoke& AndroidBackInvoke::mInvoke() {
    static const auto kRecord = GlobalData::Instance()->GetSingleData<AndroidBackInvoke>(eAndroidBack);
    return *kRecord;
}

void AndroidBackInvoke::Regist(IMsg* ms) {
    auto& all = mInvoke().ms;
    if (ms && std::find(all.begin(), all.end(), ms) == all.end()) all.insert(all.begin(), ms);
}

void AndroidBackInvoke::Unregist(IMsg* ms) {
    std::erase(mInvoke().ms, ms);
}

void AndroidBackInvoke::DoBack() {
    auto& all = mInvoke().ms;
    for (IMsg* m : std::vector(all)) {
        const bool stillThere = std::find(all.begin(), all.end(), m) != all.end();
        if (stillThere && m->HandleMsg(0, eMsg::eAndroidBack, {})) return;
    }
}

void AndroidBackCheck::OnUpdate() {
    if (Engine::Get().GetInput().IsKeyReleased(eKeyBack)) AndroidBackInvoke::DoBack();
}

}  // namespace cr
