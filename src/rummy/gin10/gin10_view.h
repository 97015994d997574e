#pragma once
#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "rummy/table/game_view.h"

namespace cr {

/// A table for two, with both heads in its template. The 10-card game is played at the table of all rummy games; this
/// one only finds its things and lays them out.
class gin10_view : public UIBase, public IMsg {
public:
    static inline Ref<gin10_view> mIns;

    struct Nodes {
        Ref<Node> pileCard_tr, Joker_tr, Table_tr, area_declare_tr, Pointer_tr, circleBlure_tr, GinLock_tr,
            TableBtnRoot_tr, TableInfoRoot_tr, Head1_tr;
    } mNodes;

    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void OnCreate() override;
    void OnRelease() override;

private:
    static const ViewNodes<Nodes> kNodes;
    const Gin3DPosModel m3DPoses_;
};

}  // namespace cr
