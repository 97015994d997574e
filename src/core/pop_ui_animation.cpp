#include "core/pop_ui_animation.h"

#include "engine/image.h"
#include "engine/tween.h"
#include "engine/widgets.h"

namespace cr {
namespace {

/// Takes the touches of all that it covers.
Node* Cover(Node* view, const char* name) {
    Node* cover = Node::CreateRect(name, view);
    cover->Stretch();
    cover->Add<Image>()->SetColor(Color::Clear());
    cover->Add<Button>();
    return cover;
}

}  // namespace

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
    if (view) {
        view->SetLocalScale(0);
        // The second of two quick taps doesn't close what the first has opened.
        Node* cover = Cover(node, "opening");
        cover->SetSiblingIndex(view->GetSiblingIndex());
        After(.25f, [cover = Ref(cover)] { cover->Destroy(); }).SetOwner(cover);
    }
    (view ? ScaleTo(view, Vec3(1), .25f) : After(.25f, {})).SetOwner(node).OnComplete(callback);
}

void PopUIAnimation::CloseAnimation(Node* node, Action callBack) {
    auto i = groupDic.find(node);
    if (i == groupDic.end() || !i->second) return;

    Node* cover = Cover(node, "closing");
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
