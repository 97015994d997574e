#pragma once
#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "engine/tween.h"
#include "net/net_mgr.h"

namespace cr {

class RedBlackFightData;

/// Who plays at the table, and how they did lately.
class rb_list_view : public PageView, public IMsg {
public:
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void OnCreate() override;
    void OnRelease() override;

private:
    void AddRow();
    std::shared_ptr<RedBlackFightData> mRound;  ///< whose list it is: the next round has none yet
    void Close() override;
    Tween mTween;
    size_t mRow = 0;
};

/// What the last rounds brought.
class trend_view : public PageView {
public:
    void OnShow(const Args& args) override;
    void OnHide() override;

private:
    void Close() override;
    void OnRecord(const S2CMsgData& data);
};

}  // namespace cr
