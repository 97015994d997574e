#include "profile/winning_goals_view.h"

#include <functional>

#include "contracts/common.pb.h"
#include "contracts/game_betting.pb.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/lua_helper.h"
#include "core/sounds.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/store.h"
#include "engine/template.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "profile/bet_tip.h"
#include "profile/match_log.h"
#include "profile/match_rules.h"

namespace cr {
namespace {

using enum eMsgId;

const ViewPaths kPaths("prefab/ui/winning_goals_view", {"main/right_cho/option1_tr/unselected/europe",
                                                        "main/right_cho/option6_tr/selected/feature",
                                                        "main/mainScrollView",
                                                        "main/help",
                                                        "main/empty",
                                                        "main/chType_tr",
                                                        "anilayer",
                                                        "btnClose_tr",
                                                        "main/item_tr/left/namename",
                                                        "main/item_tr/left/border_team",
                                                        "main/item_tr/left/border_base/letter_txt",
                                                        "main/item_tr/right/namename",
                                                        "main/item_tr/main_title_txt",
                                                        "main/item_tr/main_Kick_off_time_txt",
                                                        "main/item_tr/concede",
                                                        "main/item_tr/startTime",
                                                        "main/item_tr/aCoinText/icon_coin",
                                                        "main/item_tr/bCoinText/icon_gem",
                                                        "main/item_tr/main_btn1_new_tr/text",
                                                        "main/item_tr/main_btn1_new_tr/icon_coin",
                                                        "main/item_tr/main_btn2_new_tr/icon_gem",
                                                        "main/item_tr/main_btn1_disabled_tr",
                                                        "main/item_tr/main_btn2_disabled_tr",
                                                        "main/item_tr/help_pop"});

struct Page {
    const char *words, *label;
};
constexpr Page kPageInfo[] = {{"WG_LABEL_1", "FEATURE"},    {"WG_LABEL_5", "E-SPORTS"}, {"WG_LABEL_6", "SOCCER"},
                              {"WG_LABEL_7", "BASKETBALL"}, {"WG_LABEL_4", nullptr},    {"WG_LABEL_8", nullptr}};

constexpr float kFade = 2, kPatience = 10, kNameSize = 25;
constexpr int kRefresh = 120;  // seconds
constexpr const char *kLastLook = "winningLotsDate", *kEmblems = "/footballTeamIcon/";

bool IsOn(int page, const gin::game::WinningGoalsItem& m) {
    return page == 0 ? m.isfeature() == 1 : m.label() == kPageInfo[page].label;
}
std::string Short(int64_t number) {
    return NumberShow::GetShowNumber(number, true, true);
}

}  // namespace

void winning_goals_view::OnCreate() {
    PageView::OnCreate();
    Node* main = GetNode()->Find("main");
    for (int i = 0; i < kPages; ++i) {
        ButtonWarp::Get(main->Find(fmt::format("right_cho/option{}_tr", i + 1)), kClick)->SetClickFunc([this, i] {
            SetTab(i);
        });
        SetLabel(i, 0);
    }
    CloseBy({"btnClose_tr"});
    main->Find<RecyclingList>("mainScrollView")->Setup(main->Find("item_tr"), [this](Node* row, int i) {
        FillRow(row, i);
    });
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL, this, &winning_goals_view::OnMatches);
    mAnswers->On(CMD_S2C_RET_BET_WINNINGGOALS_DATA_BY_ROLE, this, &winning_goals_view::OnBets);
    mAnswers->Add(CMD_S2C_RET_BET_WINNINGGOALS_RESULT, {this, &winning_goals_view::OnPlaced});
    mLog = main->Add<MatchLog>();
}

void winning_goals_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(kFade, eSound::eMatchMusic);
    SetTab(mNowIdx, true);
    AskBets();
}

void winning_goals_view::OnHide() {
    UIBase::OnHide();
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(kFade, eSound::eLobbyMusic);
}

void winning_goals_view::OnRelease() {
    PageView::OnRelease();
    mAnswers.reset();
}

