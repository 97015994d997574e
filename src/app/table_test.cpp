// Whole games of rummy, as people play them: with their fingers, and with trouble on the way.
#include "road.h"
#include "standin/seasons.h"

namespace cr {
namespace {

class AtTables : public Road {
protected:
    AtTables() : Road(standin::Host::eByHand) {}
    // Runs after each test's body, while the base still stands, so every test of this class also
    // fails on errors met along the way.
    ~AtTables() override { ExpectNoErrors(); }
    /// For the tournament; a guest is offered an account first.
    static void SignUp(Player& a) {
        a.Click("btnTournament_tr");
        // The offer may not come. Then Comes just gives false, and nothing is reported.
        if (a.Comes("joinLogin_view")) a.Pass(0.5), a.Click("joinLogin_view/ViewNode_tr/btnClose_tr");
        ASSERT_TRUE(a.MeetsAndClicks("btn_policy_tr"));
        ASSERT_TRUE(a.MeetsAndClicks("btnSure_tr"));
        a.Pass(0.5);
    }
};

TEST_F(AtTables, ARoundOfEachKind) {
    servers->Control("crowd 1");
    Player a{*this, "a"};
    a.LogIn();
    for (const char* kind : {"", "TabPool_tr", "tournament"}) {
        SCOPED_TRACE(kind);
        const int64_t before = GetAccount(a.role).gold();
        // Kind is a plain pointer; comparing it with a std::string compares the text and not the
        // address.
        const bool isTournament = kind == std::string("tournament");
        servers->Control("luck");
        servers->Control("pace 8");
        if (isTournament) {
            SignUp(a);
            // Called only after the sign-up, since the game is for those who have entered. The
            // player then accepts the invitation to reach the table.
            servers->Control("tournament game");
            ASSERT_TRUE(a.Comes("btn_policy_tr"));
            a.Click("btn_policy_tr");
            ASSERT_TRUE(a.Comes("game_view"));
        } else {
            a.Enter(kind);
        }
        const char* result = isTournament ? "jiesuan_prix_view" : "jiesuan_view";
        // Declaring is tried first. If it cannot be done yet, a move is played, and the false
        // behind the comma asks for another try.
        ASSERT_TRUE(a.Until([&] { return a.Declare() || (a.Play(), false); }));
        servers->Control("pace 2");  // time to look at it
        ASSERT_TRUE(a.ResultComes(result));
        EXPECT_TRUE(a.Sees("winout_tr"));
        const auto account = GetAccount(a.role);
        // The tournament is settled in its own score, the other kinds in gold. The figure on the
        // screen may lag behind the account, so it is waited for.
        EXPECT_TRUE(a.Until(
            [&] { return a.ReadMoney("getCoinNum_txt") == (isTournament ? account.prixscore() : account.gold()); }));
        a.Leave();
        // Two yes-or-no values that must differ: in a tournament the gold is the same as before,
        // in the other kinds it has changed.
        EXPECT_NE(GetAccount(a.role).gold() == before, !isTournament);
    }
}

/// What is won besides the tables: bets on matches, and the tournament's prize.
TEST_F(AtTables, AnEveningBesideTheTables) {
    Player a{*this, "a"};
    a.LogIn();
    auto gold = [&] { return GetAccount(a.role).gold(); };
    // Both sides are read anew at each try, as either may still be moving.
    auto showsGold = [&] { return a.Until([&] { return a.ReadMoney("headCoinLabel_txt") == gold(); }); };
    const std::string row = "mainScrollView/Viewport/Content/item_tr(Clone)/";
    a.Pass(1);
    a.Click("btnFootball_tr");
    ASSERT_TRUE(a.Comes(row + "aCoinText"));
    const auto before = GetAccount(a.role);
    // Do is used for the clicks because one that finds nothing is no fault here. Whether a bet was
    // taken is read from the account: gold or gems have gone down.
    ASSERT_TRUE(a.Until([&] {  // a match may begin, and be gone, while one looks at it
        if (gold() < before.gold() || GetAccount(a.role).gem() < before.gem()) return true;
        for (int side : {1, 2}) a.Do(fmt::format("click {}main_btn{}_new_tr", row, side));
        a.Do("click winningBetTip_view/ViewNode_tr/btnSure_tr");
        return false;
    }));
    a.Click("right_cho/option5_tr");
    std::string result;  // below the team that could be bet on
    // When this ends, result holds the path of the side that was found, and the checks below go on
    // using it.
    ASSERT_TRUE(a.Until([&] {
        for (const char* side : {"side1", "side2"}) {
            result = fmt::format("myScrollView/Viewport/Content/myitem_tr(Clone)/{}/result_txt", side);
            if (a.Sees(result)) return true;
        }
        return false;
    }));
    EXPECT_NE(a.ReadText(result).find("May win"), std::string::npos);
    servers->Control("matches");
    EXPECT_TRUE(a.Until([&] { return a.ReadText(result).find("May win") == std::string::npos; }));
    a.Click("winning_goals_view/btnClose_tr");
    EXPECT_TRUE(showsGold());

    SignUp(a);
    // Taken after the sign-up, so that whatever it cost cannot hide the prize.
    const int64_t signedUp = gold();
    servers->Control("tournament game");
    servers->Control("tournament award");
    ASSERT_TRUE(a.MeetsAndClicks("btn_policy_tr"));
    ASSERT_TRUE(a.Until([&] { return gold() > signedUp; }));
    a.Pass(1);
    a.Click("award_view/btnOk_tr");
    a.Click("dailyPrix_view1/ViewNode_tr/titleNode/btnClose_tr");
    EXPECT_TRUE(showsGold());
}

/// From the first word to the last: they meet in the lobby's chat, become friends, play at a table of their own, and
/// part.
TEST_F(AtTables, TwoStrangersBecomeFriends) {
    servers->Control("pace 12");
    Player host{*this, "host"}, guest{*this, "guest"};
    host.LogIn();
    guest.LogIn();
    // For icons 0 to 11 this is never the guest's own: 9 gives 14 % 12 = 2. The picture looked for
    // at the table is then photoimg_3, and it cannot be mistaken for the guest's.
    const int face = (GetAccount(guest.role).headinfo().icon() + 5) % 12;
    host.ChangeFace(face);
    servers->GetHost().Do([&] {  // nobody else is their friend, and they may talk
        for (Player* p : {&host, &guest}) {
            servers->GetPlayers().SetNote(p->role, "friends", "[]");
            // A copy is changed, so it counts only once it is saved.
            auto player = *servers->GetPlayers().Find(p->role);
            player.set_exp(100);
            servers->GetPlayers().Save(player);
            standin::AddSeasonPoints(servers->GetLobby(), p->role, 0);
        }
    });
    for (Player* p : players) ASSERT_TRUE(p->Comes("lvup_view"));
    // Both views must be gone at the same look, since one may follow the other and cover the
    // lobby's buttons.
    for (Player* p : players)
        ASSERT_TRUE(p->Until([&] { return !p->Sees("lvup_view") && !p->Sees("rankUpdate_view"); }));
    guest.OpenChat();
    guest.Say("Hello from afar");
    host.OpenChat();
    host.Befriend(guest, "Hello from afar");
    guest.Pass(0.5);       // the banner goes
    guest.Do("key back");  // out of the chat
    host.Pass(1);
    host.GoBack();

    // Each sees the other, and whether they are here; a gift goes there and back.
    for (Player* p : {&host, &guest}) {
        p->OpenFriends();
        ASSERT_TRUE(p->Comes("friendsNode_tr/list_tr/view/content/row_tr(Clone)/btnSendGold"));
        EXPECT_TRUE(p->Sees("onlinePoint"));
    }
    host.Click("btnSendGold");
    ASSERT_TRUE(guest.Comes("row_tr(Clone)/gift"));
    guest.Click("btnSendGold");
    ASSERT_TRUE(host.Comes("btnSendedGold"));
    host.Click("btnSendedGold");
    EXPECT_TRUE(host.Until([&] { return !host.Sees("friendRedPoint_tr"); }));
    for (Player* p : {&host, &guest}) {
        p->GoBack();
        EXPECT_TRUE(p->Sees("lobby_view_v2"));
    }

    host.OpenTableFor(guest, "Player 0002");
    EXPECT_FALSE(guest.Sees("Start_tr"));
    EXPECT_TRUE(guest.Until([&] { return GetTruth(host.role).table == GetTruth(guest.role).table; }));
    host.Pass(0.5);
    EXPECT_TRUE(guest.Until([&] {
        return guest.Do("tree").find(fmt::format("photoimg_{}]", face + 1)) != std::string::npos;
    })) << "they count from 1";

    // They talk: a phrase, a face that costs, and a line of their own. What is seen for a moment only is said again
    // until it was seen.
    const int64_t gold = GetAccount(host.role).gold();
    // The whole chain is gone through again at each try, and clicks that miss are let pass. An
    // empty answer to the wait means that the guest saw the phrase in time.
    EXPECT_TRUE(host.Until([&] {
        host.Do("click emojiBtn_tr");
        host.Pass(0.6);
        host.Do("click phrasesScrollcontent_tr/2");
        return guest.Do("wait popright 2").empty();
    }));
    EXPECT_TRUE(host.Until([&] {
        host.Do("click emojiBtn_tr");
        host.Pass(0.6);
        host.Do("click Animoji_img");
        host.Pass(0.7);
        host.Do("click animojiScrollContent_tr/1");
        host.Pass(0.6);
        host.Do("click buyemoji_view_v1/Root_tr/ok_img");
        return guest.Do("wait popParent_tr/emoji 4").empty();
    }));
    const int64_t left = GetAccount(host.role).gold();
    EXPECT_LT(left, gold);
    // The loop above may have paid for the face more than once, so no exact price is asked for: a
    // loss of 100 or of 300 passes, but none at all does not.
    EXPECT_EQ((gold - left) % 100, 0);
    EXPECT_TRUE(host.Until([&] { return host.ReadMoney("Coin_txt") == left; }));
    host.Pass(1);
    host.Click("chatBtn_tr");
    host.Pass(0.6);
    host.Say("Well met");
    EXPECT_TRUE(host.Comes("tableChatZone_tr/view/content/globalChatItem(Clone)"));
    host.Click("globalChat_view/mask_tr");
    host.Pass(0.6);

    // The luck goes to the guest, who is to win; the host is later expected to see that it lost.
    servers->Control("luck 1 " + guest.role);
    host.Click("Start_tr");
    int moves = 0;
    // Both get a turn at each try, and what their Play calls return is added up. The comma makes
    // the sum's check the answer, so it ends at eight moves or more.
    const auto play = [&] { return moves += host.Play() + guest.Play(), moves >= 8; };
    ASSERT_TRUE(host.Until(play));
    for (Player* p : {&host, &guest}) {
        EXPECT_EQ(p->GetHand(), GetHand(p->role));
        EXPECT_EQ(p->ReadMoney("Coin_txt"), GetAccount(p->role).gold());
    }

    // The guest declares as soon as it can and plays on until then. It ends when the host is asked
    // to declare its own hand.
    ASSERT_TRUE(host.Until([&] {
        guest.Declare() || guest.Play();
        host.Play();
        return host.Sees("selfDeclare_tr");
    }));
    servers->Control("pace 1");  // time to come back and look at the result
    host.Do("click selfDeclare_tr");
    servers->Control("drop");  // whether the server has heard it or not
    // The click is repeated because the one before the drop may have been lost.
    EXPECT_TRUE(host.Until([&] { return host.Do("click selfDeclare_tr"), host.Sees("jiesuan_view"); }));
    EXPECT_TRUE(host.Sees("lostout_tr"));
    EXPECT_TRUE(guest.Comes("winout_tr"));
    guest.Leave();
    host.Leave();
    EXPECT_FALSE(GetTruth(host.role).table);

    host.OpenFriends();
    ASSERT_TRUE(host.Comes("onlinePoint"));
    guest.client->Kill();
    EXPECT_TRUE(host.Comes("outlinePoint")) << "has gone";
    host.Pass(0.5);
    // The guest's head is taken as the first when it has more gold than the host, and as the
    // second otherwise: 900 against 700 gives #1. The accounts are read now, since the round has
    // changed them.
    const bool isFirst = GetAccount(guest.role).gold() > GetAccount(host.role).gold();
    host.Click(isFirst ? "friendsNode_tr/list_tr/view/content/row_tr(Clone)/head_img#1"
                       : "friendsNode_tr/list_tr/view/content/row_tr(Clone)/head_img#2");
    ASSERT_TRUE(host.MeetsAndClicks("btnRemoveFriend_tr"));
    ASSERT_TRUE(host.MeetsAndClicks("comPopWindow_view/ViewNode_tr/btnSure_tr"));
    EXPECT_TRUE(host.Comes("friendsNode_tr/empty_tr"));
}

TEST_F(AtTables, AFreeSeatIsForAFriend) {
    // With no company about, a seat stays free for the friend.
    servers->Control("crowd 0");
    Player host{*this, "host"}, guest{*this, "guest"};
    host.LogIn();
    guest.LogIn();
    host.Click("lobbyItem_patti3(Clone)");
    ASSERT_TRUE(host.MeetsAndClicks("stake_0"));
    ASSERT_TRUE(host.Comes("teenPatti_view"));
    host.Pass(1.5);
    ASSERT_TRUE(host.Until([&] {
        host.Do("wait nothing 0.5");  // quicker taps are taken for one
        host.Click("head1_tr/1");
        return host.Sees("privat_friends_view");
    }));
    ASSERT_TRUE(host.MeetsAndClicks("btnInvite"));  // people come before the company
    ASSERT_TRUE(guest.MeetsAndClicks("btnPolicy_tr"));
    ASSERT_TRUE(guest.Comes("teenPatti_view"));
    EXPECT_TRUE(guest.Until([&] { return GetTruth(host.role).table == GetTruth(guest.role).table; }));
    EXPECT_TRUE(host.Until([&] { return GetTruth(host.role).isPlaying; })) << "it needs no host to begin";
}

TEST_F(AtTables, LettersPayWhatTheySay) {
    Player a{*this, "a"};
    a.LogIn();
    a.Pass(1);
    // Read before any letter is opened, as all sums below are counted from here.
    const auto before = GetAccount(a.role);
    ASSERT_TRUE(a.Comes("mailRedPoint_tr"));
    a.Click("btnMail_tr");
    ASSERT_TRUE(a.MeetsAndClicks("btn_rewards"));  // the newest: gold from a friend
    ASSERT_TRUE(a.Comes("gainedTitle_txt"));
    EXPECT_EQ(GetAccount(a.role).gold(), before.gold() + 300);
    a.Click("btnCollectAll_tr");
    ASSERT_TRUE(a.Comes("comPopWindow_view"));
    const auto after = GetAccount(a.role);
    // The total, not what the button adds: 300 came from the first letter, so the rest bring 500
    // gold and 10 gems.
    EXPECT_EQ(after.gold(), before.gold() + 800);
    EXPECT_EQ(after.gem(), before.gem() + 10);
    a.Pass(0.5);
    a.Click("btnSure_tr");
    a.Pass(1);
    a.Do("key back");
    EXPECT_TRUE(a.Until([&] { return a.ReadMoney("headCoinLabel_txt") == after.gold(); }));
    EXPECT_FALSE(a.Sees("mailRedPoint_tr"));
}

TEST_F(AtTables, NoCardIsLostOnTheWay) {
    servers->Control("crowd 1");
    Player a{*this, "a"};
    a.LogIn();
    a.Enter();
    const auto isBack = [&] { return a.HoldsItsHand(); };
    ASSERT_TRUE(a.Until([&] { return GetTruth(a.role).isPlaying; }));
    a.Pass(1);
    servers->Control("drop");  // while cards are dealt
    EXPECT_TRUE(a.Until(isBack));
    a.Pick();
    servers->Control("drop");
    EXPECT_TRUE(a.Until(isBack));
    // Thirteen cards and the one just picked: had the pick been lost with the link, there would be
    // 13.
    EXPECT_EQ(a.GetHand().size(), 14u);

    a.ComeBack();
    ASSERT_TRUE(a.Until([&] { return a.Play(); })) << "and on it goes";
    a.Leave();
}

TEST_F(AtTables, GinAndKnockWinAlthoughTheClientDied) {
    Player a{*this, "a"};
    a.LogIn();
    struct {
        const char* hand;
        bool dies;
    } const cases[] = {{"knock", false}, {"knock", true}, {"luck", true}};
    for (auto [hand, dies] : cases) {
        SCOPED_TRACE(fmt::format("{} {}", hand, dies));
        servers->Control(hand);
        servers->Control("pace 4");
        a.Enter("game_3");
        a.Pick(11);
        // The client dies between the pick and the declaration, so the new one has to be offered
        // the same ending without having seen the pick.
        if (dies) a.ComeBack();
        ASSERT_TRUE(a.Comes("GinLock_tr"));
        const std::string offer = a.ReadText("declareTime_txt");
        // The offer must begin with "Knock" for that hand and must not for the other.
        EXPECT_EQ(offer.starts_with("Knock"), hand == std::string("knock")) << offer;
        servers->Control("pace 1");  // time to look at the board
        ASSERT_TRUE(a.Until([&] { return a.Declare(); }));
        ASSERT_TRUE(a.Comes("ownHeadNode/winnerHat"));
        a.Leave();
        a.Pass(1);  // the question closes
    }
}

TEST_F(AtTables, MayBeLeftAtAnyMoment) {
    servers->Control("crowd 1");
    Player a{*this, "a"};
    a.LogIn();
    size_t things = 0;
    enum eMoment { eWaiting, eDealing, ePicking, eDeclaring, ePaying, eDone };
    // The order of the moments matters: each goes through the steps of those before it. With
    // ePicking the cards are dealt and one is picked, but nothing is declared. A new moment
    // belongs at its place in the round, and eDone stays last as the bound.
    for (int moment = eWaiting; moment < eDone; ++moment) {
        SCOPED_TRACE(moment);
        servers->Control("luck");
        servers->Control("pace 6");
        a.Enter();
        if (moment >= eDealing) {
            ASSERT_TRUE(a.Until([&] { return GetTruth(a.role).isPlaying; }));
            a.Pass(0.3);
        }
        if (moment >= ePicking) a.Pick();
        if (moment >= eDeclaring) {
            ASSERT_TRUE(a.Until([&] { return a.Declare(); }));
        }
        if (moment >= ePaying) {
            servers->Control("pace 2");
            ASSERT_TRUE(a.Until([&] { return !GetTruth(a.role).isPlaying; }));
            a.Pass(1);
        }
        a.Leave();
        a.Pass(1);
        EXPECT_TRUE(a.Until([&] { return !a.Sees("lvup_view"); })) << "the round that was left counts when it ends";
        EXPECT_TRUE(a.Until([&] { return !a.Sees("transNode"); })) << "a toast";
        const std::string all = a.Do("tree");
        // One line of the tree is one thing that stands. The first round only sets the measure;
        // each later one may have at most four more than the round before it: after 210, 214
        // passes and 215 does not.
        const size_t now = std::ranges::count(all, '\n');
        if (things) {
            EXPECT_LE(now, things + 4) << "a toast's frame, but nothing of a table\n" << all;
        }
        things = now;
    }
    // After five tables left in different states, the same client must still manage a change of
    // account.
    a.Click("btnSetting_tr");
    a.Pass(0.5);
    a.Click("btnGoogleConnect_tr");
    EXPECT_TRUE(a.Until([&] { return a.ReadText("name_txt") == "Desktop player"; }));
}

TEST_F(AtTables, TheOtherDeviceTakesTheSeat) {
    Player a{*this, "a"}, again{*this, "again"};
    a.LogIn();
    // Copied after the login, so that the second device holds what the first remembers and comes
    // in as the same player. That is why it is only started and does not log in.
    std::filesystem::copy(folder / "a", folder / "again", std::filesystem::copy_options::recursive);
    a.Enter();
    ASSERT_TRUE(a.Until([&] { return GetTruth(a.role).isPlaying; }));
    again.Start();
    ASSERT_TRUE(again.Catches([&] { return again.Sees("game_view"); }));
    ASSERT_TRUE(a.Comes("comPopWindow_view"));
    // The hand is looked up under the first player's role, as both clients play one account.
    EXPECT_TRUE(again.Until([&] { return again.GetHand() == GetHand(a.role); }));
    a.Pass(1);
    a.Click("btnSure_tr");
    EXPECT_TRUE(a.Comes("login_view"));
    EXPECT_TRUE(again.Sees("game_view"));
}

}  // namespace
}  // namespace cr
