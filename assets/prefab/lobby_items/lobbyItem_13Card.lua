-- The jester looks over a hand whose groups show themselves, one after the other.
local function rise(from) return { { 0, 0 }, { from, 0 }, { from + 0.5, 11 }, { from + 1, 0 }, { 7, 0 } } end

return require "shared/lobby_tile"{ "lobbyItem_13Card", game = "rummy13", key = "MES_GAME_06", seconds = 7, moves = {
    jester = { about = { 150, 250 }, turn = { { 0, 0 }, { 1, 3 }, { 2.4, -3 }, { 3.6, 2 }, { 5, 0 }, { 7, 0 } }, y = { { 0, 0 }, { 4.8, 0 }, { 5.2, 7 }, { 5.6, 0 }, { 7, 0 } } },
    spades = { y = rise(0.4) }, hearts = { y = rise(0.9) }, clubs = { y = rise(1.4) }, kings = { y = rise(1.9) },
} }
