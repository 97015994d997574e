#include <gmock/gmock.h>

#include <random>

#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "core/button_warp.h"
#include "core/xlua_mgr.h"
#include "engine/robot.h"
#include "games/teenpatti/entries.h"
#include "games/teenpatti/stages.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/view.h"
#include "lobby/entry_util.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "table/scene.h"

/// Whole rounds at the tables of the stand-in server.
namespace cr {
namespace {

using enum eMsgId;
using Truth = standin::Table::Truth;

class PattiPlay : public ServerRig {
protected:
    PattiPlay() {
        SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
        RegistTeenPatti();
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !Role().empty(); }));
        all.GetHost().Do([&] {
            all.GetTables().mPace = 100;
            EXPECT_TRUE(all.GetPlayers().Pay(Role(), 40'000, 200'000));
        });
        XLuaMgr::Instance()->LoadLua();
    }
    static std::string Role() { return RoleInfo::Instance()->mSelfId(); }
    static TeenPattiData& Table() { return *TeenPattiData::Get(); }
    static void Tell(eMsg id, const Extra& extra = {}) { MsgMgr::Instance()->SendMsg(0, id, extra); }
    static bool IsHere() { return TeenPattiData::Get() && Table().mIsInGame; }

    void Pass(double seconds = 0.05) {
        all.GetHost().Advance(seconds);
        Frame(seconds);
    }
    template <class F>
    [[nodiscard]] bool Passes(F holds) {
        return Until([&] {
            if (holds()) return true;
            Pass();
            return false;
        });
    }
    void Enter(PlayMethodType game = PlayMethodType::Play_TeenPatti) {
        auto* lobby = GameLobby::Instance();
        lobby->mCurChooseGameType = game;
        lobby->mCurPointIndex = 0;
        ASSERT_TRUE(GinEntryUtil::EnterGame(0, false));
        ASSERT_TRUE(Until([] { return IsHere() && Table().mPlayers.GetSelf(); }))
            << log.All().substr(std::max<size_t>(log.All().size(), 3000) - 3000);
    }
    void Leave() { Tell(eMsg::ePlayStage, eTeenPattiStage::eBack2Lobby); }
    bool IsMyMove() { return IsHere() && Table().CanBet(); }

    Truth GetTruth() {
        Truth mine;
        all.GetHost().Do([&] {
            for (auto& t : all.GetTables().GetTruth())
                if (t.money.contains(Role())) mine = t;
        });
        return mine;
    }
    void CutLink() {
        auto links = all.GetServer().GetLinks();
        all.GetHost().Do([&] {
            for (auto& link : links)
                if (link->GetPath() == standin::Tables::kPath) link->Drop();
        });
    }
    bool Chance(int percent) { return static_cast<int>(mRandom() % 100) < percent; }

    /// All that the players see of the table, but for what is there for a moment only.
    std::string GetPicture() {
        std::string tree = Robot(*engine).Do("tree teenPatti_view"), picture;
        size_t from = 0;
        for (size_t to; (to = tree.find('\n', from)) != tree.npos; from = to + 1) {
            const std::string line = tree.substr(from, to - from);
            const bool isMoving = line.find("think_text") != line.npos;
            if (!isMoving && line.find("(hidden)") == line.npos) picture += line + "\n";
        }
        return picture;
    }

    std::mt19937 mRandom{20};
};

