-- Juniper in a light wind; three groups make the hand complete.
local function rise(from) return { { 0, 0 }, { from, 0 }, { from + 0.5, 12 }, { from + 1, 0 }, { 6.4, 0 } } end

return require "shared/lobby_tile"{ "lobbyItem_gin", game = "gin", key = "GAME_DET_TYPE_04", seconds = 6.4, moves = {
    sprig = { about = { 148, 130 }, turn = { { 0, 0 }, { 1.6, 5 }, { 3.4, -4 }, { 5, 3 }, { 6.4, 0 } } },
    hearts = { y = rise(2.6) }, queens = { y = rise(3.2) }, spades = { y = rise(3.8) },
} }
