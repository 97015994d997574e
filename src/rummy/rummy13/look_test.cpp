/*
 * Plays a scripted table of six through its stages on many screen shapes and measures whether
 * names, cards, signs and chat bubbles keep clear of each other. OnScreen turns a node into a
 * rectangle in screen coordinates, and Overlap compares two of those, so the checks work across
 * nodes with different parents. In each step data is put into ScriptedTable first, a message tells
 * the view, and Pass lets the animations run before anything is measured. The pictures come from
 * the same run as the checks.
 */
#include <gtest/gtest.h>

#include "boot/pool_init.h"
#include "lobby/shape_rig.h"
#include "rummy/rummy13/scripted_table.h"

namespace cr {
namespace {

/// What a node covers on the screen.
Rect OnScreen(const Node* n) {
    // All four corners are mapped and the extremes kept, because a turned node has no fixed corner
    // that is lowest on the screen. The start values lie far outside any screen, so the first
    // corner replaces both. For a tilted card the result is the upright box around it, which is
    // larger than the card.
    const Rect r = n->GetRect();
    Vec2 low(1e9f), high(-1e9f);
    for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 0), Vec2(1, 1)}) {
        const Vec2 at = WorldToScreen(n, n->ToWorld(Vec3(Vec2(r.x, r.y) + corner * r.Size(), 0)));
        low = glm::min(low, at);
        high = glm::max(high, at);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The comparisons are strict, so rectangles that only touch do not overlap: with a from x 0 to 10
// and b starting at 10, b.x < a.x + a.w is 10 < 10 and fails.
bool Overlap(const Rect& a, const Rect& b) {
    return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

TEST(TableLook, EveryShape) {
    const char* folder = GetShotsFolder();
    for (const LookShape& s : kLookShapes) {
        ScriptedTable t(s.width, s.height, s.language, folder);
        t.Sit(0, "Asha", 3, 125'000);
        t.Sit(1, "Meera", 1, 24'600);
        t.Sit(2, "Callum O'Sullivan", 2, 8'150);
        t.Sit(3, "小明", 4, 1'250'300);
        t.Sit(4, "Zola", 5, 51'900);
        t.Sit(5, "Vikram Raghunathan", 6, 17'300);
        for (int card : {49, 50, 51, 65, 66, 67, 68, 23, 39, 55, 29, 1, 26}) t.cards.emplace_back(card, 10);
        game_view* view = t.Open();
        ASSERT_TRUE(view);
        const Shots shoot{folder, t.robot, s};
        view->ShowWaitRivalText();
        t.Pass(1);
        shoot("1wait");
        view->EndShowWaitRivalText();
        view->InitCardOperatorAndGroupOperator(&t);
        t.Deal(3, 57, 10);
        t.Turn(2, 57);
        for (int card : {34, 35}) view->GetFunctionModel<GinTableModel>()->SelfDiscardCard(card);
        t.Pass(2);
        shoot("2rival");
        t.Turn(0, 35);
        t.Pass(1);
        // The card becomes both the picked one and the fourteenth of the hand before ePickCard is
        // told, since the message itself carries no card.
        t.cards.emplace_back(t.picked = 44);
        Tell(eMsg::ePickCard);
        t.Pass(1.5);
        shoot("3own");
        EXPECT_EQ(CardOperatorManager::Instance()->CardsList().size(), 14u);

        // Nobody's name lies on a card or outside the screen, and the hand leaves the pile in sight.
        const Rect screen{0, 0, static_cast<float>(s.width), static_cast<float>(s.height)};
        const Rect pile = OnScreen(view->mNodes.Table_tr.Get()), stock = OnScreen(view->mNodes.pileCard_tr.Get());
        // Seat 0 is the player's own and is left out here; only the five others are held against
        // the piles and the hand.
        for (size_t place = 1; place < 6; ++place) {
            const Rect plate = OnScreen(view->mHeadInfo()[place]->mCoinRoot.Get());
            EXPECT_FALSE(Overlap(plate, pile) || Overlap(plate, stock)) << s.width << " " << place;
            EXPECT_TRUE(plate.x >= 0 && plate.x + plate.w <= screen.w) << s.width << " " << place;
            for (auto& card : CardOperatorManager::Instance()->CardsList())
                EXPECT_FALSE(Overlap(plate, OnScreen(card->GetNode()))) << s.width << " " << place;
        }
        for (auto& card : CardOperatorManager::Instance()->CardsList()) {
            const Rect whole = OnScreen(card->GetNode());
            EXPECT_FALSE(Overlap(pile, whole)) << s.width;
            EXPECT_TRUE(whole.y >= 0 && whole.x + whole.w <= screen.w) << s.width;
            for (auto* button : {&view->mNodes.Sort_tr, &view->mNodes.Group_tr})
                EXPECT_FALSE(Overlap(OnScreen(button->Get()), whole)) << s.width;
        }

        // At x 0 the panel of discards is pulled out and at 424 it is put away, so the signs are
        // judged with the panel open.
        view->mNodes.TableInfo_tr->SetAnchoredPosition({0, 0});
        // One state for each seat in order. Seat 3 stays eNormal because it gets its win through
        // mWinState instead.
        static constexpr ePlayerActionState kStates[] = {
            ePlayerActionState::eDroped, ePlayerActionState::eDroped,    ePlayerActionState::eDeclared,
            ePlayerActionState::eNormal, ePlayerActionState::eDeclaring, ePlayerActionState::eLeaveTable};
        for (int i = 0; i < 6; ++i) t.players[i]->mActionState(kStates[i]);
        t.players[3]->mWinState = ePlayerWinState::eWin;
        Tell(eMsg::eFreshPlayer);
        // Heads whose sign is not active are passed over, so a state without a ribbon is not
        // measured at all.
        const auto signs = [&](auto check) {
            for (auto& head : view->mHeadInfo())
                if (Node* sign = head->mState->GetNode(); sign->IsActive()) check(OnScreen(sign), *head);
        };
        // The signs are measured twice: after 0.05 s, while they are being stamped and must stay
        // between the sides of the screen, and a second later, when they must leave the face
        // visible.
        t.Pass(.05);
        signs([&](Rect sign, GameViewHeadInfo&) {
            EXPECT_TRUE(sign.x >= 0 && sign.x + sign.w <= screen.w) << "stamped at " << sign.x << " of " << s.width;
        });
        t.Pass(1);
        signs([&](Rect sign, GameViewHeadInfo& head) {
            Rect eyes = OnScreen(head.mHead->GetNode());
            // Only a band of the head counts, from half to three quarters of its height. A head at
            // y 200 that is 100 high gives a band from 250 to 275.
            eyes.y += eyes.h / 2, eyes.h /= 4;
            EXPECT_FALSE(Overlap(sign, eyes)) << s.width;
        });
        shoot("5signs");
        view->mNodes.TableInfo_tr->SetAnchoredPosition({424, 0});
        view->EnableGinKikeInfo(true, 0, Localization::GetStr("GV_8"));
        view->mNodes.Down_tr->SetActive(true);
        t.Pass(.5);
        shoot("4menu");
        view->HideHandCard(false);
        t.Pass(1);
        for (auto& card : CardOperatorManager::Instance()->CardsList())
            EXPECT_FALSE(Overlap(screen, OnScreen(card->GetNode()))) << s.width;
    }
}

/// The pool with its points, the tournament with its two players.
TEST(TableLook, OtherGames) {
    const char* folder = GetShotsFolder();
    for (bool isPool : {true, false}) {
        ScriptedTable t(1280, 720, "eng", folder);
        for (int i = 0; i < 6; ++i) t.Sit(i, i ? "Vikram" : "Asha", i + 1, 12'500);
        for (int card : {49, 50, 51, 65, 66, 67, 68, 23, 39, 55, 29, 1, 26}) t.cards.emplace_back(card, 10);
        game_view* view = isPool ? t.Open<GinPool13GameViewCreator>() : t.Open<GinPRIX13GameViewCreator>();
        ASSERT_TRUE(view);
        t.Deal(3, 57, 10);
        view->InitCardOperatorAndGroupOperator(&t);
        t.Turn(4, 57);
        // The player is changed before eFreshPlayer is told, because the message has no content
        // and whoever handles it must read the players.
        t.players[2]->mLostPoint = 40;
        t.players[2]->mActionState(ePlayerActionState::eDroped);
        Tell(eMsg::eFreshPlayer);
        t.Pass(2);
        auto shoot = [&](const char* name) {
            if (folder) {
                EXPECT_EQ(t.robot.Do(fmt::format("shot {}/{}{}.png", folder, isPool ? "pool" : "prix", name)), "ok");
            }
        };
        shoot("");

        PoolInit::Instance()->Init();
        for (auto& player : t.players) {
            gin::game::RoomChat chat;
            chat.set_id(player->GetRoleId());
            // Each player says another of the ready-made sentences, and nobody waits for the one
            // before, so six bubbles have to stand at the same time.
            chat.set_enummessage(1 + player->GetPos());
            Tell(eMsg::eShowGameChatPop, chat);
        }
        t.Pass(1);
        shoot("_talk");
        const auto& bubbles = view->mNodes.firstView_tr->Find("popParent_tr")->GetChildren();
        ASSERT_EQ(bubbles.size(), 6u);
        // Bubble and head are matched by index, which relies on the messages having gone out in
        // the order of the seats.
        for (size_t seat = 0; seat < 6; ++seat) {
            const Rect head = OnScreen(view->mHeadInfo()[seat]->mHead->GetNode());
            const Vec2 tip = WorldToScreen(bubbles[seat], bubbles[seat]->GetPosition());
            // In the pool, seats 0 to 3 open to the right of the middle of their head, and 4 and 5
            // to the left. In the tournament the condition is true for each seat, so the tip has
            // to be on the right throughout.
            EXPECT_EQ(tip.x > head.x + head.w / 2, !isPool || seat < 4) << seat;
            EXPECT_EQ(tip.y > head.y + head.h, seat == 0) << "the own one leaves the cards to be read";
        }
    }
}

}  // namespace
}  // namespace cr
