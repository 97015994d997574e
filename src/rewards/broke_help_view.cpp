/*
 * Offers help gold through one of two buttons, plain or after a video, and sees the request
 * through to its answer. Both ways end in AskForHelp, which leaves the repeating to Claims, while
 * the page itself only holds back further presses. The answer settles the claim and then either
 * closes the page or frees the button again. The listener for it lives from OnShow to OnRelease.
 */
#include "rewards/broke_help_view.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "lobby/click_log.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/claims.h"
#include "rewards/rewarded_video.h"

namespace cr {
namespace {

using enum eMsgId;

int GetTaken() {
    return GameLobby::Instance()->GetPlayer().annexs().backroptnum();
}

void AskForHelp(bool watched) {
    gin::role::AskBankrupt ask;
    ask.set_isad(watched);
    // Still owed while the count stands where it was at the press and help is still due. Asked
    // with 1 taken, it is no longer repeated once the player's data says 2.
    Claims::Instance()->Ask(CMD_C2S_ROLE_BANKRUPT_PROTECTION, ask,
                            [taken = GetTaken()] { return GetTaken() == taken && Rewards::Get().BrokeHelp(); });
}

}  // namespace

const ViewNodes<broke_help_view::Nodes> broke_help_view::kNodes(
    "broke_help_view", {{"ViewNode_tr/btnClose_tr", &Nodes::close},
                        {"ViewNode_tr/yellowlight_tr", &Nodes::light},
                        {"ViewNode_tr/btnMenu/btnNor_tr", &Nodes::take},
                        {"ViewNode_tr/btnMenu/btnAd_tr", &Nodes::watch},
                        {"ViewNode_tr/content_txt", &Nodes::words},
                        {"ViewNode_tr/btnMenu/{}", &Nodes::amounts, {"btnNor_tr/btnNor_txt", "btnAd_tr/btnAd_txt"}}});

void broke_help_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.close});
    ButtonWarp::Get(mNodes.take.Get(), kClick)->SetClickFunc([this] { OnClickNormal(false); });
    ButtonWarp::Get(mNodes.watch.Get(), kClick)->SetClickFunc({this, &broke_help_view::OnClickAd});
}

void broke_help_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_BANKRUPT_PROTECTION, this, &broke_help_view::BrokeHelpBack, false);
    InitData();
    Node* light = mNodes.light.Get();
    SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, 360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
}

void broke_help_view::OnRelease() {
    mAnswers.reset();
    // A timer left running would call BeReady on a page that has been released.
    mPatience.Kill();
    PopPage::OnRelease();
}

void broke_help_view::InitData() {
    const std::string amount = Amount(singleValue::GetInt("BROKE_REWARD"));
    const int most = singleValue::GetInt("BROKE_TIME");
    ShowText(mNodes.words, Localization::Format("ANKRUPTCY_SUBSIDY_1", amount));
    // The clamp keeps the number between 0 and most: with 3 allowed and 5 taken it shows 0 left,
    // not -2. most must not be negative, or std::clamp is undefined.
    const int left = most - std::clamp(GetTaken(), 0, most);
    for (auto& text : mNodes.amounts) ShowText(text, fmt::format("{}({}/{})", amount, left, most));
    FreshAdmobItem();
}

/// Once: a button that changes under the finger does the wrong thing.
void broke_help_view::FreshAdmobItem() {
    const bool hasVideo = AdMobMgr::Instance()->isLoaded();
    ShowNode(mNodes.watch, hasVideo);
    ShowNode(mNodes.take, !hasVideo);
}

void broke_help_view::OnClickNormal(bool watched) {
    // Only the first press passes; the gate opens again with the answer or after kPatience.
    if (!std::exchange(_canAsk, false)) return;
    AskForHelp(watched);
    constexpr float kPatience = 10;
    mPatience = After(kPatience, {this, &broke_help_view::BeReady});
}

void broke_help_view::OnClickAd() {
    gin::role::WatchAdClick click;
    click.set_adtype(gin::role::WatchAdClick::BankruptAd);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_WATCH_ADDS_CLICK, click);
    AdMobMgr::Instance()->PlayAdmob([self = Ref(this)] {
        LogClick(GeneralDataPoint::WatchAds);
        self ? self->OnClickNormal(true) : AskForHelp(true);  // a lost link has closed the page meanwhile
    });
}

void broke_help_view::BeReady() {
    // An old timer must not open the gate for a newer request: answered at 2 s and pressed again
    // at 3, it would do so only 7 s into that one.
    mPatience.Kill();
    _canAsk = true;
}

void broke_help_view::BrokeHelpBack(const gin::role::Retbankrupt& answer) {
    // Whatever the answer says, it ends the repeats.
    Claims::Instance()->Settle(CMD_C2S_ROLE_BANKRUPT_PROTECTION);
    // The lobby shows what was given. A refusal may mean that it had been, and that the answer was lost.
    if (answer.success() || !Rewards::Get().BrokeHelp()) Close();
    BeReady();
}

}  // namespace cr
