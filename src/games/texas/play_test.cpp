/*
 * Plays the table through its own buttons and holds what the client believes against what the
 * server knows. Move makes one step at random: it notes a new hand, has some messages come twice
 * and presses what is offered. At the first try of a turn it calls Agrees, which takes GetTruth
 * and has GetDifference write down the sums that differ. The tests either guide a hand themselves
 * or leave the play to PlayInTrouble and CompareReplays. Table and Nodes are of use only while
 * IsAtTable holds.
 */
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/game_texas.pb.h"
#include "core/localization.h"
#include "games/texas/entries.h"
#include "games/texas/net_system.h"
#include "games/texas/poker_view.h"
#include "games/texas/table_data.h"
#include "lobby/view_parts.h"
#include "table/record_rig.h"

/// Whole hands at the tables of the stand-in server.
namespace cr {
namespace {

class TexasPlay : public RecordRig<TexasData> {
protected:
    TexasPlay() : RecordRig(RegistTexas, "poker_view", PlayMethodType::Play_Texas) {
        RegistTexas();  // with its view
    }
    static poker_view::Nodes& Nodes() { return Table().mView->mNodes; }

    // The data may be there before its view: poker_view::OnCreate sets mView on data that already
    // exists, and Nodes follows that pointer. So both are asked.
    bool IsAtTable() const override { return TexasData::Get() && Table().mView; }
    static bool IsMyMove() { return Table().IsMyTurn() && Table().IsSelfPlaying() && !Table().mServerOverData; }
    // A null place, one switched off or one without a btnroot below it is passed over in silence.
    // Whoever needs the click to have worked must look at what follows.
    static void Press(const Ref<Node>& place) {
        if (Node* button = place && place->IsSelfActive() ? place->Find("btnroot") : nullptr) {
            PointerEvent e;
            EventListener::get(button)->onClick(e, button);
        }
    }
    /// Checks or calls, whatever it costs.
    static void Stay() {
        for (auto& button : {Nodes().check_tr, Nodes().call_tr})
            if (button->IsSelfActive()) return Press(button);
        Press(Nodes().allIn_tr);
    }
    Words GetWords() const override {
        return {{CMD_C2S_GAME_RAISE, CMD_C2S_GAME_DROP_CUR_ROUND},
                {CMD_S2C_GAME_RAISE, CMD_S2C_GAME_TURN, CMD_S2C_GAME_OVER, CMD_S2C_GAME_DRAW_CARD}};
    }
    /// At every turn: stacks, bets, pot, price and least raise. Empty: all are as the server knows them.
    std::string GetDifference(const Truth& truth) const {
        auto& table = Table();
        std::string all;
        auto compare = [&](std::string_view what, int64_t own, int64_t server) {
            if (own != server) all += fmt::format("{}: {}, not {}; ", what, own, server);
        };
        compare("price", table.mTurnMaxBet, truth.more.at("most"));
        compare("raise", table.mTurnMinAddBet, truth.more.at("raise"));
        // mTotalBet lacks what was bet in the running street, so each mTurnBet is added. With 300
        // in mTotalBet and bets of 50 and 100 before two players, the server's pot must be 450.
        int64_t pot = table.mTotalBet;
        // Everyone's bet counts for the pot, but a stack is compared only where the server lists
        // both money and cards for the player.
        for (auto* p : table.GetAll()) {
            pot += p->mTurnBet;
            if (truth.money.contains(p->RoleId()) && truth.cards.contains(p->RoleId()))
                compare("stack of " + p->RoleId(), p->mCoins, truth.money.at(p->RoleId()));
        }
        compare("pot", pot, truth.pot);
        if (table.mCards != truth.pile)
            all += fmt::format("board: {}, not {}; ", testing::PrintToString(table.mCards),
                               testing::PrintToString(truth.pile));
        return all;
    }
    bool Agrees() override {
        std::string difference;
        const bool agrees = AgreesOnce([&] {
            // Away from the table or before there is a dealer nothing can be compared, and that
            // passes as agreement. So does a moment when either side has no one to move.
            if (!IsAtTable() || Table().mDealerId.empty()) return true;
            const Truth truth = GetTruth();
            if (!truth.isPlaying || !truth.more.at("turn") || Table().mTurnId.empty()) return true;
            // Adds one only when a comparison was made and found nothing; the early returns leave
            // mCompared as it was.
            mCompared += (difference = GetDifference(truth)).empty();
            return difference.empty();
        });
        EXPECT_TRUE(agrees) << difference;
        return agrees;
    }
    void Move() override;

