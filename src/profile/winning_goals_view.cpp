/*
 * Shows matches on four pages by kind, with a stake to place on either side, beside a page of the
 * player's bets and one of help. The matches and the player's bets arrive as separate answers in
 * either order; each replaces its own store, mMatches or mBetOn, and Show() derives the visible
 * list mShown from both. A tap on a side goes through Choose(), perhaps a confirming view, and
 * Place(); OnPlaced() then asks for the bets again, which takes the match off the list. OnUpdate()
 * acts once per server second to count down, drop matches whose time is up and ask again now and
 * then.
 */
#include "profile/winning_goals_view.h"

#include <functional>

#include "contracts/common.pb.h"
#include "contracts/game_betting.pb.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/lua_helper.h"
#include "core/pop_ui_animation.h"
#include "core/sounds.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/store.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "profile/bet_tip.h"
#include "profile/match_log.h"
#include "profile/match_rules.h"

namespace cr {
namespace {

using enum eMsgId;

// The emblem and the shield take turns, see ShowTeam(). The letter lies beneath the shield and so
// vanishes with it.
struct TeamNodes {
    Text* name;
    Image *emblem, *shield;
    Text* letter;
};
// Declared for the left side but also used on the right one, so both must name their children
// alike.
const ViewNodes<TeamNodes> kTeam("winning_goals_view", "main/item_tr/left",
                                 {{"namename", &TeamNodes::name},
                                  {"border_team", &TeamNodes::emblem},
                                  {"border_base", &TeamNodes::shield},
                                  {"border_base/letter_txt", &TeamNodes::letter}});

struct MatchNodes {
    std::array<Node*, 2> teams;
    Text *title, *kickOff, *handicap, *start;
};
const ViewNodes<MatchNodes> kMatch("winning_goals_view", "main/item_tr",
                                   {{"{}", &MatchNodes::teams, {"left", "right"}},
                                    {"main_title_txt", &MatchNodes::title},
                                    {"main_Kick_off_time_txt", &MatchNodes::kickOff},
                                    {"concede", &MatchNodes::handicap},
                                    {"startTime", &MatchNodes::start}});

// Lists the paths of kMatch a second time beneath another row, so a name changed in kMatch changes
// for both.
const ViewPaths kBetRows("prefab/ui/winning_goals_view", kMatch.GetPaths("main/myitem_tr"));

struct OfferNodes {
    std::array<Text*, 2> payouts;
    // The two payouts come first, then the two stake buttons. FillRow() switches all four
    // together, as a match is played in one currency.
    std::array<Node*, 4> gold, gems;
    std::array<Node*, 2> buttons;
    std::array<Text*, 2> stakes;
    std::array<Node*, 2> closed;
    Node* why;
};
// The closing 1 is the number at which the braces start: index 0 is main_btn1_new_tr, index 1 is
// main_btn2_new_tr.
const ViewNodes<OfferNodes> kOffer(
    "winning_goals_view", "main/item_tr",
    {{"{}", &OfferNodes::payouts, {"aCoinText", "bCoinText"}},
     {"{}/icon_coin", &OfferNodes::gold, {"aCoinText", "bCoinText", "main_btn1_new_tr", "main_btn2_new_tr"}},
     {"{}/icon_gem", &OfferNodes::gems, {"aCoinText", "bCoinText", "main_btn1_new_tr", "main_btn2_new_tr"}},
     {"main_btn{}_new_tr", &OfferNodes::buttons, 1},
     {"main_btn{}_new_tr/text", &OfferNodes::stakes, 1},
     {"main_btn{}_disabled_tr", &OfferNodes::closed, 1},
     {"help_pop", &OfferNodes::why}});

// The label is what matches are asked for and sorted by. It is null on pages that list no matches,
// and many methods test just that to tell the two kinds apart.
struct Page {
    const char *words, *label;
};
// Must stay in the order of ePage, which indexes it; the numbers in the text keys follow another
// order.
constexpr Page kPageInfo[] = {{"WG_LABEL_1", "FEATURE"},    {"WG_LABEL_5", "E-SPORTS"}, {"WG_LABEL_6", "SOCCER"},
                              {"WG_LABEL_7", "BASKETBALL"}, {"WG_LABEL_4", nullptr},    {"WG_LABEL_8", nullptr}};

// kGoalsPatience is how many seconds a sent bet blocks another one on the same match while no
// answer comes.
constexpr float kFade = 2, kGoalsPatience = 10, kNameSize = 25;
constexpr int kGoalsRefresh = 120;  // seconds
// Store key for the server time at which the view was last closed; CountNews() measures news
// against it.
constexpr const char* kLastLook = "winningLotsDate";

// A match can lie on two pages, on the first by its flag and on another by its label. Only pages
// with a label may be passed, since a string must not be compared with null.
bool IsOn(int page, const gin::game::WinningGoalsItem& m) {
    return page == 0 ? m.isfeature() == 1 : m.label() == kPageInfo[page].label;
}
std::string Short(int64_t number) {
    return NumberShow::GetShowNumber(number, true, true);
}

}  // namespace

const ViewNodes<winning_goals_view::Nodes> winning_goals_view::kNodes(
    "winning_goals_view", {{"main", &Nodes::main},
                           {"anilayer", &Nodes::sky},
                           {"btnClose_tr", &Nodes::close},
                           {"main/right_cho/option{}_tr", &Nodes::tabs, 1},
                           {"main/right_cho/option{}_tr/selected", &Nodes::chosen, 1},
                           {"main/right_cho/option{}_tr/unselected/europe", &Nodes::labels, 1},
                           {"main/right_cho/option{}_tr/selected/feature", &Nodes::chosenLabels, 1},
                           {"main/help", &Nodes::help},
                           {"main/chType_tr", &Nodes::sports},
                           {"main/empty", &Nodes::empty},
                           {"main/mainScrollView", &Nodes::list},
                           {"main/item_tr", &Nodes::row}});

void winning_goals_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    for (int i = 0; i < kPages; ++i) {
        ButtonWarp::Get(mNodes.tabs[i].Get(), kClick)->SetClickFunc([this, i] { SetTab(i); });
        SetLabel(i, 0);
    }
    CloseBy({mNodes.close});
    // Both callbacks index mShown without a check, so the list's count must never exceed its size:
    // whoever changes mShown has to call SetCount() too.
    mNodes.list->Setup(
        mNodes.row.Get(), [this](Node* row, int i) { FillRow(row, i); },
        [this](int i) { return std::to_string(mShown[i]->raceid()); });
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL, this, &winning_goals_view::OnMatches);
    mAnswers->On(CMD_S2C_RET_BET_WINNINGGOALS_DATA_BY_ROLE, this, &winning_goals_view::OnBets);
    // Takes the raw message, unlike the two above, because OnPlaced() has to see the error code.
    mAnswers->Add(CMD_S2C_RET_BET_WINNINGGOALS_RESULT, {this, &winning_goals_view::OnPlaced});
    mLog = mNodes.main->Add<MatchLog>();
}

