#pragma once
#include <map>

#include "core/singleton.h"
#include "engine/delegate.h"

namespace cr {

class OpacityGroup;

/// A part fades in, and takes no press until it is there. Also for one that means something else from now on.
void ComeUp(Node* part);

/// How pop-ups open and close. Their panel is the child "ViewNode_tr". It outlives log-out, since open dialogs may.
class PopUIAnimation : public Singleton<PopUIAnimation> {
public:
    OpacityGroup* InitAnimation(Node* node);
    void OpenAnimation(Node* node, Action callback = {});
    /// Does nothing, not even the callback, for what was not opened here. From now on the view takes no more touches
    /// or keys: the first has decided.
    void CloseAnimation(Node* node, Action callBack = {});

    void ReleaseIns() override {}

private:
    friend Singleton;
    PopUIAnimation() = default;
    std::map<Ref<Node>, Ref<OpacityGroup>> groupDic;
};

}  // namespace cr
