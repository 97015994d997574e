/*
 * Shows seven daily rewards and lets the player collect today's, either plainly or doubled after a
 * video. The truth is in the player's annexs: ReadDay copies the day and whether it is signed, and
 * the items and buttons are drawn from those copies. Both ways of collecting send the same request
 * and differ only in its video flag. When the answer comes and the record says the day is signed,
 * the page redraws, waits half a second and closes.
 */
#include "rewards/seven_day.h"

#include "boot/phone_services.h"
#include "contracts/common.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/image.h"
#include "lobby/click_log.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "rewards/claims.h"
#include "rewards/rewarded_video.h"

namespace cr {
namespace {

using enum eMsgId;

const std::string kPictures = "ui_atlas/sevensign/";
constexpr int kDays = 7;

// Days count from 1 here, as in selfIndex, and not from 0 as in the loop that makes the items.
int GetReward(int day) {
    return XLuaMgr::Instance()->sevendays_reward.GetInt(day, "reward");
}

// A reference into the player's own data, so each call sees the latest state, also in callbacks
// that run long after the page was opened.
gin::common::Annex& GetSignIns() {
    return *GameLobby::Instance()->GetPlayer().mutable_annexs();
}

}  // namespace

const ViewNodes<sevenDaySignItem::Nodes> sevenDaySignItem::kNodes("sevenSignItem", {{"itemBg_img", &Nodes::ground},
                                                                                    {"gainedBg", &Nodes::past},
                                                                                    {"light_img", &Nodes::light},
                                                                                    {"signed_img", &Nodes::taken},
                                                                                    {"frame_img", &Nodes::frame},
                                                                                    {"dayTxt", &Nodes::day},
                                                                                    {"rewards_txt", &Nodes::reward},
                                                                                    {"gold_img", &Nodes::coins}});

const ViewNodes<sevenDayDaily_view::Nodes> sevenDayDaily_view::kNodes(
    "sevenDayDaily_view",
    {{"mask_tr", &Nodes::mask},
     {"ViewNode_tr/constNode/btnClose_tr", &Nodes::close},
     {"ViewNode_tr/constNode/title_txt", &Nodes::title},
     {"ViewNode_tr/signPartNode/bar_darkbrown2/Viewport/Content_tr", &Nodes::days},
     {"ViewNode_tr/bonusDetailNode/bar_darkbrown2/normalNode_tr/btnCollect_tr", &Nodes::collect},
     {"ViewNode_tr/bonusDetailNode/bar_darkbrown2/normalNode_tr/btnCollect_tr/normalRewardNum_txt", &Nodes::reward},
     {"ViewNode_tr/bonusDetailNode/bar_darkbrown2/adsNode_tr", &Nodes::more},
     {"ViewNode_tr/bonusDetailNode/bar_darkbrown2/adsNode_tr/btnMore_tr", &Nodes::watch},
     {"ViewNode_tr/bonusDetailNode/bar_darkbrown2/adsNode_tr/btnMore_tr/adsRewardNum_txt", &Nodes::twice},
     {"ViewNode_tr/bonusDetailNode/bar_darkbrown2/loadingAdsNode_tr", &Nodes::loading},
     {"ViewNode_tr/bonusDetailNode/bar_darkbrown2/loadingAdsNode_tr/loadingAdLabel_txt", &Nodes::loadingWords}});

// --- A day

void sevenDaySignItem::InitData(Node* parent, int index, int shouldGain, bool signedToday) {
    GetNode()->SetName(fmt::format("Item_{}", index));
    GetNode()->SetParent(parent, false);
    mNodes = kNodes.Find(GetNode());
    // The index counts from 0 and the day from 1: the item at index 0 is day 1.
    selfIndex = index + 1;
    RefreshData(shouldGain, signedToday);
}

void sevenDaySignItem::RefreshData(int shouldGain, bool signedToday) {
    mCurShouldGainDayIndex = shouldGain;
    mCurDaySigned = signedToday;
    UpdateShow();
}

void sevenDaySignItem::SetFrameShow(bool on) {
    ShowNode(mNodes.frame, on);
}

void sevenDaySignItem::UpdateShow() {
    const int day = selfIndex, today = mCurShouldGainDayIndex;
    // The next day to collect. With today at 3 and unsigned it is 3, so days 1 and 2 are marked as
    // taken and 3 is lit. Once signed it is 4, so 1 to 3 are taken and 4 is lit. After day 7 is
    // signed it is 8, and no day is lit.
    const int next = mCurDaySigned ? today + 1 : today;
    // The ground follows today's number and not the signing: days up to today share one picture,
    // tomorrow has its own, and later days have a third.
    mNodes.ground->SetSprite(kPictures + (day <= today ? "sign_bg3" : day == today + 1 ? "sign_bg4" : "sign_bg2"));
    // Despite its name, this part also covers the days still to come; only the next day goes
    // without it.
    ShowNode(mNodes.past, day != next);
    ShowNode(mNodes.light, day == next);
    Node* light = mNodes.light.Get();
    // The light makes one turn in three seconds, without end. After a signing the lit day moves
    // on, so the item that loses the light must have its animation cleared.
    if (day == next)
        SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, -360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
    else
        SingleAnimation::Get(light)->ClearAni();
    ShowNode(mNodes.taken, day < next);
    ShowText(mNodes.day, Localization::Format("DAY_BON_03", day));
    ShowText(mNodes.reward, "+" + Amount(GetReward(day)));
    mNodes.coins->SetSprite(fmt::format("{}sign_gold{}", kPictures, day));
    // Must follow SetSprite, as the size is taken from the picture.
    mNodes.coins->SetNativeSize();
}

// --- The page

void sevenDayDaily_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    // These live from creation to release and not from show to hide, so both are undone in
    // OnRelease.
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_RET_SIGN_IN, this, &sevenDayDaily_view::ResponseGetRewards, false);
    ButtonWarp::Get(mNodes.collect.Get(), kClick)->SetClickFunc({this, &sevenDayDaily_view::OnClickReward});
    ButtonWarp::Get(mNodes.watch.Get(), kClick)->SetClickFunc({this, &sevenDayDaily_view::OnClickVideo});
    CloseBy({mNodes.mask, mNodes.close});
    MsgMgr::Instance()->Regist(eMsg::eAdLoadDown, this);
}

