#pragma once
#include "engine/delegate.h"
#include "engine/node.h"
#include "engine/text.h"

namespace cr {

/// Tells who only watches a table.
class ObserverTips {
public:
    explicit ObserverTips(Node* ob);
    /// Or to wait. None: this table or none.
    void AskToSwitch(Action switchTable);
    void ShowWaiting(int seconds);  ///< for the others
    void Hide();
    void Destroy();

private:
    Ref<Node> mOb_, mBtnWait, mBtnSwitch, mDesBack;
    Ref<Text> mShowText, mTimeText;
};

}  // namespace cr