TEST_F(PattiPlay, ARoundWonByAShowAndOneBecauseAllPacked) {
    all.Control("luck 1 " + Role());
    Enter();
    const int64_t before = GetTruth().money.at(Role());
    ASSERT_TRUE(Passes([&] { return IsMyMove() || Table().mIsGameEnd; }));
    Tell(eMsg::eTP1SeeCard);
    ASSERT_TRUE(Until([] { return Table().IsSee(); }));
    EXPECT_EQ(Table().mPlayers.GetSelf()->mGrpEnum, eCardsGroupType::Set);
    EXPECT_EQ(Table().GetStake(), 2 * Table().mBasicBets);
    ASSERT_TRUE(Passes([&] {
        if (IsMyMove()) Tell(Table().CanShow() ? eMsg::eTPThanCardClick : eMsg::eTP1MakeBet);
        return Table().mIsGameEnd;
    }));
    EXPECT_EQ(Table().mWinnerId, Role());
    EXPECT_GT(GetTruth().money.at(Role()), before);

    // The next round begins at a table of its own; now everybody else goes.
    const auto* last = &Table();
    ASSERT_TRUE(Passes([&] { return &Table() != last && IsMyMove(); }));
    EXPECT_FALSE(Table().IsSee());
    ASSERT_TRUE(Passes([&] {
        if (IsMyMove()) Tell(eMsg::eTP1DiscardPack);
        return Table().IsPack() || Table().mIsGameEnd;
    }));
    ASSERT_TRUE(Passes([&] { return Table().mIsGameEnd; }));
    EXPECT_NE(Table().mWinnerId, Role());
    Leave();
    EXPECT_FALSE(GameLobby::InGame());
    ASSERT_TRUE(Passes([&] { return !GetTruth().table; })) << "the server was told";
}

/// What the server said in some rounds is told again up to every message: the table must stand as it stood then.
TEST_F(PattiPlay, AReplayLeavesWhatLivePlayLeft) {
    struct Heard {
        S2CMsgData data;
        gin::game::EnterGameRsp players;  // as they sat before it
    };
    std::vector<std::vector<Heard>> rounds(1);
    Enter();
    auto getPlayers = [] {
        gin::game::EnterGameRsp now;
        for (int pos = 0; pos < TeenPattiPlayer::kSeats; ++pos)
            if (auto* p = Table().mPlayers.GetPlayerByPos(pos)) *now.add_players() = *p->mPlayer;
        return now;
    };
    NetMgr::Instance()->GetGameWeb()->mGetMsgHook = [&](const S2CMsgData& data) {
        if (data.errorCode) return;
        if (data.ms == CMD_S2C_GAME_PREPARE_NEXT_ROUND) rounds.emplace_back();
        rounds.back().push_back({data, {}});
    };
    ASSERT_TRUE(Passes([&] {
        if (IsMyMove()) {
            if (Chance(30)) Tell(eMsg::eTP1SeeCard);
            Tell(Chance(20) ? eMsg::eTP1DiscardPack : Chance(40) ? eMsg::eTPThanCardClick : eMsg::eTP1MakeBet);
        }
        if (IsHere() && Table().mIsSelThanCard) Tell(eMsg::eTPAffirmThanCard, Chance(60));
        return rounds.size() > 25;
    }));
    Leave();
    rounds.pop_back();
    rounds.erase(rounds.begin());

    auto settle = [&] {
        for (int i = 0; i < 40; ++i) Frame(0.25);
    };
    auto begin = [&](const gin::game::EnterGameRsp& players) {
        if (IsHere()) EndTeenPattiRound();
        EnterGameConfigData::Get()->mConnection = std::make_shared<TeenpattiWeb>();  // leads nowhere
        TeenPattiGoldEntry().EnterGame();
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(CMD_S2C_GAME_ENTER, *Encode(players)));
    };
    int compared = 0;
    for (auto& round : rounds) {
        gin::game::PrepareNextRound next;
        ASSERT_TRUE(round.front().data.Read(next));
        gin::game::EnterGameRsp players;
        *players.mutable_players() = next.players();
        round.erase(round.begin());

        std::vector<std::string> live;
        begin(players);
        for (auto& heard : round) {
            NetMgr::Instance()->HandleMsg(heard.data);
            settle();
            heard.players = getPlayers();
            live.push_back(GetPicture());
        }
        for (size_t cut = 1; cut <= round.size(); ++cut) {
            gin::game::GamePlay play;
            play.set_game_id(1);
            play.set_role_id(Role());
            for (size_t i = 0; i < cut; ++i) {
                auto& item = *play.add_list();
                item.set_inout("out");
                item.set_role_id("-1");
                item.mutable_pack()->set_cmd(static_cast<int>(round[i].data.ms));
                item.mutable_pack()->set_code(0);
                item.mutable_pack()->set_msg(std::string(round[i].data.Bytes()));
            }
            begin(round[cut - 1].players);
            NetMgr::Instance()->HandleMsg(S2CMsgData::Make(CMD_S2C_GAME_PLAY, *Encode(play)));
            EXPECT_FALSE(Table().IsRebuild());
            settle();
            ASSERT_EQ(GetPicture(), live[cut - 1])
                << "after " << cut << " of " << round.size() << ": " << MsgName(round[cut - 1].data.ms);
            ++compared;
        }
    }
    EXPECT_GT(compared, 500);
}