    const TexasData* mHand = nullptr;
    int mTries = 0, mCompared = 0, mDoubled = 0;
};

/// Anything that the buttons offer, some of it twice.
void TexasPlay::Move() {
    if (!IsAtTable()) return;
    auto& table = Table();
    if (!table.mDealerId.empty() && &table != mHand) {
        mHand = &table;
        ++mStarted;
        const Truth truth = GetTruth();
        // With 100 in the pot and 5 kept, moved must be -105; otherwise chips have appeared or
        // gone missing.
        ASSERT_EQ(truth.moved, -(truth.pot + truth.kept)) << "in hand " << mStarted;
    }
    // Some words come twice.
    if (const auto web = NetMgr::Instance()->GetGameWeb(); web && !web->mGetMsgHook)
        web->mGetMsgHook = [this](const S2CMsgData& data) {
            static constexpr eMsgId kOfHand[] = {CMD_S2C_GAME_NOTIFY_BEGIN, CMD_S2C_GAME_BEGIN,
                                                 CMD_S2C_GAME_TURN,         CMD_S2C_GAME_RAISE,
                                                 CMD_S2C_GAME_DRAW_CARD,    CMD_S2C_GAME_DROP_CUR_ROUND,
                                                 CMD_S2C_GAME_RIVAL_DROPED, CMD_S2C_GAME_OVER,
                                                 CMD_S2C_GAME_RIVAL_LEAVE,  CMD_S2C_GAME_PREPARE_NEXT_ROUND};
            if (!data.errorCode && std::ranges::count(kOfHand, data.ms) && Chance(5)) {
                ++mDoubled;
                NetMgr::Instance()->AddServerMsg(data);
            }
        };
    if (Chance(1) && Chance(30)) TableWeb::Send(CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage());
    if (Chance(2)) {
        gin::game::C2STexasAutoBuyGold change;
        change.set_changedstate(Chance(50));
        TableWeb::Send(CMD_C2S_GAME_TEXAS_AUTO_BUY_GOLD, change);
    }
    // Once the turn has passed, mTries goes back to 0, so the next one begins with a comparison.
    if (!IsMyMove()) {
        mTries = 0;
        const auto& n = Nodes();
        const Ref<Node> choices[] = {n.predicCheck_tr, n.predicCall_tr, n.predicAnyCall_tr, n.predicFold_tr};
        if (Chance(3)) Press(choices[mRandom() % 4]);
        return;
    }
    if (!mTries) {
        ASSERT_TRUE(Agrees()) << "in hand " << mStarted;
    }
    if (!IsAtTable() || !IsMyMove()) return;
    // In one turn 399 tries are let through and the 400th fails, so buttons that do nothing cannot
    // hold up the test for good.
    ASSERT_LT(++mTries, 400) << "nothing can be done";
    const auto& n = Nodes();
    if (Chance(8)) {
        Press(n.fold_tr);
        return Settle();
    }
    // No return follows: a raise and Stay may come on top of the all-in, which tries a second
    // press in the same turn.
    if (Chance(4)) Press(n.allIn_tr);
    if (Chance(30) && n.add_tr->IsSelfActive()) {
        Press(n.add_tr);
        const Ref<Node> amounts[] = {n.addBtn_tr, n.halfPoolBtn_tr, n.AllPoolBtn_tr, n.AllInBtn_tr, n.subBtn_tr};
        Node* amount = amounts[Chance(5) ? 3 : mRandom() % 3].Get();
        PointerEvent e;
        // These buttons take the click themselves, while Press would look for a btnroot below
        // them.
        if (Chance(60)) EventListener::get(amount)->onClick(e, amount);
        EventListener::get(n.confire_tr.Get())->onClick(e, n.confire_tr.Get());
    }
    Stay();
    Settle();
}

TEST_F(TexasPlay, AHandWonAtShowDownAndOneBecauseAllFolded) {
    all.Control("luck 20 " + Role());  // all may fold before the player's first turn
    Enter(mGame);
    ASSERT_TRUE(Passes([&] { return IsMyMove(); }));
    EXPECT_EQ(Table().GetSelf()->mTurnCards.size(), 2u);
    ASSERT_TRUE(Passes([&] {
        if (IsMyMove()) Stay();
        return Table().mServerOverData != nullptr;
    }));
    const auto& main = Table().mServerOverData->poolsettles(0);
    const auto own = std::ranges::find(main.settles(), Role(), [](auto& s) { return s.id(); });
    ASSERT_NE(own, main.settles().end());
    EXPECT_EQ(own->winstate(), 0);
    EXPECT_GT(own->gold(), 0);

    // The next hand begins at a table of its own; now the player goes.
    const auto* last = &Table();
    // Waiting for another address leaves the first hand behind. Its mServerOverData is still set
    // and would satisfy the last wait below at once.
    ASSERT_TRUE(Passes([&] { return &Table() != last && IsMyMove(); }));
    Press(Nodes().fold_tr);
    ASSERT_TRUE(Passes([&] { return Table().mServerOverData != nullptr; }));
    EXPECT_EQ(Table().GetSelf()->mPlayerGameState, TexasPlayerData::eGameFold);
    QuitAndBeForgotten();
}

/// A prompt's own number says why, and its message may have no error.
TEST_F(TexasPlay, WhoIsLedOutKeepsNoSeat) {
    struct {
        eMsgId id;
        int prompt;
        const char* words;
    } cases[] = {
        {CMD_S2C_COMMON_PROMPT, 170, "SERVER_ERROR_170"},      {CMD_S2C_COMMON_PROMPT, 187, "OVERTIME_tips_2"},
        {CMD_S2C_COMMON_PROMPT, 166, "TIPS_LACK_GOLD_2"},      {CMD_S2C_GAME_TRUSTEESHIP_QUIT, 0, "OVERTIME_tips_2"},
        {CMD_S2C_GAME_NO_ENOUGH_MONEY, 0, "TIPS_LACK_GOLD_2"}, {CMD_S2C_GAME_MATCH_TIMEOUT, 0, "LOBBY_22"}};
    for (auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} {}", MsgName(c.id), c.prompt));
        Enter(mGame);
        ASSERT_TRUE(Passes([&] { return IsMyMove(); }));
        gin::common::CommonPrompt prompt;
        prompt.set_promptno(c.prompt);
        // The message goes straight to the client and the server has not sent it, so the seat is
        // given up only if the client itself says that it leaves.
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(c.id, *Encode(prompt)));
        EXPECT_FALSE(GameLobby::InGame());
        EXPECT_TRUE(Until([&] { return !GetTruth().table; }, .01)) << "he plays on unseen";
        EXPECT_EQ(Robot(*engine).Do(fmt::format("wait text \"{}\" 1", Localization::GetStr(c.words))), "ok");
        // Two of the texts serve two cases each, and a notice left open would satisfy the wait of
        // the later one.
        UIManager::Instance()->CloseAll(false);
    }
}

