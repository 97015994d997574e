/*
 * Shows the result of a tournament round: whether the player may go on to another table, why not
 * if so, and their rank. Opening the view sends a rank request, and the answer reaches OnRank
 * through the handler that OnShow registers and OnHide removes. ShowNext draws the buttons and
 * GoOn acts on a press. Both judge through CanGoOn, which joins the player's money from the
 * round's settles with the stage held by Contests. The stage is read afresh at every call, so a
 * press can be judged differently from what was drawn.
 */
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/msg_id.h"
#include "contracts/role_compete.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "lobby/contests.h"
#include "lobby/count_down.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "net/net_mgr.h"
#include "rummy/rummy13/results/jiesuan_view.h"
#include "rummy/rummy13/results/player_item.h"

namespace cr {
namespace {

// While going on is offered, main goes on and leave stands beside it. Otherwise leave is hidden,
// and main takes its place and its job.
struct PrixNodes {
    Node *rank, *leave, *main, *note;
    Text *rankWords, *mainWords, *noteWords;
    std::array<Image*, 2> bars;
};
const ViewNodes<PrixNodes> kPrixNodes("jiesuan_prix_view",
                                      {{"willBegin_tr", &PrixNodes::rank},
                                       {"willBegin_tr/willBeginLabel_txt", &PrixNodes::rankWords},
                                       {"willBegin_tr/willBegin{}_img", &PrixNodes::bars, {"Top", "Down"}},
                                       {"opPlan/nextGame_tr/opPlanBtn1_tr", &PrixNodes::leave},
                                       {"opPlan/nextGame_tr/opPlanBtn2_tr", &PrixNodes::main},
                                       {"opPlan/nextGame_tr/opPlanBtn2_tr/opPlanBtn2_txt", &PrixNodes::mainWords},
                                       {"opPlan/noGame_tr", &PrixNodes::note},
                                       {"opPlan/noGame_tr/noGame_txt", &PrixNodes::noteWords}});

constexpr int kPlaying = 2;  ///< the tournament's stage between sign-up and awards

/// Where the tournament stands. Nothing is known before the lobby's server has spoken.
struct Stage {
    // Differs from kPlaying, so an unknown tournament offers no other table and its note reads
    // PRIX_TIPS_9.
    int state = 0;
    int64_t remaining = 0;  ///< seconds

    static Stage Get() {
        if (!Contests::Get().PSinfo) return {};
        return {Contests::Get().PSinfo->state(), SecondsUntil(Contests::Get().PSinfo->endsec())};
    }
};

/// The button that now leaves stands where one leaves, and looks so.
void TakeWayOut(const PrixNodes& n) {
    Node *main = n.main, *leave = n.leave;
    if (!main || !leave) return;
    main->SetAnchors(leave->GetAnchorMin(), leave->GetAnchorMax());
    main->SetSize(leave->GetSize());
    main->SetPosition(leave->GetPosition());
    if (auto* ground = main->Get<Image>()) ground->SetSprite("ui_atlas/common/button_wood");
    if (n.mainWords) n.mainWords->SetColor(Color::Hex(0xfff6e2));
}

int GetMinimum() {
    return XLuaMgr::Instance()->detail.GetInt(static_cast<int>(PlayMethodType::Play_13PRIX), "min_judge_value_1");
}

}  // namespace

void jiesuan_prix_view::OpenView(const JieSuanData& data) {
    // If the view didn't open, nobody would handle the answer, so no rank is asked for.
    if (!UIManager::Instance()->OpenView("jiesuan_prix_view", {data})) return;
    gin::role::PrixRankC2S ask;
    ask.set_gametype(static_cast<int>(PlayMethodType::Play_13PRIX));
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_PRIX_RANK, ask);
}

void jiesuan_prix_view::CloseView() {
    UIManager::Instance()->CloseView("jiesuan_prix_view");
}

void jiesuan_prix_view::OnCreate() {
    RoundList::OnCreate();
    mIns = this;
}

void jiesuan_prix_view::OnShow(const Args& args) {
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_PRIX_RANK, {this, &jiesuan_prix_view::OnRank});
    RoundList::OnShow(args);
    if (Gin13Rummy::mIsInGame()) Gin13Rummy::Instance()->AsynCloseWeb();
}

void jiesuan_prix_view::OnHide() {
    RoundList::OnHide();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_PRIX_RANK, {this, &jiesuan_prix_view::OnRank});
}

