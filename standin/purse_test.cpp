/*
 * Plays a round of each listed game and, whenever its pot has changed, opens a copy of the player
 * database as a fresh start would. While there is a pot, the copy must show what the player had
 * before the round; once the pot has emptied, what they have then. GetNow reads the live account,
 * GetAfterCut the copy, and the pot of the player's table in GetTruth decides which of the two
 * amounts is expected.
 */
#include "standin/purse.h"

#include "contracts/game_redblack.pb.h"
#include "contracts/role_compete.pb.h"
#include "standin/table_test.h"

namespace cr::standin {
namespace {

struct Sitter : TableClient {
    using TableClient::TableClient;
    void Hear(const Frame&) override {}
};

class PowerCut : public TableTest {
protected:
    int64_t GetNow(const std::string& role, eMoney kind) {
        int64_t money = 0;
        all->GetHost().Do([&] { money = GetMoney(*all->GetPlayers().Find(role), kind); });
        return money;
    }
    /// What the next start would find, if everything ended now.
    int64_t GetAfterCut(const std::string& role, eMoney kind) {
        const Folder other;
        all->GetHost().Do([&] {
            // SQLite may hold the latest commits only in the write-ahead log, so the database file
            // alone could show an older balance.
            for (const char* file : {"players.db", "players.db-wal"})
                std::filesystem::copy_file(folder / file, other / file);
        });
        for (int start = 0; start < 2; ++start) Players(all->GetHost(), other / "players.db");  // it comes back once
        return GetMoney(*Players(all->GetHost(), other / "players.db").Find(role), kind);
    }
};

/// Until the round is decided, what a player has paid into it is still theirs; then what they have won or lost counts.
TEST_F(PowerCut, InMidHandCostsNothing) {
    constexpr int kTournament = 100, kPoints = 2, kRummy500 = 6, kHoldem = 8, kRedBlack = 7;
    const struct {
        int game;
        eMoney kind = eGold;
    } cases[] = {{kTournament, eChips}, {0}, {101, eGems}, {kPoints}, {5}, {3}, {kRummy500}, {kHoldem}, {kRedBlack}};
    for (auto [game, kind] : cases) {
        SCOPED_TRACE(game);
        Sitter p(*this, fmt::format("player {}", game).c_str(), game);
        if (game == kTournament) {
            gin::role::PrixSignUpC2S sign;
            sign.set_gametype(game);
            p.lobby.Ask(CMD_C2S_ROLE_PRIX_SIGNUP, sign, CMD_S2C_ROLE_PRIX_SIGNUP);
            all->Control("tournament game");
        }
        int64_t before = GetNow(p.role, kind);
        ASSERT_EQ(p.Match(), eDone);
        p.game = std::make_unique<Client>(port, "/game");
        gin::game::EnterGame enter;
        enter.set_token(p.token);
        enter.set_gameid(p.match.gameid());
        enter.set_gameinfo("");
        p.Do(CMD_C2S_GAME_ENTER, enter);
        if (game == kRedBlack) {  // who leaves has paid the bets, and they may still win
            all->GetHost().Advance(3);
            gin::game::onceRaise bet;
            bet.set_type(gin::game::onceRaise::Black);
            bet.set_index(gin::game::onceRaise::Bet_3);
            p.Do(CMD_C2S_GAME_BLACKRED_BET, bet);
            // Without leaving, the stake would only be held until the result pays it in and out in
            // one go, and the loop would see no pot from it.
            p.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
        }
        bool hasPaid = false, isDecided = false;
        int64_t pot = 0;
        for (int i = 0; i < 4000 && !isDecided; ++i) {
            if (game == kPoints) p.game->Send(CMD_C2S_GAME_DROP_CUR_ROUND, gin::common::EmptyMessage());
            if (game == kHoldem) {  // sees what comes
                gin::game::Raise call;
                call.set_role(p.role);
                call.set_multiple(10);
                p.game->Send(CMD_C2S_GAME_RAISE, call);
            }
            all->GetHost().Advance(.5);
            if (game != kRedBlack) p.Listen();
            const int64_t now = GetNow(p.role, kind), last = std::exchange(pot, 0);
            for (auto& table : GetTruth())
                if (table.table == p.match.gameid()) pot = table.pot;
            // Say there were 1000 before and 100 are paid in: now is 900, and the copy must still
            // give 1000. When the pot is back to 0 and now is 1100, before becomes 1100 and the
            // copy must give that.
            isDecided = hasPaid && !pot;
            hasPaid |= pot && now < before;
            if (!pot) before = now;
            if (pot == last) continue;
            EXPECT_EQ(GetAfterCut(p.role, kind), before) << now << " in hand, " << pot << " in the pot";
        }
        // The loop gives up after 4000 steps of half a second; by then the round must have been
        // decided.
        EXPECT_TRUE(isDecided);
    }
}

}  // namespace
}  // namespace cr::standin
