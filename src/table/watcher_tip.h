#pragma once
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
    Ref<Node> mOb_, mBtnWait, mBtnSwitch, mDesBack;
    Ref<Text> mShowText, mTimeText;
};

}  // namespace cr
