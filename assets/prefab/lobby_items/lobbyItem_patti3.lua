-- A lamp flickers before three aces.
local function fan(from, degrees) return { about = { 148, 420 }, turn = { { 0, 0 }, { from, 0 }, { from + 0.6, degrees }, { from + 1.6, 0 }, { 6, 0 } } } end
local flicker = {}
for i = 0, 20 do flicker[i + 1] = { i * 0.3, 1 + (i % 20 == 0 and 0 or math.sin(i * 2.4) * 0.13) } end

return require "shared/lobby_tile"{ "lobbyItem_patti3", game = "teenpatti", key = "MES_GAME_19", seconds = 6, moves = {
    garland = { about = { 150, -160 }, turn = { { 0, 0 }, { 1.5, 1.2 }, { 4.5, -1.2 }, { 6, 0 } } },
    card1 = fan(1, 4), card2 = { y = { { 0, 0 }, { 1.4, 0 }, { 2, 9 }, { 3, 0 }, { 6, 0 } } }, card3 = fan(1.8, -4),
    flame = { about = { 150, 256 }, scale_y = flicker }, glow = { scale = flicker },
} }
