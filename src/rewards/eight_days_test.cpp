// A player's first days, with real servers whose clock is turned by hand.
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/localization.h"
#include "core/number_show.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "games/teenpatti/entries.h"
#include "games/teenpatti/table_data.h"
#include "games/texas/entries.h"
#include "games/texas/poker_view.h"
#include "games/texas/table_data.h"
#include "lobby/at_screen.h"
#include "lobby/lobby_view.h"
#include "lobby/rewards.h"
#include "rewards/own_video.h"
#include "rewards/rewarded_video.h"
#include "rewards/rewards.h"
#include "standin/mailbox.h"
#include "table/play_rig.h"
#include "table/scene.h"

namespace cr {
namespace {

// Plays days in a row and keeps its own ledger: each step adds to gold and gems what it ought to
// pay, and Check holds that against both the client and the server. A reward that is lost or paid
// twice therefore fails at the step that caused it, or at the next Check.
class DaysTest : public TableRig, public AtScreen {
protected:
    static constexpr int kSignIn[] = {1000, 1500, 2000, 3000, 4000, 5000, 10000};
    int64_t gold = 0, gems = 0;  ///< what the player must have

    DaysTest() : TableRig(RegistTeenPatti, "teenPatti_view"), AtScreen(*engine) {
        SceneUIInfoMgr::StaticRelease();
        RegistTeenPatti();
        RegistTexas();
        RegistRewards();
        ShowOwnVideos(fmt::format("http://127.0.0.1:{}/video", door));
        AdMobMgr::Instance();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage("eng");
        // The account is written on the server, behind the client's back. LoseLink then makes the
        // client log in again, and Rest takes the server's gold and gems as the starting point of
        // the ledger.
        all.GetHost().Do([&] {
            auto player = *all.GetPlayers().Find(Role());
            player.set_exp(500);  // the wheel is open
            player.set_lost(1);
            all.GetPlayers().Save(player);
            all.GetTables().mOnPlayed(Role(), {2, false, 0});  // gifts begin with the first round
        });
        LoseLink();
        Rest();
    }
    ~DaysTest() override {
        AdMobMgr::StaticRelease();
        Platform::Set({});
    }

    // What TableRig wants for its own adventures.
    bool IsAtTable() const override { return TableWeb::IsHere(); }
    Words GetWords() const override { return {}; }
    bool Agrees() override { return true; }

