/*
 * Shows the rules of the chosen game and counts down; at zero it leaves just as if the player had
 * pressed leave. In most games the countdown starts at once, and ready takes the player to a
 * table. In Play_Gin it stands until a rival is there, ready sends one message, and the view stays
 * until eGin10GameBegin. Rivals are learned from messages and from WaitingTable, and both ways end
 * in RivalEnterCallBack or PlayerLeave, which keep the flags, the clock and the button in step.
 */
#include "lobby/round_detail_view.h"

#include "boot/platform_bridges.h"
#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/msg_id.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "lobby/click_log.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/game_rules.h"
#include "lobby/view_parts.h"

namespace cr {

using enum PlayMethodType;

namespace {

const ViewNodes<PlayerParts> kSelf("roundDetail_view",
                                   {{"ViewNode_tr/playerInfoNode/palyerName_txt", &PlayerParts::name},
                                    {"ViewNode_tr/playerInfoNode/mulCoin_txt", &PlayerParts::gold},
                                    {"ViewNode_tr/playerInfoNode/uimask/headImage_img", &PlayerParts::head},
                                    {"ViewNode_tr/playerInfoNode/lvNode/lv_txt", &PlayerParts::level}}),
    kRival("roundDetail_view", {{"ViewNode_tr/gin10InfoNode_tr/palyerName2_txt", &PlayerParts::name},
                                {"ViewNode_tr/gin10InfoNode_tr/mulCoin2_txt", &PlayerParts::gold},
                                {"ViewNode_tr/gin10InfoNode_tr/uimask/headImage2_img", &PlayerParts::head},
                                {"ViewNode_tr/gin10InfoNode_tr/lvNode/lv2_txt", &PlayerParts::level}});

// OnShow and OnHide both walk this list, so whatever is registered is also unregistered; a message
// that HandleMsg is to answer has to be in it.
constexpr eMsg kDetailBus[] = {eMsg::ePlayerLevelGame, eMsg::ePlayerInto, eMsg::eFreshPlayer, eMsg::eGin10GameBegin};

bool IsHost() {
    return GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateMaster;
}

GameRules GetRules() {
    auto text = [](const char* key) { return Localization::GetStr(key); };
    const PlayMethodType game = GameChoice::Get().GetGame();
    if (game == Play_TeenPatti)
        return {text("MES_GAME_19"),
                {{{text("MES_GAME_20"), Amount(GameChoice::Get().mCurPointScore)},
                  {text("MES_GAME_21"), std::to_string(singleValue::GetInt("MAX_TURN_TEEN"))},
                  {text("GAME_DET_14"), text(GameChoice::Get().mCurAllowJoker ? "GAME_DET_16" : "GAME_DET_15")}}}};
    if (game != Play_Gin) return GameRules::Of(game, GameChoice::Get().mCurPointScore, {});

    // The player sits at a table already, so the stake comes from the match and not from
    // GameChoice. Without a match a default detail is used. The detail's value becomes part of the
    // key: 3 would look up "value_3".
    const auto match = GinEntryUtil::mGinMatchInfo();
    const auto detail = match ? match->game_detail() : gin::common::GameDetail();
    const int stake =
        XLuaMgr::Instance()->detail.GetInt(static_cast<int>(Play_Gin), fmt::format("value_{}", detail.point2glod()));
    GameRules rules = GameRules::Of(game, stake, detail);
    if (GameChoice::Get().ePrivateGameState == ePrivateGameState::NoPrivate) rules.game = text("MES_GAME_09");
    return rules;
}

}  // namespace

// The patterns with braces fill the arrays, counting from 2: rules[0] is bar_blue2 and rules[2] is
// bar_blue4. The first bar is apart, as it holds the game's name. {0} puts the same number in
// twice, as in bar_blue3/title3_txt.
const ViewNodes<roundDetail_view::Nodes> roundDetail_view::kNodes(
    "roundDetail_view", {{"maskBg_tr", &Nodes::mask},
                         {"ViewNode_tr/btnLeave_tr", &Nodes::leave},
                         {"ViewNode_tr/btnReady_tr", &Nodes::ready},
                         {"ViewNode_tr/btnReady_tr/ready_txt", &Nodes::readyWord},
                         {"ViewNode_tr/timeNode/surplusTime_txt", &Nodes::seconds},
                         {"ViewNode_tr/gameInfoNode/bar_blue1/value1_txt", &Nodes::game},
                         {"ViewNode_tr/gameInfoNode/bar_blue{}", &Nodes::rules, 2},
                         {"ViewNode_tr/gameInfoNode/bar_blue{0}/title{0}_txt", &Nodes::labels, 2},
                         {"ViewNode_tr/gameInfoNode/bar_blue{0}/value{0}_txt", &Nodes::values, 2},
                         {"ViewNode_tr/otherPlayersNode_tr", &Nodes::others},
                         {"ViewNode_tr/gin10InfoNode_tr", &Nodes::rival},
                         {"ViewNode_tr/emptyPlayersNode_tr", &Nodes::nobody},
                         {"ViewNode_tr/emptyPlayersNode_tr/emptyRound_txt", &Nodes::waiting},
                         {"ViewNode_tr/emptyPlayersNode_tr/privateRound_txt", &Nodes::hostWaiting}});

// Made at the first call with all hooks empty, which is why the view tests a hook before it calls
// it.
WaitingTable& WaitingTable::Get() {
    static WaitingTable t;
    return t;
}

void roundDetail_view::OnCreate() {
    UIBase::OnCreate();
    mNodes = kNodes.Find(GetNode());
    ButtonWarp::Get(mNodes.ready.Get(), kClick)->SetClickFunc({this, &roundDetail_view::OnClickReady});
    // The button, the mask and the back key share one handler, so leaving is logged and the table
    // is quit whichever way is taken.
    for (const auto& leave : {mNodes.leave, mNodes.mask})
        ButtonWarp::Get(leave.Get(), kClick)->SetClickFunc({this, &roundDetail_view::OnClickLeave});
    BackKey::Set(GetNode(), {this, &roundDetail_view::OnClickLeave});
}

void roundDetail_view::OnShow(const Args&) {
    UIBase::OnShow({});
    for (eMsg id : kDetailBus) MsgMgr::Instance()->Regist(id, this);
    InitData();
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

void roundDetail_view::OnHide() {
    UIBase::OnHide();
    for (eMsg id : kDetailBus) MsgMgr::Instance()->UnRegist(id, this);
}

// ePlayerInto brings the rival along, while eFreshPlayer only makes the view look at the list
// again. The start of a game hides the view directly: going through OnClickLeave would log an exit
// and quit the table.
bool roundDetail_view::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eGin10GameBegin) HideSelf();
    if (id == eMsg::ePlayerLevelGame) PlayerLeave();
    if (id == eMsg::ePlayerInto)
        if (auto* rival = Read<eMsg::ePlayerInto>(extra)) RivalEnterCallBack(rival->player().info());
    if (id == eMsg::eFreshPlayer) FollowRivals();
    return false;
}

