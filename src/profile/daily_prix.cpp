#include "profile/daily_prix.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/server_error.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/template.h"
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

const ViewPaths kPaths("prefab/ui/dailyPrix_view1", {"maskBg_tr",
                                                     "ViewNode_tr/titleNode/btnClose_tr",
                                                     "ViewNode_tr/tabsNode/tabInformation_tr/choose",
                                                     "ViewNode_tr/tabsNode/tabPerformance_tr/choose",
                                                     "ViewNode_tr/tabsNode/tabSeason_tr/choose",
                                                     "ViewNode_tr/award_page_tr/jackpot/jackpot_txt",
                                                     "ViewNode_tr/award_page_tr/number/number_txt",
                                                     "ViewNode_tr/award_page_tr/award_c_tr",
                                                     "ViewNode_tr/help_page_tr/help_tip4_txt",
                                                     "ViewNode_tr/help_page_tr/help_tip6_txt",
                                                     "ViewNode_tr/help_page_tr/help_tip8_txt",
                                                     "ViewNode_tr/ranking_page_tr/rankingInfo/myRanking_txt",
                                                     "ViewNode_tr/ranking_page_tr/rankingInfo/myChip_txt",
                                                     "ViewNode_tr/ranking_page_tr/rankingInfo/winOrLost_txt",
                                                     "ViewNode_tr/ranking_page_tr/rankingInfo/mylevel_txt",
                                                     "ViewNode_tr/ranking_page_tr/rankingInfo/myname_txt",
                                                     "ViewNode_tr/ranking_page_tr/ranking_v_tr/Viewport/c_rank_tr",
                                                     "ViewNode_tr/ranking_page_tr/rank_item_tr/sort_num",
                                                     "ViewNode_tr/ranking_page_tr/rank_item_tr/point_show",
                                                     "ViewNode_tr/ranking_page_tr/rank_item_tr/invalid",
                                                     "ViewNode_tr/ranking_page_tr/rank_item_tr/valid/head",
                                                     "ViewNode_tr/ranking_page_tr/rank_item_tr/valid/name_value",
                                                     "ViewNode_tr/ranking_page_tr/rank_item_tr/valid/lv_value",
                                                     "ViewNode_tr/ranking_page_tr/rank_item_tr/valid/icon_value",
                                                     "ViewNode_tr/ranking_page_tr/rank_item_tr/valid/result_value",
                                                     "ViewNode_tr/btn_policy_tr/btn_policy_num_txt",
                                                     "ViewNode_tr/btn_policy_tr/btn_policy_txt",
                                                     "ViewNode_tr/btn_policy_tr/gems_img",
                                                     "ViewNode_tr/btn_policy_tr/coin_img",
                                                     "ViewNode_tr/tips_txt",
                                                     "ViewNode_tr/endTime_end_txt/endTime_txt"});

constexpr int kGameType = static_cast<int>(PlayMethodType::Play_13PRIX);
constexpr int kTipSeconds = 5;
constexpr int kRows = 20, kLastMinutes = 180;
constexpr float kPatience = 5;
enum eState { eSigningUp = 1, ePlaying, eAwarding };

struct PrixTab {
    const char *button, *page;
};
constexpr PrixTab kTabs[] = {
    {"tabInformation_tr", "award_page_tr"}, {"tabPerformance_tr", "help_page_tr"}, {"tabSeason_tr", "ranking_page_tr"}};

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
std::string GetResults(const gin::role::PrixRankRecord& r) {
    return fmt::format("<color=#2f8f57>{}</color> / <color=#c4202e>{}</color>", r.wintimes(),
                       int64_t{r.totaltimes()} - r.wintimes());
}
template <class M>
void Send(eMsgId id) {
    M ask;
    ask.set_gametype(kGameType);
    GameLobby::Instance()->SendNetMsg(id, ask);
}

}  // namespace