    static const gin::common::PlayerInfo& Me() { return GameLobby::Instance()->GetPlayer(); }
    standin::Players::Info Account() {
        standin::Players::Info info;
        all.GetHost().Do([&] { info = *all.GetPlayers().Find(Role()); });
        return info;
    }
    /// What rounds have moved is settled.
    void Rest() {
        for (int i = 0; i < 40; ++i) Pass(.1);
        // The ledger is overwritten with the server's figures, so whatever was paid before goes
        // unchecked. Call this after rounds, whose outcome is not foretold, and not between a
        // reward and its Check.
        gold = Account().gold();
        gems = Account().gem();
        Check("rest");
    }
    void Check(std::string_view what) {
        SCOPED_TRACE(what);
        // The client learns of a payment later than the server makes it, so it is given time to
        // catch up; the account itself is then compared without waiting.
        EXPECT_TRUE(Until([&] { return Me().gold() == gold && Me().gem() == gems; }, .01))
            << Me().gold() << " gold, not " << gold << "; " << Me().gem() << " gems, not " << gems;
        EXPECT_EQ(Account().gold(), gold);
        EXPECT_EQ(Account().gem(), gems);
    }
    void NextDay() {
        // Step by step: the link would choke on a whole day's chat, and its beats with it.
        constexpr int kSteps = 240;
        for (int i = 0; i < kSteps; ++i) {
            // 86400 seconds in 240 steps are 360 each, and Settle follows each of them before the
            // clock moves on.
            all.GetHost().Advance(24. * 60 * 60 / kSteps);
            Settle();
        }
        EXPECT_TRUE(Until([] { return Me().annexs().sendtype() && !Me().annexs().todayboard(); }, .01));
    }
    void WatchVideo(const std::string& button) {
        // A failed ASSERT leaves this helper, not the test that called it, so the caller goes on;
        // the eight-day test asks HasFatalFailure at the end of each day.
        ASSERT_TRUE(Until([] { return AdMobMgr::Instance()->isLoaded(); }, .05));
        Wait(.5);
        Click(button);
        Wait(10.3);
    }
    /// The one award that is shown says how much it is.
    void TakeAward(int64_t amount) {
        ASSERT_TRUE(Until([] { return IsOpen("award_view"); }, .01));
        EXPECT_EQ(TextAt("award_view/btnOk_tr/collectCoin_txt"), NumberShow::GetShowNumber(amount, true, false));
        Wait(1);
        Click("award_view/btnOk_tr");
        Wait(1);
        EXPECT_FALSE(IsOpen("award_view"));
    }
    /// And comes back.
    void LoseLink() {
        // The old log-in answer may still be there when the link has dropped, so waiting for just
        // any answer could end at once; it has to be a different one.
        const auto before = GameLobby::Instance()->mLoginRsp;
        all.Control("drop");
        EXPECT_TRUE(
            Until([&] { return GameLobby::Instance()->mLoginRsp != before && !MsgHideView::IsShowing(); }, .05));
        Wait(.5);
    }
    /// The later taps may find something else there.
    void PressInHaste(const std::string& button) {
        Click(button);
        // The outcome of these two is ignored, as the button may be gone after the first tap.
        // Callers raise gold once, so a second payment would show when the accounts are compared.
        for (int i = 0; i < 2; ++i) player.Do("click " + button);
    }
    void Swipe() {
        const Vec2 screen = engine->GetScreenSize();
        // The finger stays 190 to the right of the middle while y runs from +100 to -120. On a
        // screen of 1280 by 720 that is from 830 460 to 830 240.
        auto point = [&](float y) { return fmt::format("{} {}", screen.x / 2 + 190, screen.y / 2 + y); };
        EXPECT_EQ(player.Do("press " + point(100)), "ok");
        EXPECT_EQ(player.Do("drag " + point(-120) + " 0.3"), "ok");
        EXPECT_EQ(player.Do("release"), "ok");
    }

    void SignIn(int day) {
        lobby_view_v2::mFirstOpen = true;  // the client starts anew
        LoseLink();
        ASSERT_TRUE(Until([] { return IsOpen("sevenDayDaily_view"); }, .01));
        // Seven rewards in turn: day 8 gives index 0 and 1000 again. Even days go by the video
        // button, which doubles: day 2 pays 2 * 1500 = 3000.
        const int reward = kSignIn[(day - 1) % 7];
        const std::string detail = "sevenDayDaily_view/ViewNode_tr/bonusDetailNode/bar_darkbrown2/";
        const bool watches = day % 2 == 0;
        if (watches) {
            WatchVideo(detail + "adsNode_tr/btnMore_tr");
        } else {
            Wait(.5);
            PressInHaste(detail + "normalNode_tr/btnCollect_tr");
        }
        gold += watches ? 2 * reward : reward;
        TakeAward(watches ? 2 * reward : reward);
        Check("sign-in");
        EXPECT_FALSE(IsOpen("sevenDayDaily_view"));
    }
    /// Folds until so many rounds have counted; then the servers' clock stands still.
    void Play(PlayMethodType game, int rounds) {
        SetGold();
        AskForSeat(game);
        // Each pass folds if it is the player's turn, in either game, until the client has counted
        // enough rounds. What the rounds cost is not foretold, so the gold is read from the server
        // afterwards.
        ASSERT_TRUE(Passes([&] {
            Fold();
            return Me().annexs().todayboard() >= rounds;
        }));
        gold = Account().gold();
    }
    static void Fold() {
        // Teen Patti is told to fold by a message, Texas by the handler of its own button. Out of
        // turn both parts do nothing, so this may be called on each pass.
        if (const auto patti = TeenPattiData::Get(); patti && patti->CanBet()) Tell(eMsg::eTP1DiscardPack);
        const auto texas = TexasData::Get();
        Node* fold = texas && texas->mView && texas->IsMyTurn() ? texas->mView->mNodes.fold_tr.Get() : nullptr;
        if (!fold || !fold->IsActive()) return;
        PointerEvent e;
        if (Node* button = fold->Find("btnroot")) EventListener::get(button)->onClick(e, button);
    }
    void Collect(int step, int reward) {
        const std::string get = fmt::format("rewards_schedule{}_tr/rewards_get", step + 1);
        Wait(1);  // the camera comes
        if (player.Do("wait " + get + " 0.1") != "ok") Click("btnOnlineReward_tr");
        Wait(.2);
        PressInHaste(get);
        gold += reward;
        TakeAward(reward);
        EXPECT_EQ(Account().gold(), gold);
        // One bit for each step collected: after step 0 it is 1, after step 1 it is 3. The steps
        // must therefore be taken in order, from 0.
        EXPECT_EQ(Me().annexs().onlinereward(), (2 << step) - 1);
    }
    void Leave() {
        TableWeb::Leave(true);
        ASSERT_TRUE(Passes([&] { return !IsAtTable() && GetTableLinks().empty(); }));
        Rest();
        UIManager::Instance()->CloseAll(false);
    }

