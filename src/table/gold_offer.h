#pragma once
#include "core/msg_mgr.h"
#include "engine/node.h"

namespace cr {

/// On a result that leads to the next round: who can't pay that round is told so, by a button that leads to the store.
/// It stands in the place of something else, which is back once there is enough.
class GoldOffer : public Component, public IMsg {
public:
    static void Show(Node* button, Node* instead);

    void OnDestroy() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Refresh();
    Ref<Node> mInstead;
};

}  // namespace cr
