/*
 * Runs the popup of the daily tournament. The phase, its end and the player's reward come from the
 * lobby's shared Contests state, while sign-up details and ranking arrive as answers to this
 * view's own requests. SetPhase picks the tab for the phase, and ShowTime, called on every update,
 * works out the one button or the advice in its place. ShowTime does nothing while the remaining
 * second is unchanged, so code that alters what it depends on sets mShownTime to -1 first. Clicks
 * are ignored while mWaiting runs, which an answer, a lobby message or a timeout ends.
 */
#include "profile/daily_prix.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/server_error.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/message_box.h"
#include "core/pop_ui_animation.h"
#include "core/tabs.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/widgets.h"
#include "lobby/award.h"
#include "lobby/contests.h"
#include "lobby/count_down.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

// The fields from head on lie under the taken node, so they are filled only for a place that
// somebody holds.
struct PrixRow {
    Text* place;
    Node *taken, *free, *own;
    Image* head;
    Text *name, *level, *chips, *results;
};
const ViewNodes<PrixRow> kPrixRow("dailyPrix_view1", "ViewNode_tr/ranking_page_tr/rank_item_tr",
                                  {{"sort_num", &PrixRow::place},
                                   {"valid", &PrixRow::taken},
                                   {"invalid", &PrixRow::free},
                                   {"point_show", &PrixRow::own},
                                   {"valid/head", &PrixRow::head},
                                   {"valid/name_value", &PrixRow::name},
                                   {"valid/lv_value", &PrixRow::level},
                                   {"valid/icon_value", &PrixRow::chips},
                                   {"valid/result_value", &PrixRow::results}});

constexpr int kGameType = static_cast<int>(PlayMethodType::Play_13PRIX);
constexpr int kTipSeconds = 5;
// The list has kRows rows even when fewer players are ranked. kLastMinutes is in seconds: at 180
// or less the time turns red and the play button gives way to advice.
constexpr int kRows = 20, kLastMinutes = 180;
// Seconds for which a click blocks the next one if no answer comes.
constexpr float kPrixPatience = 5;
// Counting starts at 1, so a state of 0 matches no phase and shows neither button nor advice.
enum eState { eSigningUp = 1, ePlaying, eAwarding };

// Gives an empty record when the lobby has none, so callers need no null check. Otherwise the
// reference points into the lobby's own object: ask again instead of keeping it.
const gin::role::PrixState& State() {
    static const gin::role::PrixState kNone;
    const auto& state = Contests::Get().PSinfo;
    return state ? *state : kNone;
}
int64_t GetRemaining() {
    return SecondsUntil(State().endsec());
}
int GetValue(const char* key) {
    return XLuaMgr::Instance()->detsingle_valueail.GetInt(key, "value");
}
/// With fewer chips, nobody has a place.
int GetLeastChips() {
    return XLuaMgr::Instance()->detail.GetInt(kGameType, "min_judge_value_1");
}
std::string GetStart() {
    return Localization::Format("PRIX_TIPS_19", TranslateTimeStr(GetRemaining()));
}
// Losses are not sent but derived: 10 games with 4 wins show 4 / 6. The total is widened first, so
// the subtraction is done in 64 bits.
std::string GetResults(const gin::role::PrixRankRecord& r) {
    return fmt::format("<color=#2f8f57>{}</color> / <color=#c4202e>{}</color>", r.wintimes(),
                       int64_t{r.totaltimes()} - r.wintimes());
}
// M cannot be deduced, so each caller names the message type that belongs to its id.
template <class M>
void Send(eMsgId id) {
    M ask;
    ask.set_gametype(kGameType);
    GameLobby::Instance()->SendNetMsg(id, ask);
}

}  // namespace

