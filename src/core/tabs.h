#pragma once
#include <span>
#include <vector>

#include "engine/delegate.h"
#include "engine/node.h"

namespace cr {

/// A row of tabs, of which one is chosen: its mark and its page are shown.
class Tabs : public Component {
public:
    /// An empty one keeps its number.
    struct Tab {
        Ref<Node> button, mark, page;
    };
    /// The first of each list belong together, and so on.
    static std::vector<Tab> Join(std::span<const Ref<Node>> buttons, std::span<const Ref<Node>> marks,
                                 std::span<const Ref<Node>> pages);
    /// then: also when Choose is called, and when the chosen one is tapped again.
    static Tabs* Set(Node* view, std::vector<Tab> tabs, Delegate<void(int)> then);
    void Choose(int tab);
    int GetChosen() const { return mChosen; }

private:
    std::vector<Tab> mTabs;
    Delegate<void(int)> mThen;
    int mChosen = 0;
};

}  // namespace cr
