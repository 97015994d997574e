// Whole games of rummy, as people play them: with their fingers, and with trouble on the way.
#include <algorithm>
#include <fstream>

#include "cards/card_value.h"
#include "road.h"
#include "standin/seasons.h"

namespace cr {
namespace {

using Truth = standin::Table::Truth;

std::string FirstLine(const std::string& text) {
    return text.substr(0, text.find('\n'));
}

/// The servers' time passes only with the players', so that a slow machine loses no turn.
class AtTables : public Road {
protected:
    AtTables() : Road(standin::Host::eByHand) {}

    /// A person with a device of their own.
    struct Player {
        AtTables& trial;
        std::string device, role;
        std::unique_ptr<RobotClient> client;

        std::string Do(const std::string& command) { return client->Do(command); }
        void Pass(double seconds) {
            Do(fmt::format("advance {}", seconds));
            trial.servers->GetHost().Advance(seconds);
        }
        /// What still comes or goes may lie over it.
        void Click(const std::string& path) {
            std::string why;
            EXPECT_TRUE(Until([&] { return (why = Do("click " + path)).empty(); }, true)) << why;
        }
        bool Sees(const std::string& path) {
            const std::string node = FirstLine(Do("tree " + path));
            return !node.starts_with("no: ") && !node.ends_with(" (hidden)");
        }
        /// Gives up after 40 seconds, the machine's and the players'. stands: the servers' time does.
        template <class F>
        [[nodiscard]] bool Until(F holds, bool stands = false) {
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(40);
            for (int passes = 0; !holds(); ++passes) {
                if (passes > 200 && std::chrono::steady_clock::now() > end) return false;
                stands ? static_cast<void>(Do("advance 0.2")) : Pass(0.2);
            }
            return true;
        }
        [[nodiscard]] bool Comes(const std::string& path) {
            return Until([&] { return Sees(path); });
        }
        /// On a slow machine the next round would begin before the result is seen.
        [[nodiscard]] bool ResultComes(const std::string& path) {
            return Until([&] { return !trial.GetTruth(role).isPlaying; }) && Until([&] { return Sees(path); }, true);
        }
        std::string ReadText(const std::string& path) {
            const std::string node = FirstLine(Do("tree " + path));
            const size_t from = node.find('"'), to = node.rfind('"');
            return from < to ? node.substr(from + 1, to - from - 1) : "";
        }
        int64_t ReadMoney(const std::string& path) {
            std::string text = ReadText(path);
            std::erase(text, ',');
            return std::atoll(text.c_str());
        }
        /// The faces that lie in the hand, sorted.
        std::vector<std::string> GetHand() {
            std::vector<std::string> faces;
            const std::string hand = Do("tree CardPos_tr"), mark = " Card @";
            for (size_t at = 0; (at = hand.find(mark, at)) != hand.npos; ++at) {
                const size_t from = hand.find('[', at) + 1;
                faces.push_back(hand.substr(from, hand.find(']', from) - from));
            }
            std::ranges::sort(faces);
            return faces;
        }