// Tabs and pages are paired by position and indexed by ePage: awards, rules, ranking. The bands of
// the award page are numbered from 1, so places[0] belongs to band_1.
const ViewNodes<dailyPrix_view1::Nodes> dailyPrix_view1::kNodes(
    "dailyPrix_view1",
    {{"maskBg_tr", &Nodes::mask},
     {"ViewNode_tr/titleNode/btnClose_tr", &Nodes::close},
     {"ViewNode_tr/tabsNode/{}", &Nodes::tabs, {"tabInformation_tr", "tabPerformance_tr", "tabSeason_tr"}},
     {"ViewNode_tr/tabsNode/{}/choose", &Nodes::tabMarks, {"tabInformation_tr", "tabPerformance_tr", "tabSeason_tr"}},
     {"ViewNode_tr/{}", &Nodes::pages, {"award_page_tr", "help_page_tr", "ranking_page_tr"}},
     {"ViewNode_tr/award_page_tr/jackpot/jackpot_txt", &Nodes::jackpot},
     {"ViewNode_tr/award_page_tr/number/number_txt", &Nodes::players},
     {"ViewNode_tr/award_page_tr/award_c_tr/band_{}/ranking_text", &Nodes::places, 1},
     {"ViewNode_tr/award_page_tr/award_c_tr/band_{}/aw_value", &Nodes::awards, 1},
     {"ViewNode_tr/help_page_tr/help_tip4_txt", &Nodes::fee},
     {"ViewNode_tr/help_page_tr/help_tip6_txt", &Nodes::mostPlayers},
     {"ViewNode_tr/help_page_tr/help_tip8_txt", &Nodes::chips},
     {"ViewNode_tr/ranking_page_tr/ranking_v_tr", &Nodes::list},
     {"ViewNode_tr/ranking_page_tr/rank_item_tr", &Nodes::row},
     {"ViewNode_tr/ranking_page_tr/ranking_tip_txt", &Nodes::noRanking},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/myRanking_txt", &Nodes::ownPlace},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/head", &Nodes::ownHead},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/myname_txt", &Nodes::ownName},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/mylevel_txt", &Nodes::ownLevel},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/winOrLost_txt", &Nodes::ownResults},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/myChip_txt", &Nodes::ownChips},
     {"ViewNode_tr/btn_policy_tr", &Nodes::button},
     {"ViewNode_tr/btn_policy_tr/btn_policy_txt", &Nodes::buttonWords},
     {"ViewNode_tr/btn_policy_tr/btn_policy_num_txt", &Nodes::amount},
     {"ViewNode_tr/btn_policy_tr/gems_img", &Nodes::gems},
     {"ViewNode_tr/btn_policy_tr/coin_img", &Nodes::gold},
     {"ViewNode_tr/tips_txt", &Nodes::advice},
     {"ViewNode_tr/endTime_end_txt", &Nodes::until},
     {"ViewNode_tr/endTime_end_txt/endTime_txt", &Nodes::timeLeft}});

void dailyPrix_view1::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    Tabs::Set(GetNode(), Tabs::Join(mNodes.tabs, mNodes.tabMarks, mNodes.pages), {});
    CloseBy({mNodes.mask, mNodes.close});
    ButtonWarp::Get(mNodes.button.Get(), kClick)->SetClickFunc({this, &dailyPrix_view1::OnClickButton});
    // ShowRow dereferences mRankInfo, which is null until OnRank; the list gets its count only
    // there.
    mNodes.list->Setup(mNodes.row.Get(), [this](Node* row, int i) { ShowRow(row, i); });

    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_PRIX_SIGNUP_INFO, this, &dailyPrix_view1::OnInfo);
    mAnswers->On(CMD_S2C_ROLE_PRIX_RANK, this, &dailyPrix_view1::OnRank);
    // These two take the raw data instead of a parsed message, so they can end the wait for the
    // button even when the answer carries an error or cannot be read.
    mAnswers->Add(CMD_S2C_ROLE_PRIX_SIGNUP, {this, &dailyPrix_view1::OnSignedUp});
    mAnswers->Add(CMD_S2C_ROLE_PRIX_RET_REWARD, {this, &dailyPrix_view1::OnCollected});
    MsgMgr::Instance()->Regist(eMsg::eRefDailyPrixInfo, this);
}

// Makes this instance the open one before closing the former, then draws what the lobby already
// knows. Button and advice for signing up and playing appear only once OnInfo has brought the
// sign-up details.
void dailyPrix_view1::OnShow(const Args& args) {
    PopPage::OnShow(args);
    // Tables and their results open it too, whether it is there or not.
    if (auto* old = std::exchange(sOpen, this).Get()) UIManager::Instance()->CloseView("dailyPrix_view1", old);
    ShowRules();
    const auto& own = GameLobby::Instance()->GetPlayer();
    AvatorSetUtil::Instance()->SetImage(mNodes.ownHead.Get(), own.headinfo().icon(), own.headinfo().avator(), false);
    ShowAside(mNodes.ownName, PlayerName(own.headinfo().name(), 40));  // until there is a place
    ShowAside(mNodes.ownLevel, std::to_string(LevelFormula::TranslateExp2Lv(own.exp())));
    SetPhase();
    AskInfo();
    AskRank();
    Sequence().Interval(60).Call([this] { AskRank(); }).SetLoops(-1).SetOwner(GetNode());
}

