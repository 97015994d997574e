#pragma once
#include "core/msg_mgr.h"
#include "rummy/gin10/results/gin_results.h"
#include "rummy/table/card_widget.h"

namespace cr {

/// The end of a round, replayed on the table: both hands are laid out, cards are laid off, the points go to the winner.
/// Then the next round follows, or the result of the game. It can be closed, and the table can go, at any moment.
///
/// The stage that ends the round makes the template "ginJiesuanView", adds this and calls InitData, once.
class ginJiesuanView : public Component, public IMsg {
public:
    static inline Ref<ginJiesuanView> mIns;  ///< the last one made

    void InitData(const ginJiesuanData& round);
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
};

}  // namespace cr