        void LogIn() {
            client = trial.Start({"--guest", "--size", "640x360"}, device);
            ASSERT_TRUE(Comes("lobby_view_v2"));
            trial.servers->GetHost().Do([&] { role = trial.servers->GetPlayers().GetNewest(1)[0].roleid(); });
        }
        void ChangeFace(int head) {
            Pass(1);
            Click("HeadInfo/headMask/headImage_img");
            Pass(0.6);
            Click("informationNode_tr/headMask");
            Click(fmt::format("HeadIconContent_tr/head_{}", head + 1));  // the account's own is the first
            Click("btnGenderGirl_tr");
            Click("btnChooseGender_tr");
            EXPECT_TRUE(Until([&] { return trial.GetAccount(role).headinfo().icon() == head; }));
            Pass(0.5);
            Click("roleinfo_view_v2/ViewNode_tr/btnClose_tr");
            Pass(0.6);
        }
        /// The lobby's, whose rules are read once.
        void OpenChat() {
            Click("lobbyChat_tr");
            ASSERT_TRUE(Comes("Gree_tr"));
            Pass(0.5);
            Click("Gree_tr");
            ASSERT_TRUE(Comes("inputCom_tr"));
            Pass(0.5);
        }
        void OpenFriends() {
            ASSERT_TRUE(Until([&] { return Do("click btnFriends_tr").empty(); }));  // a toast may lie over it
            ASSERT_TRUE(Comes("btnFriendsNor_tr"));
            Pass(0.6);
            Click("btnFriendsNor_tr");
        }
        /// Who said these words in the chat; none: empty.
        std::string FindLine(const std::string& words) {
            for (int i = 1; i < 50; ++i) {
                const std::string row = fmt::format("globalChatItem(Clone)/content_txt#{}", i);
                if (!Sees(row)) break;
                if (ReadText(row) == words) return fmt::format("globalChatItem(Clone)/name_txt#{}", i);
            }
            return "";
        }
        /// To the cheapest table of a kind, which has a tab unless it is the usual one.
        void Enter(const std::string& tab = "") {
            Click("item_0");
            ASSERT_TRUE(Comes("stake_0"));
            Pass(0.5);  // the panel stands
            if (!tab.empty()) {
                Click(tab);
                Pass(1);
                ASSERT_TRUE(Comes("stake_0"));  // the server has said the stakes
            }
            Click("stake_0");
            ASSERT_TRUE(Comes("game_view"));
        }
        /// To the lobby, through whatever asks on the way. The money there is the server's.
        void Leave() {
            ASSERT_TRUE(Until([&] {
                if (Sees("lobby_view_v2")) return true;
                if (Do("click OkBtn_tr") != "") Do("key back");
                return false;
            }));
            Pass(1);  // what was earned may be told
            EXPECT_TRUE(Until([&] { return !Sees("lvup_view") && !Sees("rankUpdate_view"); }))
                << "they go by themselves";
            EXPECT_TRUE(Until([&] { return ReadMoney("headCoinLabel_txt") == trial.GetAccount(role).gold(); }));
        }
        /// Presses the button for it, when there is one.
        bool Declare() { return Sees("GinLock_tr") && Do("click GinLock_tr").empty(); }
        /// The client ends without a word, and is started again in the midst of a round.
        void ComeBack() {
            client->Kill();
            client = trial.Start({"--guest", "--size", "640x360"}, device);
            ASSERT_EQ(Do("wait game_view 50"), "");  // meanwhile the servers' time stands
            EXPECT_TRUE(Until([&] { return HoldsItsHand(); }));
        }
        /// What the server says it holds.
        bool HoldsItsHand() {
            const auto hand = trial.GetHand(role);
            return !hand.empty() && GetHand() == hand;
        }
        /// Waits for the own turn, and takes a card. The server knows it; here it may still fly.
        void Pick(size_t cards = 14) {
            ASSERT_TRUE(Until([&] {
                Do("click pileCard_tr");
                if (trial.GetHand(role).size() == cards) return true;
                Do("wait nothing 0.5");  // quicker taps are taken for one
                return false;
            }));
        }
        /// Picks or discards. False: it is not the moment.
        bool Play() {
            const size_t cards = GetHand().size();
            if (cards == 13) {
                Do("click pileCard_tr");
                Do("wait nothing 0.5");
                return GetHand().size() == 14;
            }
            if (cards != 14 || !Do("press CardPos_tr/card#14").empty()) return false;
            Do("drag Table_tr");
            Do("release");
            Pass(0.3);
            return GetHand().size() == 13;
        }
    };

    ~AtTables() override {
        // What a client calls an error is one.
        for (auto& file : std::filesystem::recursive_directory_iterator(folder.GetPath())) {
            if (file.path().parent_path().filename() != "Log") continue;
            std::ifstream log(file.path());
            for (std::string line; std::getline(log, line);)
                EXPECT_TRUE(line.find("\tError:") == line.npos && line.find("Exception:") == line.npos) << line;
        }
    }