    void GoBroke() {
        // A negative payment that leaves exactly 100: with 5100 in the ledger it is -5000. This
        // needs the ledger to match the account.
        all.GetHost().Do([&] { EXPECT_TRUE(all.GetPlayers().Pay(Role(), 100 - gold)); });
        gold = 100 + 2000;
        ASSERT_TRUE(Until([] { return IsOpen("broke_help_view"); }, .01));
        Wait(.5);
        const std::string buttons = "broke_help_view/ViewNode_tr/btnMenu/";
        if (IsShown(buttons + "btnAd_tr")) {
            Click(buttons + "btnAd_tr");
            Wait(10.3);
        } else {
            Click(buttons + "btnNor_tr");
        }
        TakeAward(2000);
        Check("help");
    }
    /// The rows are what the server will say; more is what they bring.
    void SpinWheel(const std::string& rows, int64_t more, const Action& meanwhile = {}) {
        all.GetHost().Do([&] {
            // Eight rounds are reported without a table: three won with 2000 each, five lost with
            // 100 each. They serve the wheel's tasks, as a spin is refused until all six are done.
            for (int i = 0; i < 8; ++i) all.GetTables().mOnPlayed(Role(), {2, i < 3, i < 3 ? 2000 : -100});
        });
        EXPECT_EQ(all.Control("wheel " + rows), "ok");
        Rest();
        UIManager::Instance()->OpenView("lobby_view_v2");
        ASSERT_TRUE(Until([] { return IsShown("lobby_view_v2/AlphaEvent_tr/wheel_door"); }, .01));
        Click("wheel_door");
        // The page may open before the client knows of the rounds just reported, and a swipe would
        // then be ignored.
        ASSERT_TRUE(Until([] {
            const auto& tasks = Rewards::Get().spinTaskStateList;
            return !tasks.empty() && tasks[0] >= 8;
        }));
        Wait(4);
        // The length tells one pair of rows from two: "5 15" has 4 characters and gives one spin,
        // "7 14 1 13" has 9 and gives two.
        for (size_t spins = rows.size() > 6 ? 2 : 1; spins; --spins) {
            Swipe();
            ASSERT_TRUE(Until([] { return IsShown("dial_view/spinNode_tr/dialWorkMask_tr"); }));
            Swipe();  // while it turns
            Wait(14);
        }
        const std::string collect = "dial_view/spinNode_tr/OpenRewardNode_tr/btnCollect_tr";
        ASSERT_TRUE(IsShown(collect));
        meanwhile();
        PressInHaste(collect);
        gold += more;
        Check("wheel");
        ASSERT_TRUE(Until([] { return !IsOpen("dial_view"); }, .05));
    }
    void LogInAgain() {
        LoseLink();
        EXPECT_FALSE(IsOpen("luckSpin_view")) << "the first lobby";
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("lobby_view_v2");
    }
    /// Each log-in offers it once, by itself.
    void SpinLuckily(int outer, int inner, int64_t more, const Action& meanwhile = {}) {
        EXPECT_EQ(all.Control(fmt::format("spin {} {}", outer, inner)), "ok");
        LogInAgain();
        ASSERT_TRUE(Until([] { return IsOpen("luckSpin_view"); }, .01));
        meanwhile();
        // Asked again because meanwhile may have closed the page, as a new log-in does; it must
        // then be offered once more.
        ASSERT_TRUE(Until([] { return IsOpen("luckSpin_view"); }, .01));
        Wait(1);
        Swipe();
        Wait(10);
        gold += more;
        TakeAward(more);
        Check("lucky spin");
        EXPECT_FALSE(IsOpen("luckSpin_view"));
    }
    /// To the top, each step after its time. A lost link in between takes nothing away.
    void Climb() {
        const struct {
            int gold, gems, minutes;
        } kSteps[] = {{500, 0, 0}, {1000, 0, 5}, {0, 2, 10}, {3000, 0, 15}, {0, 5, 30}};
        for (auto& step : kSteps) {
            all.GetHost().Advance(60 * step.minutes);
            LoseLink();
            ASSERT_TRUE(Until([] {
                const auto& ladder = Rewards::Get().mCurRewardFromAdsItemList;
                const auto next = std::ranges::find_if(ladder, [](auto& r) { return !r->isgained(); });
                return next != ladder.end() && (*next)->surplustime() < 1;
            }));
            UIManager::Instance()->OpenView("rewardsFromAds_view");
            WatchVideo("rewardsFromAds_view/ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr");
            gold += step.gold;
            gems += step.gems;
            // In each row gold or gems is 0, so the sum is the one amount the award shows: 0 + 2
            // gives 2.
            TakeAward(step.gold + step.gems);
            Check("ladder");
        }
        EXPECT_TRUE(Rewards::Get().mCurRewardFromAdsGainedFinish);
        EXPECT_FALSE(IsOpen("rewardsFromAds_view"));
    }
};

TEST_F(DaysTest, EightOfThem) {
    constexpr int kLucky[] = {300, 1000 * 2, 400, 800 * 3, 250, 2000 * 2};  // sectors 3 and 1, 4 and 2 …
    for (int day = 1; day <= 8; ++day) {
        SCOPED_TRACE(fmt::format("day {}", day));
        if (day > 1) NextDay();
        Check("morning");
        SignIn(day);
        if (day == 2 || day == 5) {
            Play(day == 2 ? PlayMethodType::Play_TeenPatti : PlayMethodType::Play_Texas, 3);
            Collect(0, 500);
            Collect(1, 1000);
            Leave();
        }
        if (day == 3) GoBroke();
        // Lucky spins start on day 3, so index day - 3 picks the prize: day 4 has sectors 4 and 2
        // and pays 1000 * 2 = 2000.
        if (day > 2) SpinLuckily(day, day - 2, kLucky[day - 3]);
        if (day == 4) SpinWheel("5 15", 3000 * 3);
        // Row 7 brings 5000 and row 14 the extra spin; then row 1 brings 500, doubled by row 13.
        // Both golds count, 6000 together.
        if (day == 6) SpinWheel("7 14 1 13", 5000 + 500 * 2);
        if (day == 7) Climb();
        if (HasFatalFailure()) return;
    }
}

TEST_F(DaysTest, WhatStandsOpenOverMidnightPaysWhatItShows) {
    const auto midnight = [this] {
        NextDay();
        Check("midnight");
    };
    SignIn(1);
    // Midnight falls between the result and the tap, and the old day's 9000 must still be paid.
    SpinWheel("5 15", 3000 * 3, midnight);
    EXPECT_FALSE(TipsMessage::IsHas("gain rewards failed !!!"));
    SignIn(2);
    SpinWheel("3 13", 2000 * 2);  // the new day's own is not lost
    Play(PlayMethodType::Play_TeenPatti, Me().annexs().todayboard() + 1);
    Leave();
    SpinLuckily(12, 8, 5000 * 5, [&] {
        midnight();
        LogInAgain();
    });
}

/// After a night without servers, too: the last one of its month.
TEST_F(DaysTest, ASeasonPaysWhatItsPageShows) {
    constexpr int kBox = 5000;
    const auto& prizes = XLuaMgr::Instance()->season_rank_award;
    const int season = Me().annexs().seanson().seasonid();
    // Place 0 goes with a score of 0: such a player gets the box alone, 5000 gold and no gems.
    for (auto [score, place] : {std::pair{4000, 1}, {3000, 2}, {2600, 3}, {2000, 5}, {1, 9}, {0, 0}}) {
        SCOPED_TRACE(place);
        standin::Mailbox mail(all.GetLobby());
        all.GetHost().Do([&, score = score] {
            // Takes out what lies in the box already, so the single letter expected below is the
            // one this change of season brings.
            mail.Open(Role(), 0);
            auto player = *all.GetPlayers().Find(Role());
            // Both the player and the server's own note are put one season back. After the log-in
            // the client must be in the present season again, with the old one paid by letter.
            player.mutable_annexs()->mutable_seanson()->set_seasonid(season - 1);
            player.mutable_annexs()->mutable_seanson()->set_score(score);
            all.GetPlayers().Save(player);
            all.GetPlayers().SetNote("0", "season", std::to_string(season - 1));
            all.GetPlayers().SetNote(Role(), "season day", "0");
        });
        LoseLink();
        EXPECT_EQ(Me().annexs().seanson().seasonid(), season);
        std::vector<standin::Letter> letters;
        all.GetHost().Do([&] { letters = mail.Open(Role(), 0); });
        ASSERT_EQ(letters.size(), 1u);
        EXPECT_EQ(letters[0].gold, kBox + (place ? prizes.GetInt(place, "reward_gold") : 0));
        EXPECT_EQ(letters[0].gems, place ? prizes.GetInt(place, "reward_gem") : 0);
    }
}

/// An answer that is late, refused or lost, and a link that breaks when a video ends: each reward comes once.
TEST_F(DaysTest, TroubleNeitherTakesNorGives) {
    const std::string detail = "sevenDayDaily_view/ViewNode_tr/bonusDetailNode/bar_darkbrown2/";
    for (const char* trouble : {"silent", "delay", "refuse", "drop", "cut", "nonsense"}) {
        SCOPED_TRACE(trouble);
        NextDay();
        // sevenday starts at 1, so 3 reads index 2, which is 2000. The plain button is used on
        // each day here, so nothing is doubled.
        const int reward = kSignIn[Me().annexs().sevenday() - 1];
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("sevenDayDaily_view");
        Wait(.5);
        // It is the server's answer that is spoiled, not the request, so the gold is due in each
        // of the six cases, whatever the client gets to see.
        all.Control(fmt::format("spoil {} {} 1 2", static_cast<int>(CMD_S2C_ROLE_RET_SIGN_IN), trouble));
        PressInHaste(detail + "normalNode_tr/btnCollect_tr");
        all.GetHost().Advance(3);
        gold += reward;
        Check("sign-in");
        // The page knows it too, or says so at the next tap.
        ASSERT_TRUE(Until(
            [&] {
                player.Do("click " + detail + "normalNode_tr/btnCollect_tr");
                return !IsOpen("sevenDayDaily_view");
            },
            .05));
        Check("sign-in, again");
        Wait(1);
        UIManager::Instance()->CloseAll(false);  // an award that came late

        all.GetHost().Do([&] { EXPECT_TRUE(all.GetPlayers().Pay(Role(), 100 - gold)); });
        ASSERT_TRUE(Until([] { return IsOpen("broke_help_view"); }, .01));
        WatchVideo(std::string("broke_help_view/ViewNode_tr/btnMenu/") +
                   (IsShown("broke_help_view/ViewNode_tr/btnMenu/btnAd_tr") ? "btnAd_tr" : "btnNor_tr"));
        // The link breaks right after the video, before the help has been checked; the 2000 must
        // be there all the same, and once.
        all.Control("drop");
        gold = 100 + 2000;
        Check("help");
    }
}

}  // namespace
}  // namespace cr
