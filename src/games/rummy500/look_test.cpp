/*
 * Plays Rummy 500 through its views and takes pictures on the way, checking the table's data
 * between touches. SeenRummy500 drives the client by clicking nodes by name: PlayARound plays one
 * round with a cut link in the middle and then calls ShowMany, which fills the data by hand for
 * crowded pictures; SeeAMatch goes to the end of a match for two and into the next. PlayOn is the
 * move both share. A separate test measures the hints in several languages. The order of steps
 * matters, as each picture builds on the state left before it.
 */
#include "contracts/game_rummy500.pb.h"
#include "engine/renderer.h"
#include "games/rummy500/entries.h"
#include "games/rummy500/results.h"
#include "games/rummy500/rummy500_data.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/game_choice.h"
#include "table/look_rig.h"

namespace cr {
namespace {

/// A player who sees the table, and touches what is on it.
class SeenRummy500 : public SeenRig<Rummy500Data> {
public:
    explicit SeenRummy500(const LookShape& shape) : SeenRig(shape, RegistRummy500, "rummy500_view") {
        // Pays the difference, so the player starts with 90,000 whatever was there: from 50,000
        // that is 40,000 more.
        all.GetHost().Do(
            [&] { EXPECT_TRUE(all.GetPlayers().Pay(Role(), 90'000 - all.GetPlayers().Find(Role())->gold())); });
    }

    void PlayARound() {
        all.Control("luck 1 " + Role());
        SitDown(PlayMethodType::Play_Rummy500);
        See(1);
        Shoot("1come");
        // A failed ASSERT leaves this function, so the later steps do not run on a table that
        // never came.
        ASSERT_TRUE(SeesUntil([] { return Table().mGameBeginData != nullptr; }));
        See(.9);
        Shoot("2deal");
        ASSERT_TRUE(SeesUntil([] { return Table().CanPick(); }));
        See(.6);
        Shoot("3turn");
        // Looks into the pile and closes it again; this must not use up the pick, which follows
        // from the stock.
        Click("disArea_img");
        See(.5);
        Shoot("3pile");
        Click("discardUp_tr/close_tr");
        Click("pilecard_tr");
        ASSERT_TRUE(SeesUntil([] { return Table().CanPlay(); }));
        See(.5);
        Click("hintBtn_tr");
        See(.6);
        Shoot("4hint");
        // The slots for melds run from 0 to 17, so meld18 is the place for a new one.
        Click("targets_tr/meld18");
        ASSERT_TRUE(SeesUntil([] { return !Table().GetBoard().melds.empty() && !Table().IsAsking(); }));
        See(.5);
        Shoot("5laid");
        // Back after a lost link, everything lies there again, and the turn goes on.
        const auto hand = Table().GetBoard().hand;
        // GetCreator builds the new data while the old is still alive, so a different address
        // proves that the table was built anew.
        const auto* before = &Table();
        CutLink();
        ASSERT_TRUE(SeesUntil([&] { return &Table() != before && Table().CanPlay(); }));
        See(.6);
        EXPECT_EQ(Table().GetBoard().hand.size(), hand.size());
        EXPECT_EQ(Table().mView->mNodes.HandCards_tr->GetChildCount(), std::ssize(hand));
        // There is a node for each card, so the meld laid before the cut must be back with all
        // four.
        EXPECT_EQ(Table().mView->mNodes.melds_tr->GetChildCount(), 4);
        Shoot("6back");
        Click("sortBtn_tr");
        See(.5);
        // Every touch that is offered leads on, until the round is won.
        ASSERT_TRUE(SeesUntil([&] {
            // Asked again and again until the result is there, so one call makes at most one pick
            // and one play.
            if (Table().CanPick()) Click("pilecard_tr");
            if (Table().CanPlay()) PlayOn();
            return Table().mSettleData != nullptr;
        }));
        See(1.5);
        Shoot("8over");
        ASSERT_TRUE(SeesUntil([] { return Node::FindInScene("UGUI/Root/ry500jiesuan_view"); }));
        See(1.9);
        Shoot("9result");
        Click("ry500jiesuan_view/constNode/btnClose_tr");
        See(.5);
        // From here on the data is overwritten by hand, so it has to come after the round that was
        // really played; only leaving the table follows.
        ShowMany();
        Click("btnMenu_tr");
        See(.5);
        Shoot("a_menu");
        Click("btnBack_tr");
        See(.5);
        EXPECT_FALSE(IsAtTable());
    }
    // One move: selects the first hint, or the hand's last card if there is none, then touches the
    // first meld that takes the selection. Without a target it touches the discard area instead.
    void PlayOn() {
        auto& table = Table();
        const auto hints = table.GetHints();
        table.mSelected = hints.empty() ? R500Cards{table.GetBoard().hand.back()} : hints[0];
        Tell(eMsg::eFreshUI);
        See(.2);
        // Time passes while the selection is drawn, and the turn may have ended by then.
        if (!table.CanPlay()) return;
        const auto targets = table.GetTargets();
        Click(targets.empty() ? "disArea_img" : fmt::format("targets_tr/meld{}", targets[0]));
        See(.4);
        // The click succeeds only if the choice for a joker has opened; otherwise the move is
        // already done.
        if (mRobot.Do("click jokerChose_tr/jokerChoseBg/rows/chose_0") == "ok") See(.3);
    }

    /// As full as a table can be.
    void ShowMany() {
        auto& table = Table();
        const auto show = [&](const char* name) {
            Tell(eMsg::eFreshUI);
            See(1);
            Shoot(name);
        };
        // Each scene begins with cleared data, or cards of the one before would stay in the
        // picture.
        table.RstData();
        int slot = 0;
        for (int suit = 1; suit <= 4; ++suit)
            for (int rank = 1; rank < 13; rank += 3) {
                // Ranks 1, 4, 7 and 10 begin the four sequences of a suit, the last being 10, 11,
                // 12. Four suits fill slots 0 to 15, and the two sets below bring the count to 18,
                // the most a table holds.
                const CardValue first = GinVodiUtil::SuitRank2Value(suit, rank);
                table.TakeMeld(slot++, {first, first + 1, first + 2});
            }
        // Gives the joker the card it stands for as added data, so it can complete a set of kings.
        const auto asKing = [](CardValue joker) { return strategyUtil::AddExtensionData(joker, 29); };
        table.TakeMeld(slot++, {29, 45, asKing(1)});
        table.TakeMeld(slot++, {61, 77, asKing(2)});
        EXPECT_EQ(table.GetBoard().melds.size(), Rummy500Data::kMostMelds);
        // The former setting is kept and put back after the picture, so the scenes below run as
        // before.
        const bool isLazy = engine->GetRenderer().SetLazy(false);
        mRobot.Do("frame");
        show("b_melds");  // while all cards fly
        if (mFolder) fmt::print("{}\n", mRobot.Do("frame"));
        engine->GetRenderer().SetLazy(isLazy);

        table.RstData();
        R500Cards hand, pile;
        // Splits 52 cards between hand and pile without a duplicate. Suit 2, rank 3 gives 6 % 5 =
        // 1 and goes to the hand; rank 4 gives 8 % 5 = 3 and goes to the pile. That makes 19 in
        // the hand and 33 in the pile, so the indices 3 and 20 below exist.
        for (int suit = 1; suit <= 4; ++suit)
            for (int rank = 1; rank <= 13; ++rank)
                (suit * rank % 5 < 2 ? hand : pile).push_back(GinVodiUtil::SuitRank2Value(suit, rank));
        table.TakeHand(Role(), hand);
        table.TakePile(pile);
        table.SetTurn(Role());
        table.mWorth = {pile[3], pile[20]};
        show("c_hand");
        Click("disArea_img");
        See(.3);
        Shoot("d_pile");

        table.RstData();
        table.SetTurn(Role());
        table.mIsPickCard = true;
        // With the jokers 1 and 2 selected, a touch on the place for a new meld asks what they
        // stand for. Closing that question must leave the turn open, which CanPlay checks below.
        table.TakeHand(Role(), {1, 2, 70, 71, 40});
        table.mSelected = {1, 2, 70, 71};
        show("e_new");
        Click("targets_tr/meld18");
        See(.3);
        Shoot("f_jokers");
        Click("jokerChoseBg/close_tr");
        EXPECT_TRUE(table.CanPlay());

        // A reference to a shared setting: it is put back after the host's picture, or what
        // follows would run as at a private table.
        auto& host = GameChoice::Get().ePrivateGameState;
        table.RstData();
        table.mSettleData = nullptr;
        host = ePrivateGameState::PrivateMaster;
        Tell(eMsg::eFreshPlayer);
        show("j_host");
        host = ePrivateGameState::NoPrivate;
        Tell(eMsg::eFreshPlayer);
        table.TakeMeld(0, {17, 18, 19});
        Tell(eMsg::eObserver);
        show("k_watcher");
        EXPECT_EQ(table.mView->mNodes.melds_tr->GetChildCount(), 3);

        auto end = std::make_shared<gin::game::PersianRummyEnd>();
        // Seat 0 wins with 20 cards laid and none left; the others have 14, 8 and 2 laid, and 2, 4
        // and 6 left.
        for (int seat = 0; seat < 4; ++seat) {
            auto& item = *end->add_items();
            item.set_role(seat ? std::to_string(seat) : Role());
            item.set_name("Vikram");
            item.set_resulttype(seat > 0);
            for (int i = 1; i <= 20 - 6 * seat; ++i)
                item.add_wincards(GinVodiUtil::SuitRank2Value(1 + i / 14, 1 + i % 13));
            for (int i = 1; i <= 2 * seat; ++i) item.add_lostcards(GinVodiUtil::SuitRank2Value(4, 2 * i));
        }
        table.mSettleData = end;
        UIManager::Instance()->OpenView("ry500jiesuan_view");
        See(2.5);
        Shoot("l_long");
        UIManager::Instance()->CloseView("ry500jiesuan_view");
    }

    /// To its end, and the next one.
    void SeeAMatch() {
        all.Control("luck 20 " + Role());
        SitDown(PlayMethodType::Play_Rummy500Tow);
        const auto isSeen = [](const char* view) { return Node::FindInScene(std::string("UGUI/Root/") + view); };
        ASSERT_TRUE(SeesUntil([&] { return isSeen("rummy500Detail_view"); }));
        See(.8);
        Shoot("g_begin");
        ASSERT_TRUE(SeesUntil([&] { return !isSeen("rummy500Detail_view") && !Table().mTurnRoleId.empty(); }));
        See(1);
        Shoot("g_two");
        int rounds = 0;
        std::shared_ptr<const gin::game::PersianRummyEnd> last;
        ASSERT_TRUE(SeesUntil([&] {
            // After the second result the scores are looked at once; setting 100 keeps this from
            // happening again.
            if (rounds == 2 && Table().CanPick()) {
                rounds = 100;
                Click("btnPointDetail_tr");
                See(1);
                Shoot("h_scores");
                EXPECT_TRUE(isSeen("rummy500Detail_view"));
                Click("icon_close_tr");
                See(.5);
            }
            if (Table().CanPick()) Click("pilecard_tr");
            if (Table().CanPlay()) PlayOn();
            // exchange returns the former result, while the comparison takes last by reference and
            // sees the new one. So this is true once for each new result, though the view stays
            // open over many calls, and only the first gets a picture.
            if (isSeen("ry500jiesuan_view") && std::exchange(last, Table().mSettleData) != last && ++rounds == 1) {
                See(1.5);
                Shoot("h_round");
            }
            return isSeen("RummyTowJiesuanResult_view") != nullptr;
        }));
        EXPECT_GE(Table().GetSelf()->mTotal, 500);
        See(2);
        Shoot("i_won");
        const auto getRival = [] { return Table().FindAt(2) ? Table().FindAt(2)->RoleId() : ""; };
        const std::string rival = getRival();
        Click("btnBackNormalWin_tr");
        See(1);
        // The old address and the players are both needed: new data exists before the server has
        // filled it.
        const auto* before = &Table();
        CutLink();  // the answer holds
        ASSERT_TRUE(SeesUntil([&] { return &Table() != before && !Table().mPlayers.empty(); }));
        See(4);
        Shoot("i_waits");
        ASSERT_TRUE(SeesUntil([&] {
            // Checked at every call while waiting: after the new link, neither result may open
            // again.
            EXPECT_FALSE(isSeen("ry500jiesuan_view") || isSeen("RummyTowJiesuanResult_view"));
            return Table().CanPick();
        }));
        // A new match has begun, so the total is back at 0, but the rival is still the same.
        EXPECT_EQ(Table().GetSelf()->mTotal, 0);
        EXPECT_EQ(getRival(), rival);
        // Left empty, for the picture of a lost match.
        gin::game::Rummy500BigSettle lost;
        Table().mBigSettleData = std::make_shared<gin::game::Rummy500BigSettle>(lost);
        UIManager::Instance()->OpenView("RummyTowJiesuanResult_view");
        See(2);
        Shoot("i_lost");
        Click("btnLeave_tr");
        See(.5);
        EXPECT_FALSE(IsAtTable());
    }
};

/// What tells the player what to do is read in every language.
TEST(Rummy500Texts, FitTheirPlaces) {
    SeenRummy500 table({1280, 720, "eng"});
    table.SitDown(PlayMethodType::Play_Rummy500);
    const auto& n = SeenRummy500::Table().mView->mNodes;
    const std::vector<std::pair<Text*, std::vector<const char*>>> places{
        {n.card_tips_txt.Get(),
         {"R500_TAKE", "R500_TAKE_LIT", "R500_MUST", "R500_LAY", "R500_EITHER", "R500_DISCARD", "R500_PLAY",
          "R500_NO_FIT", "TIPS_PJ_015"}},
        {n.empty_txt.Get(), {"R500_EMPTY"}}};
    for (const char* language : {"eng", "chn", "hin", "guj", "mar", "ban", "urd"}) {
        Localization::ChangeLanguage(language);
        for (auto& [text, keys] : places)
            for (const char* key : keys) {
                // The words are wrapped at the width of their place, and the height they then need
                // must not exceed it.
                Vec2 room = text->GetNode()->GetSize();
                if (text == n.card_tips_txt) room.y = 100;  // its ground grows with it, as high as the pile
                const std::string words = Localization::GetStr(key);
                EXPECT_LE(Text::Measure(words, text->GetStyle(), room.x).y, room.y) << language << ": " << words;
            }
    }
    // The language is shared by all tests, so it goes back to English for those that follow.
    Localization::ChangeLanguage("eng");
}

class Rummy500Look : public testing::TestWithParam<LookShape> {};

TEST_P(Rummy500Look, ARoundAndTheWayOut) {
    // The temporary lives until the statement ends, so each test and shape gets a client of its
    // own.
    SeenRummy500(GetParam()).PlayARound();
}
TEST_P(Rummy500Look, AMatchForTwo) {
    SeenRummy500(GetParam()).SeeAMatch();
}
INSTANTIATE_TEST_SUITE_P(EveryShape, Rummy500Look, EveryShape());

}  // namespace
}  // namespace cr
