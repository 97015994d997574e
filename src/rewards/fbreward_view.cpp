/*
 * Runs a pop-up that sends the player to a web address and claims a gold reward for it. OnCreate
 * finds the nodes, wires the buttons and subscribes to the server's answer, and OnShow fills in
 * the amount and starts the light. A click on the send button opens the address and at once asks
 * the server for the reward, without waiting for the player to return. RewardsResponse then
 * decides whether an award appears and whether the page closes.
 */
#include "rewards/fbreward_view.h"

#include "contracts/common.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "lobby/award.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

}  // namespace

const ViewNodes<fbreward_view::Nodes> fbreward_view::kNodes("fbreward_view",
                                                            {{"mask_tr", &Nodes::mask},
                                                             {"ViewNode_tr/btnClose_tr", &Nodes::close},
                                                             {"ViewNode_tr/yellowlight_tr", &Nodes::light},
                                                             {"ViewNode_tr/btn_send_tr", &Nodes::send},
                                                             {"ViewNode_tr/content_txt", &Nodes::words}});

void fbreward_view::OnCreate() {
    PopPage::OnCreate();
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_ADD_GROUP_REWARD, this, &fbreward_view::RewardsResponse);
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
    ButtonWarp::Get(mNodes.send.Get(), kClick)->SetClickFunc({this, &fbreward_view::OnClickSend});
}

void fbreward_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    ShowText(mNodes.words,
             Localization::Format("LINK_FACEBOOK_REWARD", Amount(singleValue::GetInt("LINK_FACEBOOK_REWARD"))));
    Node* light = mNodes.light.Get();
    // Linear easing keeps the speed constant, so the join between one three-second turn and the
    // next does not show.
    SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, 360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
}

void fbreward_view::OnRelease() {
    PopPage::OnRelease();
    mAnswers.reset();
}

void fbreward_view::OnClickSend() {
    const std::string address = Localization::GetStr("LINK_FACEBOOK_GROUP");
    // Text that is not a web link stops here: nothing is opened, and no reward is asked for
    // either.
    if (!address.starts_with("https://") && !address.starts_with("http://"))
        return LogError("the group's address is none: {}", address);
    Platform::Get().device->OpenAddress(address);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_ADD_GROUP_REWARD, gin::common::EmptyMessage());
}

void fbreward_view::RewardsResponse(const gin::role::AddGroupReward& answer) {
    // A rewardnum of -1 means nothing was given; the page then closes only if bit 16 of the
    // player's flags is set. With flags 4 it stays open, with 20 (16 + 4) it closes without an
    // award, and a rewardnum of 2500 shows the award and closes it whatever the flags.
    constexpr int kTaken = 16;
    const bool isGiven = answer.rewardnum() != -1;
    if (isGiven) ShowAward(false, answer.rewardnum());
    if (isGiven || GameLobby::Instance()->GetPlayer().annexs().reward() & kTaken) Close();
}

}  // namespace cr