void dailyPrix_view1::OnCreate() {
    PopPage::OnCreate();
    Node* n = GetNode();
    for (int i = 0; i < std::ssize(kTabs); ++i)
        ButtonWarp::Get(n->Find(std::string("ViewNode_tr/tabsNode/") + kTabs[i].button), kClick)
            ->SetClickFunc([this, i] { Choose(static_cast<ePage>(i)); });
    CloseBy({"maskBg_tr", "ViewNode_tr/titleNode/btnClose_tr"});
    ButtonWarp::Get(n->Find("ViewNode_tr/btn_policy_tr"), kClick)
        ->SetClickFunc({this, &dailyPrix_view1::OnClickButton});
    n->Find<RecyclingList>("ViewNode_tr/ranking_page_tr/ranking_v_tr")
        ->Setup(n->Find("ViewNode_tr/ranking_page_tr/rank_item_tr"), [this](Node* row, int i) { ShowRow(row, i); });

    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_PRIX_SIGNUP_INFO, this, &dailyPrix_view1::OnInfo);
    mAnswers->On(CMD_S2C_ROLE_PRIX_RANK, this, &dailyPrix_view1::OnRank);
    mAnswers->Add(CMD_S2C_ROLE_PRIX_SIGNUP, {this, &dailyPrix_view1::OnSignedUp});
    mAnswers->Add(CMD_S2C_ROLE_PRIX_RET_REWARD, {this, &dailyPrix_view1::OnCollected});
    MsgMgr::Instance()->Regist(eMsg::eRefDailyPrixInfo, this);
}

void dailyPrix_view1::OnShow(const Args& args) {
    PopPage::OnShow(args);
    // Tables and their results open it too, whether it is there or not.
    if (auto* old = std::exchange(sOpen, this).Get()) UIManager::Instance()->CloseView("dailyPrix_view1", old);
    ShowRules();
    const auto& own = GameLobby::Instance()->GetPlayer();
    Node* line = GetNode()->Find("ViewNode_tr/ranking_page_tr/rankingInfo");  // until there is a place
    ShowAside(line, "myname_txt", PlayerName(own.headinfo().name(), 40));
    ShowAside(line, "mylevel_txt", std::to_string(LevelFormula::TranslateExp2Lv(own.exp())));
    SetPhase();
    AskInfo();
    AskRank();
    Sequence().Interval(60).Call([this] { AskRank(); }).SetLoops(-1).SetOwner(GetNode());
}

void dailyPrix_view1::OnRelease() {
    PopPage::OnRelease();
    mAnswers.reset();
    MsgMgr::Instance()->UnRegist(eMsg::eRefDailyPrixInfo, this);
}

void dailyPrix_view1::AskInfo() {
    Send<gin::role::PrixSignUpInfoC2S>(CMD_C2S_ROLE_PRIX_SIGNUP_INFO);
}

void dailyPrix_view1::AskRank() {
    Send<gin::role::PrixRankC2S>(CMD_C2S_ROLE_PRIX_RANK);
}

bool dailyPrix_view1::HandleMsg(int, eMsg, const Extra&) {
    if (!Contests::Get().tournamentActive) {
        Close();
        return false;
    }
    // The lobby wants to open it now, and it is here.
    auto* queue = StackUIManager::Instance();
    if (const auto* next = queue->GetUI("dailyPrix_view1"); next && !next->state_) queue->RemoveUi("dailyPrix_view1");
    mWaiting.Kill();
    SetPhase();
    AskInfo();
    AskRank();
    return false;
}

// --- What can be done now

void dailyPrix_view1::SetPhase() {
    switch (State().state()) {
        case eSigningUp:
            Choose(eAwards);
            break;
        case ePlaying:
            Choose(eRanking);
            break;
        case eAwarding:
            Choose(State().reward().rewardnum() ? eAwards : eRanking);
            break;
    }
    mShownTime = -1;
    ShowTime();
}