void winning_goals_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(kFade, eSound::eMatchMusic);
    // Opens at the page held in mNowIdx and, on a page with a label, asks for the matches of all
    // pages, so that each tab can get its count.
    SetTab(mNowIdx, true);
    AskBets();
}

void winning_goals_view::OnHide() {
    UIBase::OnHide();
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(kFade, eSound::eLobbyMusic);
}

void winning_goals_view::OnRelease() {
    PageView::OnRelease();
    // The handlers are bound to this view, so they go with its release.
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
    // A tab has one text for each of its two looks, and both are kept equal so that SetTab() need
    // only switch the chosen one.
    ShowText(mNodes.labels[page], words);
    ShowText(mNodes.chosenLabels[page], words);
}

// With all set, as on opening, the counts on the tabs stay, the list does not animate and every
// page's matches are requested. Otherwise the page counts as seen, loses its number and asks for
// its own label. The pages of bets and help have no label and request no matches here.
void winning_goals_view::SetTab(int page, bool all) {
    LogInfo("切换页签{}", page);
    for (int i = 0; i < kPages; ++i) ShowNode(mNodes.chosen[i], i == page);
    mNowIdx = page;
    mNoUpdate = 0;
    const char* label = kPageInfo[page].label;
    if (label && !all) SetLabel(page, 0);
    ShowNode(mNodes.help, page == eHelp);
    ShowNode(mNodes.sports, page == eMyBets);
    ShowEmpty(false);
    // Emptying mShown also tells Show() that the page is new: with nothing to compare against, it
    // does not start ComeUp() a second time.
    mShown.clear();
    mNodes.list->SetCount(0, false);  // the next page begins at its top
    if (!all) ComeUp(mNodes.list->GetNode());
    // Stays hidden until Show() has matches for it.
    mNodes.list->GetNode()->SetActive(false);
    if (page == eMyBets)
        mLog->Begin();
    else
        mLog->Leave();
    if (label) Ask(all ? "" : label);
}

