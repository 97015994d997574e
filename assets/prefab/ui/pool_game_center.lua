-- A pool's entry, prize and round, printed on the felt before the cards.
local t = require "theme"

local function entry(name, key, x)
    return {
        t.text{ name .. "_name", at = { x, -92 }, size = { 130, 26 }, key = key, type = 19, color = "#fff6e2a0",
                overflow = "shrink" },
        t.text{ name, at = { x, -122 }, size = { 130, 34 }, type = 28, bold = true, font = "digits", color = "money" },
    }
end

return node{ "pool_game_center", size = { 420, 80 },
    entry("entryBet_txt", "POOL_ENTRY", -66),
    entry("winnings_txt", "POOL_PRIZE", 74),
    entry("round_txt", "POOL_ROUND", 214),
}