void dailyPrix_view1::ShowTime() {
    const int64_t left = GetRemaining();
    if (left == mShownTime) return;
    mShownTime = left;
    const int state = State().state();
    auto* time = GetNode()->Find<Text>("ViewNode_tr/endTime_end_txt/endTime_txt");
    time->SetText(TranslateTimeStr(left));
    time->SetColor(left > kLastMinutes ? Color::Hex(0x2f8f57) : Color::Hex(0xc4202e));
    ShowText(GetNode(), "ViewNode_tr/endTime_end_txt",
             Localization::GetStr(state == eSigningUp ? "PRIX_OTHER_6" : "PRIX_OTHER_3"));

    const bool isKnown = mSignUpInfo != nullptr, isSigned = isKnown && mSignUpInfo->issigned();
    if (state == eSigningUp && isKnown) {
        isSigned ? Advise("PRIX_TIPS_7") : ShowButton("PRIX_BUTTON_1", GetValue("REGISTRATION_FEE"));
    } else if (state == ePlaying && isKnown) {
        const bool isOut = mRankInfo && mRankInfo->has_myrank() && mRankInfo->myrank().scores() < GetLeastChips();
        if (!isSigned)
            Advise("PRIX_TIPS_8");
        else if (left <= kLastMinutes)
            Advise("PRIX_TIPS_11");
        else if (isOut)
            Advise("PRIX_BUTTON_7");
        else
            ShowButton("PRIX_BUTTON_2");
    } else if (state == eAwarding) {
        const int award = State().reward().rewardnum();
        award ? ShowButton("PRIX_BUTTON_3", award) : Advise("PRIX_TIPS_10");
    } else {
        ShowPart(GetNode(), "ViewNode_tr/btn_policy_tr", false);
        ShowPart(GetNode(), "ViewNode_tr/tips_txt", false);
    }
}

void dailyPrix_view1::OnUpdate() {
    ShowTime();
}

void dailyPrix_view1::ShowButton(const char* key, int number) {
    Node* button = GetNode()->Find("ViewNode_tr/btn_policy_tr");
    button->SetActive(true);
    ShowPart(GetNode(), "ViewNode_tr/tips_txt", false);
    ShowText(button, "btn_policy_txt", Localization::GetStr(key));
    ShowText(button, "btn_policy_num_txt", number ? Amount(number) : "");
    ShowPart(button, "gems_img", number && State().state() == eSigningUp);
    ShowPart(button, "coin_img", number && State().state() == eAwarding);
}

void dailyPrix_view1::Advise(const char* key) {
    ShowPart(GetNode(), "ViewNode_tr/btn_policy_tr", false);
    ShowPart(GetNode(), "ViewNode_tr/tips_txt", true);
    ShowText(GetNode(), "ViewNode_tr/tips_txt", Localization::GetStr(key));
}

void dailyPrix_view1::OnClickButton() {
    if (mWaiting.IsAlive()) return;
    switch (State().state()) {
        case eSigningUp:
            return SignUp();
        case ePlaying:
            GinEntryUtil::enter13PRIX();
            return;
        case eAwarding:
            mWaiting = After(kPatience, [] {});
            return Send<gin::role::PrixGetRewardC2S>(CMD_C2S_ROLE_PRIX_GET_REWARD);
    }
}

void dailyPrix_view1::SignUp() {
    if (GameLobby::Instance()->GetPlayer().gem() < GetValue("REGISTRATION_FEE"))
        return TipsMessage::Open(Localization::GetStr("PRIX_TIPS_6"), kTipSeconds);
    mWaiting = After(kPatience, [] {});
    Send<gin::role::PrixSignUpC2S>(CMD_C2S_ROLE_PRIX_SIGNUP);
}

void dailyPrix_view1::OnSignedUp(const S2CMsgData& data) {
    mWaiting.Kill();
    gin::role::PrixSignUpS2C answer;
    if (data.errorCode || !data.Read(answer)) return;
    if (answer.result() == ServerError::eTooPoor)
        return TipsMessage::Open(Localization::GetStr("TIPS_LACK_GEM_2"), kTipSeconds);
    if (answer.result()) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), answer.result());
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("PRIX_TIPS_18"), Localization::Format("PRIX_TIPS_19", TranslateTimeStr(GetRemaining())),
        [] {}, Localization::GetStr("SHARED_18"));
    AskInfo();
}

void dailyPrix_view1::OnCollected(const S2CMsgData& data) {
    mWaiting.Kill();
    gin::role::PrixGetRewardS2C answer;
    const auto& state = Contests::Get().PSinfo;
    if (data.errorCode || !data.Read(answer) || !state || !state->reward().rewardnum()) return;
    state->clear_reward();
    SetPhase();
    ShowAward(false, answer.gold());
}

// --- Pages

void dailyPrix_view1::Choose(ePage page) {
    for (int i = 0; i < std::ssize(kTabs); ++i) {
        ShowPart(GetNode(), std::string("ViewNode_tr/tabsNode/") + kTabs[i].button + "/choose", i == page);
        ShowPart(GetNode(), std::string("ViewNode_tr/") + kTabs[i].page, i == page);
    }
}

