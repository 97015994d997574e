-- Flowers open and close over four cards in a hand that breathes.
local function fan(degrees) return { about = { 146, 424 }, turn = { { 0, 0 }, { 2.7, degrees }, { 5.4, 0 } } } end
local function flower(from, degrees)
    return { turn = { { 0, 0 }, { 2, degrees }, { 5.4, 0 } }, scale = { { 0, 1 }, { from, 1 }, { from + 0.5, 1.12 }, { from + 1.1, 1 }, { 5.4, 1 } } }
end

return require "shared/lobby_tile"{ "lobbyItem_malay4", game = "malay", key = "MES_GAME_27", seats = 4, seconds = 5.4, moves = {
    card1 = fan(2.4), card2 = fan(0.8), card3 = fan(-0.8), card4 = fan(-2.4),
    flower1 = flower(0.3, 10), flower2 = flower(1, -8), flower3 = flower(1.7, 9),
} }