void winning_goals_view::Close() {
    Engine::Get().GetStore().SetInt(kLastLook, static_cast<int>(GameLobby::Instance()->ServerTime()));
    Ask("");  // the lobby's mark goes: nothing is new any more
    PageView::Close();
}

// --- Pages

/// With how many there are that the player has not seen yet.
void winning_goals_view::SetLabel(int page, int count) {
    std::string words = Localization::GetStr(kPageInfo[page].words);
    if (count) words += fmt::format(" ({})", count);
    Node* button = GetNode()->Find(fmt::format("main/right_cho/option{}_tr", page + 1));
    ShowText(button, "unselected/europe", words);
    ShowText(button, "selected/feature", words);
}

void winning_goals_view::SetTab(int page, bool all) {
    LogInfo("切换页签{}", page);
    for (int i = 0; i < kPages; ++i)
        ShowPart(GetNode(), fmt::format("main/right_cho/option{}_tr/selected", i + 1), i == page);
    mNowIdx = page;
    mNoUpdate = 0;
    const char* label = kPageInfo[page].label;
    if (label && !all) SetLabel(page, 0);
    ShowPart(GetNode(), "main/help", page == eHelp);
    ShowPart(GetNode(), "main/chType_tr", page == eMyBets);
    ShowEmpty(false);
    mShown.clear();
    GetNode()->Find<RecyclingList>("main/mainScrollView")->SetCount(0, false);  // the next page begins at its top
    ShowPart(GetNode(), "main/mainScrollView", false);
    if (page == eMyBets)
        mLog->Begin();
    else
        mLog->Leave();
    if (label) Ask(all ? "" : label);
}

void winning_goals_view::ShowEmpty(bool on) {
    ShowPart(GetNode(), "main/empty", on);
}

void winning_goals_view::Ask(const char* label) {
    gin::game::WinningGoalsLabel ask;
    ask.set_label(label);
    ask.set_roleid(GameLobby::Instance()->GetPlayer().roleid());
    GameLobby::Instance()->SendNetMsg(CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL, ask);
}

void winning_goals_view::AskBets() {
    gin::game::WinningGoalsBetRole ask;
    ask.set_roleid(GameLobby::Instance()->GetPlayer().roleid());
    GameLobby::Instance()->SendNetMsg(CMD_C2S_GET_BET_WINNINGGOALS_DATA_BY_ROLE, ask);
}

void winning_goals_view::OnBets(const gin::game::WinningGoalsBetData& answer) {
    mBetOn.clear();
    for (auto& bet : answer.data()) mBetOn.insert(bet.raceid());
    SetLabel(eMyBets, std::max(answer.unpublishedresultsnum(), 0));
    if (std::exchange(mKnowsBets, true))
        Ask("");  // others have bet meanwhile
    else if (mHasCounted)
        CountNews();
    if (!mMatches.empty() && kPageInfo[mNowIdx].label) Show();
}

void winning_goals_view::OnMatches(const gin::game::WinningGoalsData& answer) {
    LogInfo("页签返回数据{}", answer.data_size());
    mMatches.clear();
    for (auto& match : answer.data()) mMatches.push_back(std::make_shared<Match>(match));
    if (!std::exchange(mHasCounted, true)) CountNews();
    if (kPageInfo[mNowIdx].label) Show();
}

void winning_goals_view::CountNews() {
    const Store& store = Engine::Get().GetStore();
    const int64_t last = store.Has(kLastLook) ? store.GetInt(kLastLook) : 0;
    for (int page = 0; page < eMyBets; ++page)
        SetLabel(page, static_cast<int>(std::ranges::count_if(mMatches, [&](auto& m) {
                     return IsOn(page, *m) && !mBetOn.contains(m->raceid()) && MatchRules::GetTimeLeft(*m) >= 1 &&
                            (!last || (!m->updated().empty() &&
                                       MatchRules::GetNumber(m->updated(), "winningGoadsItem is not number:") >= last));
                 })));
}

