/*
 * Decides when to ask for a rating, and sends it. FeedBackModel listens for eLobbyCreate between
 * Init and ReleaseIns and puts feedback_view on the stack when its conditions hold. The view
 * collects stars and words, and its send button stays disabled until a star is chosen.
 */
#include "tutorial/help/feedback.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {

// The star paths are numbered from 1, the arrays from 0: stars[0] is star_back1_tr.
const ViewNodes<feedback_view::Nodes> feedback_view::kNodes("feedback_view",
                                                            {{"ViewNode_tr/btnClose_tr", &Nodes::close},
                                                             {"ViewNode_tr/award_txt", &Nodes::reward},
                                                             {"ViewNode_tr/InputField_tr", &Nodes::words},
                                                             {"ViewNode_tr/btnOk_tr", &Nodes::send},
                                                             {"ViewNode_tr/stars/star_back{}_tr", &Nodes::stars, 1},
                                                             {"ViewNode_tr/stars/star_back{0}_tr/star{0}_img",
                                                              &Nodes::litStars, 1}});

void FeedBackModel::Init() {
    MsgMgr::Instance()->Regist(eMsg::eLobbyCreate, this);
}

void FeedBackModel::ReleaseIns() {
    // Must come before the instance goes, or the message manager would keep a pointer to it.
    MsgMgr::Instance()->UnRegist(eMsg::eLobbyCreate, this);
    Singleton::ReleaseIns();  // the next log-in makes a new one
}

bool FeedBackModel::HandleMsg(int, eMsg, const Extra&) {
    const auto& player = GameLobby::Instance()->GetPlayer();
    // Widened first, so that the sum can't overflow. One win and no loss make 1, which is too few;
    // one of each makes 2 and is enough.
    const bool hasPlayed = int64_t{player.win()} + player.lost() > 1;
    if (!isFirstTimeCreate() && hasPlayed && !player.annexs().comment())
        StackUIManager::Instance()->AddUi("feedback_view");
    // Counted after the test, so the first lobby still sees 0 and doesn't ask.
    ++mTimes;
    return false;
}

void feedback_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.close});
    ShowText(mNodes.reward, Localization::Format("LOBBY_STATS_4", Amount(singleValue::GetInt("RATE_REWARD"))));
    auto* send = ButtonWarp::Get(mNodes.send.Get(), kClick);
    send->SetClickFunc([this] { OkBtnOnClick(); });
    send->mDisableStr("LOBBY_TIPS_1");
    send->SetBtnState(ButtonWarp::eDisable);
    for (int i = 0; i < std::ssize(mNodes.stars); ++i)
        ButtonWarp::Get(mNodes.stars[i].Get(), kClick)->SetClickFunc([this, i] { StarsOnClick(i + 1); });
}

void feedback_view::StarsOnClick(int star) {
    mStar = star;
    // Every star is set anew: after five, a tap on the third leaves indexes 0 to 2 lit and puts
    // out 3 and 4.
    for (int i = 0; i < std::ssize(mNodes.litStars); ++i) ShowNode(mNodes.litStars[i], i < star);
    ButtonWarp::Get(mNodes.send.Get(), kClick)->SetBtnState(ButtonWarp::eNormal);
}

void feedback_view::OkBtnOnClick() {
    // Keeps a second tap during the closing from sending the rating again.
    if (IsClosing()) return;
    gin::role::C2SStar rating;
    rating.set_star(mStar);
    rating.set_msg(mNodes.words->GetText());
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_STAR, rating);
    Close();
}

}  // namespace cr