void dailyPrix_view1::OnRelease() {
    PopPage::OnRelease();
    mAnswers.reset();
    // Undoes the Regist in OnCreate, which handed out a pointer to this view.
    MsgMgr::Instance()->UnRegist(eMsg::eRefDailyPrixInfo, this);
}

void dailyPrix_view1::AskInfo() {
    Send<gin::role::PrixSignUpInfoC2S>(CMD_C2S_ROLE_PRIX_SIGNUP_INFO);
}

void dailyPrix_view1::AskRank() {
    Send<gin::role::PrixRankC2S>(CMD_C2S_ROLE_PRIX_RANK);
}

// Reacts to a change in the lobby's tournament state: closes the view when no tournament is
// active, otherwise redraws it and asks for fresh details.
bool dailyPrix_view1::HandleMsg(int, eMsg, const Extra&) {
    if (!Contests::Get().tournamentActive) {
        Close();
        return false;
    }
    // The lobby wants to open it now, and it is here.
    auto* queue = StackUIManager::Instance();
    // An entry whose state_ is not set is taken out of the queue, so that the view is not opened a
    // second time.
    if (const auto* next = queue->GetUI("dailyPrix_view1"); next && !next->state_) queue->RemoveUi("dailyPrix_view1");
    // A wait begun in the former phase must not block the button of the new one.
    mWaiting.Kill();
    SetPhase();
    AskInfo();
    AskRank();
    return false;
}

// --- What can be done now

void dailyPrix_view1::SetPhase() {
    const int state = State().state();
    // In a state outside the three phases the chosen tab stays as it is.
    if (state == ePlaying) GetNode()->Get<Tabs>()->Choose(eRanking);
    if (state == eSigningUp || state == eAwarding) GetNode()->Get<Tabs>()->Choose(eAwards);
    // The flag comes from the chips in the last ranking, which say nothing about a new tournament.
    if (state == eSigningUp) mIsOut = false;
    ShowNode(mNodes.noRanking, state == eSigningUp);
    mNodes.list->GetNode()->SetActive(state != eSigningUp);
    // The phase can change while the remaining second stays the same, and ShowTime would then
    // return early.
    mShownTime = -1;
    ShowTime();
}

void dailyPrix_view1::ShowTime() {
    const int64_t left = GetRemaining();
    // Called on every update, but texts and nodes need redrawing at most once a second.
    if (left == mShownTime) return;
    mShownTime = left;
    const int state = State().state();
    mNodes.timeLeft->SetText(TranslateTimeStr(left));
    mNodes.timeLeft->SetColor(left > kLastMinutes ? Color::Hex(0x2f8f57) : Color::Hex(0xc4202e));
    ShowText(mNodes.until, Localization::GetStr(state == eSigningUp ? "PRIX_OTHER_6" : "PRIX_OTHER_3"));

    // Until the details have arrived, isSigned is false without being known. The branches below
    // therefore test isKnown too, or a signed-up player would briefly see the sign-up button.
    const bool isKnown = mSignUpInfo != nullptr, isSigned = isKnown && mSignUpInfo->issigned();
    if (state == eSigningUp && isKnown) {
        isSigned ? Advise("PRIX_TIPS_7") : ShowButton("PRIX_BUTTON_1", GetValue("REGISTRATION_FEE"));
    } else if (state == ePlaying && isKnown) {
        // The order of the tests decides which advice wins. A signed-up player with enough chips
        // gets the play button at 181 seconds left and PRIX_TIPS_11 at 180; one without enough
        // chips also gets PRIX_TIPS_11 then, not PRIX_BUTTON_7.
        if (!isSigned)
            Advise("PRIX_TIPS_8");
        else if (left <= kLastMinutes)
            Advise("PRIX_TIPS_11");
        else if (mIsOut)
            Advise("PRIX_BUTTON_7");
        else
            ShowButton("PRIX_BUTTON_2");
    } else if (state == eAwarding) {
        // OnCollected clears the reward, so 0 covers both no award and one already collected.
        const int award = State().reward().rewardnum();
        award ? ShowButton("PRIX_BUTTON_3", award) : Advise("PRIX_TIPS_10");
    } else {
        ShowNode(mNodes.button, false);
        mNodes.advice->GetNode()->SetActive(false);
    }
}

