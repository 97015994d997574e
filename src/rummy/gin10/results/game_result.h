#pragma once
#include "core/msg_mgr.h"
#include "core/ui_base.h"

namespace cr {

enum class eGinJiesuanResultType { NormalWin, NormalLose, OpExistWin, End };

/// The end of a 10-card game. It waits for the board of the last round (eShowGinJiesuanResultView), unless somebody
/// left.
class GinJiesuanResult_view : public UIBase, public IMsg {
public:
    /// Set before it is opened, by its name.
    static inline eGinJiesuanResultType mJiesuanType = eGinJiesuanResultType::End;

    bool HandleMsg(int sender, eMsg id, const Extra& extra) override { return false; }
};

}  // namespace cr
