// One evening of somebody new, and of a friend: from the first start to the next morning, when everything is where it
// was, to the coin.
#include "engine/testing.h"
#include "pupil.h"
#include "road.h"

namespace cr {
namespace {

// Two players on the same servers, whose accounts, friendship and windows carry over from chapter
// to chapter. The chapters therefore cannot be reordered or run alone.
class Evening : public Road {
protected:
    // The beginner's flag and the two settings of the servers are in place before any client
    // starts. The flag is taken back later, just before the second player logs in.
    Evening() : Road(standin::Host::eByHand, false) {
        isBeginner = true;
        servers->Control("clock");
        servers->Control("crowd 3");
    }
    // Runs also when an assertion has ended the test early. Both players and the servers still
    // exist here, since members and bases are destroyed only after this body.
    ~Evening() override { ExpectNoErrors(); }

    /// With a picture of its end.
    template <class F>
    void Chapter(const char* name, F tell) {
        SCOPED_TRACE(name);
        // An assertion inside a chapter leaves only that chapter's function, not the test. Without
        // this check the next chapters would go on from a state that was never reached.
        if (HasFailure()) return;
        tell();
        // The picture is taken after a failure too, and always from the first player's client.
        if (const char* folder = GetShotsFolder()) asha.Do(fmt::format("shot \"{}/{}.png\"", folder, name));
        if (HasFailure()) std::cout << name << " ended with\n" << asha.Do("tree UGUI/Root");
    }

    /// In the lobby, with nothing over it, each sees what is theirs.
    void ExpectSameBooks(Player& p) {
        // Labels and account are both read anew at each try, because the screen may follow the
        // servers a little later. It fails only if the two never agree in the time allowed.
        EXPECT_TRUE(p.Until([&] {
            const auto account = GetAccount(p.role);
            return p.ReadMoney("headCoinLabel_txt") == account.gold() &&
                   p.ReadMoney("headGemLabel_txt") == account.gem();
        })) << p.ReadMoney("headCoinLabel_txt")
            << " gold, " << p.ReadMoney("headGemLabel_txt") << " gems";
    }

    /// What lies over the lobby, besides the news.
    static std::string GetWindows(Player& p) {
        std::string names;
        std::istringstream tree(p.Do("tree UGUI/Root"));
        for (std::string line; std::getline(tree, line);) {
            // The name keeps its indentation. Two spaces and then another character mark a direct
            // child of the root: "  store_view" counts, while "    store_view" is a part of
            // something else. A line of two spaces alone is no trouble either, as the index then
            // meets the closing null.
            const std::string name = line.substr(0, line.find(" @"));
            const bool isWindow = name.starts_with("  ") && name[2] != ' ' && name.find("_view") != name.npos;
            // Written with the two spaces, because they are compared with names that still have
            // them.
            static const std::set<std::string> kUsual{"  top_view", "  lobby_view_v2", "  horseLamp_view"};
            if (isWindow && !kUsual.contains(name) && !line.ends_with(" (hidden)")) names += name;
        }
        // The names stand one after the other without a separator but their own indentation, and
        // an empty string means a clear lobby.
        return names;
    }

    /// One thing may wait there for her, and not again.
    void GoHome(Player& p) {
        p.Leave();
        p.Pass(3);
        const std::string window = GetWindows(p);
        if (!window.empty()) {
            // The first and the last "_view" are the same one only if a single window is there.
            // With "  mail_view  help_view" they differ.
            EXPECT_EQ(window.find("_view"), window.rfind("_view")) << window << ": two at once";
            // The insertion reports false for a window that was met after an earlier game, so the
            // same offer may not come twice in the evening.
            EXPECT_TRUE(mMet.insert(window).second) << window << " again";
            p.GoBack();
        }
        ExpectSameBooks(p);
    }