void winning_goals_view::Show() {
    mShown.clear();
    for (auto& m : mMatches)
        if (IsOn(mNowIdx, *m) && !mBetOn.contains(m->raceid()) && MatchRules::GetTimeLeft(*m) >= 1) mShown.push_back(m);
    auto* list = GetNode()->Find<RecyclingList>("main/mainScrollView");
    list->GetNode()->SetActive(!mShown.empty());
    list->SetCount(static_cast<int>(mShown.size()));
    list->Refresh();
    ShowEmpty(mShown.empty());
}

// --- Time

void winning_goals_view::OnUpdate() {
    const int64_t now = GameLobby::Instance()->ServerTime();
    if (std::exchange(mTick, now) == now) return;
    if (mNowIdx == eMyBets) return mLog->ShowTimes();
    if (!kPageInfo[mNowIdx].label) return;
    ShowTimes();
    // Basketball is left alone: its matches do not change before they begin.
    if (++mNoUpdate > kRefresh && mNowIdx != eBasketball) Ask(kPageInfo[mNowIdx].label), mNoUpdate = 0;
}

void winning_goals_view::ShowTimes() {
    if (std::ranges::any_of(mShown, [](auto& m) { return MatchRules::GetTimeLeft(*m) < 1; })) return Show();
    auto* list = GetNode()->Find<RecyclingList>("main/mainScrollView");
    for (int i = 0; i < std::ssize(mShown); ++i)
        if (Node* row = list->GetRow(i))
            ShowText(row, "startTime", TranslateTimeStr(MatchRules::GetTimeLeft(*mShown[i])));
}

// --- A match

void winning_goals_view::ShowTeam(Node* row, int side, const std::string& name, const std::string& emblem,
                                  const std::string& lead) {
    static constexpr uint32_t kColors[] = {0xffffff, 0xff9f8a, 0xffd36b, 0x9fc3ff, 0xd8a8ff, 0xb8f08a};
    Node* team = row->Find(side == 1 ? "left" : "right");
    // Stands at its own side, in whatever script it is written.
    SetFitting(team->Find<Text>("namename"), "\u200e" + OneLine(name, 40) + lead, kNameSize);
    ShowText(team, "border_base/letter_txt", OneLine(name, 1));
    team->Find<Image>("border_base")
        ->SetColor(Color::Hex(kColors[std::hash<std::string>()(name) % std::size(kColors)]));
    auto show = [team = Ref(team)](bool isFound) {
        if (!team) return;
        ShowPart(team.Get(), "border_team", isFound);
        ShowPart(team.Get(), "border_base", !isFound);
    };
    show(!emblem.empty());
    if (!emblem.empty())
        LuaHelper::DownIcon(emblem, team->Find<Image>("border_team"), true, kEmblems, [show] { show(false); });
}

void winning_goals_view::ShowMatch(Node* row, const Match& m) {
    ShowTeam(row, 1, m.teama(), m.ateamemblemurl());
    ShowTeam(row, 2, m.teamb(), m.bteamemblemurl(), m.atoconcede() ? " +" + MatchRules::Tenths(m.atoconcede()) : "");
    ShowText(row, "main_title_txt", OneLine(m.racecategory(), 60));
    ShowText(row, "main_Kick_off_time_txt", OneLine(m.matchlocaldate(), 40));
    ShowText(row, "concede",
             m.atoconcede() ? Localization::Format("WG_CONTENT_1", MatchRules::Tenths(m.atoconcede())) : "");
}

void winning_goals_view::FillRow(Node* row, int index) {
    const auto match = mShown[index];
    const Match& m = *match;
    ShowMatch(row, m);
    ShowText(row, "startTime", TranslateTimeStr(MatchRules::GetTimeLeft(m)));
    bool isExplained = false;
    for (int side : {1, 2}) {
        const char* estimate = side == 1 ? "aCoinText" : "bCoinText";
        const std::string button = fmt::format("main_btn{}_new_tr", side),
                          closed = fmt::format("main_btn{}_disabled_tr", side);
        ShowText(row, estimate, Short(MatchRules::GetPayout(m, side, false)));
        ShowText(row, button + "/text", Short(MatchRules::GetStake(m)));
        for (const std::string& place : {std::string(estimate), button}) {
            ShowPart(row, place + "/icon_coin", !m.currencycategory());
            ShowPart(row, place + "/icon_gem", m.currencycategory());
        }
        const bool isClosed = side == 1 ? m.aforbidbet() : m.bforbidbet();
        ShowPart(row, button, !isClosed);
        ShowPart(row, closed, isClosed);
        ButtonWarp::Get(row->Find(button), kClick)->SetClickFunc([this, match, side] { Choose(*match, side); });
        EventListener::get(row->Find(closed))->onClick = [this, race = m.raceid(), side] {
            if (!mExplained.erase({race, side})) mExplained.insert({race, side});
            GetNode()->Find<RecyclingList>("main/mainScrollView")->Refresh();
        };
        isExplained |= isClosed && mExplained.contains({m.raceid(), side});
    }
    ShowPart(row, "help_pop", isExplained);
}