    /// The table where this player sits; none: number 0.
    Truth GetTruth(const std::string& role) {
        Truth mine;
        servers->GetHost().Do([&] {
            for (auto& t : servers->GetTables().GetTruth())
                if (t.money.contains(role)) mine = t;
        });
        return mine;
    }
    std::vector<std::string> GetHand(const std::string& role) {
        std::vector<std::string> faces;
        Truth truth = GetTruth(role);
        for (int card : truth.cards[role])
            faces.push_back(GinVodiData::GetPokerPath(GinVodiUtil::GetSuit(card), GinVodiUtil::GetRank(card)));
        std::ranges::sort(faces);
        return faces;
    }
    standin::Players::Info GetAccount(const std::string& role) {
        standin::Players::Info info;
        servers->GetHost().Do([&] { info = servers->GetPlayers().Find(role).value(); });
        return info;
    }
};

TEST_F(AtTables, ARoundOfEachKind) {
    servers->Control("crowd 1");
    Player a{*this, "a"};
    a.LogIn();
    for (const char* kind : {"", "TabPool_tr", "tournament"}) {
        SCOPED_TRACE(kind);
        const int64_t before = GetAccount(a.role).gold();
        const bool isTournament = kind == std::string("tournament");
        servers->Control("luck");
        servers->Control("pace 8");
        if (isTournament) {
            a.Click("btnTournament_tr");
            if (a.Comes("joinLogin_view")) a.Pass(0.5), a.Click("joinLogin_view/ViewNode_tr/btnClose_tr");
            ASSERT_TRUE(a.Comes("btn_policy_tr"));
            a.Pass(0.5);
            a.Click("btn_policy_tr");
            ASSERT_TRUE(a.Comes("btnSure_tr"));
            a.Pass(0.5);
            a.Click("btnSure_tr");
            a.Pass(0.5);
            servers->Control("tournament game");
            ASSERT_TRUE(a.Comes("btn_policy_tr"));
            a.Click("btn_policy_tr");
            ASSERT_TRUE(a.Comes("game_view"));
        } else {
            a.Enter(kind);
        }
        const char* result = isTournament ? "jiesuan_prix_view" : "jiesuan_view";
        ASSERT_TRUE(a.Until([&] { return a.Declare() || (a.Play(), false); }));
        servers->Control("pace 2");  // time to look at it
        ASSERT_TRUE(a.ResultComes(result));
        EXPECT_TRUE(a.Sees("winout_tr"));
        const auto account = GetAccount(a.role);
        EXPECT_TRUE(a.Until(
            [&] { return a.ReadMoney("getCoinNum_txt") == (isTournament ? account.prixscore() : account.gold()); }));
        a.Leave();
        EXPECT_NE(GetAccount(a.role).gold() == before, !isTournament);
    }
}

/// What is won besides the tables: bets on matches, and the tournament's prize.
TEST_F(AtTables, AnEveningBesideTheTables) {
    Player a{*this, "a"};
    a.LogIn();
    auto gold = [&] { return GetAccount(a.role).gold(); };
    auto showsGold = [&] { return a.Until([&] { return a.ReadMoney("headCoinLabel_txt") == gold(); }); };
    const std::string row = "mainScrollView/Viewport/Content/item_tr(Clone)/";
    a.Pass(1);
    a.Click("btnFootball_tr");
    ASSERT_TRUE(a.Comes(row + "aCoinText"));
    const auto before = GetAccount(a.role);
    ASSERT_TRUE(a.Until([&] {  // a match may begin, and be gone, while one looks at it
        if (gold() < before.gold() || GetAccount(a.role).gem() < before.gem()) return true;
        for (int side : {1, 2}) a.Do(fmt::format("click {}main_btn{}_new_tr", row, side));
        a.Do("click winningBetTip_view/ViewNode_tr/btnSure_tr");
        return false;
    }));
    a.Click("right_cho/option5_tr");
    const std::string result = "myScrollView/Viewport/Content/myitem_tr(Clone)/result_txt";
    ASSERT_TRUE(a.ResultComes(result));
    EXPECT_NE(a.ReadText(result).find("May win"), std::string::npos);
    servers->Control("matches");
    EXPECT_TRUE(a.Until([&] { return a.ReadText(result).find("May win") == std::string::npos; }));
    a.Click("winning_goals_view/btnClose_tr");
    EXPECT_TRUE(showsGold());

    a.Click("btnTournament_tr");
    if (a.Comes("joinLogin_view")) a.Pass(0.5), a.Click("joinLogin_view/ViewNode_tr/btnClose_tr");
    ASSERT_TRUE(a.Comes("btn_policy_tr"));
    a.Pass(0.5);
    a.Click("btn_policy_tr");
    ASSERT_TRUE(a.Comes("btnSure_tr"));
    a.Pass(0.5);
    a.Click("btnSure_tr");
    a.Pass(0.5);
    const int64_t signedUp = gold();
    servers->Control("tournament game");
    servers->Control("tournament award");
    ASSERT_TRUE(a.Comes("btn_policy_tr"));
    a.Pass(0.5);
    a.Click("btn_policy_tr");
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
    const int face = (GetAccount(guest.role).headinfo().icon() + 5) % 12;
    host.ChangeFace(face);
    servers->GetHost().Do([&] {  // nobody else is their friend, and they may talk
        for (Player* p : {&host, &guest}) {
            servers->GetPlayers().SetNote(p->role, "friends", "[]");
            auto player = *servers->GetPlayers().Find(p->role);
            player.set_exp(100);
            servers->GetPlayers().Save(player);
            standin::AddSeasonPoints(servers->GetLobby(), p->role, 0);
        }
    });
    for (Player* p : {&guest, &host}) {
        ASSERT_TRUE(p->Comes("lvup_view"));
        ASSERT_TRUE(p->Until([&] { return !p->Sees("lvup_view") && !p->Sees("rankUpdate_view"); }));
    }
    guest.OpenChat();
    guest.Click("inputCom_tr");
    guest.Do("type Hello from afar");
    guest.Do("key enter");
    host.OpenChat();
    ASSERT_TRUE(host.Until([&] {  // others talk too, and lines move
        const std::string line = host.FindLine("Hello from afar");
        return !line.empty() && host.Do("click " + line).empty();
    }));
    ASSERT_TRUE(host.Comes("btnAddFriend_tr"));
    host.Pass(0.5);
    host.Click("btnAddFriend_tr");
    ASSERT_TRUE(guest.Comes("addFriendPopNode"));
    guest.Pass(0.5);
    guest.Click("btnYes");
    guest.Do("key back");  // out of the chat
    host.Pass(1);
    host.Do("key back");
    host.Pass(1);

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
        p->Do("key back");
        p->Pass(1);
        EXPECT_TRUE(p->Sees("lobby_view_v2"));
    }