// --- The table

void roundDetail_view::InitData() {
    // Flags of the last showing must not carry over: time_over would block both the clock and the
    // buttons. isGin10Type stays false until InitGinRummy, and while it is false PlayerLeave and
    // FollowRivals do nothing.
    time_over = isGin10Type = isMatc = isAffirm = false;
    // For games without waiting; PlayerLeave makes it 10 in Play_Gin.
    SetTime(5);
    SetReady("SHARED_17", true);
    ShowNode(mNodes.others, true);
    ShowNode(mNodes.nobody, false);
    ShowNode(mNodes.rival, false);

    const GameRules rules = GetRules();
    ShowText(mNodes.game, rules.game);
    for (size_t i = 0; i < rules.rows.size(); ++i) {
        // A game with fewer rules leaves labels empty, and the whole bar goes, not just its text.
        ShowNode(mNodes.rules[i], !rules.rows[i].label.empty());
        ShowText(mNodes.labels[i], rules.rows[i].label);
        ShowText(mNodes.values[i], rules.rows[i].value);
    }
    kSelf.Find(GetNode()).Show(GameLobby::Instance()->GetPlayer());
    if (GameChoice::Get().GetGame() == Play_Gin) InitGinRummy();
}

void roundDetail_view::InitGinRummy() {
    // Has to come first, since PlayerLeave and FollowRivals return early without it. PlayerLeave
    // then sets up the empty seat, and FollowRivals replaces that if someone is seated already.
    isGin10Type = true;
    ShowNode(mNodes.others, false);
    ShowNode(mNodes.waiting, !IsHost());
    ShowNode(mNodes.hostWaiting, IsHost());
    SetAmin(Localization::GetStr(IsHost() ? "MES_GAME_17" : "MES_GAME_14"),
            IsHost() ? mNodes.hostWaiting : mNodes.waiting);
    PlayerLeave();
    FollowRivals();
}

// Writes the text with 0, 1, 2 and 3 dots, half a second each, and starts again after two seconds.
// The steps run long after this call has returned, so each keeps its own copy of the words.
void roundDetail_view::SetAmin(const std::string& text, const Ref<Node>& label) {
    Node* n = label.Get();
    if (!n) return;
    Sequence dots;
    for (int i = 0; i < 4; ++i) {
        dots.Call([n, words = text + std::string(i, '.')] { ShowText(n->Get<Text>(), words); });
        dots.Interval(.5f);
    }
    dots.SetLoops(-1);
    SingleAnimation::Get(n)->ShowAni(dots);
}

// Also starts a new full second, so each step of the countdown can go through here.
void roundDetail_view::SetTime(int seconds) {
    _targetTime = seconds;
    mul_time = 0;
    ShowText(mNodes.seconds, std::to_string(seconds));
}