void sevenDayDaily_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    InitData();
}

void sevenDayDaily_view::OnRelease() {
    PopPage::OnRelease();
    sevenDaySignItemList.clear();
    // The dots repeat without end and write into this page's label, so they must stop with it.
    _loadingAdTween.Kill();
    mAnswers.reset();
    MsgMgr::Instance()->UnRegist(eMsg::eAdLoadDown, this);
}

bool sevenDayDaily_view::HandleMsg(int, eMsg, const Extra&) {
    // Once today is signed, a video that has loaded changes nothing here.
    if (!nowSigned) FreshAdmobItem();
    return false;
}

void sevenDayDaily_view::ReadDay() {
    // sendtype is true while today's reward is still to be had, so it is turned round here.
    nowSigned = !GetSignIns().sendtype();
    curShoudSignIndex = GetSignIns().sevenday();
}

void sevenDayDaily_view::InitData() {
    const std::string name = GameLobby::ShowpPlayerName(GameLobby::Instance()->GetPlayer().headinfo().name(), true);
    ShowText(mNodes.title, Localization::Format("DAY_BON_01", name));
    ReadDay();
    Node* row = mNodes.days.Get();
    for (int i = 0; i < kDays; ++i) {
        Node* day = Engine::Get().GetAssets().Make("prefab/ui/sevenSignItem", row);
        if (!day) return;
        auto* item = day->Add<sevenDaySignItem>();
        item->InitData(row, i, curShoudSignIndex, nowSigned);
        // Passes the day itself, from 1 to 7, because OnClickSignItem compares it with
        // curShoudSignIndex.
        EventListener::get(day)->onClick = [this, i] { OnClickSignItem(i + 1); };
        sevenDaySignItemList.emplace_back(item);
    }
    if (!nowSigned) FreshAdmobItem();
    ShowToday();
}

void sevenDayDaily_view::ShowToday() {
    // After signing, the frame goes to tomorrow as a preview with dead buttons. On day 7 there is
    // no tomorrow: min(8, 7) keeps the frame on 7.
    RefreshDataShow(nowSigned ? std::min(curShoudSignIndex + 1, kDays) : curShoudSignIndex, !nowSigned);
}

