#include "rummy/gin10/gin10_view.h"

#include "rummy/table/table_places.h"

namespace cr {
namespace {

constexpr eMsg mEvents[] = {eMsg::eFreshPlayer, eMsg::eEnterGameStageEnd};

}  // namespace

const ViewNodes<gin10_view::Nodes> gin10_view::kNodes("gin10_view",
                                                      {{"secondView_tr/circleBlure_tr", &Nodes::circleBlure_tr},
                                                       {"secondView_tr/Pointer_tr", &Nodes::Pointer_tr},
                                                       {"secondView_tr/area_declare_tr", &Nodes::area_declare_tr},
                                                       {"secondView_tr/Joker_tr", &Nodes::Joker_tr},
                                                       {"secondView_tr/TableBtnRoot_tr", &Nodes::TableBtnRoot_tr},
                                                       {"secondView_tr/pileParent/pileCard_tr", &Nodes::pileCard_tr},
                                                       {"secondView_tr/Table_tr", &Nodes::Table_tr},
                                                       {"secondView_tr/Head1_tr", &Nodes::Head1_tr},
                                                       {"secondView_tr/GinLock_tr", &Nodes::GinLock_tr},
                                                       {"firstView_tr/TableInfoRoot_tr", &Nodes::TableInfoRoot_tr}});

void gin10_view::OnCreate() {
    UIBase::OnCreate();
    mIns = this;
    mNodes = kNodes.Find(GetNode());
    for (eMsg id : mEvents) MsgMgr::Instance()->Regist(id, this);
}

void gin10_view::OnRelease() {
    UIBase::OnRelease();
    for (eMsg id : mEvents) MsgMgr::Instance()->UnRegist(id, this);
}

bool gin10_view::HandleMsg(int, eMsg id, const Extra&) {
    if (id != eMsg::eEnterGameStageEnd) return false;
    GameViewUtil::PlaceOnTable({.pileCard = mNodes.pileCard_tr.Get(),
                                .joker = mNodes.Joker_tr.Get(),
                                .discards = mNodes.Table_tr.Get(),
                                .declareArea = mNodes.area_declare_tr.Get(),
                                .pointer = mNodes.Pointer_tr.Get(),
                                .glow = mNodes.circleBlure_tr.Get(),
                                .ginLock = mNodes.GinLock_tr.Get(),
                                .buttons = mNodes.TableBtnRoot_tr.Get(),
                                .info = mNodes.TableInfoRoot_tr.Get()});
    if (mNodes.Head1_tr) GameViewUtil::SetScrPos(m3DPoses_.GetPos(e3DPos::pos3).pos, mNodes.Head1_tr.Get());
    return false;
}

}  // namespace cr