    host.Enter("TabPrivate_tr");
    host.Pass(1.5);
    host.Click("Invite_tr");
    host.Pass(0.6);  // the panel stands
    host.Click("tabs_tr/btnFriends_tr");
    ASSERT_TRUE(host.Comes("btnInvite"));
    host.Click("btnInvite");
    host.Click("privat_friends_view/ViewNode_tr/btnClose_tr");
    ASSERT_TRUE(guest.Comes("private_room"));
    guest.Pass(0.5);
    guest.Click("btnPolicy_tr");
    ASSERT_TRUE(guest.Comes("game_view"));
    EXPECT_FALSE(guest.Sees("Start_tr"));
    EXPECT_TRUE(guest.Until([&] { return GetTruth(host.role).table == GetTruth(guest.role).table; }));
    host.Pass(0.5);
    EXPECT_TRUE(guest.Until([&] {
        return guest.Do("tree").find(fmt::format("photoimg_{}]", face + 1)) != std::string::npos;
    })) << "they count from 1";

    // They talk: a phrase, a face that costs, and a line of their own. What is seen for a moment only is said again
    // until it was seen.
    const int64_t gold = GetAccount(host.role).gold();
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
        host.Do("click animojiScrollContent_tr/1");
        host.Pass(0.6);
        host.Do("click buyemoji_view_v1/Root_tr/ok_img");
        return guest.Do("wait popParent_tr/emoji 4").empty();
    }));
    const int64_t left = GetAccount(host.role).gold();
    EXPECT_LT(left, gold);
    EXPECT_EQ((gold - left) % 100, 0);
    EXPECT_TRUE(host.Until([&] { return host.ReadMoney("Coin_txt") == left; }));
    host.Pass(1);
    host.Click("chatBtn_tr");
    host.Pass(0.6);
    host.Click("inputCom_tr");
    host.Do("type Well met");
    host.Do("key enter");
    EXPECT_TRUE(host.Comes("tableChatZone_tr/view/content/globalChatItem(Clone)"));
    host.Click("globalChat_view/mask_tr");
    host.Pass(0.6);

    servers->Control("luck 1 " + guest.role);
    host.Click("Start_tr");
    int moves = 0;
    const auto play = [&] { return moves += host.Play() + guest.Play(), moves >= 8; };
    ASSERT_TRUE(host.Until(play));
    for (Player* p : {&host, &guest}) {
        EXPECT_EQ(p->GetHand(), GetHand(p->role));
        EXPECT_EQ(p->ReadMoney("Coin_txt"), GetAccount(p->role).gold());
    }

    ASSERT_TRUE(host.Until([&] {
        guest.Declare() || guest.Play();
        host.Play();
        return host.Sees("selfDeclare_tr");
    }));
    servers->Control("pace 1");  // time to come back and look at the result
    host.Do("click selfDeclare_tr");
    servers->Control("drop");  // whether the server has heard it or not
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
    const bool isFirst = GetAccount(guest.role).gold() > GetAccount(host.role).gold();
    host.Click(isFirst ? "friendsNode_tr/list_tr/view/content/row_tr(Clone)/head_img#1"
                       : "friendsNode_tr/list_tr/view/content/row_tr(Clone)/head_img#2");
    ASSERT_TRUE(host.Comes("btnRemoveFriend_tr"));
    host.Pass(0.5);
    host.Click("btnRemoveFriend_tr");
    ASSERT_TRUE(host.Comes("comPopWindow_view"));
    host.Pass(0.5);
    host.Click("comPopWindow_view/ViewNode_tr/btnSure_tr");
    EXPECT_TRUE(host.Comes("friendsNode_tr/empty_tr"));
}

