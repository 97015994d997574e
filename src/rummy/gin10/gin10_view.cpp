/*
 * Finds the nodes of the 10-card table's template and lays them out over the 3D table. OnCreate
 * fills mNodes from the path table and then registers for messages; when the stage of entering
 * ends, HandleMsg hands the nodes to the shared placing code and sets the rival's head by itself.
 * OnRelease takes the registrations back.
 */
#include "rummy/gin10/gin10_view.h"

#include "rummy/table/table_places.h"

namespace cr {
namespace {

// OnCreate and OnRelease both walk this list, so an event added here is registered and
// unregistered in step. What is done on it must still be written in HandleMsg, which acts on
// eEnterGameStageEnd alone.
constexpr eMsg mEvents[] = {eMsg::eFreshPlayer, eMsg::eEnterGameStageEnd};

}  // namespace

// Ties each path in the template to a field of Nodes. A new node needs a field in the header and a
// row here, and a node moved or renamed in the template needs its row changed. The path is written
// in full from secondView_tr or firstView_tr, so parents without a row of their own, such as
// ThrowRange, pileParent or DownBtns, count as well: renaming DownBtns would break the rows of
// BtnInBox_tr, its red point and the three buttons beside it. The member pointer's type, Node,
// Text or Image, says what is looked for there.
const ViewNodes<gin10_view::Nodes> gin10_view::kNodes(
    "gin10_view",
    {{"secondView_tr", &Nodes::secondView_tr},
     {"secondView_tr/circleBlure_tr", &Nodes::circleBlure_tr},
     {"secondView_tr/Pointer_tr", &Nodes::Pointer_tr},
     {"secondView_tr/area_declare_tr", &Nodes::area_declare_tr},
     {"secondView_tr/cardRange_tr", &Nodes::cardRange_tr},
     {"secondView_tr/Joker_tr", &Nodes::Joker_tr},
     {"secondView_tr/ThrowRange/ThrowRangeLB_tr", &Nodes::ThrowRangeLB_tr},
     {"secondView_tr/ThrowRange/ThrowRangeRT_tr", &Nodes::ThrowRangeRT_tr},
     {"secondView_tr/TableBtnRoot_tr", &Nodes::TableBtnRoot_tr},
     {"secondView_tr/TableBtnRoot_tr/TableBtn_tr", &Nodes::TableBtn_tr},
     {"secondView_tr/pileParent/pileCard_tr", &Nodes::pileCard_tr},
     {"secondView_tr/pileParent/pileCard_tr/RemainCard_txt", &Nodes::RemainCard_txt},
     {"secondView_tr/pileCardInfo_tr", &Nodes::pileCardInfo_tr},
     {"secondView_tr/check_tr", &Nodes::check_tr},
     {"secondView_tr/Table_tr", &Nodes::Table_tr},
     {"secondView_tr/Head1_tr", &Nodes::Head1_tr},
     {"secondView_tr/Head1_tr/head/headFront1_img", &Nodes::headFront1_img},
     {"secondView_tr/Head1_tr/head/Time1_img", &Nodes::Time1_img},
     {"secondView_tr/Head1_tr/Time1_tr", &Nodes::Time1_tr},
     {"secondView_tr/Head1_tr/bar1_tr", &Nodes::bar1_tr},
     {"secondView_tr/Head1_tr/pop1_tr", &Nodes::pop1_tr},
     {"secondView_tr/Head1_tr/emoji1_tr", &Nodes::emoji1_tr},
     {"secondView_tr/DeclareRange/DeclareRangeLB_tr", &Nodes::DeclareRangeLB_tr},
     {"secondView_tr/DeclareRange/DeclareRangeRT_tr", &Nodes::DeclareRangeRT_tr},
     {"secondView_tr/MaskImge_tr", &Nodes::MaskImge_tr},
     {"secondView_tr/selfDeclare_tr", &Nodes::selfDeclare_tr},
     {"secondView_tr/selfDeclare_tr/Declare2_txt", &Nodes::Declare2_txt},
     {"secondView_tr/GinLock_tr", &Nodes::GinLock_tr},
     {"secondView_tr/GinLock_tr/declareTime_txt", &Nodes::declareTime_txt},
     {"secondView_tr/Clock_tr", &Nodes::Clock_tr},
     {"secondView_tr/Clock_tr/Clock_txt", &Nodes::Clock_txt},
     {"secondView_tr/InitCardPos_tr", &Nodes::InitCardPos_tr},
     {"secondView_tr/CardPos_tr", &Nodes::CardPos_tr},
     {"secondView_tr/GroupPos_tr", &Nodes::GroupPos_tr},
     {"firstView_tr", &Nodes::firstView_tr},
     {"firstView_tr/Point_txt", &Nodes::Point_txt},
     {"firstView_tr/Coin_txt", &Nodes::Coin_txt},
     {"firstView_tr/Head0_tr", &Nodes::Head0_tr},
     {"firstView_tr/Head0_tr/head/headFront0_img", &Nodes::headFront0_img},
     {"firstView_tr/Head0_tr/head/Time0_img", &Nodes::Time0_img},
     {"firstView_tr/Head0_tr/Time0_tr", &Nodes::Time0_tr},
     {"firstView_tr/Head0_tr/bar0_tr", &Nodes::bar0_tr},
     {"firstView_tr/Head0_tr/pop0_tr", &Nodes::pop0_tr},
     {"firstView_tr/Head0_tr/emoji0_tr", &Nodes::emoji0_tr},
     {"firstView_tr/Sort_tr", &Nodes::Sort_tr},
     {"firstView_tr/Group_tr", &Nodes::Group_tr},
     {"firstView_tr/Invite_tr", &Nodes::Invite_tr},
     {"firstView_tr/pickCardPos_tr", &Nodes::pickCardPos_tr},
     {"firstView_tr/BtnDown_tr", &Nodes::BtnDown_tr},
     {"firstView_tr/RecordBtn_tr", &Nodes::RecordBtn_tr},
     {"firstView_tr/chatBtn_tr", &Nodes::chatBtn_tr},
     {"firstView_tr/chatBtn_tr/chatPop_tr", &Nodes::chatPop_tr},
     {"firstView_tr/chatBtn_tr/chatPop_tr/chatPop_txt", &Nodes::chatPop_txt},
     {"firstView_tr/emojiBtn_tr", &Nodes::emojiBtn_tr},
     {"firstView_tr/NotifyBegin_txt", &Nodes::NotifyBegin_txt},
     {"firstView_tr/TopEv_tr", &Nodes::TopEv_tr},
     {"firstView_tr/Down_tr", &Nodes::Down_tr},
     {"firstView_tr/Down_tr/switchSound_tr", &Nodes::switchSound_tr},
     {"firstView_tr/Down_tr/switchVib_tr", &Nodes::switchVib_tr},
     {"firstView_tr/Down_tr/DownBtns/BtnInBox_tr", &Nodes::BtnInBox_tr},
     {"firstView_tr/Down_tr/DownBtns/BtnInBox_tr/boxRedPoint_tr", &Nodes::boxRedPoint_tr},
     {"firstView_tr/Down_tr/DownBtns/BtnInBox_tr/boxRedPoint_tr/boxRedPoint_txt", &Nodes::boxRedPoint_txt},
     {"firstView_tr/Down_tr/DownBtns/BtnFeedBack_tr", &Nodes::BtnFeedBack_tr},
     {"firstView_tr/Down_tr/DownBtns/BtnExitLobby_tr", &Nodes::BtnExitLobby_tr},
     {"firstView_tr/Down_tr/DownBtns/BtnSwitchTable_tr", &Nodes::BtnSwitchTable_tr},
     {"firstView_tr/popParent_tr", &Nodes::popParent_tr},
     {"firstView_tr/popLeft_tr", &Nodes::popLeft_tr},
     {"firstView_tr/popRight_tr", &Nodes::popRight_tr},
     {"firstView_tr/TableInfoRoot_tr", &Nodes::TableInfoRoot_tr},
     {"firstView_tr/TableInfoRoot_tr/TableInfo_tr", &Nodes::TableInfo_tr},
     {"firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item1_tr", &Nodes::Item1_tr},
     {"firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item2_tr", &Nodes::Item2_tr},
     {"firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item3_tr", &Nodes::Item3_tr},
     {"firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item4_tr", &Nodes::Item4_tr},
     {"firstView_tr/WaitRival_txt", &Nodes::WaitRival_txt},
     {"firstView_tr/ChipNum_tr", &Nodes::ChipNum_tr},
     {"firstView_tr/throwBack_img", &Nodes::throwBack_img}});

void gin10_view::OnCreate() {
    UIBase::OnCreate();
    mIns = this;
    // Comes before the registration, so that HandleMsg finds mNodes filled from the first message
    // on.
    mNodes = kNodes.Find(GetNode());
    for (eMsg id : mEvents) MsgMgr::Instance()->Regist(id, this);
}

// The registrations hold a plain pointer to this view, so they must end with it, or a later
// message would reach a view that is gone. mIns needs no reset: it is a Ref and reads as empty
// once the view has been closed.
void gin10_view::OnRelease() {
    UIBase::OnRelease();
    for (eMsg id : mEvents) MsgMgr::Instance()->UnRegist(id, this);
}

// The result is false whether the message was used or not. The layout is done anew at each
// eEnterGameStageEnd and keeps nothing from the time before.
bool gin10_view::HandleMsg(int, eMsg id, const Extra&) {
    if (id != eMsg::eEnterGameStageEnd) return false;
    // Designated initializers must stand in the order in which the struct declares its fields, so
    // a new one can't simply be added at the end.
    GameViewUtil::PlaceOnTable({.pileCard = mNodes.pileCard_tr.Get(),
                                .joker = mNodes.Joker_tr.Get(),
                                .discards = mNodes.Table_tr.Get(),
                                .declareArea = mNodes.area_declare_tr.Get(),
                                .pointer = mNodes.Pointer_tr.Get(),
                                .glow = mNodes.circleBlure_tr.Get(),
                                .ginLock = mNodes.GinLock_tr.Get(),
                                .buttons = mNodes.TableBtnRoot_tr.Get(),
                                .info = mNodes.TableInfoRoot_tr.Get()});
    // The rival's head belongs to the flat part of the picture: it isn't put at pos3 itself but
    // moved to where it covers that point on the screen. The place therefore depends on the camera
    // at the time of the message. The own head, Head0_tr, stays where the template has it.
    if (mNodes.Head1_tr) GameViewUtil::SetScrPos(m3DPoses_.GetPos(e3DPos::pos3).pos, mNodes.Head1_tr.Get());
    return false;
}

}  // namespace cr