PlayerItem* jiesuan_prix_view::MakeItem(Node* row) {
    return row->Add<PrixPlayerItem>();
}

// --- Another table, or back to the tournament's screen

bool jiesuan_prix_view::CanGoOn(int seconds) const {
    const auto& settles = GetPara().mOverData->settles();
    const auto own = std::ranges::find_if(settles, [](auto& s) { return RoleInfo::Instance()->mSelfId() == s.id(); });
    const Stage stage = Stage::Get();
    // The test against end() must come first, because own may be read only if the player has a
    // settle; a mere watcher can't go on. With a minimum of 5000, a total of 6000 in stage 2 with
    // 180 seconds left passes CanGoOn(180), while 179 seconds fail.
    return own != settles.end() && own->totalmoney() >= GetMinimum() && stage.state == kPlaying &&
           stage.remaining >= seconds;
}

void jiesuan_prix_view::ShowNext() {
    const PrixNodes n = kPrixNodes.Find(GetNode());
    const bool goesOn = CanGoOn(180);
    ShowNode(n.leave, goesOn);
    ShowNode(n.note, !goesOn);
    ShowText(n.mainWords, Localization::GetStr(goesOn ? "PRIX_BUTTON_5" : "TUT_TUT_UI_05"));
    // The press still reaches GoOn, which falls through to Leave when CanGoOn says no.
    if (!goesOn) TakeWayOut(n);
    const Stage stage = Stage::Get();
    // The first reason that fits wins. In stage 2, 359 seconds left give PRIX_TIPS_11 even if
    // money is short too, and 360 give PRIX_TIPS_5 with the minimum. The text is set even while
    // the note is hidden.
    ShowText(n.noteWords, stage.state != kPlaying ? Localization::GetStr("PRIX_TIPS_9")
                          : stage.remaining < 360 ? Localization::GetStr("PRIX_TIPS_11")
                                                  : Localization::Format("PRIX_TIPS_5", GetMinimum()));
}

void jiesuan_prix_view::BindButtons() {
    const PrixNodes n = kPrixNodes.Find(GetNode());
    Click(n.main, {this, &jiesuan_prix_view::GoOn});
    Click(n.leave, {this, &jiesuan_prix_view::Leave});
}

void jiesuan_prix_view::GoOn() {
    auto* rummy = Gin13Rummy::mIsInGame() ? Gin13Rummy::Instance() : nullptr;
    if (rummy && CanGoOn(181)) {
        rummy->DropNewGame();
        rummy->ClearGameData();
        // The view stays open, so a player whose request is refused can press again or leave.
        GinEntryUtil::enter13PRIX();
        return;
    }
    Leave();
    if (Stage::Get().state != kPlaying) TipsMessage::Open(Localization::GetStr("PRIX_TIPS_10"), 5);
}

void jiesuan_prix_view::Leave() {
    RoundList::Leave();
    // The way back to the lobby can end in a log-out, and then the tournament's screen must stay
    // shut.
    if (GameLobby::IsLoggedIn()) UIManager::Instance()->OpenView("dailyPrix_view1");
}

// --- The rank

void jiesuan_prix_view::OnRank(const S2CMsgData& data) {
    gin::role::PrixRankS2C answer;
    if (!data.Read(answer) || !answer.has_myrank()) return LogError("no rank in the tournament's answer");
    // A rank of -1 leaves the line as it stands, hidden or with an earlier rank.
    if (answer.myrank().rankno() == -1) return;
    const PrixNodes n = kPrixNodes.Find(GetNode());
    ShowText(n.rankWords, Localization::Format("TIPS_PRIX_1", answer.myrank().rankno()));
    // An earlier answer may still be filling the bars; its tween would write over the reset to 0.
    mBeginTween.Kill();
    ShowNode(n.rank, true);
    n.rankWords->GetNode()->SetActive(false);
    // The bars are copied into the lambda because the tween runs on after n is gone.
    auto fill = [bars = n.bars](float amount) {
        for (Image* bar : bars) bar->SetFill(amount);
    };
    fill(0);
    mBeginTween = Sequence()
                      .Interval(.5f)
                      .Append(ValueTo(0, 1, .3f, fill))
                      .Call([words = n.rankWords] { words->GetNode()->SetActive(true); })
                      .SetOwner(GetNode());
}

}  // namespace cr