// --- A bet

void winning_goals_view::Choose(const Match& m, int side) {
    const auto& own = GameLobby::Instance()->GetPlayer();
    const bool isForGems = m.currencycategory();
    const int stake = MatchRules::GetStake(m);
    if (mPlacing.contains(m.raceid()) && mPlacing[m.raceid()].IsAlive()) return;
    if ((isForGems ? own.gem() : own.gold()) < stake) {
        UIManager::Instance()->OpenMessageBox(
            Localization::GetStr("TIPS_LACK_GOLD_1"),
            Localization::GetStr(isForGems ? "TIPS_LACK_GEM_2" : "TIPS_LACK_GOLD_4"),
            [self = Ref(this), isForGems] {
                if (UIManager::Instance()->OpenView("store_view", {isForGems}) && self) self->Close();
            },
            Localization::GetStr(isForGems ? "BUY_L_05" : "SHARED_16"));
        return;
    }
    auto place = [self = Ref(this), m, side] {
        if (self) self->Place(m, side);
    };
    if (winningBetTip_view::IsSilenced()) return place();
    UIManager::Instance()->OpenView(
        "winningBetTip_view", {BetOffer{isForGems, stake, side, MatchRules::GetPayout(m, side, false), m.atoconcede(),
                                        side == 1 ? m.teama() : m.teamb(), place}});
}

void winning_goals_view::Place(const Match& m, int side) {
    if (MatchRules::GetTimeLeft(m) < 1) {  // while the player was asked
        TipsMessage::Open(Localization::GetStr("SERVER_ERROR_185"), 5);
        return Show();
    }
    Tween& placing = mPlacing[m.raceid()];
    if (placing.IsAlive()) return;
    placing = After(kPatience, [] {});
    gin::game::WinningGoalsBetItem bet;
    bet.set_roleid(GameLobby::Instance()->GetPlayer().roleid());
    bet.set_raceid(m.raceid());
    bet.set_label(m.label());
    bet.set_bettarget(side);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_BET_WINNINGGOALS_BY_RACE_ID, bet);
}

void winning_goals_view::OnPlaced(const S2CMsgData& data) {
    Match match;
    if (data.errorCode || !data.Read(match))
        mPlacing.clear();  // it does not say which
    else
        Fly(match.raceid());
    AskBets();
}

/// To the player's bets.
void winning_goals_view::Fly(int64_t race) {
    const auto m = std::ranges::find(mShown, race, [](auto& m) { return m->raceid(); });
    auto* list = GetNode()->Find<RecyclingList>("main/mainScrollView");
    Node* row = m == mShown.end() ? nullptr : list->GetRow(static_cast<int>(m - mShown.begin()));
    if (!row) return;
    Node* copy = row->Clone(GetNode()->Find("anilayer"));
    copy->GetOrAdd<OpacityGroup>()->SetTakesTouches(false);
    copy->SetPosition(row->GetPosition());
    Sequence flight;
    flight.Insert(0,
                  MoveTo(copy, GetNode()->Find("main/right_cho/option5_tr")->GetPosition(), 1).SetEase(eEase::eInQuad));
    flight.Insert(0, ScaleTo(copy, Vec3(0), 1).SetEase(eEase::eOutSine));
    flight.Call([copy = Ref(copy)] {
        if (copy) copy->Destroy();
    });
    flight.SetOwner(copy);
}

}  // namespace cr