void sevenDayDaily_view::RefreshDataShow(int day, bool canCollect) {
    // A day that can't be collected always shows the video button, greyed, since whether a video
    // has loaded matters only for a real choice.
    ShowVideo(!canCollect || AdMobMgr::Instance()->isLoaded());
    for (auto& item : sevenDaySignItemList) item->SetFrameShow(item->selfIndex == day);
    ShowText(mNodes.reward, Amount(GetReward(day)));
    // The amount with a video is worked out here for display only; the request carries no amount,
    // just the flag.
    ShowText(mNodes.twice, Amount(2 * GetReward(day)));
    for (const auto& button : {mNodes.collect, mNodes.watch})
        ButtonWarp::Get(button.Get(), kClick)->SetBtnState(canCollect ? ButtonWarp::eNormal : ButtonWarp::eDisable);
}

void sevenDayDaily_view::ShowVideo(bool loaded) {
    ShowNode(mNodes.more, loaded);
    ShowNode(mNodes.loading, !loaded);
}

void sevenDayDaily_view::FreshAdmobItem() {
    const bool loaded = AdMobMgr::Instance()->isLoaded();
    ShowVideo(loaded);
    // The loading node has just been hidden, so the dots have no more use.
    if (loaded) return _loadingAdTween.Kill();
    // Without phone services no video can be awaited, so a fixed text takes the place of the dots.
    if (!PhoneServices::sAreHere) return ShowText(mNodes.loadingWords, Localization::GetStr("NOT_AVAILABLE"));
    // Several messages may come while loading; the running dots go on undisturbed instead of
    // starting over.
    if (_loadingAdTween.IsAlive()) return;
    // The count lives in the closure. The direct call shows no dot and leaves it at 1, and only
    // then is the closure given to the sequence, which goes on with one dot. Four steps of half a
    // second make a round of two seconds.
    auto show = [this, dots = 0]() mutable {
        constexpr const char* kDots[] = {"", " .", " ..", " ..."};
        ShowText(mNodes.loadingWords, Localization::GetStr("DAY_BON_13") + kDots[dots++ % 4]);
    };
    show();
    Sequence again;
    again.Interval(.5f).Call(show).SetLoops(-1).SetOwner(GetNode());
    _loadingAdTween = again;
}

void sevenDayDaily_view::OnClickSignItem(int day) {
    // Any day can be looked at, but only today's can be collected, and only once. With today at 3,
    // a tap on 5 shows what day 5 gives and disables both buttons.
    RefreshDataShow(day, day == curShoudSignIndex && !nowSigned);
}

void sevenDayDaily_view::OnClickReward() {
    gin::role::GetSignIn ask;
    ask.set_video(false);
    // Sent directly and not through Claims, unlike the claim after a video.
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_GET_SIGN_IN, ask);
}

void sevenDayDaily_view::OnClickVideo() {
    gin::role::WatchAdClick click;
    click.set_adtype(gin::role::WatchAdClick::SevenDayAd);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_WATCH_ADDS_CLICK, click);
    // The callback keeps no pointer to the page, which may be closed before it runs. Claims also
    // gets a check that reads the player's record anew: while sendtype is true the reward is still
    // open.
    AdMobMgr::Instance()->PlayAdmob([] {
        gin::role::GetSignIn ask;
        ask.set_video(true);
        Claims::Instance()->Ask(CMD_C2S_ROLE_GET_SIGN_IN, ask, [] { return GetSignIns().sendtype(); });
    });
}

/// The lobby has shown what was given. A refusal may mean that it had been, and that the answer was lost.
void sevenDayDaily_view::ResponseGetRewards(const gin::role::RetSignIn&) {
    Claims::Instance()->Settle(CMD_C2S_ROLE_GET_SIGN_IN);
    // The record decides, not the answer. If it still says unsigned, the page stays as it is and
    // the player can try again.
    if (!GetSignIns().sendtype()) RefreshData();
}

void sevenDayDaily_view::RefreshData() {
    // Comes first, since the items and ShowToday below use the values it reads.
    ReadDay();
    _loadingAdTween.Kill();
    for (auto& item : sevenDaySignItemList) item->RefreshData(curShoudSignIndex, nowSigned);
    ShowToday();
    // The short wait lets the player see the day marked as taken before the page goes.
    After(.5f, {this, &sevenDayDaily_view::Close}).SetOwner(GetNode());
}

void sevenDayDaily_view::Close() {
    // Counts only those who leave with a reward still waiting. IsClosing keeps a second call from
    // counting again, and the lobby must be known to exist before GetSignIns reaches for its
    // player.
    if (!IsClosing() && GameLobby::Exists() && GetSignIns().sendtype()) LogClick(GeneralDataPoint::CloseSDL_NoRewards);
    PopPage::Close();
}

}  // namespace cr
