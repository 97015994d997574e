#include "tutorial/help/feedback.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/template.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/feedback_view",
                       {"mask_tr", "ViewNode_tr/btnClose_tr", "ViewNode_tr/award_txt", "ViewNode_tr/InputField_tr",
                        "ViewNode_tr/btnOk_tr", "ViewNode_tr/stars/star_back1_tr/star1_img",
                        "ViewNode_tr/stars/star_back5_tr/star5_img"});

constexpr int kStars = 5;

}  // namespace

void FeedBackModel::Init() {
    MsgMgr::Instance()->Regist(eMsg::eLobbyCreate, this);
}

void FeedBackModel::ReleaseIns() {
    MsgMgr::Instance()->UnRegist(eMsg::eLobbyCreate, this);
    Singleton::ReleaseIns();  // the next log-in makes a new one
}

bool FeedBackModel::HandleMsg(int, eMsg, const Extra&) {
    const auto& player = GameLobby::Instance()->GetPlayer();
    const bool hasPlayed = int64_t{player.win()} + player.lost() > 1;
    if (!isFirstTimeCreate() && hasPlayed && !player.annexs().comment() && !std::exchange(mHasAsked, true))
        GameLobby::Instance()->OnceHasPlayed("feedback", [] { StackUIManager::Instance()->AddUi("feedback_view"); });
    ++mTimes;
    return false;
}

void feedback_view::OnCreate() {
    PopPage::OnCreate();
    CloseBy({"ViewNode_tr/btnClose_tr"});
    Node* n = GetNode();
    ShowText(n, "ViewNode_tr/award_txt",
             Localization::Format("LOBBY_STATS_4", Amount(singleValue::GetInt("RATE_REWARD"))));
    auto* send = ButtonWarp::Get(n->Find("ViewNode_tr/btnOk_tr"), kClick);
    send->SetClickFunc([this] { OkBtnOnClick(); });
    send->mDisableStr("LOBBY_TIPS_1");
    send->SetBtnState(ButtonWarp::eDisable);
    for (int i = 1; i <= kStars; ++i)
        ButtonWarp::Get(n->Find(fmt::format("ViewNode_tr/stars/star_back{}_tr", i)), kClick)->SetClickFunc([this, i] {
            StarsOnClick(i);
        });
}

void feedback_view::StarsOnClick(int star) {
    mStar = star;
    for (int i = 1; i <= kStars; ++i)
        ShowPart(GetNode(), fmt::format("ViewNode_tr/stars/star_back{0}_tr/star{0}_img", i), i <= star);
    ButtonWarp::Get(GetNode()->Find("ViewNode_tr/btnOk_tr"), kClick)->SetBtnState(ButtonWarp::eNormal);
}

void feedback_view::OkBtnOnClick() {
    if (IsClosing()) return;
    gin::role::C2SStar rating;
    rating.set_star(mStar);
    rating.set_msg(GetNode()->Find<TextField>("ViewNode_tr/InputField_tr")->GetText());
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_STAR, rating);
    Close();
}

}  // namespace cr