    /// Until that part is shown, or is no longer.
    static void TurnWheel(Player& p, const char* part, bool isShown = true) {
        // The state is asked before each swipe, so nothing is moved if it holds already. A failure
        // here returns only from this function, and the caller goes on to its next step.
        ASSERT_TRUE(p.Until([&] {
            if (p.Sees(part) == isShown) return true;
            for (auto* word : {"press 410 230", "drag 410 90 0.2", "release"}) p.Do(word);
            p.Pass(1);
            return false;
        }));
    }

    /// On black, while bets are open.
    static void BetAll(Player& p) {
        constexpr const char* kPurse = "head0_tr/rb_head(Clone)/coinControl/coinRoot/coinNum";
        constexpr int kChips[] = {50, 100, 500, 1000, 5000};
        // From the largest chip to the smallest, each as often as the purse still holds it. With
        // 2,650 that is two of 1,000, one of 500, one of 100 and one of 50, and nothing is left.
        for (int chip = 4; chip >= 0; --chip) {
            const int64_t money = p.ReadMoney(kPurse);
            if (money < kChips[chip]) continue;
            if (!p.Tap(fmt::format("chips_tr/goldLevel{}_tr", chip)) || !p.Tap("desktop/blueArea_tr")) return;
            // The first tap with each chip is a trial. If the purse has not changed, the bet was
            // not taken, and the caller has to try again later.
            if (p.ReadMoney(kPurse) == money) return;
            // Starts at one because the trial has already laid one chip, and counts from the money
            // before it: 2,650 with chips of 1,000 gives one more tap.
            for (int64_t i = 1; i < money / kChips[chip]; ++i) p.Tap("desktop/blueArea_tr");
        }
    }

