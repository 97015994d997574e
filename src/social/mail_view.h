#pragma once
#include <deque>
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "net/net_mgr.h"

namespace gin::role {
class CollcetMsg;
}

namespace cr {

/// Mails with something in them, the newest first.
class mail_view : public PageView, public IMsg {
public:
    using Mail = std::shared_ptr<gin::role::CollcetMsg>;

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

    static void Collect(int64_t id);

private:
    struct Row {
        Mail mail;
        int collected = 0;  ///< one of the times that something was: the row says so for a moment, then goes
    };
    void RefreshDisplayList();
    void MarkCollected();
    void ShowRow(Node* row, int index);
    void CollectAll();

    // The box may be closed by the time the server answers.
    static void OnCollected(const S2CMsgData& data);
    static void OnAllCollected(const S2CMsgData& data);

    struct Nodes {
        Ref<Node> close, page, invite, collectAll, point;
        Ref<Text> count;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::deque<Row> mRows;
    int mTimes = 0;
    struct Asked {
        int64_t id;
        double time;
        uint32_t after, before;  ///< the session of the request lies between
    };
    /// The answers don't say which mail they mean.
    static inline std::vector<Asked> sAsked;
};

/// One of them, with all of its text.
class mailDetail_view : public PopPage {
public:
    void OnShow(const Args& args) override;
};

}  // namespace cr