TEST_F(AtTables, AFreeSeatIsForAFriend) {
    servers->Control("crowd 0");
    Player host{*this, "host"}, guest{*this, "guest"};
    host.LogIn();
    guest.LogIn();
    host.Click("lobbyItem_patti3(Clone)");
    ASSERT_TRUE(host.Comes("stake_0"));
    host.Pass(0.5);
    host.Click("stake_0");
    ASSERT_TRUE(host.Comes("teenPatti_view"));
    host.Pass(1.5);
    ASSERT_TRUE(host.Until([&] {
        host.Do("wait nothing 0.5");  // quicker taps are taken for one
        host.Click("head1_tr/1");
        return host.Sees("privat_friends_view");
    }));
    ASSERT_TRUE(host.Comes("btnInvite"));
    host.Pass(0.6);
    host.Click("btnInvite");  // people come before the company
    ASSERT_TRUE(guest.Comes("private_room"));
    guest.Pass(0.5);
    guest.Click("btnPolicy_tr");
    ASSERT_TRUE(guest.Comes("teenPatti_view"));
    EXPECT_TRUE(guest.Until([&] { return GetTruth(host.role).table == GetTruth(guest.role).table; }));
    EXPECT_TRUE(host.Until([&] { return GetTruth(host.role).isPlaying; })) << "it needs no host to begin";
}

TEST_F(AtTables, LettersPayWhatTheySay) {
    Player a{*this, "a"};
    a.LogIn();
    a.Pass(1);
    const auto before = GetAccount(a.role);
    ASSERT_TRUE(a.Comes("mailRedPoint_tr"));
    a.Click("btnMail_tr");
    ASSERT_TRUE(a.Comes("btn_rewards"));
    a.Click("btn_rewards");  // the newest: gold from a friend
    ASSERT_TRUE(a.Comes("gainedTitle_txt"));
    EXPECT_EQ(GetAccount(a.role).gold(), before.gold() + 300);
    a.Click("btnCollectAll_tr");
    ASSERT_TRUE(a.Comes("comPopWindow_view"));
    const auto after = GetAccount(a.role);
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
        if (dies) a.ComeBack();
        ASSERT_TRUE(a.Comes("GinLock_tr"));
        const std::string offer = a.ReadText("declareTime_txt");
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
        EXPECT_EQ(a.Do("wait gone transNode"), "");  // a toast
        const std::string all = a.Do("tree");
        const size_t now = std::ranges::count(all, '\n');
        if (things) {
            EXPECT_LE(now, things + 4) << "a toast's frame, but nothing of a table\n" << all;
        }
        things = now;
    }
    a.Click("btnSetting_tr");
    a.Pass(0.5);
    a.Click("btnGoogleConnect_tr");
    EXPECT_TRUE(a.Until([&] { return a.ReadText("name_txt") == "Desktop player"; }));
}

TEST_F(AtTables, TheOtherDeviceTakesTheSeat) {
    Player a{*this, "a"}, again{*this, "again"};
    a.LogIn();
    std::filesystem::copy(folder / "a", folder / "again", std::filesystem::copy_options::recursive);
    a.Enter();
    ASSERT_TRUE(a.Until([&] { return GetTruth(a.role).isPlaying; }));
    again.client = Start({"--guest", "--size", "640x360"}, again.device);
    ASSERT_EQ(again.Do("wait game_view 50"), "");
    ASSERT_TRUE(a.Comes("comPopWindow_view"));
    EXPECT_TRUE(again.Until([&] { return again.GetHand() == GetHand(a.role); }));
    a.Pass(1);
    a.Click("btnSure_tr");
    EXPECT_TRUE(a.Comes("login_view"));
    EXPECT_TRUE(again.Sees("game_view"));
}

}  // namespace
}  // namespace cr