/// Sums in the record are one thing, what people read another: at any moment, once all has come to rest.
TEST_F(TexasPlay, EveryFigureOnTheTableIsTheServers) {
    // A missing node, one without text and a hidden one all read as empty, so a hidden bet counts
    // as no bet.
    auto read = [](Node* at, const char* path) {
        const Text* text = at ? at->Find<Text>(path) : nullptr;
        return text && text->GetNode()->IsActive() ? text->GetText() : "";
    };
    auto findDifference = [&](const Truth& truth) {
        std::string all;
        auto compare = [&](std::string_view what, const std::string& shown, int64_t server) {
            if (shown != Amount(server)) all += fmt::format("{}: {}, not {}; ", what, shown, server);
        };
        int64_t pot = Table().mTotalBet;
        // The pot is hidden by its scale, so that is what is asked. With 500 in it and nothing
        // shown, "none" is compared and fails; with 0 and nothing shown there is nothing to
        // compare.
        const bool hasPot = Nodes().betTotal1_tr->GetLocalScale().x > 0;
        if (hasPot || pot) compare("pot", hasPot ? Nodes().betTotalNum1_txt->GetText() : "none", pot);
        for (int seat = 0; seat < TexasData::kSeats; ++seat) {
            const auto* player = Table().FindAt(seat);
            if (player && truth.money.contains(player->RoleId()))
                compare(player->RoleId(), read(Table().mView->GetHead(seat), "head/coinControl/coinRoot/coinNum"),
                        truth.money.at(player->RoleId()));
            std::string bet = read(Table().mView->GetBet(seat).root.Get(), "num");
            // std::stoll stops at a comma: "1,500" would count as 1 instead of 1500.
            std::erase(bet, ',');
            if (!bet.empty()) pot += std::stoll(bet);
        }
        if (pot != truth.pot) all += fmt::format("all bets: {}, not {}; ", pot, truth.pot);
        // The button shows what is still to be paid: with 200 as the highest bet and 50 already
        // put in, it must say 150.
        if (IsMyMove() && Nodes().call_tr->IsActive())
            compare("price", Nodes().callNum_txt->GetText(), truth.more.at("most") - truth.more.at(Role()));
        return all;
    };
    Enter(mGame);
    for (int stops = 0; stops < 150; ++stops) {
        for (int i = 0; i < 4; ++i) {
            if (!IsAtTable()) ComeBack();
            // The && binds before the ?, so all-in needs both the draw and a button that is shown;
            // otherwise the player stays.
            if (IsMyMove()) Chance(30) && Nodes().allIn_tr->IsSelfActive() ? Press(Nodes().allIn_tr) : Stay();
            Pass(0.01);
        }
        if (!IsAtTable()) continue;
        std::string difference;  // the server's clock stands still
        // What is shown may lag behind the data, so the first moment without a difference passes;
        // being away from the table ends the wait too.
        ASSERT_TRUE(Until([&] { return !IsAtTable() || (difference = findDifference(GetTruth())).empty(); }, 0.25))
            << difference << "at stop " << stops;
    }
}

TEST_F(TexasPlay, AReplayLeavesWhatLivePlayLeft) {
    Enter(mGame);
    CompareReplays<TexasWeb, TexasEntry>({"poker_view", "waitingPlayer_txt", 15}, 13, [&] { Move(); });
    EXPECT_GT(mReplays, 150);
}

TEST_F(TexasPlay, NoChipIsLostIn1000Hands) {
    // The callback sees only to it that no stack falls below zero. That the chips add up is
    // checked in Move, at the start of a hand and at the first try of a turn.
    PlayInTrouble(1000, [](const Truth& truth) {
        for (auto& [role, money] : truth.money) EXPECT_GE(money, 0);
    });
    // Without these lower bounds a run that hardly compared or doubled anything would pass as
    // well.
    EXPECT_GT(mCompared, 1000) << "turns at which all sums were compared";
    EXPECT_GT(mDoubled, 300);
    RecordProperty("compared", mCompared);
    RecordProperty("doubled", mDoubled);
}

}  // namespace
}  // namespace cr
