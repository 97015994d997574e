#pragma once
#include <string>

#include "core/msg_mgr.h"
#include "engine/node.h"
#include "engine/tween.h"

namespace cr {

/// On a table's line of words: whose turn it is, and what can be done now. Hidden while there is nothing to say.
/// That the player's time ran out, it hears and remarks by itself.
class TurnLine : public Component, public IMsg {
public:
    static TurnLine* Get(Node* line) { return line ? line->GetOrAdd<TurnLine>() : nullptr; }
    void Say(std::string words);
    /// Something has happened: said first, for a moment.
    void Remark(std::string words);

    void OnCreate() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Show();

    std::string mWords, mRemark;
    Tween mPause;
};

}  // namespace cr
