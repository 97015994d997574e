// The lobby's panels that run down with time.
#include <charconv>

#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "contracts/common.pb.h"
#include "contracts/game_betting.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/ui_render_util.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/store.h"
#include "lobby/contests.h"
#include "lobby/count_down.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_view.h"
#include "lobby/offers.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"

namespace cr {

namespace {

struct CupNodes {
    Text* time;
};
const ViewNodes<CupNodes> kCup("prefab/lobby_items/lobbyItem_tournament", {{"timeShow", &CupNodes::time}});

}  // namespace

// Runs the action at once, so that a panel is not blank for its first second, and then each second
// without end. The caller has to keep the tween and stop it.
static Tween EverySecondFromNow(Action then) {
    then();
    Sequence every;
    every.Interval(1).Call(std::move(then)).SetLoops(-1);
    return every;
}

// --- The daily tournament

void lobby_view_v2::InitDailyPrix() {
    const auto& state = Contests::Get().PSinfo;
    // All three must hold: the state has arrived, it is not 0, and the tournament is active.
    // Otherwise the button is disabled and the old end time stays.
    const bool isOn = state && state->state() && Contests::Get().tournamentActive;
    tournament->SetBtnState(isOn ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    if (isOn) _timeDailyPrix = state->endsec();
    ShowDailyPrixTime();
    // The page comes up by itself once in a tournament. The exchange sets the flag and returns its
    // old value, so a second call adds nothing. It is reached only when the player is signed up,
    // so signing up late still brings the page.
    if (!state || state->state() != Contests::kPlaying)
        mHasShownTournament = false;  // the next one is another
    else if (isOn && state->issigned() && !std::exchange(mHasShownTournament, true))
        StackUIManager::Instance()->AddUi("dailyPrix_view1");
}

static std::string TranslateTimeStrPRIX(int64_t seconds, const gin::role::PrixState& state) {
    // State 1 shows the time left, green for those signed up and white for others; state 2 shows a
    // fixed text. The empty text of other states also tells ShowDailyPrixTime to lower the name.
    switch (state.state()) {
        case 1:
            return fmt::format("<color=#{}FF>{}</color>", state.issigned() ? "4EE846" : "FFFFFF",
                               TranslateTimeStr(seconds));
        case 2:
            return Localization::GetStr("LOBBY_9");
        default:
            return "";
    }
}

void lobby_view_v2::ShowDailyPrixTime() {
    const auto& state = Contests::Get().PSinfo;
    const std::string words = state ? TranslateTimeStrPRIX(SecondsUntil(_timeDailyPrix), *state) : "";
    ShowAside(mNodes.tournamentTime, words);
    ShowNode(mNodes.tournamentPrize, state && state->reward().rewardnum() > 0);
    constexpr float kUpper = 16, kMiddle = 4;  // the name alone stands beside its cup
    Node* name = mNodes.tournamentName.Get();
    // Only the height changes, to 4 without words and 16 with them; x is kept as laid out.
    name->SetAnchoredPosition({name->GetAnchoredPosition().x, words.empty() ? kMiddle : kUpper});
}

/// A guest is asked once a day to log in with an account, where that can be had.
void lobby_view_v2::OnClickSignUpGame() {
    constexpr const char* kAskedOn = "PRIXEndFirst_date";
    auto* lobby = GameLobby::Instance();
    if (!Contests::Get().PSinfo) return;
    const std::tm now = GameLobby::GetDateTime(lobby->ServerTime());
    // The day is the server's, not the phone's. tm_year counts from 1900 and tm_mon from 0, hence
    // the additions.
    const std::string today = fmt::format("{:04}-{:02}-{:02}", now.tm_year + 1900, now.tm_mon + 1, now.tm_mday);
    const GameLogin* login = LoginMgr::Instance()->mCurrentLogin;
    Store& settings = Engine::Get().GetStore();
    // No login at all counts as a guest, too.
    const bool isGuest = !login || login->LoginType() == eGuist;
    // One of three is enough to go straight to the tournament: an account, no phone services to
    // log in with, or having been asked today.
    if (!isGuest || !PhoneServices::sAreHere || settings.GetText(kAskedOn) == today) {
        UIManager::Instance()->OpenView("dailyPrix_view1");
        return;
    }
    // Stored before the page opens, so the next tap on the same day leads to the tournament,
    // whatever the player did there.
    settings.SetText(kAskedOn, today);
    UIManager::Instance()->OpenView("joinLogin_view");
}

// --- Rewarded videos

void lobby_view_v2::RefreshRewardFromAdState() {
    Node* button = mNodes.videos.Get();
    const auto& steps = Rewards::Get().mCurRewardFromAdsItemList;
    // Without steps, or with no video ready to play, there is nothing to offer.
    if (steps.empty() || !Platform::Get().video->IsReady()) return button->SetActive(false);
    if (Rewards::Get().mCurRewardFromAdsGainedFinish) {
        button->SetActive(false);
        RewardsFromAdsDispear();
        return Rewards::Get().ReleaseDataWhenRewardsFromAdsFinsihed();
    }
    button->SetActive(true);
    // Steps are taken in order: the first one not yet gained decides between the ready mark and
    // the clock.
    const auto next = std::ranges::find_if(steps, [](auto& s) { return !s->isgained(); });
    if (next == steps.end()) return;

    RewardsFromAdsDispear();
    const bool isReady = (*next)->surplustime() <= 0;
    ShowNode(mNodes.videoReady, isReady);
    ShowNode(mNodes.videoWaits, !isReady);
    if (isReady) return;
    // The clock may tick after the view is gone, so self is checked before a member is touched. It
    // holds the step itself, not the iterator, which a change of the list could spoil. It just
    // reads surplustime; once that is under 1, a new refresh turns waiting into ready.
    rewardFromAdsTween = EverySecondFromNow([this, self = Ref(this), step = *next] {
        if (!self) return;
        if (step->surplustime() < 1) return RefreshRewardFromAdState();
        ShowText(mNodes.videoTime, TranslateTimeStr(step->surplustime()));
    });
}

// --- Gold for gems

void lobby_view_v2::RefreshGoldToGemDoor() {
    // The two pictures are fetched at the first call and kept. FreshCoolTime needs them and
    // mSurCoolTime, so this has to run before it.
    if (!_gold2GemOpenSp) {
        _gold2GemOpenSp = Engine::Get().GetAssets().GetSprite("ui_atlas/lobby/lobby_btn1");
        _gold2GemCloseSp = Engine::Get().GetAssets().GetSprite("ui_atlas/lobby/lobby_btn1_gray");
    }
    auto* lobby = GameLobby::Instance();
    // -1 means that Offers has no end time of its own; the one in the player's data holds then.
    mSurCoolTime =
        Offers::Get().mCoolEndTime == -1 ? lobby->GetPlayer().annexs().spincoolendtime() : Offers::Get().mCoolEndTime;
}

void lobby_view_v2::FreshCoolTime() {
    const int64_t left = SecondsUntil(mSurCoolTime);
    // With one second left the door is still shut; at 0 or below it opens.
    _canGold2Gem = left < 1;
    UIRenderUtil::GrayAll(mNodes.gemsForGold.Get(), !_canGold2Gem);
    mNodes.gemsForGold->Get<Image>()->SetSprite(_canGold2Gem ? _gold2GemOpenSp : _gold2GemCloseSp);
    ShowAside(mNodes.gemsForGoldTime, _canGold2Gem ? Localization::GetStr("SHARED_26") : TranslateTimeStr(left));
}

void lobby_view_v2::OnClickPlayPrivateGame() {
    // Goes by the last FreshCoolTime; a tap during the wait does nothing.
    if (_canGold2Gem) UIManager::Instance()->OpenView("gold2gem_view");
}

// --- Bets on matches

static int64_t ReadTime(const std::string& text, fmt::string_view complaint) {
    int64_t time = 0;
    const char* end = text.data() + text.size();
    // The whole text must be a number: "12a" stops early and is refused. Empty text needs its own
    // test, as the reading ends at its end, too. The 0 given for a bad text is later than no real
    // time, so such a match does not count as new.
    if (std::from_chars(text.data(), end, time).ptr == end && !text.empty()) return time;
    LogError("{}", fmt::format(fmt::runtime(complaint), text));
    return 0;
}

/// Since the player last looked; who never did is shown what is still to come.
void lobby_view_v2::WinningGoalsPoint(const S2CMsgData& data) {
    constexpr const char* kLastLook = "winningLotsDate";
    gin::game::WinningGoalsData matches;
    if (!data.Read(matches)) return;
    const Store& settings = Engine::Get().GetStore();
    const bool hasLooked = settings.Has(kLastLook);
    const int64_t since = hasLooked ? settings.GetInt(kLastLook) : GameLobby::Instance()->ServerTime();
    // After a look at 1000, a match updated at 1200 is new. For a player who never looked, at
    // server time 1000, a match set for 1100 is new and one for 900 is not. A match without an
    // update time does not count in either case.
    auto isNew = [&](const gin::game::WinningGoalsItem& match) {
        if (match.updated().empty()) return false;
        return since < (hasLooked
                            ? ReadTime(match.updated(), "parse winningGoldItem.updated time fail:{0}")
                            : ReadTime(match.matchsystemdate(), "parse winningGoalsItem.matchSystemDate fail:{0}"));
    };
    ShowNode(mNodes.footballPoint, std::ranges::any_of(matches.data(), isNew));
}

static constexpr int TOURNAMENT = 1;  ///< among what ends with the screen

void lobby_view_v2::GoalTournamentMethod() {
    constexpr auto kGame = PlayMethodType::WinningGoalTournament;
    mItemClick_[kGame] = [] { UIManager::Instance()->OpenView("winningclub_view"); };
    mItemInit_[kGame] = [this](Node* tile) {
        // This is the picture that lobbyItem_1::ShowPicture makes, so the tile must have it by
        // now. Without it the clock ticks but writes nothing.
        Node* cup = tile->Find("lobbyItem_tournament(Clone)");
        const auto show = [this, time = Ref(cup ? kCup.Find(cup).time : nullptr)] {
            InitStr();  // the language may have changed
            if (time) ShowSeason(time.Get());
        };
        // The action holds this view, so the clock must stop with the screen; what is stored here
        // does that.
        mUiClose[TOURNAMENT] = [clock = EverySecondFromNow(show)] { clock.Kill(); };
    };
}

void lobby_view_v2::InitStr() {
    mOpenSoonTxt_ = Localization::GetStr("LOBBY_TOURNAMENT_CLUB_SHOW_1");
    mTimeShowTxt_ = Localization::GetStr("TOURNAMENT_CLUB_TIME_SHOW_1");
}

void lobby_view_v2::ShowSeason(Text* time) const {
    auto* lobby = GameLobby::Instance();
    const auto& season = Contests::Get().quizInfo;
    const int64_t now = lobby->ServerTime();
    // Both ends belong to the season: at endtime itself, zero time left is shown, and one second
    // later the other text.
    if (!season || now < season->starttime() || now > season->endtime()) return time->SetText(mOpenSoonTxt_);
    const int64_t left = season->endtime() - now;
    const auto two = [](int64_t number) { return fmt::format("{:02}", number); };
    // 93784 seconds give "26", "03" and "04". Hours are not split into days and may pass 24.
    time->SetText(
        Localization::FormatText(mTimeShowTxt_, {std::to_string(left / 3600), two(left / 60 % 60), two(left % 60)}));
}

}  // namespace cr
