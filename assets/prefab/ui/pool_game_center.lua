-- A pool's entry, prize and round. It stands on the felt and faces the player; the button that declares covers it whole.
local t = require "theme"

local function entry(name, key, x)
    return {
        t.text{ name .. "_name", at = { x, 23 }, size = { 104, 24 }, key = key, type = 18, color = "#fff6e2c0", overflow = "shrink" },
        t.text{ name, at = { x, -1 }, size = { 104, 32 }, type = 27, bold = true, font = "digits", color = "money", overflow = "shrink" },
    }
end

return node{ "pool_game_center", size = { 420, 80 },
    entry("entryBet_txt", "POOL_ENTRY", -108),
    entry("winnings_txt", "POOL_PRIZE", 0),
    entry("round_txt", "POOL_ROUND", 108),
    t.text{ "limit", at = { 0, -27 }, size = { 290, 24 }, key = "POOL_LIMIT", type = 18, color = "#fff6e2c0", overflow = "shrink" },
}