void roundDetail_view::SetReady(const char* labelKey, bool on) {
    ShowText(mNodes.readyWord, Localization::GetStr(labelKey));
    ButtonWarp::Get(mNodes.ready.Get(), kClick)->SetBtnState(on ? ButtonWarp::eNormal : ButtonWarp::eDisable);
}

// --- The other one

void roundDetail_view::FollowRivals() {
    if (!isGin10Type || !WaitingTable::Get().GetRivals) return;
    const auto rivals = WaitingTable::Get().GetRivals();
    // Nothing has changed: nobody is there and isMatc is false, or somebody is and it is true.
    // Going on would set the waiting clock anew, or enable the ready button again after the player
    // has confirmed.
    if (rivals.empty() == !isMatc) return;
    rivals.empty() ? PlayerLeave() : RivalEnterCallBack(rivals[0]);
}

void roundDetail_view::RivalEnterCallBack(const gin::common::PlayerInfo& rival) {
    // Lets OnUpdate count, from the 10 that PlayerLeave has set.
    isMatc = true;
    SetReady("SHARED_17", true);
    ShowNode(mNodes.nobody, false);
    ShowNode(mNodes.rival, true);
    kRival.Find(GetNode()).Show(rival);
}

void roundDetail_view::PlayerLeave() {
    if (!isGin10Type) return;
    // The confirmation was meant for the rival who left; the next one needs a new one.
    isMatc = isAffirm = false;
    SetTime(10);
    // While nobody is there the button is the host's way to invite friends, so it is enabled for
    // the host alone.
    SetReady(IsHost() ? "MES_GAME_15" : "SHARED_17", IsHost());
    ShowNode(mNodes.nobody, true);
    ShowNode(mNodes.rival, false);
}

// --- Staying or leaving

void roundDetail_view::OnUpdate() {
    if (time_over || (isGin10Type && !isMatc)) return;
    mul_time += Engine::Get().GetDeltaTime();
    // SetTime drops what is beyond the second, so a step ends with the first frame that reaches
    // it: with frames of 0.4 seconds it lasts 1.2.
    if (mul_time < 1) return;
    SetTime(_targetTime - 1);
    if (_targetTime < 1) OnClickLeave();
}

void roundDetail_view::OnClickReady() {
    if (time_over) return;
    LogClick(GeneralDataPoint::DetailReady);
    const PlayMethodType game = GameChoice::Get().GetGame(), chosen = GameChoice::Get().mCurChooseGameType;
    // In Play_Gin the view stays open after ready, waiting for the game to begin. The other games
    // listed close it only if EnterGame succeeds, so after a failure the player still sees the
    // table and the clock runs on.
    if (game == Play_Gin)
        MarryGin10Confirm();
    else if (game == Play_TeenPatti || game == Play_13 || game == Play_Rummy500 || game == Play_Pool)
        if (GinEntryUtil::EnterGame(GinEntryUtil::kNewTable, false)) HideSelf();
    if (chosen == Play_Gin) FirebaseAnalytics::LogEvent("click10playnow");
    if (chosen == Play_13) FirebaseAnalytics::LogEvent("click13playnow");
}

void roundDetail_view::MarryGin10Confirm() {
    // Without a rival the host gets the list of friends and a guest only a line in the log.
    if (!isMatc || isAffirm) {
        if (!IsHost()) return LogInfo("无法准备，未匹配到人或者已经准备，再或者你不是私有房房主");
        LogInfo("打开好友");
        UIManager::Instance()->OpenView("privat_friends_view");
        return;
    }
    // Set before sending, so a further press ends in the branch above. The countdown goes on: if
    // the game has not begun by zero, the view leaves.
    isAffirm = true;
    SetReady("MES_GAME_16", false);
    gin::game::GinRummyRoleReady ready;
    ready.set_game_id(GinEntryUtil::mGinMatchInfo() ? GinEntryUtil::mGinMatchInfo()->gameid() : 0);
    ready.set_role_id(GameLobby::Instance()->GetPlayer().roleid());
    if (auto& send = WaitingTable::Get().SendNetMsg) send(eMsgId::CMD_C2S_GAME_GIN_ROLE_READY, ready);
}

void roundDetail_view::OnClickLeave() {
    // Tests and sets in one go. The view is still there during the closing animation, and a second
    // press must not log or quit again; OnClickReady stops at the same flag.
    if (std::exchange(time_over, true)) return;
    LogClick(GeneralDataPoint::DetailExit);
    if (GameChoice::Get().GetGame() == Play_Gin && WaitingTable::Get().Quit) WaitingTable::Get().Quit();
    // Hiding is left to the end of the animation, so OnHide and its unregistering come later than
    // this call.
    PopUIAnimation::Instance()->CloseAnimation(GetNode(), {this, &roundDetail_view::HideSelf});
}

void roundDetail_view::HideSelf() {
    UIManager::Instance()->HideView("roundDetail_view");
}

}  // namespace cr