TEST_F(PattiPlay, NoCoinIsLostIn300Rounds) {
    int rounds = 0, acted = 0;
    int tries = 0;  // of one turn
    std::shared_ptr<const gin::game::GemeBegin> round;
    auto spoil = [&] {
        const int kind = static_cast<int>(mRandom() % 9);
        constexpr eMsgId kAsks[] = {CMD_C2S_GAME_RAISE, CMD_C2S_GAME_RATIO_CARD, CMD_C2S_GAME_IS_WATCH,
                                    CMD_C2S_GAME_DROP_CUR_ROUND};
        constexpr eMsgId kAnswers[] = {CMD_S2C_GAME_RAISE, CMD_S2C_GAME_ROUND_TEENPATTI, CMD_S2C_GAME_TEENPATTI_END};
        if (kind < 4) all.GetHost().Do([&] { all.GetTables().Deny(kAsks[kind], 1); });
        if (kind >= 4 && kind < 6) all.GetServer().Spoil(kAnswers[mRandom() % 3], {standin::Fault::eDelay, 1, 0.1});
        if (kind == 6) CutLink();
        if (kind == 7) Tell(eMsg::eSwitchTable);
        if (kind == 8) Leave();
    };
    while (rounds < 300) {
        if (!IsHere()) {
            all.GetHost().Do([&] {
                const auto info = all.GetPlayers().Find(Role());
                if (info->gold() < 20'000) EXPECT_TRUE(all.GetPlayers().Pay(Role(), 20'000));
                if (info->gold() > 90'000) EXPECT_TRUE(all.GetPlayers().Pay(Role(), 20'000 - info->gold()));
            });
            Enter();
        }
        if (Table().mGameBeginData && Table().mGameBeginData != round) {
            round = Table().mGameBeginData;
            ++rounds;
        }
        if (Chance(2)) spoil();
        // Buttons work: nobody waits for the end of the turn's 20 seconds.
        tries = IsHere() && Table().IsMyTurn() && !Table().mIsInThanCard ? tries + 1 : 0;
        ASSERT_LT(tries, 200);
        if (IsHere()) {
            const auto& n = Table().mView->mNodes;
            ASSERT_EQ(n.operatorNode_tr->IsSelfActive(),
                      Table().IsMyTurn() && Table().mIsMarchGame && !Table().IsPack())
                << Table().mIsSelThanCard << Table().mIsGameEnd << Table().mIsPlayStage;
            const bool isUsable = n.BtnBlind_tr->Get<ButtonWarp>()->mState() == ButtonWarp::eNormal;
            if (n.operatorNode_tr->IsSelfActive()) ASSERT_EQ(isUsable, Table().CanBet());
        }
        if (IsMyMove()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the servers' answers take as long
            ++acted;
            if (Chance(10)) Tell(eMsg::eTP1SeeCard);
            if (Chance(30)) Table().SetBetRate(Chance(50) ? 1 : -1);
            const eMsg what = Chance(15)   ? eMsg::eTP1DiscardPack
                              : Chance(30) ? eMsg::eTPThanCardClick
                                           : eMsg::eTP1MakeBet;
            for (int taps = Chance(20) ? 2 : 1; taps && IsMyMove(); --taps) Tell(what);
        }
        if (IsHere() && Table().mIsSelThanCard) Tell(eMsg::eTPAffirmThanCard, Chance(50));
        Pass();
        const Truth truth = GetTruth();
        ASSERT_EQ(truth.moved, -(truth.pot + truth.kept));
        for (auto& [role, money] : truth.money) ASSERT_GE(money, 0);
    }
    EXPECT_GT(acted, rounds);
}

}  // namespace
}  // namespace cr
