#include <gmock/gmock.h>

#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/shared_widgets.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "net/net_test.h"
#include "rummy/rummy13/entries.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "standin/hand_search.h"
#include "standin/stand_in.h"

/// Whole rounds at the tables of the stand-in server, without the table's view: what the flow knows must be what the
/// server knows.
namespace cr {
namespace {

using enum eMsgId;
using Truth = standin::Table::Truth;

struct Servers {
    TemporaryFolder data;
    standin::StandIn all{{.players = data / "players", .content = data / "content", .clock = standin::Host::eByHand}};
    uint16_t door = all.Listen();
};

class PlayTest : public Servers, public NetTest, public IMsg {
protected:
    PlayTest() : NetTest(Config(data)) {
        SetConnectType(GameEnter::eLocalSelf);
        NetSettings::Get().mDevServer = fmt::format("127.0.0.1:{}", door);
        RegisterCoreWidgets();
        RegistLobby();
        RegistRummy13();
        UIManager::RegistView("game_view", nullptr);
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !Role().empty(); }));
        all.GetHost().Do([&] {
            all.GetTables().mPace = 100;
            EXPECT_TRUE(all.GetPlayers().Pay(Role(), 10'000'000, 0, 10'000'000));
        });
        for (eMsg id : {eMsg::eGameOverCallback, eMsg::eStartGame}) MsgMgr::Instance()->Regist(id, this);
    }
    ~PlayTest() override {
        UIManager::Instance()->CloseAll(true);
        SingleBase::ReleaseAll();
        LoginMgr::StaticRelease();
        RoleInfo::StaticRelease();
        MsgMgr::StaticRelease();
        ILobby::sFind = nullptr;
        GinEntryUtil::mMatchInfo = nullptr;
    }
    static EngineConfig Config(const TemporaryFolder& data) {
        EngineConfig c;
        c.dataFolder = data / "client";
        return c;
    }
    bool HandleMsg(int, eMsg id, const Extra&) override {
        ++(id == eMsg::eStartGame ? mStarted : mOver);
        if (id == eMsg::eGameOverCallback && mOver == 1) mFirstWinner = Flow().mWiner();
        return false;
    }

    static std::string Role() { return RoleInfo::Instance()->mSelfId(); }
    static Gin13Rummy& Flow() { return *Gin13Rummy::Instance(); }

    void Enter(PlayMethodType game) {
        auto* lobby = GameLobby::Instance();
        lobby->mCurChooseGameType = game;
        lobby->mCurPointIndex = 0;
        ASSERT_TRUE(game == PlayMethodType::Play_13PRIX ? GinEntryUtil::enter13PRIX()
                                                        : GinEntryUtil::EnterGame(0, false));
        ASSERT_TRUE(Until([] { return Gin13Rummy::mIsInGame() && Flow().mSelfPlayer(); }));
    }
    /// The server's time goes on, and what it says arrives.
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
    Truth GetTruth() {
        Truth mine;
        all.GetHost().Do([&] {
            for (auto& t : all.GetTables().GetTruth())
                if (t.money.contains(Role())) mine = t;
        });
        return mine;
    }
    static std::vector<int> Sorted(std::vector<int> cards) {
        std::ranges::sort(cards);
        return cards;
    }
    static std::vector<int> Cards() {
        std::vector<int> cards;
        for (auto& card : Flow().GetCards()) cards.push_back(card.mValue);
        return cards;
    }

    /// As a good player would: true when something was done.
    bool Play() {
        auto& flow = Flow();
        const auto self = flow.mSelfPlayer();
        if (!Gin13Rummy::mIsInGame() || !self || flow.isWatcher() || flow.isDroped() || flow.mGameOverData())
            return false;
        if (self->mActionState() == ePlayerActionState::eDeclaring) {
            Arrange();
            flow.DeclareCard(-1);
            EXPECT_TRUE(Until([&] { return self->mActionState() == ePlayerActionState::eDeclared; }));
            return true;
        }
        if (flow.mDeclareShowData() || flow.isTurnPickCard() || !flow.isCanGetCard()) return false;
        EXPECT_TRUE(flow.SetCachePickCard(pickCardType::mPile, flow.GetTurnData()->pilecard()));
        EXPECT_TRUE(Until([&] { return flow.OriCards().size() == 14; }));
        const CardValue card = Arrange();
        if (flow.mGroups().CanGin()) {
            flow.DeclareCard(flow.mGroups().DeclareDiscardCard());
            EXPECT_TRUE(Until([&] { return flow.mDeclareShowData() != nullptr; }));
        } else {
            flow.DiscardCard(card);
            EXPECT_TRUE(Until([&] { return flow.OriCards().size() == 13; }));
        }
        return true;
    }
    /// Lays the hand as well as it can be. Returns what is missed least.
    static CardValue Arrange() {
        const auto best = standin::HandSearch(Cards(), Flow().mCurrentJoker()).Find();
        CardList order;
        for (auto& group : best.groups)
            for (CardValue card : group) order.emplace_back(card);
        if (best.discard >= 0 && order.size() < Flow().GetCards().size()) order.emplace_back(best.discard);
        Flow().SetCards(order);
        Flow().CalcStrategy();
        return best.discard;
    }

    void CutLink() {
        all.GetHost().Do([&] {
            for (auto& link : all.GetServer().GetLinks())
                if (link->GetPath() == standin::Tables::kPath) link->Drop();
        });
    }

    int mStarted = 0, mOver = 0;
    std::string mFirstWinner;
};

