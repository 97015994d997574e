/*
 * Tests what a player's account goes through outside the tables, from a client's side: guests log
 * in, ask through their lobby link, and the answers are held against the saved account. Server
 * state is touched inside GetHost().Do, and hours or months pass through GetHost().Advance instead
 * of waiting. Rounds needn't be played, as the tests call mOnPlayed the way a table does. Start()
 * restarts the service, after which the tests log their guests in anew. Letters wait in the mail
 * until Collect opens them, so a test that counts gold has to know what lay there before.
 */
#include "contracts/game_betting.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/mailbox.h"
#include "standin/stand_in_test.h"

namespace cr::standin {
namespace {

using enum eMsgId;

class PlayerServiceTest : public StandInTest {
protected:
    // Sends a request and reads the answer as an M. If it can't be read, the test fails but goes
    // on with an empty message, so checks after it may fail as well.
    template <class M>
    static M Ask(Guest& who, eMsgId id, const google::protobuf::Message& request, eMsgId answer) {
        M message;
        EXPECT_TRUE(who.lobby.Ask(id, request, answer).Read(message));
        return message;
    }
    // Copies the account inside Do, so the result is a snapshot: after each step that may change
    // something, call it again. The role has to exist, as the pointer is followed unchecked.
    Players::Info Find(const std::string& role) {
        Players::Info info;
        all->GetHost().Do([&] { info = *all->GetPlayers().Find(role); });
        return info;
    }
    /// Opens all letters.
    static gin::role::RetClickCoreward Collect(Guest& who) {
        return Ask<gin::role::RetClickCoreward>(who, CMD_C2S_ROLE_GET_CLICK_COREWARD, gin::common::EmptyMessage(),
                                                CMD_S2C_ROLE_RET_CLICK_COREWARD);
    }
    /// What the next letter says to the client.
    static std::vector<std::string> ReadLetters(Guest& who) {
        // The mails come from the server here, although the id's name says C2S. Nothing is asked
        // for: Wait takes the message that a log-in or a new letter brings.
        gin::role::SetCollectMail mails;
        EXPECT_TRUE(who.lobby.Wait(CMD_C2S_ROLE_SET_COLLECT_MAIL).Read(mails));
        std::vector<std::string> letters;
        for (auto& mail : mails.data()) letters.push_back(mail.annexs().fomattext());
        return letters;
    }
    // The last letter of the list, or an empty text when there is none.
    static std::string ReadLetter(Guest& who) {
        const auto letters = ReadLetters(who);
        return letters.empty() ? "" : letters.back();
    }
    /// Who has read what everybody gets.
    std::unique_ptr<Guest> Meet(const char* account) {
        // Held by pointer, so that a test can log the guest out with reset, or in again under the
        // same account. Collecting first keeps a newcomer's letters out of later sums.
        auto guest = std::make_unique<Guest>(*this, account);
        Collect(*guest);
        return guest;
    }
    /// As a table counts a game.
    void Play(const std::string& role, bool hasWon, int exp = 0) {
        all->GetHost().Do([&] {
            // A changed copy is saved before mOnPlayed is called, so that whoever listens finds
            // the new experience in the account.
            auto player = *all->GetPlayers().Find(role);
            player.set_exp(player.exp() + exp);
            all->GetPlayers().Save(player);
            // A round of game type 2 with 100 as its winnings, passed even when the round is lost:
            // a listener has to look at hasWon.
            all->GetTables().mOnPlayed(role, {2, hasWon, 100});
        });
    }
};

TEST_F(PlayerServiceTest, RoundsMoveAPlayerOnTheLadder) {
    Guest guest(*this, "guest");
    // The loss comes first, at score 0, where a deduction would show as a negative score or as
    // less than 540 below.
    Play(guest.role, false);
    EXPECT_EQ(Find(guest.role).annexs().seanson().score(), 0) << "nobody falls off it";
    // Each win brings 60 points, and 9 * 60 = 540.
    for (int i = 0; i < 9; ++i) Play(guest.role, true);
    const auto season = Find(guest.role).annexs().seanson();
    EXPECT_EQ(season.score(), 540);
    EXPECT_EQ(season.seasonlev(), 5) << "the second tier";
    // Ten rounds, nine of them won, and 9 * 100 = 900; the lost round's 100 is left out.
    const auto wheel = Ask<gin::role::ReturnRouletteInfo>(
        guest, CMD_C2S_ROLE_QUERY_ROULETTE_INFO, gin::role::QueryRouletteInfo(), CMD_S2C_ROLE_RETURN_ROULETTE_INFO);
    EXPECT_THAT(wheel.task(), testing::ElementsAre(10, 9, 900, 10, 9, 900)) << "what others won doesn't count";

    const int64_t gold = Find(guest.role).gold();
    gin::common::SeasonNeedIndex box;
    // Box 0 opens once and is refused the second time. Box 1 opens because the second tier is
    // reached, box 2 doesn't yet, and -1 and 99 are no boxes at all.
    for (auto [index, isFull] : {std::pair{0, true}, {0, false}, {1, true}, {2, false}, {-1, false}, {99, false}}) {
        box.set_rewardindex(index);
        EXPECT_EQ(Ask<gin::common::SeasonGotStatus>(guest, CMD_C2S_ROLE_GET_SEASON_BOX_REWARD, box,
                                                    CMD_S2C_ROLE_GET_SEASON_BOX_REWARD)
                      .getstatus(),
                  isFull)
            << index;
    }
    // Boxes 0 and 1 together, 5,000 and 10,000; the four refusals paid nothing.
    EXPECT_EQ(Find(guest.role).gold(), gold + 15'000);
}

/// The house's best, and what they left unopened, find it in the mail: also who was away at midnight.
TEST_F(PlayerServiceTest, ASeasonLeavesNothingBehind) {
    // Two ways through the same change of season: one guest stays logged in with box 0 opened and
    // box 1 left, the other is away with box 0 left.
    auto here = Meet("here"), away = Meet("away");
    const std::string role = away->role;
    for (int i = 0; i < 9; ++i) Play(here->role, true);  // the second tier
    Play(role, true);
    gin::common::SeasonNeedIndex box;
    box.set_rewardindex(0);
    Ask<gin::common::SeasonGotStatus>(*here, CMD_C2S_ROLE_GET_SEASON_BOX_REWARD, box,
                                      CMD_S2C_ROLE_GET_SEASON_BOX_REWARD);
    auto rank = [](Guest& who) {
        return Ask<gin::role::SeasonRankDataS2C>(who, CMD_C2S_ROLE_PULL_SEASON_TOP_RANK, gin::role::SeasonRankDataC2S(),
                                                 CMD_S2C_ROLE_PULL_SEASON_TOP_RANK)
            .myrank();
    };
    EXPECT_EQ(rank(*here), 8);
    EXPECT_EQ(rank(*away), 10);
    // Logs out, so that the season ends while this player is away.
    away.reset();
    // Kept from before the change, since the letter names the old season while the account will
    // already show the new one.
    const int season = Find(role).annexs().seanson().seasonid();
    const std::string dates = Find(role).annexs().seanson().timedescript();

    std::time_t now = std::time(nullptr);
    std::tm month = *std::gmtime(&now);
    // Midnight at the start of next month, in UTC. In December tm_mon becomes 12, which timegm
    // turns into January of the next year.
    month = {.tm_mday = 1, .tm_mon = month.tm_mon + 1, .tm_year = month.tm_year};
    // Two seconds more, to be surely past the change.
    all->GetHost().Advance(static_cast<double>(timegm(&month) - now) + 2);
    away = std::make_unique<Guest>(*this, "away");
    // The season's prize and the unopened box come in one letter: 500,000 + 5,000 = 505,000, with
    // 50 gems.
    const std::string prizeAndBox = fmt::format("7#*505000##0##50##1#*{}#*{}", season, dates);
    EXPECT_THAT(ReadLetters(*away), testing::Contains(prizeAndBox));
    // And what lay ready for the day's rounds.
    for (auto [who, boxes] : {std::pair{here.get(), 10'000 + 3'000}, {away.get(), 5'000 + 500}}) {
        // Read before Collect, so that the sum below shows what the letters alone add.
        const auto had = Find(who->role);
        EXPECT_EQ(had.annexs().seanson().seasonid(), season + 1);
        EXPECT_EQ(had.annexs().seanson().score(), 0);
        // Nobody has a place in the new season before playing in it.
        EXPECT_EQ(rank(*who), 0);
        // For the guest who stayed: 500,000, box 1 with 10,000, and 3,000 for nine rounds. For the
        // one who was away: 500,000, box 0 with 5,000, and 500 for a single round.
        const auto sum = Collect(*who);
        EXPECT_EQ(sum.chipreward(), 500'000 + boxes);
        EXPECT_EQ(sum.gemreward(), 50);
        EXPECT_EQ(Find(who->role).gold(), had.gold() + 500'000 + boxes);
        EXPECT_FALSE(Collect(*who).success()) << "once";
    }
}

TEST_F(PlayerServiceTest, GiftsForRoundsThatNobodyCollectedComeByMail) {
    auto guest = Meet("guest");
    // Lost rounds count too: three of them make two gifts ready.
    for (int i = 0; i < 3; ++i) Play(guest->role, false);
    gin::role::OnlineReward first;
    // Gifts are numbered from 0, so this takes the first by hand and leaves the second to the
    // mail.
    first.set_num(0);
    Ask<gin::role::ReOnlineReward>(*guest, CMD_C2S_ROLE_ONLINE_REWARD, first, CMD_S2C_ROLE_ONLINE_REWARD);
    for (int gold : {1000, 0}) {  // of the second; and the next day, nothing
        all->GetHost().Advance(24 * 60 * 60);
        // The day's count of rounds starts again at 0, which is why the second midnight finds
        // nothing to send.
        EXPECT_EQ(Find(guest->role).annexs().todayboard(), 0);
        EXPECT_EQ(Collect(*guest).chipreward(), gold);
    }
}

TEST_F(PlayerServiceTest, EachLevelBringsALetter) {
    auto guest = Meet("guest");
    const auto before = Find(guest->role);
    // Reaching a level pays 500 times its number. 100 points of experience lead to level 3, for
    // 500 * (2 + 3) = 2,500; none bring nothing; 1,000 more lead to level 10, for 500 * 49 =
    // 24,500. The hours count from the start of the test, not from the evening before.
    const struct {
        int exp, gold, hours;
    } kEvenings[] = {{100, 500 * (2 + 3), 0}, {0, 0, 0}, {1000, 500 * (4 + 5 + 6 + 7 + 8 + 9 + 10), 1}};
    int64_t gold = before.gold();
    for (const auto& evening : kEvenings) {
        SCOPED_TRACE(evening.exp);
        Play(guest->role, true, evening.exp);
        EXPECT_EQ(Find(guest->role).gold(), gold) << "it waits in the mail";
        EXPECT_EQ(Collect(*guest).chipreward(), evening.gold);
        // The sum is raised inside the check, so that the next evening starts from what has been
        // collected.
        EXPECT_EQ(Find(guest->role).gold(), gold += evening.gold);
        EXPECT_EQ(Find(guest->role).room_time(), before.room_time() + evening.hours * 3600);
    }
    Play(guest->role, true, 300);
    // Level 11 pays 500 * 11 = 5,500, and the letter ends with the level. It is read but not
    // collected.
    EXPECT_EQ(ReadLetter(*guest), "2#*5500##0#*11");
    all->GetHost().Do([&] {
        // Posts small letters until Post refuses one, which leaves the box full.
        for (Mailbox box(all->GetLobby()); box.Post(guest->role, {.points = 1});) continue;
    });
    Play(guest->role, true, 300);
    // Level 12 pays 500 * 12 = 6,000 straight into the account. The 5,500 of level 11 still wait
    // in the mail, so they are missing from this sum.
    EXPECT_EQ(Find(guest->role).gold(), gold + 6000) << "no room for a letter";
}

TEST_F(PlayerServiceTest, AnInvitationPaysBothOnce) {
    auto host = Meet("host"), guest = Meet("guest"), late = Meet("late");
    // The code is the host's role. The answer is 1 when it is taken, 2 when it names oneself or
    // nobody, and 3 when this guest has already used one.
    auto redeem = [](Guest& who, const std::string& role) {
        gin::role::InvitationCodeReward code;
        code.set_code(role);
        return Ask<gin::role::InvitationCodeRewardRet>(who, CMD_C2S_ROLE_INVITATION_CODE_REWARD, code,
                                                       CMD_S2C_ROLE_INVITATION_CODE_RETURN)
            .success();
    };
    EXPECT_EQ(redeem(*guest, guest->role), 2) << "one's own";
    EXPECT_EQ(redeem(*guest, "nobody"), 2);
    // The two wrong codes before didn't use up the guest's one try.
    EXPECT_EQ(redeem(*guest, host->role), 1);
    EXPECT_EQ(redeem(*guest, host->role), 3);
    // The letters and the used code have to outlive the service, so the rest is checked after a
    // restart and with new links.
    Start();
    host = std::make_unique<Guest>(*this, "host"), guest = std::make_unique<Guest>(*this, "guest");
    late = std::make_unique<Guest>(*this, "late");
    auto name = [&](const Guest& who) { return Find(who.role).headinfo().name(); };
    // Each letter names the other one. Both get 5,000 in gold, and the host 50 season points
    // besides.
    EXPECT_EQ(ReadLetter(*guest), "3#*5000##0#*0##" + name(*host) + "##5000");
    EXPECT_EQ(ReadLetter(*host), "3#*5000##0##50##8#*1##" + name(*guest) + "##5000##50");
    const auto thanks = Collect(*host);
    EXPECT_TRUE(thanks.chipreward() == 5000 && thanks.seasonscore() == 50);
    EXPECT_EQ(Collect(*guest).chipreward(), 5000);
    // The code is another player's, and still refused: a guest is invited once, not once by each
    // host.
    EXPECT_EQ(redeem(*guest, late->role), 3) << "also after a restart";

    // Writes the count of guests into the host's note, which saves inviting fifty accounts.
    all->GetHost().Do([&] { all->GetPlayers().SetNote(host->role, "has invited", "50"); });
    // The newcomer's code is still taken and paid; it is the host who gets nothing beyond fifty.
    EXPECT_EQ(redeem(*late, host->role), 1);
    EXPECT_EQ(Collect(*late).chipreward(), 5000);
    EXPECT_EQ(Collect(*host).chipreward(), 0) << "fifty count";
}

/// By the servers' clock, and past midnight.
TEST_F(PlayerServiceTest, AFriendsGiftWaitsForOnesOwn) {
    auto guest = Meet("guest");
    gin::role::SendFriendGiftReq gift;
    gift.set_gifttype(7);
    gift.set_frole("900001");  // has sent one to who is new
    gin::role::CollectBlessGiftReq take;
    take.set_frole("900001");
    auto give = [&] {
        // Here 0 means that the gift was sent, unlike the answer to an invitation code, where 1 is
        // the good one.
        return Ask<gin::role::SendFriendGiftRes>(*guest, CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift,
                                                 CMD_S2C_ROLE_SEND_FRIEND_GIFT)
                   .success() == 0;
    };
    auto collect = [&] {
        return Ask<gin::role::CollectBlessGiftRes>(*guest, CMD_C2S_ROLE_COLLECT_BLESS_GIFT, take,
                                                   CMD_S2C_ROLE_COLLECT_BLESS_GIFT)
            .seasonscore();
    };
    // A day later the friend's gift is still there, but it can't be taken before one's own is
    // sent.
    all->GetHost().Advance(24 * 60 * 60);
    EXPECT_EQ(collect(), 0) << "nothing was sent back";
    EXPECT_TRUE(give());
    // A second gift to the same friend on the same day is refused.
    EXPECT_FALSE(give());
    EXPECT_EQ(collect(), 10);
    EXPECT_EQ(collect(), 0);
    // The friend answers after a moment with another gift, which can be taken at once, as one's
    // own has been sent already.
    all->GetHost().Advance(5);  // the answer to the own gift
    EXPECT_EQ(collect(), 10);
    EXPECT_EQ(collect(), 0);
}

TEST_F(PlayerServiceTest, ARatingIsPaidOnce) {
    Guest guest(*this, "guest");
    const int64_t gold = Find(guest.role).gold();
    gin::role::C2SStar rating;
    rating.set_msg("");
    // Ratings go from 1 to 5, so 0 and 6 are refused, and neither uses up the one rating. The 4 is
    // taken and paid, and the 5 comes too late.
    for (auto [stars, error] : {std::pair{0, eNotAllowed}, {6, eNotAllowed}, {4, eDone}, {5, eNotAllowed}}) {
        rating.set_star(stars);
        EXPECT_EQ(guest.lobby.Ask(CMD_C2S_ROLE_STAR, rating, CMD_S2C_ROLE_STAR).error, error) << stars;
    }
    EXPECT_EQ(Find(guest.role).gold(), gold + 5000);
    // A set comment() means that no rating is to be asked for, which the next test relies on as
    // well.
    EXPECT_TRUE(Find(guest.role).annexs().comment());
    gin::role::ReportBug report;
    report.set_text("The lamp flickers.");
    EXPECT_EQ(guest.lobby.Ask(CMD_C2S_ROLE_REPORT_BUG, report, CMD_S2C_ROLE_REPORT_BUG).error, eDone);
}

/// A client opens a page for each of these.
TEST_F(PlayerServiceTest, NothingIsDueBeforeTheFirstRound) {
    auto guest = std::make_unique<Guest>(*this, "guest");
    const std::string role = guest->role;
    auto play = [&](int rounds) {
        for (int i = 0; i < rounds; ++i) {
            all->GetHost().Do([&] {
                auto player = *all->GetPlayers().Find(role);
                // Play leaves the count of lost rounds alone, where a real table would raise it,
                // so it is done here before the round is reported.
                player.set_lost(player.lost() + 1);
                all->GetPlayers().Save(player);
            });
            Play(role, false);
        }
    };
    /// The sign-in's day, and whether a rating is asked for.
    auto due = [&] {
        const auto annex = Find(role).annexs();
        // The first is 0 while sendtype isn't set, whatever sevenday says. The second is true
        // while comment() isn't set.
        return std::pair(annex.sendtype() ? annex.sevenday() : 0, !annex.comment());
    };
    /// By lobbies since the log-in.
    auto spins = [&] {
        std::string shown;
        // A new log-in, so that the count of lobbies starts again.
        guest = std::make_unique<Guest>(*this, "guest");
        for (int i = 0; i < 4; ++i) {
            // A request that isn't due gets no answer, and waiting for one would hang. So a
            // keepalive follows each, and its answer marks the end: if the spin's data came before
            // it, the lobby gets a star, otherwise a dash. This needs the server to answer in
            // order.
            guest->lobby.Send(CMD_C2S_ROLE_LUCKY_SPIN_DATA, gin::common::EmptyMessage());
            guest->lobby.Send(CMD_C2S_ROLE_KEEPALIVE, gin::common::KeepAlive());
            char sign = '-';
            // Also stops at a broken link, which would never bring the keepalive's answer.
            for (eMsgId id{}; id != CMD_S2C_ROLE_KEEPALIVE && !guest->lobby.error;)
                if ((id = guest->lobby.Next().id) == CMD_S2C_ROLE_LUCKY_SPIN_DATA) sign = '*';
            shown += sign;
        }
        return shown;
    };
    EXPECT_EQ(due(), std::pair(0, false));
    EXPECT_EQ(spins(), "----");
    // Days alone bring nothing; a round has to be played first.
    all->GetHost().Advance(24 * 60 * 60);
    EXPECT_EQ(due(), std::pair(0, false));
    play(1);
    EXPECT_EQ(due(), std::pair(1, false));
    // After the first round the spin shows in the second lobby after a log-in, and not again in
    // the two that follow.
    EXPECT_EQ(spins(), "-*--");
    // With the one before, this makes ten rounds, and the rating is due.
    play(9);
    EXPECT_EQ(due(), std::pair(1, true));
    play(1);
    // After the eleventh round it isn't asked for any more, though none was given.
    EXPECT_EQ(due(), std::pair(1, false));
}

TEST_F(PlayerServiceTest, FacesAndNoticesAreKept) {
    Guest guest(*this, "guest");
    gin::role::SetPlayerInfo face;
    // Some numbers are faces and others aren't: 7 and 101 are taken, 12 and -1 refused. Of the two
    // addresses, the one with https is taken and the one with file isn't.
    for (auto [head, error] : {std::pair{"7", eDone},
                               {"101", eDone},
                               {"12", eNotAllowed},
                               {"-1", eNotAllowed},
                               {"", eDone},
                               {"file:///x", eNotAllowed},
                               {"https://faces.example/a", eDone}}) {
        face.set_avator(head);
        EXPECT_EQ(guest.lobby.Ask(CMD_C2S_ROLE_SET_PLAYER_INFO, face, CMD_S2C_ROLE_SET_PLAYER_INFO).error, error)
            << head;
    }
    // The last accepted face stays.
    EXPECT_EQ(Find(guest.role).headinfo().avator(), "https://faces.example/a");
    // Notices are on for a new player, and the request below turns them off.
    EXPECT_TRUE(Find(guest.role).annexs().ispush());
    EXPECT_TRUE(Ask<gin::common::RetBoolMsg>(guest, CMD_C2S_ROLE_RECEIVE_FORWARD_NEWS, gin::common::EmptyMessage(),
                                             CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET)
                    .success());
    EXPECT_FALSE(Find(guest.role).annexs().ispush());
    gin::role::GetNeedPushFriens friends;
    friends.add_frole("900001");
    Ask<gin::common::RetBoolMsg>(guest, CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS, friends,
                                 CMD_S2C_ROLE_RET_NEED_FORWARD_NEWS);
    // The list was sent and is now asked for again, to see that the one friend in it was kept.
    EXPECT_EQ(Ask<gin::role::RetFirebaseFriend>(guest, CMD_C2S_ROLE_GET_ONLINE_PUSH_FRIEND_LIST,
                                                gin::common::EmptyMessage(), CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST)
                  .frole_size(),
              1);
}

TEST_F(PlayerServiceTest, OthersAtTheTableSeeANewFace) {
    Guest guest(*this, "guest"), other(*this, "other");
    gin::role::SetPlayerInfo face;
    // Sent as text, but others at the table get it as the number in icon.
    face.set_avator("7");
    guest.lobby.Ask(CMD_C2S_ROLE_SET_PLAYER_INFO, face, CMD_S2C_ROLE_SET_PLAYER_INFO);
    gin::role::AreaChangeC2S area;
    area.set_area(1 << 6);
    // Face and area are both set before the guest sits down, so the table has to take them from
    // the account.
    guest.lobby.Ask(CMD_C2S_ROLE_COMFIRM_AREA_CHANGE, area, CMD_S2C_ROLE_COMFIRM_AREA_CHANGE);
    all->GetHost().Do([&] { all->GetTables().mCrowd = 0; });
    EXPECT_EQ(guest.Match(), eDone);
    guest.Sit();
    EXPECT_EQ(other.Match(), eDone);
    gin::game::EnterGameRsp seats;
    // What the second guest is told on entering lists the players at the table. If the two had
    // come to different tables, the search below would find nobody.
    ASSERT_TRUE(other.Sit().Read(seats));
    const auto seen = std::ranges::find(seats.players(), guest.role, [](auto& p) { return p.info().roleid(); });
    ASSERT_NE(seen, seats.players().end());
    EXPECT_EQ(seen->info().headinfo().icon(), 7);
    EXPECT_EQ(seen->info().area(), 1 << 6);
}

TEST_F(PlayerServiceTest, ATournamentFromSignUpToAward) {
    using namespace gin::role;
    Guest guest(*this, "guest"), other(*this, "other");
    PrixSignUpC2S sign;
    // Type 100 is the tournament's game, also in the rounds reported below.
    sign.set_gametype(100);
    auto signUp = [&](Guest& who) {
        return Ask<PrixSignUpS2C>(who, CMD_C2S_ROLE_PRIX_SIGNUP, sign, CMD_S2C_ROLE_PRIX_SIGNUP).result();
    };
    auto play = [&](Guest& who, int chips) {
        all->GetHost().Do([&] {
            // The last amount is the tournament's chips, apart from gold and gems; a lost round
            // passes it below zero.
            EXPECT_TRUE(all->GetPlayers().Pay(who.role, 0, 0, chips));
            all->GetTables().mOnPlayed(who.role, {100, chips > 0, chips});
        });
    };
    auto rank = [&](Guest& who) { return Ask<PrixRankS2C>(who, CMD_C2S_ROLE_PRIX_RANK, sign, CMD_S2C_ROLE_PRIX_RANK); };
    const auto before = Find(guest.role);
    // Here 0 means signed up; other numbers say why not.
    EXPECT_EQ(signUp(guest), 0);
    EXPECT_NE(signUp(guest), 0) << "once";
    EXPECT_EQ(Find(guest.role).gem(), before.gem() - 10);
    // Takes away exactly the gems there are, so that the fee of 10 can't be paid.
    all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(other.role, 0, -Find(other.role).gem())); });
    EXPECT_EQ(signUp(other), 166) << "who has no gems";

    // Sign-up lasts 240 seconds, so this is just past its end.
    all->GetHost().Advance(241);
    EXPECT_NE(signUp(other), 0) << "too late";
    play(other, 900'000);  // plays, but not in this one
    play(guest, 500'000);
    auto list = rank(guest);
    EXPECT_EQ(list.myrank().rankno(), 1);
    // Who signs up starts with 10,000, and 500,000 are won on top.
    EXPECT_EQ(list.toprank(0).scores(), 510'000);
    EXPECT_EQ(list.toprank_size(), 20);
    EXPECT_FALSE(rank(other).has_myrank());
    const int pool =
        Ask<PrixSignUpInfoS2C>(guest, CMD_C2S_ROLE_PRIX_SIGNUP_INFO, sign, CMD_S2C_ROLE_PRIX_SIGNUP_INFO).poolgold();
    // A row further down, reduced to one number, to see below whether it has changed.
    const int first = list.toprank(5).scores() + list.toprank(5).totaltimes();
    all->GetHost().Advance(700);
    list = rank(guest);
    EXPECT_NE(list.toprank(5).scores() + list.toprank(5).totaltimes(), first) << "the others play too";

    // Sign-up takes 240 seconds and play 1,500, which ends at 1,740. The clock now stands at 241 +
    // 700 + 801 = 1,742, so the round that follows comes too late to count.
    all->GetHost().Advance(801);
    play(guest, -400'000);  // a round that took too long
    EXPECT_EQ(rank(guest).myrank().rankno(), 1);
    // The first place gets a quarter of the pool. Asking again is refused and pays nothing.
    for (int gold : {pool / 4, 0}) {
        const int64_t had = Find(guest.role).gold();
        const auto answer = guest.lobby.Ask(CMD_C2S_ROLE_PRIX_GET_REWARD, sign, CMD_S2C_ROLE_PRIX_RET_REWARD);
        EXPECT_EQ(answer.error, gold ? eDone : eNotAllowed);
        EXPECT_EQ(Find(guest.role).gold(), had + gold);
    }
    all->GetHost().Advance(241);
    EXPECT_EQ(signUp(guest), 0) << "the next one";
    // The 500,000 from before are gone: the next tournament starts from 10,000 again.
    EXPECT_EQ(Find(guest.role).prixscore(), 10'000);

    // Goes straight to the play, without waiting for the sign-up to end; the award is called in
    // the same way below.
    all->Control("tournament game");
    play(guest, 1);
    EXPECT_EQ(rank(guest).myrank().rankno(), 1);
    all->Control("tournament award");
    PrixGetRewardS2C prize;
    EXPECT_TRUE(guest.lobby.Ask(CMD_C2S_ROLE_PRIX_GET_REWARD, sign, CMD_S2C_ROLE_PRIX_RET_REWARD).Read(prize));
    // The place at the end isn't known beforehand, so the check ties the two together: a quarter
    // of the pool if and only if the place shown is the first.
    EXPECT_EQ(prize.gold() == pool / 4, rank(guest).myrank().rankno() == 1) << "cut short, it pays the place it shows";
}

TEST_F(PlayerServiceTest, ATournamentGoesOnWhereItWasAfterARestart) {
    using namespace gin::role;
    PrixSignUpC2S sign;
    sign.set_gametype(100);
    auto guest = std::make_unique<Guest>(*this, "guest");
    const std::string role = guest->role;
    EXPECT_EQ(Ask<PrixSignUpS2C>(*guest, CMD_C2S_ROLE_PRIX_SIGNUP, sign, CMD_S2C_ROLE_PRIX_SIGNUP).result(), 0);
    // Taken after the fee was paid, so that a second fee or a refund at a restart would show.
    const auto paid = Find(role);
    auto rank = [&] { return Ask<PrixRankS2C>(*guest, CMD_C2S_ROLE_PRIX_RANK, sign, CMD_S2C_ROLE_PRIX_RANK); };
    // The seconds add up to 0, 100, 740 and 1,739. Sign-up (1) ends at 240, which leaves 240 and
    // 140; play (2) ends at 1,740, which leaves 1,000 and 1.
    const struct { int seconds, state, left; } kEvenings[] = {{0, 1, 240}, {100, 1, 140}, {640, 2, 1000}, {999, 2, 1}};
    for (const auto& evening : kEvenings) {
        SCOPED_TRACE(evening.left);
        all->GetHost().Advance(evening.seconds);
        all->GetHost().Do([&] {  // a round against one of the others, in its time
            // No rival can be had during sign-up, so the first two evenings pass without a round
            // and the last two bring a win each.
            if (all->GetTables().mChooseRival(role, 100).roleid().empty()) return;
            EXPECT_TRUE(all->GetPlayers().Pay(role, 0, 0, 50'000));
            all->GetTables().mOnPlayed(role, {100, true, 50'000});
        });
        // The whole ranking as text, so that a change in any row at the restart shows.
        const std::string places = rank().DebugString();
        // Taken before the restart, which itself takes time: the end has to lie between this
        // moment and the one after the log-in, both with the seconds left added.
        const int64_t now = std::time(nullptr);
        Start();
        guest = std::make_unique<Guest>(*this, "guest");
        PrixState state;
        ASSERT_TRUE(guest->lobby.Wait(CMD_S2C_ROLE_PRIX_STATE).Read(state));
        EXPECT_TRUE(state.issigned());
        EXPECT_EQ(state.state(), evening.state);
        EXPECT_GE(state.endsec(), now + evening.left);
        EXPECT_LE(state.endsec(), std::time(nullptr) + evening.left);
        EXPECT_EQ(rank().DebugString(), places);
        EXPECT_TRUE(Find(role).gold() == paid.gold() && Find(role).gem() == paid.gem());
    }
    // One second past the end of play. The mail is emptied first, so that the prize is the letter
    // found after the restart.
    all->GetHost().Advance(2);
    Collect(*guest);
    Start();
    guest = std::make_unique<Guest>(*this, "guest");
    // A dot stands for each star of the letter, as a star has a meaning of its own in the pattern.
    EXPECT_THAT(ReadLetter(*guest), testing::MatchesRegex("5#.26250##0#.1##21##.*##26250##2##2"))
        << "a prize that was left behind is in the mail, once";
    EXPECT_EQ(Collect(*guest).chipreward(), 26'250);
    // Another restart, to see that a prize already collected isn't sent again.
    Start();
    guest = std::make_unique<Guest>(*this, "guest");
    EXPECT_EQ(Collect(*guest).chipreward(), 0);
}

TEST_F(PlayerServiceTest, BetsOnMatchesArePaidAsTheLogSays) {
    using namespace gin::game;
    Guest guest(*this, "guest");
    // Plenty of both, so that no bet should fail for want of money.
    all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(guest.role, 5'000'000, 5'000)); });
    WinningGoalsLabel label;
    label.set_roleid(guest.role);
    const auto offered = Ask<WinningGoalsData>(guest, CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL, label,
                                               CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL);
    ASSERT_GT(offered.data_size(), 20);
    const auto before = Find(guest.role);
    int64_t gold = before.gold(), gems = before.gem();
    WinningGoalsBetItem bet;
    bet.set_roleid(guest.role);
    auto place = [&](int64_t race, int target) {
        bet.set_raceid(race);
        bet.set_label("");
        bet.set_bettarget(target);
        return guest.lobby.Ask(CMD_C2S_BET_WINNINGGOALS_BY_RACE_ID, bet, CMD_S2C_RET_BET_WINNINGGOALS_RESULT).error;
    };
    int bets = 0;
    for (auto& m : offered.data()) {
        // Race numbers are multiples of 80, so this bets on the two sides in turn: 160 / 80 = 2
        // gives side 1, and 240 / 80 = 3 gives side 2.
        const int target = 1 + m.raceid() / 80 % 2;
        // A race can be closed for one side and open for the other.
        const bool isOpen = !(target == 1 ? m.aforbidbet() : m.bforbidbet());
        EXPECT_EQ(place(m.raceid(), target) == eDone, isOpen);
        EXPECT_NE(place(m.raceid(), target), eDone) << "one each";
        if (!isOpen) continue;
        // Counted along with the stake below, which is in gems where currencycategory isn't 0 and
        // in gold otherwise.
        ++bets;
        (m.currencycategory() ? gems : gold) -= m.currencycategory() ? m.singlebetgem() : m.singlebetgold();
    }
    // A side that doesn't exist, then races that aren't offered: zero, a negative number, one
    // between two multiples of 80, and one far ahead.
    for (auto [race, target] : {std::pair{offered.data(0).raceid(), 3},
                                {int64_t{0}, 1},
                                {int64_t{-80}, 1},
                                {offered.data(0).raceid() + 1, 1},
                                {offered.data(0).raceid() + 80'000, 1}})
        EXPECT_NE(place(race, target), eDone);
    // Exact sums, so neither a refused bet nor a second try may have cost anything.
    EXPECT_EQ(Find(guest.role).gold(), gold);
    EXPECT_EQ(Find(guest.role).gem(), gems);

    // Long enough for each race that was bet on to be over, which datastate 3 shows below.
    all->GetHost().Advance(3000);
    WinningGoalsBetLogReq ask;
    ask.set_roleid(guest.role);
    int rows = 0;
    // Pages count from 1. The rows of all four together have to make up the bets, so none may be
    // missing or come twice.
    for (int page = 1; page < 5; ++page) {
        ask.set_pagenum(page);
        const auto log =
            Ask<WinningGoalsBetLogData>(guest, CMD_C2S_GET_BET_LOG_WINNINGGOALS, ask, CMD_S2C_RET_BET_LOG_WINNINGGOALS);
        EXPECT_EQ(log.totalnum(), bets);
        for (auto& row : log.data()) {
            ++rows;
            const auto& m = row.race();
            EXPECT_EQ(m.datastate(), 3);
            const int stake = m.currencycategory() ? m.singlebetgem() : m.singlebetgold();
            // Side b gets atoconcede on top of its score. With 2 to 1 and 1 conceded it is 2 to 2:
            // winner 0, and the stake comes back.
            const int b = m.bscore() + m.atoconcede(), winner = m.ascore() == b ? 0 : m.ascore() > b ? 1 : 2;
            const float other = static_cast<float>(row.bettarget() == 1 ? m.bbetamount() : m.abetamount());
            const float same = static_cast<float>(row.bettarget() == 1 ? m.abettotal() : m.bbettotal());
            // Kept in float and cut to an integer at the end, since the sums below have to match
            // to the last coin. With other at 1,000, same at 10 and a stake of 100, a won bet pays
            // 0.9 * 1,000 / 10 + 100 = 190.
            const int won = !winner                     ? stake
                            : winner == row.bettarget() ? static_cast<int>(0.9f * other / same + stake)
                                                        : 0;
            (m.currencycategory() ? gems : gold) += won;
        }
    }
    EXPECT_EQ(rows, bets);
    Collect(guest);
    EXPECT_EQ(Find(guest.role).gold(), gold + 500 + 300) << "with the letters for who is new";
    // The newcomer's letters hold 10 gems as well.
    EXPECT_EQ(Find(guest.role).gem(), gems + 10);
    const auto club =
        Ask<gin::role::QuizRankS2C>(guest, CMD_C2S_GET_QUIZ_RANK, gin::common::EmptyMessage(), CMD_S2C_RET_QUIZ_RANK);
    EXPECT_EQ(club.myrank().role(), guest.role);
    EXPECT_GT(club.myrank().wintimes(), 0);
}

TEST_F(PlayerServiceTest, GemsForAFriend) {
    Guest guest(*this, "guest");
    // Pays the difference, so that the guest has exactly 650 whatever a new account starts with.
    all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(guest.role, 0, 650 - Find(guest.role).gem())); });
    gin::role::SendFriendGiftReq gift;
    gift.set_gifttype(1);
    struct Case {
        const char* to;
        int size, gems;
    };
    // Size 2 costs 500 and size 1 costs 100. So 650 falls to 150, the second large gift can't be
    // paid, and a small one leaves 50. Sizes 0 and 5 don't exist, nor does the last receiver, and
    // none of these costs anything.
    for (const Case& c : {Case{"900001", 2, 150}, Case{"900001", 2, 150}, Case{"900001", 1, 50}, Case{"900001", 0, 50},
                          Case{"900001", 5, 50}, Case{"nobody", 1, 50}}) {
        const int before = Find(guest.role).gem();
        gift.set_frole(c.to);
        gift.set_gemlev(c.size);
        const auto answer = Ask<gin::role::SendFriendGiftRes>(guest, CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift,
                                                              CMD_S2C_ROLE_SEND_FRIEND_GIFT);
        // The answer says done exactly when gems have left the account.
        EXPECT_EQ(answer.success() == 0, c.gems < before);
        EXPECT_EQ(Find(guest.role).gem(), c.gems);
    }

    Guest friendly(*this, "friendly");
    gin::common::FriendRequest ask;
    ask.set_fid(friendly.role);
    // Makes the two friends: one asks, the other agrees. Each waits for the server's message
    // before the next step, so that the steps can't overtake each other.
    guest.lobby.Send(CMD_C2S_ROLE_GET_RECEIVE_FRIEND_REQUESTS, ask);
    friendly.lobby.Wait(CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS);
    ask.set_fid(guest.role);
    friendly.lobby.Send(CMD_C2S_ROLE_GET_AGREE_ADD_FRIEND, ask);
    guest.lobby.Wait(CMD_S2C_ROLE_RET_FRIEND_FOR_AM_INFO);
    // With the 50 left over this makes 100, the price of one small gift.
    all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(guest.role, 0, 50)); });
    // Empties the mail, so that the next Collect shows the gift alone.
    Collect(friendly);
    const int had = Find(friendly.role).gem();
    gift.set_frole(friendly.role);
    gift.set_gemlev(1);
    Ask<gin::role::SendFriendGiftRes>(guest, CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift, CMD_S2C_ROLE_SEND_FRIEND_GIFT);
    EXPECT_EQ(Find(guest.role).gem(), 0);
    // Of the 100 paid, 90 arrive.
    EXPECT_EQ(Collect(friendly).gemreward(), 90);
    EXPECT_EQ(Find(friendly.role).gem(), had + 90);

    all->GetHost().Do([&] {
        EXPECT_TRUE(all->GetPlayers().Pay(guest.role, 0, 100));
        // Fills the friend's box until Post refuses, so that a gift has nowhere to go.
        for (Mailbox box(all->GetLobby()); box.Post(friendly.role, {.gold = 1});) continue;
    });
    EXPECT_NE(
        Ask<gin::role::SendFriendGiftRes>(guest, CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift, CMD_S2C_ROLE_SEND_FRIEND_GIFT)
            .success(),
        0);
    // The price isn't taken when the letter can't be delivered.
    EXPECT_EQ(Find(guest.role).gem(), 100) << "their box is full";
}

}  // namespace
}  // namespace cr::standin