void winning_goals_view::ShowEmpty(bool on) {
    ShowNode(mNodes.empty, on);
}

// An empty label stands for the matches of all pages. Each answer ends up in OnMatches(),
// whichever page is open by then.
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
    // A negative number from the server counts as 0, which leaves the tab without brackets.
    SetLabel(eMyBets, std::max(answer.unpublishedresultsnum(), 0));
    // The first bets only complete what OnShow() has asked for. If the matches came before them,
    // they were counted without knowing the bets and are counted again here; if the bets come
    // first, mHasCounted is still false and OnMatches() does the counting.
    if (std::exchange(mKnowsBets, true))
        Ask("");  // others have bet meanwhile
    else if (mHasCounted)
        CountNews();
    // Without matches at hand Show() would declare the page empty before its answer has come.
    if (!mMatches.empty() && kPageInfo[mNowIdx].label) Show();
}

void winning_goals_view::OnMatches(const gin::game::WinningGoalsData& answer) {
    LogInfo("页签返回数据{}", answer.data_size());
    // Replaces everything, even when the answer is for one page only. Matches still held by mShown
    // or by a button live on through their shared pointers.
    mMatches.clear();
    for (auto& match : answer.data()) mMatches.push_back(std::make_shared<Match>(match));
    // Only the first answer is counted. A later one may hold a single label, and counting it would
    // wipe the numbers of the other tabs.
    if (!std::exchange(mHasCounted, true)) CountNews();
    if (kPageInfo[mNowIdx].label) Show();
}

void winning_goals_view::CountNews() {
    const Store& store = Engine::Get().GetStore();
    // 0 means the view was never closed before, and then every open match without a bet is news.
    // With a last look at 1000, a match updated at 1000 counts, one at 999 does not, nor does one
    // without a time.
    const int64_t last = store.Has(kLastLook) ? store.GetInt(kLastLook) : 0;
    for (int page = 0; page < eMyBets; ++page)
        SetLabel(page, static_cast<int>(std::ranges::count_if(mMatches, [&](auto& m) {
                     return IsOn(page, *m) && !mBetOn.contains(m->raceid()) && MatchRules::GetTimeLeft(*m) >= 1 &&
                            (!last || (!m->updated().empty() &&
                                       MatchRules::GetNumber(m->updated(), "winningGoadsItem is not number:") >= last));
                 })));
}

// Filters mMatches by the open page, so an answer for a page already left cannot put its matches
// here. Matches with a bet or with less than a second left stay out.
void winning_goals_view::Show() {
    const auto before = std::exchange(mShown, {});
    for (auto& m : mMatches)
        if (IsOn(mNowIdx, *m) && !mBetOn.contains(m->raceid()) && MatchRules::GetTimeLeft(*m) >= 1) mShown.push_back(m);
    // Compares ids in order. If just payouts or times have changed, the rows are refreshed in
    // place without the animation.
    if (!before.empty() && !std::ranges::equal(before, mShown, {}, &Match::raceid, &Match::raceid))
        ComeUp(mNodes.list->GetNode());  // another match lies there
    mNodes.list->GetNode()->SetActive(!mShown.empty());
    mNodes.list->SetCount(static_cast<int>(mShown.size()));
    mNodes.list->Refresh();
    ShowEmpty(mShown.empty());
}

// --- Time