TEST_F(PlayTest, EveryGameIsPlayedToItsEndAndGoesOn) {
    for (auto game : {PlayMethodType::Play_13, PlayMethodType::Play_Pool, PlayMethodType::Play_13PRIX}) {
        SCOPED_TRACE(static_cast<int>(game));
        all.Control("luck 1 " + Role());
        Enter(game);
        mStarted = mOver = 0;
        bool isNext = false;
        ASSERT_TRUE(Passes([&] {
            while (Play()) {
            }
            if (game == PlayMethodType::Play_13PRIX && mOver == 1 && !std::exchange(isNext, true)) {
                Flow().AsynCloseWeb();  // each game has a table of its own
                Flow().DropNewGame();
                Flow().ClearGameData();
                GinEntryUtil::enter13PRIX();
            }
            return mStarted >= 2;
        }));
        EXPECT_EQ(mFirstWinner, Role());
        const Truth truth = GetTruth();
        EXPECT_EQ(Flow().mSelfPlayer()->mGamePlayer->info().gold(), truth.money.at(Role()));
        EXPECT_EQ(Sorted(Cards()), Sorted(truth.cards.at(Role())));
        Flow().SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
        Flow().QuitGame();
        ASSERT_TRUE(Passes([&] { return !GetTruth().table; })) << "the server was told";
    }
}

TEST_F(PlayTest, ALostRoundIsToldAgain) {
    Enter(PlayMethodType::Play_13);
    ASSERT_TRUE(Passes([&] { return Flow().isCanGetCard(); }));
    Flow().SetCachePickCard(pickCardType::mPile, Flow().GetTurnData()->pilecard());
    ASSERT_TRUE(Until([&] { return Flow().OriCards().size() == 14; }));
    const auto hand = Cards();

    CutLink();
    mStarted = 0;
    ASSERT_TRUE(Until([&] { return mStarted == 1 && Flow().GetCards().size() == 14; }, 0.001));
    EXPECT_EQ(Sorted(Cards()), Sorted(hand));
    EXPECT_TRUE(Flow().mIsMyTurn() && Flow().isTurnPickCard());
    EXPECT_FALSE(Flow().isRebuild());
    EXPECT_FALSE(Flow().mShowWaitRival());
    Flow().DiscardCard(hand[0]);
    EXPECT_TRUE(Until([&] { return Flow().OriCards().size() == 13; }));
}

/// What goes wrong between the player and the server, at random moments.
class TroubleTest : public PlayTest {
protected:
    bool Chance(int percent) { return static_cast<int>(mRandom() % 100) < percent; }

