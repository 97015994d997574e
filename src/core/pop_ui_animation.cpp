/*
 * Animates views as they open and close, by opacity on the node and by scale on its child
 * ViewNode_tr. OpenAnimation enters the node's opacity group in groupDic, and CloseAnimation takes
 * it out again, so a close works once for each opening.
 */
#include "core/pop_ui_animation.h"

#include "core/back_key.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/input.h"
#include "engine/tween.h"

namespace cr {

void ComeUp(Node* part) {
    Engine::Get().GetInput().Arrives(part);
    KillTweens(part);
    auto* group = part->GetOrAdd<OpacityGroup>();
    group->SetAlpha(.4f);
    FadeTo(group, 1, Input::kReaction).SetOwner(part);
}

OpacityGroup* PopUIAnimation::InitAnimation(Node* node) {
    // Drops entries whose node or group has been destroyed.
    std::erase_if(groupDic, [](auto& e) { return !e.first || !e.second; });
    auto& group = groupDic[node];
    if (!group) group = node->GetOrAdd<OpacityGroup>();
    return group.Get();
}

void PopUIAnimation::OpenAnimation(Node* node, Action callback) {
    if (!node || !node->IsAlive()) return;
    // A view that was closed but kept still has opacity 0.
    InitAnimation(node)->SetAlpha(1);
    // Without this child a plain wait of the same .25 seconds still leads to the callback.
    Node* view = node->Find("ViewNode_tr");
    if (view) view->SetLocalScale(0);
    (view ? ScaleTo(view, Vec3(1), .25f) : After(.25f, {})).SetOwner(node).OnComplete(callback);
}

void PopUIAnimation::CloseAnimation(Node* node, Action callBack) {
    auto i = groupDic.find(node);
    if (i == groupDic.end() || !i->second) return;

    const Ref<OpacityGroup> group = i->second;
    groupDic.erase(i);  // it closes once
    BackKey::BeginClosing(node);
    FadeTo(group.Get(), 0, .35f).OnComplete([node = Ref<Node>(node), callBack] {
        BackKey::EndClosing(node.Get());  // the view may only be hidden, and come back
        callBack();
    });
    // Swells for .1 seconds and shrinks for .25, which together last as long as the fade of .35.
    if (Node* view = node->Find("ViewNode_tr")) {
        KillTweens(view);
        Sequence().Append(ScaleTo(view, {1.2f, 1.2f, 1}, .1f)).Append(ScaleTo(view, {.5f, .5f, 1}, .25f));
    }
}

}  // namespace cr