void winning_goals_view::OnUpdate() {
    const int64_t now = GameLobby::Instance()->ServerTime();
    // Lets one call through per change of the server's second, however many frames lie between.
    if (std::exchange(mTick, now) == now) return;
    if (mNowIdx == eMyBets) return mLog->ShowTimes();
    if (!kPageInfo[mNowIdx].label) return;
    ShowTimes();
    // Basketball is left alone: its matches do not change before they begin.
    if (++mNoUpdate > kGoalsRefresh && mNowIdx != eBasketball) Ask(kPageInfo[mNowIdx].label), mNoUpdate = 0;
}

void winning_goals_view::ShowTimes() {
    // Show() drops the matches that have run out and writes the times of the rest, so there is
    // nothing more to do here.
    if (std::ranges::any_of(mShown, [](auto& m) { return MatchRules::GetTimeLeft(*m) < 1; })) return Show();
    for (int i = 0; i < std::ssize(mShown); ++i)
        if (Node* row = mNodes.list->GetRow(i)) ShowStart(row, TranslateTimeStr(MatchRules::GetTimeLeft(*mShown[i])));
}

// --- A match

void winning_goals_view::ShowTeam(Node* node, const std::string& name, const std::string& emblem,
                                  const std::string& lead) {
    static constexpr uint32_t kColors[] = {0xffffff, 0xff9f8a, 0xffd36b, 0x9fc3ff, 0xd8a8ff, 0xb8f08a};
    const TeamNodes team = kTeam.Find(node);
    // Stands at its own side, in whatever script it is written.
    SetFitting(team.name, "\u200e" + OneLine(name, 40) + lead, kNameSize);
    ShowText(team.letter, OneLine(name, 1));
    // Derived from the name, so a team has the same colour in every row and on either side.
    team.shield->SetColor(Color::Hex(kColors[std::hash<std::string>()(name) % std::size(kColors)]));
    // Keeps references instead of pointers, because the download may end after the row is gone.
    auto show = [emblem = Ref(team.emblem->GetNode()), shield = Ref(team.shield->GetNode())](bool isFound) {
        ShowNode(emblem, isFound);
        ShowNode(shield, !isFound);
    };
    // The emblem is shown at once when there is an address for it; the callback given to DownIcon
    // brings the shield back.
    show(!emblem.empty());
    if (emblem.empty()) return;
    const std::string& data = Engine::Get().GetConfig().dataFolder;
    const std::string folder = data.empty() ? "" : data + "/footballTeamIcon";
    LuaHelper::DownIcon(emblem, team.emblem, true, folder, [show] { show(false); });
}

void winning_goals_view::ShowMatch(Node* row, const Match& m) {
    const MatchNodes n = kMatch.Find(row);
    ShowTeam(n.teams[0], m.teama(), m.ateamemblemurl());
    // The handicap is written behind the second team and once more in a text of its own; a value
    // of 0 leaves both out.
    ShowTeam(n.teams[1], m.teamb(), m.bteamemblemurl(),
             m.atoconcede() ? " +" + MatchRules::Tenths(m.atoconcede()) : "");
    ShowText(n.title, OneLine(m.racecategory(), 60));
    ShowText(n.kickOff, OneLine(m.matchlocaldate(), 40));
    ShowText(n.handicap,
             m.atoconcede() ? Localization::Format("WG_CONTENT_1", MatchRules::Tenths(m.atoconcede())) : "");
}

void winning_goals_view::ShowStart(Node* row, std::string_view words) {
    ShowAside(kMatch.Find(row).start, words);
}

