#include "core/android_back.h"

#include "engine/input.h"

namespace cr {

AndroidBackInvoke& AndroidBackInvoke::mInvoke() {
    static const auto kRecord = GlobalData::Instance()->GetSingleData<AndroidBackInvoke>(eAndroidBack);
    return *kRecord;
}

void AndroidBackInvoke::Regist(IMsg* ms) {
    auto& all = mInvoke().ms;
    if (!ms) return;
    auto ref = ms->GetHandle();
    if (std::find(all.begin(), all.end(), ref) == all.end()) all.insert(all.begin(), std::move(ref));
}

void AndroidBackInvoke::Unregist(IMsg* ms) {
    std::erase_if(mInvoke().ms, [&](auto& m) { return m.Get() == ms || !m; });
}

void AndroidBackInvoke::DoBack() {
    auto& all = mInvoke().ms;
    for (auto& m : std::vector(all)) {
        const bool stillThere = m && std::find(all.begin(), all.end(), m) != all.end();
        if (stillThere && m->HandleMsg(0, eMsg::eAndroidBack, {})) return;
    }
}

void AndroidBackCheck::OnUpdate() {
    if (Engine::Get().GetInput().IsKeyReleased(eKeyBack)) AndroidBackInvoke::DoBack();
}

}  // namespace cr
