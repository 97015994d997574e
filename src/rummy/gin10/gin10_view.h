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
        Ref<Node> secondView_tr, circleBlure_tr, Pointer_tr, area_declare_tr, cardRange_tr, Joker_tr, ThrowRangeLB_tr,
            ThrowRangeRT_tr, TableBtnRoot_tr, TableBtn_tr, pileCard_tr, pileCardInfo_tr, check_tr, Table_tr, Head1_tr,
            Time1_tr, bar1_tr, pop1_tr, emoji1_tr, DeclareRangeLB_tr, DeclareRangeRT_tr, MaskImge_tr, selfDeclare_tr,
            GinLock_tr, Clock_tr, InitCardPos_tr, CardPos_tr, GroupPos_tr, firstView_tr, Head0_tr, Time0_tr, bar0_tr,
            pop0_tr, emoji0_tr, Sort_tr, Group_tr, Invite_tr, pickCardPos_tr, BtnDown_tr, RecordBtn_tr, chatBtn_tr,
            chatPop_tr, emojiBtn_tr, TopEv_tr, Down_tr, switchSound_tr, switchVib_tr, BtnInBox_tr, boxRedPoint_tr,
            BtnFeedBack_tr, BtnExitLobby_tr, BtnSwitchTable_tr, popParent_tr, popLeft_tr, popRight_tr, TableInfoRoot_tr,
            TableInfo_tr, Item1_tr, Item2_tr, Item3_tr, Item4_tr, ChipNum_tr;
        Ref<Text> RemainCard_txt, Declare2_txt, declareTime_txt, Clock_txt, Point_txt, Coin_txt, chatPop_txt,
            NotifyBegin_txt, boxRedPoint_txt, WaitRival_txt;
        Ref<Image> headFront1_img, Time1_img, headFront0_img, Time0_img, throwBack_img;
    } mNodes;

    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void OnCreate() override;
    void OnRelease() override;

private:
    static const ViewNodes<Nodes> kNodes;
    const Gin3DPosModel m3DPoses_;
};

}  // namespace cr