    // Windows met on the way home, for the whole test and with their indentation.
    std::set<std::string> mMet;
    Player asha{*this, "asha", "hi"}, ben{*this, "ben"};
};

// Nearly every chapter compares the screen with the account on the servers, mostly as a difference
// to what was read at its start. A new step that moves gold, gems or season points therefore
// belongs inside one chapter, not between two readings of another.
TEST_F(Evening, FromTheFirstStartToTheNextMorning) {
    Chapter("A first start in Hindi", [&] {
        asha.client = Start({"--size", "640x360"}, asha.device, asha.language);
        ASSERT_TRUE(asha.Comes("login_view"));
        EXPECT_EQ(asha.ReadText("btnGuest_tr/label_txt"), "मेहमान के रूप में खेलें");
        asha.Click("btnGuest_tr");
        ASSERT_TRUE(asha.Comes("lobby_view_v2"));
        // The guest's account is made by the login, so its role can be asked for only now, and
        // before any other player has one. All later readings of her account depend on it.
        asha.role = GetNewest();
        asha.Pass(5);
        EXPECT_EQ(GetWindows(asha), "") << "nobody new is stopped on the way to the first table";
        EXPECT_EQ(asha.ReadText("item_0/lobbyItem_13Card(Clone)/art/name_txt"), "13 पत्ती रमी");
        ExpectSameBooks(asha);
    });

    Chapter("A lesson and its reward", [&] {
        const int64_t before = GetAccount(asha.role).gold();
        asha.Click("item_0");
        Pupil pupil{asha, kLessons[0], "hin"};
        pupil.Take();
        pupil.Play();
        // The reward must be booked on the servers before the award is taken on the screen.
        EXPECT_TRUE(asha.Until([&] { return GetAccount(asha.role).gold() == before + 2000; }));
        asha.TakeAward();
        ExpectSameBooks(asha);
    });

    Chapter("A stake and a win, although the client dies", [&] {
        servers->Control("luck");
        servers->Control("pace 8");
        asha.Enter();
        asha.Pick();
        asha.ComeBack();
        // Each try declares if the hand allows it. Otherwise it plays on and yields false,
        // whatever the play gave, so that the next try begins with the declaration again.
        ASSERT_TRUE(asha.Until([&] { return asha.Declare() || (asha.Play(), false); }));
        ASSERT_TRUE(asha.ResultComes("jiesuan_view"));
        EXPECT_TRUE(asha.Sees("winout_tr"));
        asha.Leave();
        ASSERT_TRUE(asha.Comes("luckSpin_view"));
        asha.Pass(2);
        TurnWheel(asha, "dialContentNode/swipe_tr", false);  // a later swipe would close the award
        asha.TakeAward();
        asha.Pass(2);
        EXPECT_EQ(GetWindows(asha), "") << "the day's gift comes with the next start";
        ExpectSameBooks(asha);
        servers->Control("quiet");
    });

    Chapter("Gin, although the link breaks", [&] {
        servers->Control("luck");
        servers->Control("pace 4");
        asha.Enter("game_3");
        asha.Pick(11);
        servers->Control("drop");
        servers->Control("pace 1");  // time to look at the board
        // Unlike in the chapter before, nothing is played between the tries. The hand has to be
        // ready as it was dealt and picked, and only the link has to come back.
        ASSERT_TRUE(asha.Until([&] { return asha.Declare(); }));
        ASSERT_TRUE(asha.Comes("ownHeadNode/winnerHat"));
        asha.Leave();
        ExpectSameBooks(asha);
    });

    // Each is won with good cards, by what its table offers.
    const struct {
        const char *name, *tile, *view;
        std::vector<const char*> moves;
    } games[] = {
        {"Teen Patti",
         "lobbyItem_patti3(Clone)",
         "teenPatti_view",
         {"cardGroup_0/btnSee", "btnShow_tr", "BtnBlind_tr", "btn_yes_tr"}},
        {"Malay rummy",
         "lobbyItem_malay4(Clone)",
         "malayRy_view",
         {"btnHint_tr", "tabItem_0/frame", "tabItem_1/frame", "tabItem_2/frame", "tabItem_3/frame", "selItem_0"}},
        {"Hold'em",
         "lobbyItem_texas(Clone)",
         "poker_view",
         {"actions_tr/check_tr/btnroot", "actions_tr/call_tr/btnroot", "actions_tr/allIn_tr/btnroot"}},
        {"Rummy 500",
         "lobbyItem_persian(Clone)",
         "rummy500_view",
         {"pilecard_tr", "hintBtn_tr", "targets_tr/meld18", "targets_tr/meld0", "targets_tr/meld1"}},
    };
    for (auto& game : games)
        Chapter(game.name, [&] {
            const auto before = GetAccount(asha.role);
            servers->Control("luck");
            servers->Control("pace 4");
            asha.SitDown(game.tile, game.view);
            // The round must have begun before its end is waited for. The loop below stops when
            // nobody plays, and would otherwise stop at once, before the first card.
            ASSERT_TRUE(asha.Until([&] { return GetTruth(asha.role).isPlaying; }));
            ASSERT_TRUE(asha.Until([&] {
                // All moves of the table are tried in turn, and those whose button is not there
                // just now are passed over. A move that was made gets 0.3 seconds to show before
                // the next is tried.
                for (auto* move : game.moves)
                    if (asha.Tap(move)) asha.Pass(0.3);
                return !GetTruth(asha.role).isPlaying;
            }));
            servers->Control("pace 1");
            GoHome(asha);
            // Only a round that was won raises this number, so merely reaching the end is not
            // enough.
            EXPECT_GT(GetAccount(asha.role).win(), before.win());
        });

    Chapter("All is lost", [&] {
        servers->Control("luck -9");
        asha.ChooseGame("lobbyItem_redblue(Clone)", "red_black_view");
        // The purse is emptied round by round until less than 800 is left on the account. A try
        // while bets are closed lays nothing and is simply repeated.
        ASSERT_TRUE(asha.Until([&] { return BetAll(asha), GetAccount(asha.role).gold() < 800; }));
        servers->Control("luck 0");
        asha.Do("key back");
        ASSERT_TRUE(asha.MeetsAndClicks("btnAd_tr"));
        asha.TakeAward();
        asha.Pass(2);
        ASSERT_TRUE(asha.Comes("promotion_view"));
        asha.Pass(1);
        asha.GoBack();
        ExpectSameBooks(asha);
        EXPECT_GE(GetAccount(asha.role).gold(), 2000);
    });

    Chapter("A friend is found", [&] {
        isBeginner = false;  // Ben has played before
        ben.LogIn();
        asha.OpenChat();
        asha.Say("नमस्ते! कोई खेलेगा?");
        ben.OpenChat();
        // She is found by the line she has just said, so this text must stay the same as the one
        // above, letter for letter.
        ben.Befriend(asha, "नमस्ते! कोई खेलेगा?");
        for (Player* p : {&asha, &ben}) {
            p->Pass(1);
            p->GoBack();
        }
    });

    Chapter("A gift, and one back", [&] {
        const std::string list = "friendsNode_tr/list_tr", name = "Player 0002";
        asha.OpenFriends();
        ASSERT_TRUE(asha.Until([&] { return asha.TapBeside(list, name, "btnSendGold"); }));
        ben.OpenFriends();
        ASSERT_TRUE(ben.Until([&] { return ben.TapBeside(list, "Player 0001", "btnSendGold"); }));
        // Tried only after the other has sent his gift as well, and on the button that has taken
        // the place of the first one beside his name.
        ASSERT_TRUE(asha.Until([&] { return asha.TapBeside(list, name, "btnSendedGold"); }));
        asha.Pass(1);
        for (Player* p : {&asha, &ben}) p->GoBack();
    });

    Chapter("A table of their own", [&] {
        servers->Control("pace 4");
        ben.OpenTableFor(asha, "Player 0001");
        ASSERT_TRUE(asha.Until([&] { return GetTruth(ben.role).table == GetTruth(asha.role).table; }));

        // One speaks, the other answers.
        for (Player* p : {&ben, &asha}) {
            p->Pass(1);
            p->Click("chatBtn_tr");
            p->Pass(0.6);
            p->Say(p == &ben ? "Welcome!" : "धन्यवाद!");
        }
        EXPECT_TRUE(ben.Until([&] { return !ben.FindLine("धन्यवाद!").empty(); }));
        // His line was said before hers, so it is looked for without another wait.
        EXPECT_FALSE(asha.FindLine("Welcome!").empty());
        for (Player* p : {&ben, &asha}) {
            p->Click("globalChat_view/mask_tr");
            p->Pass(0.6);
        }

        servers->Control("luck 1 " + asha.role);
        ben.Click("Start_tr");
        ASSERT_TRUE(ben.Until([&] {
            // Both clients are moved in the same try, since neither gets a turn while the other
            // holds still. What these calls return does not matter: the end is the button that the
            // loser sees.
            asha.Declare() || asha.Play();
            ben.Play();
            return ben.Sees("selfDeclare_tr");
        }));
        servers->Control("pace 1");  // time to look at the result
        ASSERT_TRUE(ben.Until([&] { return ben.Tap("selfDeclare_tr"), ben.Sees("jiesuan_view"); }));
        ASSERT_TRUE(asha.Comes("winout_tr"));
        for (Player* p : {&asha, &ben}) {
            p->Leave();
            ExpectSameBooks(*p);
        }
    });

    Chapter("A small purchase", [&] {
        const int64_t before = GetAccount(asha.role).gold();
        asha.Click("buychip_tr");
        ASSERT_TRUE(asha.Comes("store_view"));
        asha.Pass(2);
        ASSERT_TRUE(asha.Until([&] {
            return asha.Tap("storeBuyGoldsItem(Clone)/contentNode/btnPurchase_tr"), asha.Sees("comPopWindow_view");
        }));
        asha.Pass(1);
        asha.Click("comPopWindow_view/ViewNode_tr/btnCancel_tr");  // as a guest
        ASSERT_TRUE(asha.MeetsAndClicks("purchase_sheet/ViewNode_tr/buy_tr"));
        asha.TakeAward();
        EXPECT_EQ(GetAccount(asha.role).gold(), before + 200'000) << "the first one counts twice";
        asha.GoBack();
        ExpectSameBooks(asha);
    });

    Chapter("The mail, and a step up in the season", [&] {
        const auto before = GetAccount(asha.role);
        asha.Click("btnMail_tr");
        ASSERT_TRUE(asha.Comes("btn_rewards"));
        ASSERT_TRUE(asha.MeetsAndClicks("btnCollectAll_tr"));
        ASSERT_TRUE(asha.MeetsAndClicks("comPopWindow_view/ViewNode_tr/btnSure_tr"));
        asha.Pass(1);
        // The season's page may lie over the mail.
        EXPECT_TRUE(asha.Until([&] { return !asha.Sees("mail_view") || (asha.Do("key back"), false); }));
        ExpectSameBooks(asha);
        const auto after = GetAccount(asha.role);
        // Lower bounds and not exact sums, because a step up in the season may add something to
        // what the mail brings.
        EXPECT_GE(after.gold(), before.gold() + 800);
        EXPECT_GE(after.gem(), before.gem() + 10);
        EXPECT_GE(after.annexs().seanson().score(), before.annexs().seanson().score() + 20);
        EXPECT_FALSE(asha.Sees("mailRedPoint_tr"));
    });

    Chapter("The wheel", [&] {  // for who has played so much
        const int64_t before = GetAccount(asha.role).gold();
        servers->Control("wheel 3 13");
        asha.Click("wheel_door");
        ASSERT_TRUE(asha.Comes("dial_view"));
        asha.Pass(4);
        TurnWheel(asha, "btnCollect_tr");
        asha.Pass(1);
        asha.Click("btnCollect_tr");
        EXPECT_TRUE(asha.Until([&] { return GetAccount(asha.role).gold() == before + 4000; })) << "twice 2,000";
        // Looks before it presses. The key goes out only while the wheel is still there, so none
        // is left over for the lobby, where it would ask whether to quit.
        EXPECT_TRUE(asha.Until([&] { return !asha.Sees("dial_view") || (asha.Do("key back"), false); }));
        asha.Pass(1);
        ExpectSameBooks(asha);
    });

    Chapter("The next morning", [&] {
        const auto before = GetAccount(asha.role);
        // Both clients end before the servers are started anew, so neither lives through the
        // change and each has to log in again.
        for (Player* p : {&asha, &ben}) p->client->Kill();
        StartServers();
        // The day is added before either client starts, so that both meet the new date at their
        // login.
        servers->GetHost().Advance(24 * 60 * 60);
        for (Player* p : {&asha, &ben}) {
            p->Start();
            ASSERT_TRUE(p->Comes("lobby_view_v2"));
            p->Pass(3);
            ExpectSameBooks(*p);
        }
        const auto after = GetAccount(asha.role);
        // Nothing may be lost in the restart, and nothing added by the night itself: gifts that
        // wait in the mail do not count until they are collected.
        EXPECT_EQ(after.gold(), before.gold());
        EXPECT_EQ(after.gem(), before.gem());
        EXPECT_EQ(after.annexs().seanson().score(), before.annexs().seanson().score());
        EXPECT_EQ(asha.ReadText("item_0/lobbyItem_13Card(Clone)/art/name_txt"), "13 पत्ती रमी");
        EXPECT_TRUE(asha.Sees("mailRedPoint_tr")) << "gifts for yesterday's rounds, which nobody collected";
        asha.OpenFriends();
        // The friendship must have lasted too, which shows in his head being there to tap beside
        // his name.
        EXPECT_TRUE(asha.Until([&] { return asha.TapBeside("friendsNode_tr/list_tr", "Player 0002", "head_img"); }));
    });
}

}  // namespace
}  // namespace cr
