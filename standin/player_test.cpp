#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/stand_in_test.h"

namespace cr::standin {
namespace {

using enum eMsgId;

class PlayerServiceTest : public StandInTest {
protected:
    template <class M>
    static M Ask(Guest& who, eMsgId id, const google::protobuf::Message& request, eMsgId answer) {
        M message;
        EXPECT_TRUE(who.lobby.Ask(id, request, answer).Read(message));
        return message;
    }
    Players::Info Find(const std::string& role) {
        Players::Info info;
        all->GetHost().Do([&] { info = *all->GetPlayers().Find(role); });
        return info;
    }
    /// As a table counts a game.
    void Play(const std::string& role, bool hasWon, int exp = 0) {
        all->GetHost().Do([&] {
            auto player = *all->GetPlayers().Find(role);
            player.set_exp(player.exp() + exp);
            all->GetPlayers().Save(player);
            all->GetTables().mOnPlayed(role, {2, hasWon, 100});
        });
    }
};

TEST_F(PlayerServiceTest, RoundsMoveAPlayerOnTheLadder) {
    Guest guest(*this, "guest");
    Play(guest.role, false);
    EXPECT_EQ(Find(guest.role).annexs().seanson().score(), 0) << "nobody falls off it";
    for (int i = 0; i < 9; ++i) Play(guest.role, true);
    const auto season = Find(guest.role).annexs().seanson();
    EXPECT_EQ(season.score(), 540);
    EXPECT_EQ(season.seasonlev(), 5) << "the second tier";

    const int64_t gold = Find(guest.role).gold();
    gin::common::SeasonNeedIndex box;
    for (auto [index, isFull] : {std::pair{0, true}, {0, false}, {1, true}, {2, false}, {-1, false}, {99, false}}) {
        box.set_rewardindex(index);
        EXPECT_EQ(Ask<gin::common::SeasonGotStatus>(guest, CMD_C2S_ROLE_GET_SEASON_BOX_REWARD, box,
                                                    CMD_S2C_ROLE_GET_SEASON_BOX_REWARD)
                      .getstatus(),
                  isFull)
            << index;
    }
    EXPECT_EQ(Find(guest.role).gold(), gold + 15'000);
}

TEST_F(PlayerServiceTest, EachLevelIsPaidOnce) {
    Guest guest(*this, "guest");
    const int64_t gold = Find(guest.role).gold();
    const int hours = Find(guest.role).room_time();
    Play(guest.role, true, 100);  // from the first to the third
    all->GetHost().Advance(1.1);
    EXPECT_EQ(Find(guest.role).gold(), gold + 500 * (2 + 3));
    Play(guest.role, true, 0);
    all->GetHost().Advance(1.1);
    EXPECT_EQ(Find(guest.role).gold(), gold + 2500);
    EXPECT_EQ(Find(guest.role).room_time(), hours);
    Play(guest.role, true, 1000);
    all->GetHost().Advance(1.1);
    EXPECT_EQ(Find(guest.role).room_time(), hours + 3600) << "the tenth";
}

TEST_F(PlayerServiceTest, FacesAndNoticesAreKept) {
    Guest guest(*this, "guest");
    gin::role::SetPlayerInfo face;
    for (auto [head, error] : {std::pair{"7", eDone},
                               {"101", eDone},
                               {"12", eNotAllowed},
                               {"-1", eNotAllowed},
                               {"", eNotAllowed},
                               {"file:///x", eNotAllowed},
                               {"https://faces.example/a", eDone}}) {
        face.set_avator(head);
        EXPECT_EQ(guest.lobby.Ask(CMD_C2S_ROLE_SET_PLAYER_INFO, face, CMD_S2C_ROLE_SET_PLAYER_INFO).error, error)
            << head;
    }
    EXPECT_EQ(Find(guest.role).headinfo().avator(), "https://faces.example/a");
    EXPECT_TRUE(Find(guest.role).annexs().ispush());
    EXPECT_TRUE(Ask<gin::common::RetBoolMsg>(guest, CMD_C2S_ROLE_RECEIVE_FORWARD_NEWS, gin::common::EmptyMessage(),
                                             CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET)
                    .success());
    EXPECT_FALSE(Find(guest.role).annexs().ispush());
    gin::role::GetNeedPushFriens friends;
    friends.add_frole("900001");
    Ask<gin::common::RetBoolMsg>(guest, CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS, friends,
                                 CMD_S2C_ROLE_RET_NEED_FORWARD_NEWS);
    EXPECT_EQ(Ask<gin::role::RetFirebaseFriend>(guest, CMD_C2S_ROLE_GET_ONLINE_PUSH_FRIEND_LIST,
                                                gin::common::EmptyMessage(), CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST)
                  .frole_size(),
              1);
}

}  // namespace
}  // namespace cr::standin