    /// The client ends without a word, and is started again.
    void Restart() {
        Flow().QuitGame();
        Frame();
        Enter(PlayMethodType::Play_13);
    }
    /// Left in peace, the client comes to hold what the server says it holds.
    [[nodiscard]] bool Agrees() {
        return Until(
            [&] {
                all.GetHost().Advance(0.001);  // late answers come
                if (!Gin13Rummy::mIsInGame()) return true;
                const Truth truth = GetTruth();
                const auto cards = truth.cards.find(Role());
                return !truth.isPlaying || cards == truth.cards.end() || Flow().isWatcher() ||
                       Sorted(Cards()) == Sorted(cards->second);
            },
            0.05);
    }
    static std::string Print(const std::vector<int>& cards) { return testing::PrintToString(cards); }

    void Move() {
        auto& flow = Flow();
        const auto self = flow.mSelfPlayer();
        if (!self || flow.isWatcher() || flow.isDroped() || flow.mGameOverData()) return;
        if (self->mActionState() == ePlayerActionState::eDeclaring) {
            if (Chance(70)) Arrange();
            return flow.DeclareCard(-1);
        }
        if (flow.mDeclareShowData() || !flow.mIsMyTurn()) return;
        if (flow.isTurnPickCard()) {
            if (flow.GetCards().size() < 14) return;
            const CardValue card = Arrange();
            const CardValue any = flow.GetCards()[mRandom() % 14].mValue;
            if (flow.mGroups().CanGin()) return flow.DeclareCard(flow.mGroups().DeclareDiscardCard());
            if (Chance(5)) return flow.DeclareCard(any);
            return flow.DiscardCard(Chance(30) ? any : card);
        }
        if (Chance(2)) {
            gin::game::DropCurRound drop;
            drop.set_id(Role());
            return flow.SendNetMsg(CMD_C2S_GAME_DROP_CUR_ROUND, drop);
        }
        if (Chance(30))
            flow.SetCachePickCard(pickCardType::mDiscardPile, flow.GetTurnData()->upcard());
        else
            flow.SetCachePickCard(pickCardType::mPile, flow.GetTurnData()->pilecard());
    }
    void Spoil() {
        const int kind = static_cast<int>(mRandom() % 8);
        all.GetHost().Do([&] {
            auto& tables = all.GetTables();
            if (kind < 3) tables.Deny(kind ? CMD_C2S_GAME_PICK : CMD_C2S_GAME_DISCARD, 1);
        });
        const standin::Fault late{standin::Fault::eDelay, 1, 0.1};
        if (kind == 3) all.GetServer().Spoil(CMD_S2C_GAME_PICK, late);
        if (kind == 4) all.GetServer().Spoil(CMD_S2C_GAME_DISCARD, late);
        if (kind == 5 || kind == 6) CutLink();
        if (kind == 7) Restart();
    }

    std::mt19937 mRandom{13};
};

TEST_F(TroubleTest, NoCardAndNoCoinIsLostIn300Rounds) {
    Enter(PlayMethodType::Play_13);
    size_t pack = 0;
    int compared = 0;
    while (mStarted < 300) {
        if (!Gin13Rummy::mIsInGame()) Enter(PlayMethodType::Play_13);  // a link that breaks too often is given up
        if (Chance(2)) Spoil();
        Move();
        Pass();
        if (!Chance(20)) continue;
        ASSERT_TRUE(Agrees()) << mStarted << ": " << Print(Sorted(Cards())) << "\n"
                              << Print(Sorted(GetTruth().cards[Role()]));
        const Truth truth = GetTruth();
        EXPECT_EQ(truth.moved, -(truth.pot + truth.kept));
        if (!truth.isPlaying) continue;
        std::vector<int> cards = truth.stock;
        cards.insert(cards.end(), truth.pile.begin(), truth.pile.end());
        for (auto& [role, hand] : truth.cards) cards.insert(cards.end(), hand.begin(), hand.end());
        if (!pack) pack = cards.size();
        ASSERT_EQ(cards.size(), pack);
        ASSERT_EQ(std::set(cards.begin(), cards.end()).size(), pack);
        compared += !Cards().empty();
    }
    EXPECT_GT(compared, 300);
}

}  // namespace
}  // namespace cr