void dailyPrix_view1::ShowRules() {
    Node* page = GetNode()->Find("ViewNode_tr/help_page_tr");
    ShowText(page, "help_tip4_txt", Localization::Format("PRIX_RULE_4", Amount(GetValue("REGISTRATION_FEE"))));
    ShowText(page, "help_tip6_txt", Localization::Format("PRIX_RULE_6", Amount(GetValue("LIMIT_OF_NJMBER"))));
    ShowText(page, "help_tip8_txt",
             Localization::Format("PRIX_RULE_8", Amount(GetValue("INITIAL_CHIPS")), Amount(GetLeastChips())));
}

void dailyPrix_view1::OnInfo(const gin::role::PrixSignUpInfoS2C& answer) {
    mSignUpInfo = std::make_shared<gin::role::PrixSignUpInfoS2C>(answer);
    mShownTime = -1;
    ShowTime();
    Node* page = GetNode()->Find("ViewNode_tr/award_page_tr");
    ShowText(page, "jackpot/jackpot_txt", Amount(answer.poolgold()));
    ShowText(page, "number/number_txt", Amount(answer.signupnum()));
    Node* bands = page->Find("award_c_tr");
    const auto& table = XLuaMgr::Instance()->prix;
    for (int i = 0; i < bands->GetChildCount(); ++i) {
        const int before = i ? table.GetInt(i, "rank") : 0, last = table.GetInt(i + 1, "rank");
        Node* band = bands->GetChild(i);
        ShowText(band, "ranking_text",
                 i && last - before > 1 ? fmt::format("{}-{}", before + 1, last) : std::to_string(last));
        ShowText(band, "aw_value", Amount(int64_t{answer.poolgold()} * table.GetInt(i + 1, "reward_1") / 10'000));
    }
}

void dailyPrix_view1::OnRank(const gin::role::PrixRankS2C& answer) {
    mRankInfo = std::make_shared<gin::role::PrixRankS2C>(answer);
    auto* list = GetNode()->Find<RecyclingList>("ViewNode_tr/ranking_page_tr/ranking_v_tr");
    list->SetCount(kRows);
    list->Refresh();
    if (answer.has_myrank()) ShowOwn(answer.myrank());
    mShownTime = -1;
    ShowTime();
}

void dailyPrix_view1::ShowOwn(const gin::role::PrixRankRecord& own) {
    Node* line = GetNode()->Find("ViewNode_tr/ranking_page_tr/rankingInfo");
    ShowText(line, "myRanking_txt", own.rankno() == -1 ? "--" : std::to_string(own.rankno()));
    ShowAside(line, "myname_txt", PlayerName(own.name(), 40));
    ShowAside(line, "mylevel_txt", std::to_string(own.lv()));
    ShowAside(line, "winOrLost_txt", GetResults(own));
    ShowText(line, "myChip_txt", Amount(own.scores()));
    line->Find<Text>("myChip_txt")->SetColor(Color::Hex(own.scores() < GetLeastChips() ? 0xc4202e : 0x43260f));
}

void dailyPrix_view1::ShowRow(Node* row, int index) {
    const bool isTaken = index < mRankInfo->toprank_size();
    ShowText(row, "sort_num", std::to_string(index + 1));
    ShowPart(row, "valid", isTaken);
    ShowPart(row, "invalid", !isTaken);
    ShowPart(row, "point_show", false);
    if (!isTaken) return;
    const auto& r = mRankInfo->toprank(index);
    const bool isOwn = RoleInfo::Instance()->isSelfId(r.role());
    const auto& own = GameLobby::Instance()->GetPlayer().headinfo();
    ShowPart(row, "point_show", isOwn);
    AvatorSetUtil::Instance()->SetImage(row->Find<Image>("valid/head"), isOwn ? own.icon() : r.icon(),
                                        isOwn ? own.avator() : r.avator(), false);
    ShowAside(row, "valid/name_value", PlayerName(r.name(), 40));
    ShowAside(row, "valid/lv_value", std::to_string(r.lv()));
    ShowText(row, "valid/icon_value", Amount(r.scores()));
    ShowAside(row, "valid/result_value", GetResults(r));
}

}  // namespace cr