void dailyPrix_view1::OnUpdate() {
    ShowTime();
}

void dailyPrix_view1::ShowButton(const char* key, int number) {
    // Keys are compared as text, not as pointers. ComeUp is skipped for the first button and for
    // the redraw of each second, and runs only when another key takes over.
    if (mButtonKey && mButtonKey != std::string_view(key)) ComeUp(mNodes.button.Get());  // this one may cost gems
    // Only the pointer is kept, so the key must outlive the view, as the string literals passed
    // here do.
    mButtonKey = key;
    ShowNode(mNodes.button, true);
    mNodes.advice->GetNode()->SetActive(false);
    ShowText(mNodes.buttonWords, Localization::GetStr(key));
    ShowText(mNodes.amount, number ? Amount(number) : "");
    // The number is a fee in gems while signing up and an award in gold afterwards; with 0 both
    // icons stay hidden.
    ShowNode(mNodes.gems, number && State().state() == eSigningUp);
    ShowNode(mNodes.gold, number && State().state() == eAwarding);
}

void dailyPrix_view1::Advise(const char* key) {
    ShowNode(mNodes.button, false);
    mNodes.advice->GetNode()->SetActive(true);
    ShowText(mNodes.advice, Localization::GetStr(key));
}

// Reads the phase afresh at the click, so the action follows the lobby's state and not the label
// last drawn.
void dailyPrix_view1::OnClickButton() {
    if (mWaiting.IsAlive()) return;
    switch (State().state()) {
        case eSigningUp:
            return SignUp();
        case ePlaying:
            GinEntryUtil::enter13PRIX();
            return;
        case eAwarding:
            // The timer's action is empty: only its being alive matters, as the check at the top
            // shows.
            mWaiting = After(kPrixPatience, [] {});
            return Send<gin::role::PrixGetRewardC2S>(CMD_C2S_ROLE_PRIX_GET_REWARD);
    }
}

void dailyPrix_view1::SignUp() {
    // Spares a request that the known balance already rules out. The server decides on its own
    // count, so OnSignedUp handles eTooPoor as well.
    if (GameLobby::Instance()->GetPlayer().gem() < GetValue("REGISTRATION_FEE"))
        return TipsMessage::Open(Localization::GetStr("PRIX_TIPS_6"), kTipSeconds);
    mWaiting = After(kPrixPatience, [] {});
    Send<gin::role::PrixSignUpC2S>(CMD_C2S_ROLE_PRIX_SIGNUP);
}

void dailyPrix_view1::OnSignedUp(const S2CMsgData& data) {
    // Done before any return, so the button works again whatever the answer says.
    mWaiting.Kill();
    gin::role::PrixSignUpS2C answer;
    if (data.errorCode || !data.Read(answer)) return;
    if (answer.result() == ServerError::eTooPoor)
        return TipsMessage::Open(Localization::GetStr("TIPS_LACK_GEM_2"), kTipSeconds);
    // A result of 0 means success; other codes end here with an error message.
    if (answer.result()) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), answer.result());
    TellStart();
    // The new details carry issigned, which turns the sign-up button into advice.
    AskInfo();
}

/// The box counts down for as long as it is read, and goes when the tables open.
void dailyPrix_view1::TellStart() {
    auto* box = dynamic_cast<comPopWindow_view*>(UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("PRIX_TIPS_18"), GetStart(), [] {}, Localization::GetStr("SHARED_18")));
    // The cast gives null if no box was opened or it is of another type; there is nothing to count
    // down then.
    if (!box) return;
    const Action count = [box] { State().state() == eSigningUp ? box->ShowContent(GetStart()) : box->Dismiss(); };
    // The action holds a plain pointer to the box, so the loop belongs to the box's node and not
    // to this view, which may close earlier.
    Sequence().Interval(1).Call(count).SetLoops(-1).SetOwner(box->GetNode());
}

void dailyPrix_view1::OnCollected(const S2CMsgData& data) {
    mWaiting.Kill();
    gin::role::PrixGetRewardS2C answer;
    if (data.errorCode || !data.Read(answer) || !answer.gold()) return;
    // Cleared before SetPhase, because ShowTime reads the reward from the lobby's state and would
    // otherwise offer the collected award again.
    if (const auto& state = Contests::Get().PSinfo) state->clear_reward();
    SetPhase();
    ShowAward(false, answer.gold());
}

// --- Pages