void winning_goals_view::FillRow(Node* row, int index) {
    // A shared pointer, copied into the buttons below, so that a tap still finds its match after
    // mShown has been replaced.
    const auto match = mShown[index];
    const Match& m = *match;
    ShowMatch(row, m);
    ShowStart(row, TranslateTimeStr(MatchRules::GetTimeLeft(m)));
    const OfferNodes n = kOffer.Find(row);
    for (Node* gold : n.gold) ShowNode(gold, !m.currencycategory());
    for (Node* gems : n.gems) ShowNode(gems, m.currencycategory());
    bool isExplained = false;
    // Sides are 1 and 2, as Place() sends them to the server; the node arrays start at 0, hence
    // side - 1.
    for (int side : {1, 2}) {
        Node *button = n.buttons[side - 1], *closed = n.closed[side - 1];
        ShowText(n.payouts[side - 1], Short(MatchRules::GetPayout(m, side, false)));
        ShowText(n.stakes[side - 1], Short(MatchRules::GetStake(m)));
        const bool isClosed = side == 1 ? m.aforbidbet() : m.bforbidbet();
        ShowNode(button, !isClosed);
        ShowNode(closed, isClosed);
        // Rows are reused for other matches, so both handlers are set anew at each filling.
        ButtonWarp::Get(button, kClick)->SetClickFunc([this, match, side] { Choose(*match, side); });
        EventListener::get(closed)->onClick = [this, race = m.raceid(), side] {
            // Toggles: erase returns 0 when the side was not open, and then it is inserted. The
            // key is the match's id and not the row, so the state survives scrolling and new
            // answers.
            if (!mExplained.erase({race, side})) mExplained.insert({race, side});
            mNodes.list->Refresh();
        };
        // Both sides share one explanation. With both opened, tapping side 1 again leaves it up
        // for side 2; a side that is no longer closed does not count.
        isExplained |= isClosed && mExplained.contains({m.raceid(), side});
    }
    ShowNode(n.why, isExplained);
}

// --- A bet

void winning_goals_view::Choose(const Match& m, int side) {
    const auto& own = GameLobby::Instance()->GetPlayer();
    const bool isForGems = m.currencycategory();
    const int stake = MatchRules::GetStake(m);
    // Asks contains() first, because the index operator would add an entry for every match merely
    // tapped.
    if (mPlacing.contains(m.raceid()) && mPlacing[m.raceid()].IsAlive()) return;
    // Owning exactly the stake is enough.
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
    // Copies the match, since the player may confirm long after the list has changed, and keeps
    // only a reference to the view, which may be gone by then.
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
    // Tested again after Choose(), as another bet on this match may have been sent while the
    // player was being asked.
    if (placing.IsAlive()) return;
    // An empty tween used as a clock: it is alive for ten seconds, after which an unanswered bet
    // may be tried again.
    placing = After(kGoalsPatience, [] {});
    // Names the player, the match and the side but no stake, so the amount is not the client's to
    // decide.
    gin::game::WinningGoalsBetItem bet;
    bet.set_roleid(GameLobby::Instance()->GetPlayer().roleid());
    bet.set_raceid(m.raceid());
    bet.set_label(m.label());
    bet.set_bettarget(side);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_BET_WINNINGGOALS_BY_RACE_ID, bet);
}

void winning_goals_view::OnPlaced(const S2CMsgData& data) {
    Match match;
    // All pending bets are released at once. After a success the entry stays until its clock runs
    // out, which blocks a second bet until the new answer removes the row.
    if (data.errorCode || !data.Read(match))
        mPlacing.clear();  // it does not say which
    else
        Fly(match.raceid());
    AskBets();
}

/// To the player's bets.
void winning_goals_view::Fly(int64_t race) {
    const auto m = std::ranges::find(mShown, race, [](auto& m) { return m->raceid(); });
    Node* row = m == mShown.end() ? nullptr : mNodes.list->GetRow(static_cast<int>(m - mShown.begin()));
    // The player may have changed the page or scrolled away; then nothing flies.
    if (!row) return;
    // The copy flies in a layer of its own while the real row stays in the list. It takes the
    // row's position explicitly, having another parent, and lets touches through to what lies
    // below.
    Node* copy = row->Clone(mNodes.sky.Get());
    copy->GetOrAdd<OpacityGroup>()->SetTakesTouches(false);
    copy->SetPosition(row->GetPosition());
    Sequence flight;
    // Moving and shrinking both start at 0 and last one second; the call after them removes the
    // copy.
    flight.Insert(0, MoveTo(copy, mNodes.tabs[eMyBets]->GetPosition(), 1).SetEase(eEase::eInQuad));
    flight.Insert(0, ScaleTo(copy, Vec3(0), 1).SetEase(eEase::eOutSine));
    flight.Call([copy = Ref(copy)] {
        if (copy) copy->Destroy();
    });
    flight.SetOwner(copy);
}

}  // namespace cr
