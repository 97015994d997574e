#include "core/pop_ui_animation.h"

#include "engine/image.h"
#include "engine/tween.h"

namespace cr {

OpacityGroup* PopUIAnimation::InitAnimation(Node* node) {
    std::erase_if(groupDic, [](auto& e) { return !e.first || !e.second; });
    auto& group = groupDic[node];
    if (!group) group = node->GetOrAdd<OpacityGroup>();
    return group.Get();
}

void PopUIAnimation::OpenAnimation(Node* node, Action callback) {
    if (!node || !node->IsAlive()) return;
    InitAnimation(node)->SetAlpha(1);
    Node* view = node->Find("ViewNode_tr");
    if (view) view->SetLocalScale(0);
    (view ? ScaleTo(view, Vec3(1), .25f) : After(.25f, {})).SetOwner(node).OnComplete(callback);
}

void PopUIAnimation::CloseAnimation(Node* node, Action callBack) {
    auto i = groupDic.find(node);
    if (i == groupDic.end() || !i->second) return;

    Node* cover = Node::CreateRect("closing", node);
    cover->Stretch();
    cover->Add<Image>()->SetColor(Color::Clear());

    FadeTo(i->second.Get(), 0, .35f).OnComplete([this, node = Ref<Node>(node), cover = Ref<Node>(cover), callBack] {
        cover->Destroy();  // the view may only be hidden, and come back
        groupDic.erase(node);
        callBack();
    });
    if (Node* view = node->Find("ViewNode_tr")) {
        KillTweens(view);
        Sequence().Append(ScaleTo(view, {1.2f, 1.2f, 1}, .1f)).Append(ScaleTo(view, {.5f, .5f, 1}, .25f));
    }
}

}  // namespace cr
