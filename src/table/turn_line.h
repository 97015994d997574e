#pragma once
#include <string>

#include "engine/node.h"
#include "engine/tween.h"

namespace cr {

/// On a table's line of words: whose turn it is, and what can be done now. Hidden while there is nothing to say.
class TurnLine : public Component {
public:
    static TurnLine* Get(Node* line) { return line ? line->GetOrAdd<TurnLine>() : nullptr; }
    void Say(std::string words);
    /// Something has happened: said first, for a moment.
    void Remark(std::string words);

private:
    void Show();

    std::string mWords, mRemark;
    Tween mPause;
};

}  // namespace cr
