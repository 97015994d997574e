/*
 * Passes the back key to registered handlers, one after another, until one returns true.
 * AndroidBackCheck sees the key released and calls DoBack, which asks GetInOrder for the handlers
 * sorted by their place on the screen at that moment.
 */
#include "core/android_back.h"

#include "engine/canvas.h"
#include "engine/input.h"

namespace cr {

/// Compares as things are drawn: by camera, canvas, and place in the tree. Empty for what is on no canvas.
static std::vector<int> GetDepth(const Node* node) {
    const Canvas* canvas = node ? CanvasOf(node) : nullptr;
    const Camera* camera = canvas ? canvas->GetCamera() : nullptr;
    if (!camera) return {};
    std::vector<int> depth;
    const Canvas* sorted = nullptr;
    // Collected from the node upwards and then reversed, giving for example {camera 0, order 5, 0,
    // 2, 1}. Compared place by place, a child counts as in front of its parent, being the longer
    // list. The canvas order comes from the nearest canvas with its own order, else from the
    // outermost.
    for (const Node* n = node; n; n = n->GetParent()) {
        depth.push_back(n->GetSiblingIndex());
        if (auto* c = n->Get<Canvas>(); c && !(sorted && sorted->HasOwnOrder())) sorted = c;
    }
    depth.insert(depth.end(), {sorted->GetOrder(), camera->depth});
    std::ranges::reverse(depth);
    return depth;
}

AndroidBackInvoke& AndroidBackInvoke::mInvoke() {
    static const auto kRecord = GlobalData::Instance()->GetSingleData<AndroidBackInvoke>(eAndroidBack);
    return *kRecord;
}

void AndroidBackInvoke::Regist(IMsg* ms) {
    auto& all = mInvoke().ms;
    if (!ms) return;
    auto ref = ms->GetHandle();
    // Registering again does not move a handler to the front.
    if (std::find(all.begin(), all.end(), ref) == all.end()) all.insert(all.begin(), std::move(ref));
}

void AndroidBackInvoke::Unregist(IMsg* ms) {
    std::erase_if(mInvoke().ms, [&](auto& m) { return m.Get() == ms || !m; });
}

static const Node* NodeOf(const Ref<IMsg>& m) {
    const auto* component = dynamic_cast<const Component*>(m.Get());
    return component ? component->GetNode() : nullptr;
}

std::vector<Ref<IMsg>> AndroidBackInvoke::GetInOrder() const {
    std::vector<Ref<IMsg>> shown;
    for (auto& m : ms)
        if (const Node* n = NodeOf(m); m && (!n || n->IsActive())) shown.push_back(m);
    // Stable, so handlers of equal depth, such as those without a node, stay newest first.
    std::ranges::stable_sort(shown, std::greater(), [](auto& m) { return GetDepth(NodeOf(m)); });
    return shown;
}

Ref<IMsg> AndroidBackInvoke::GetFront() {
    const auto all = mInvoke().GetInOrder();
    return all.empty() ? nullptr : all.front();
}

void AndroidBackInvoke::DoBack() {
    auto& all = mInvoke().ms;
    for (auto& m : mInvoke().GetInOrder()) {
        // The loop walks a copy, and an earlier handler may have destroyed or unregistered this
        // one.
        const bool stillThere = m && std::find(all.begin(), all.end(), m) != all.end();
        if (stillThere && m->HandleMsg(0, eMsg::eAndroidBack, {})) return;
    }
}

void AndroidBackCheck::OnUpdate() {
    const Input& input = Engine::Get().GetInput();
    if (input.IsKeyReleased(eKeyBack) && !input.HasJustCome(NodeOf(AndroidBackInvoke::GetFront())))
        AndroidBackInvoke::DoBack();
}

}  // namespace cr
