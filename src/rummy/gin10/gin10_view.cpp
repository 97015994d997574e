#include "rummy/gin10/gin10_view.h"

#include "engine/log.h"
#include "engine/template.h"
#include "rummy/table/table_places.h"

namespace cr {
namespace {

constexpr eMsg mEvents[] = {eMsg::eFreshPlayer, eMsg::eEnterGameStageEnd};

const std::vector<std::string> kNodes{"secondView_tr",
                                      "secondView_tr/circleBlure_tr",
                                      "secondView_tr/Pointer_tr",
                                      "secondView_tr/area_declare_tr",
                                      "secondView_tr/cardRange_tr",
                                      "secondView_tr/Joker_tr",
                                      "secondView_tr/ThrowRange/ThrowRangeLB_tr",
                                      "secondView_tr/ThrowRange/ThrowRangeRT_tr",
                                      "secondView_tr/TableBtnRoot_tr",
                                      "secondView_tr/TableBtnRoot_tr/TableBtn_tr",
                                      "secondView_tr/pileParent/pileCard_tr",
                                      "secondView_tr/pileParent/pileCard_tr/RemainCard_txt",
                                      "secondView_tr/pileCardInfo_tr",
                                      "secondView_tr/check_tr",
                                      "secondView_tr/Table_tr",
                                      "secondView_tr/Head1_tr",
                                      "secondView_tr/Head1_tr/head/headFront1_img",
                                      "secondView_tr/Head1_tr/head/Time1_img",
                                      "secondView_tr/Head1_tr/Time1_tr",
                                      "secondView_tr/Head1_tr/bar1_tr",
                                      "secondView_tr/Head1_tr/pop1_tr",
                                      "secondView_tr/Head1_tr/emoji1_tr",
                                      "secondView_tr/DeclareRange/DeclareRangeLB_tr",
                                      "secondView_tr/DeclareRange/DeclareRangeRT_tr",
                                      "secondView_tr/MaskImge_tr",
                                      "secondView_tr/selfDeclare_tr",
                                      "secondView_tr/selfDeclare_tr/Declare2_txt",
                                      "secondView_tr/GinLock_tr",
                                      "secondView_tr/GinLock_tr/declareTime_txt",
                                      "secondView_tr/Clock_tr",
                                      "secondView_tr/Clock_tr/Clock_txt",
                                      "secondView_tr/InitCardPos_tr",
                                      "secondView_tr/CardPos_tr",
                                      "secondView_tr/GroupPos_tr",
                                      "firstView_tr",
                                      "firstView_tr/Point_txt",
                                      "firstView_tr/Coin_txt",
                                      "firstView_tr/Head0_tr",
                                      "firstView_tr/Head0_tr/head/headFront0_img",
                                      "firstView_tr/Head0_tr/head/Time0_img",
                                      "firstView_tr/Head0_tr/Time0_tr",
                                      "firstView_tr/Head0_tr/bar0_tr",
                                      "firstView_tr/Head0_tr/pop0_tr",
                                      "firstView_tr/Head0_tr/emoji0_tr",
                                      "firstView_tr/Sort_tr",
                                      "firstView_tr/Group_tr",
                                      "firstView_tr/Invite_tr",
                                      "firstView_tr/pickCardPos_tr",
                                      "firstView_tr/BtnDown_tr",
                                      "firstView_tr/RecordBtn_tr",
                                      "firstView_tr/chatBtn_tr",
                                      "firstView_tr/chatBtn_tr/chatPop_tr",
                                      "firstView_tr/chatBtn_tr/chatPop_tr/chatPop_txt",
                                      "firstView_tr/emojiBtn_tr",
                                      "firstView_tr/NotifyBegin_txt",
                                      "firstView_tr/TopEv_tr",
                                      "firstView_tr/Down_tr",
                                      "firstView_tr/Down_tr/switchSound_tr",
                                      "firstView_tr/Down_tr/switchVib_tr",
                                      "firstView_tr/Down_tr/DownBtns/BtnInBox_tr",
                                      "firstView_tr/Down_tr/DownBtns/BtnInBox_tr/boxRedPoint_tr",
                                      "firstView_tr/Down_tr/DownBtns/BtnInBox_tr/boxRedPoint_tr/boxRedPoint_txt",
                                      "firstView_tr/Down_tr/DownBtns/BtnFeedBack_tr",
                                      "firstView_tr/Down_tr/DownBtns/BtnExitLobby_tr",
                                      "firstView_tr/Down_tr/DownBtns/BtnSwitchTable_tr",
                                      "firstView_tr/popParent_tr",
                                      "firstView_tr/popLeft_tr",
                                      "firstView_tr/popRight_tr",
                                      "firstView_tr/TableInfoRoot_tr",
                                      "firstView_tr/TableInfoRoot_tr/TableInfo_tr",
                                      "firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item1_tr",
                                      "firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item2_tr",
                                      "firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item3_tr",
                                      "firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item4_tr",
                                      "firstView_tr/WaitRival_txt",
                                      "firstView_tr/ChipNum_tr",
                                      "firstView_tr/throwBack_img"};
const ViewPaths kPaths("prefab/ui/gin10_view", kNodes);

}  // namespace

void gin10_view::OnCreate() {
    UIBase::OnCreate();
    mIns = this;
    for (auto& path : kNodes) {
        Node* n = GetNode()->Find(path);
        if (!n) LogError("gin10_view: \"{}\" is missing", path);
        mParts[path.substr(path.rfind('/') + 1)] = n;
    }
    for (eMsg id : mEvents) MsgMgr::Instance()->Regist(id, this);
}

void gin10_view::OnRelease() {
    UIBase::OnRelease();
    for (eMsg id : mEvents) MsgMgr::Instance()->UnRegist(id, this);
}

Node* gin10_view::GetPart(std::string_view name) const {
    const auto part = mParts.find(name);
    return part == mParts.end() ? nullptr : part->second.Get();
}

bool gin10_view::HandleMsg(int, eMsg id, const Extra&) {
    if (id != eMsg::eEnterGameStageEnd) return false;
    GameViewUtil::PlaceOnTable({.pileCard = GetPart("pileCard_tr"),
                                .joker = GetPart("Joker_tr"),
                                .discards = GetPart("Table_tr"),
                                .declareArea = GetPart("area_declare_tr"),
                                .pointer = GetPart("Pointer_tr"),
                                .glow = GetPart("circleBlure_tr"),
                                .ginLock = GetPart("GinLock_tr"),
                                .buttons = GetPart("TableBtnRoot_tr"),
                                .info = GetPart("TableInfoRoot_tr")});
    if (Node* rival = GetPart("Head1_tr")) GameViewUtil::SetScrPos(m3DPoses_.GetPos(e3DPos::pos3).pos, rival);
    return false;
}

}  // namespace cr
