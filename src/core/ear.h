#pragma once
#include <functional>

#include "core/msg_mgr.h"

namespace cr {

/// For tests: counts a message, as long as it lives; may do something at it.
struct Ear : IMsg {
    explicit Ear(eMsg id, std::function<void(const Extra&)> then = {}) : then(std::move(then)) {
        MsgMgr::Instance()->Regist(id, this);
    }
    bool HandleMsg(int, eMsg, const Extra& extra) override {
        ++heard;
        if (then) then(extra);
        return false;
    }

    std::function<void(const Extra&)> then;
    int heard = 0;
};

}  // namespace cr