void dailyPrix_view1::ShowRules() {
    ShowText(mNodes.fee, Localization::Format("PRIX_RULE_4", Amount(GetValue("REGISTRATION_FEE"))));
    ShowText(mNodes.mostPlayers, Localization::Format("PRIX_RULE_6", Amount(GetValue("LIMIT_OF_NJMBER"))));
    ShowText(mNodes.chips,
             Localization::Format("PRIX_RULE_8", Amount(GetValue("INITIAL_CHIPS")), Amount(GetLeastChips())));
}

void dailyPrix_view1::OnInfo(const gin::role::PrixSignUpInfoS2C& answer) {
    mSignUpInfo = std::make_shared<gin::role::PrixSignUpInfoS2C>(answer);
    mShownTime = -1;
    ShowTime();
    ShowText(mNodes.jackpot, Amount(answer.poolgold()));
    ShowText(mNodes.players, Amount(answer.signupnum()));
    const auto& table = XLuaMgr::Instance()->prix;
    for (int i = 0; i < std::ssize(mNodes.places); ++i) {
        // Each table row holds only the last place of its band, so a band starts after the row
        // before it. With ranks 3 and 10 in a row, the second band reads 4-10; with 1 and 2 it is
        // just 2.
        const int before = i ? table.GetInt(i, "rank") : 0, last = table.GetInt(i + 1, "rank");
        ShowText(mNodes.places[i],
                 i && last - before > 1 ? fmt::format("{}-{}", before + 1, last) : std::to_string(last));
        // The share is in ten-thousandths of the pool: 2,500 of a pool of 50,000 gives 12,500. The
        // product is taken in 64 bits, and the division drops fractions.
        ShowText(mNodes.awards[i], Amount(int64_t{answer.poolgold()} * table.GetInt(i + 1, "reward_1") / 10'000));
    }
}

void dailyPrix_view1::OnRank(const gin::role::PrixRankS2C& answer) {
    // Stored before SetCount and Refresh, since ShowRow reads from it.
    mRankInfo = std::make_shared<gin::role::PrixRankS2C>(answer);
    mNodes.list->SetCount(kRows);
    mNodes.list->Refresh();
    // Without a record of their own, the player keeps the name and level set by OnShow.
    if (!answer.myrank().role().empty()) ShowOwn(answer.myrank());
    // ShowOwn may have changed mIsOut, which decides between the play button and advice.
    mShownTime = -1;
    ShowTime();
}

void dailyPrix_view1::ShowOwn(const gin::role::PrixRankRecord& own) {
    // A rankno of -1 stands for no place.
    ShowText(mNodes.ownPlace, own.rankno() == -1 ? "--" : std::to_string(own.rankno()));
    ShowAside(mNodes.ownName, PlayerName(own.name(), 40));
    ShowAside(mNodes.ownLevel, std::to_string(own.lv()));
    ShowAside(mNodes.ownResults, GetResults(own));
    ShowText(mNodes.ownChips, Amount(own.scores()));
    // Having exactly the least number of chips still counts as being in.
    mIsOut = own.scores() < GetLeastChips();
    mNodes.ownChips->SetColor(Color::Hex(mIsOut ? 0xc4202e : 0x43260f));
}

void dailyPrix_view1::ShowRow(Node* node, int index) {
    const PrixRow row = kPrixRow.Find(node);
    const bool isTaken = index < mRankInfo->toprank_size();
    ShowText(row.place, std::to_string(index + 1));
    ShowNode(row.taken, isTaken);
    ShowNode(row.free, !isTaken);
    // Rows are reused for other places, so the mark is cleared before the early return for a free
    // one.
    ShowNode(row.own, false);
    if (!isTaken) return;
    const auto& r = mRankInfo->toprank(index);
    const bool isOwn = RoleInfo::Instance()->isSelfId(r.role());
    const auto& own = GameLobby::Instance()->GetPlayer().headinfo();
    ShowNode(row.own, isOwn);
    // The player's own row takes its picture from the local profile instead of the ranking record.
    AvatorSetUtil::Instance()->SetImage(row.head, isOwn ? own.icon() : r.icon(), isOwn ? own.avator() : r.avator(),
                                        false);
    ShowAside(row.name, PlayerName(r.name(), 40));
    ShowAside(row.level, std::to_string(r.lv()));
    ShowText(row.chips, Amount(r.scores()));
    ShowAside(row.results, GetResults(r));
}

}  // namespace cr
