/*
 * Runs small Lua expressions in a fresh state and compares what comes back with messages built in
 * C++, or with the expected fault. Results and errors both return as text through Evaluate, so one
 * helper serves both tests.
 */
#include "contracts/for_scripts.h"

#include <gtest/gtest.h>

#include <lua.hpp>

#include "contracts/codec.h"
#include "contracts/game_malay.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/msg_id.h"

namespace cr {
namespace {

/// What a script makes of an expression, or what it is told.
std::string Evaluate(const std::string& expression) {
    const std::unique_ptr<lua_State, void (*)(lua_State*)> l(luaL_newstate(), lua_close);
    AddContracts(l.get());
    // A syntax error, a runtime error and a result each end as the value on top of the stack, so
    // one read serves all three.
    if (luaL_loadstring(l.get(), ("return " + expression).c_str()) == LUA_OK) lua_pcall(l.get(), 0, 1, 0);
    size_t size = 0;
    // The size keeps zero bytes in a body, and a number is converted to decimal, as the eMsgId
    // check needs.
    const char* text = lua_tolstring(l.get(), -1, &size);
    return {text, size};
}

TEST(ContractsForScripts, ATableIsWrittenAsItsMessage) {
    gin::game::NotifyBegin begin;
    begin.set_gameid(int64_t{1} << 40);
    // The script sets no countdown, so the bytes match only if a zero here writes nothing.
    begin.set_countdown(0);
    begin.set_point2gold(-5);
    for (const char* name : {"Asha", "Bilal"}) {
        auto& player = *begin.add_players();
        // Counted after the player was added, so the positions are 1 and 2, as in the script.
        player.set_pos(begin.players_size());
        player.mutable_info()->set_roleid(name);
        player.mutable_info()->set_iswatcher(true);
    }
    EXPECT_EQ(Evaluate(R"(encode("gin.game.NotifyBegin", { gameId = 1 << 40, point2Gold = -5, players = {
                  { info = { roleId = "Asha", isWatcher = true }, pos = 1 },
                  { info = { roleId = "Bilal", isWatcher = true }, pos = 2 } } }))"),
              Encode(begin));

    gin::game::S2CPlayerSettleInfo row;
    row.set_winflag(gin::game::S2CPlayerSettleInfo::Lost);
    // The zero stands in the middle of a list, where losing it would change the hand's length.
    for (int card : {3, 0, 66}) row.add_cards(card);
    EXPECT_EQ(Evaluate(R"(encode("gin.game.S2CPlayerSettleInfo", { winFlag = "Lost", cards = { 3, 0, 66 } }))"),
              Encode(row));
    EXPECT_EQ(Evaluate("eMsgId.CMD_S2C_GAME_TURN"), std::to_string(static_cast<int>(eMsgId::CMD_S2C_GAME_TURN)));
}

// Covers the message name, field names, table shapes, value types, ranges and enumeration names,
// each with the full path of what was refused.
TEST(ContractsForScripts, AMistakeIsNamed) {
    for (auto [call, fault] : std::initializer_list<std::pair<const char*, const char*>>{
             {R"("gin.game.Tune", {})", "there is no message \"gin.game.Tune\""},
             {R"("gin.game.Turn", { tun = 1 })", "gin.game.Turn has no tun"},
             {R"("gin.game.Turn", { 1 })", "gin.game.Turn has no field without a name"},
             {R"("gin.game.Turn")", "gin.game.Turn is made of a table"},
             {R"("gin.game.Turn", { id = 5 })", "gin.game.Turn.id can't be 5"},
             {R"("gin.game.Turn", { turn = "soon" })", "gin.game.Turn.turn can't be soon"},
             {R"("gin.game.Turn", { turn = 1 << 40 })", "gin.game.Turn.turn can't be 1099511627776"},
             {R"("gin.game.Turn", { turn = 1.5 })", "gin.game.Turn.turn can't be number"},
             {R"("gin.game.Begin", { cards = 7 })", "gin.game.Begin.cards is a list"},
             {R"("gin.game.Begin", { cards = { 7, {} } })", "gin.game.Begin.cards can't be table"},
             {R"("gin.game.S2CFold", { status = "Gone" })", "gin.game.S2CFold.status can't be Gone"}})
        EXPECT_NE(Evaluate("encode(" + std::string(call) + ")").find(fault), std::string::npos)
            << call << ": " << Evaluate("encode(" + std::string(call) + ")");
}

}  // namespace
}  // namespace cr
