#pragma once
#include <functional>
#include <optional>

#include "core/system_base.h"
#include "core/view_nodes.h"
#include "engine/delegate.h"
#include "engine/node.h"
#include "engine/text.h"

namespace cr {

/// Tells who only watches a table.
class ObserverTips {
public:
    explicit ObserverTips(Node* ob);
    /// Or to wait. Without a way, and at a private table, which has no other, it only tells to wait.
    void AskToSwitch(Action switchTable);
    void ShowWaiting(int seconds);  ///< for the others
    void Hide();
    void Destroy();

private:
    Ref<Node> mOb_;
    struct Nodes {
        Ref<Node> wait, switches;
        Ref<Text> words, seconds;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
};

/// Tells who only watches, from eObserver on and until they play, that they can wait or go to another table.
class WatcherSystem : public SystemBase {
public:
    /// layer: where the tip lies; none: nothing is told. height: over the layer's lower edge, else as the tip is drawn.
    explicit WatcherSystem(std::function<Node*()> layer, std::optional<float> height = {})
        : mLayer(std::move(layer)), mHeight(height) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    const std::function<Node*()> mLayer;
    const std::optional<float> mHeight;
    std::optional<ObserverTips> mTip;
};

}  // namespace cr
