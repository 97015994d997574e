-- A pool's entry, prize and round, printed on the felt. The button that declares covers them whole.
local t = require "theme"
local printed = require "shared/table_parts".printed

local function entry(name, key, x)
    return {
        t.text{ name .. "_name", at = { x, 25 }, size = { 96, 26 }, scale = printed, key = key, type = 19,
                color = "#fff6e2a0", overflow = "shrink" },
        t.text{ name, at = { x, -7 }, size = { 96, 34 }, scale = printed, type = 28, bold = true, font = "digits", color = "money", overflow = "shrink" },
    }
end

return node{ "pool_game_center", size = { 420, 80 },
    entry("entryBet_txt", "POOL_ENTRY", -100),
    entry("winnings_txt", "POOL_PRIZE", 0),
    entry("round_txt", "POOL_ROUND", 100),
    t.text{ "limit", at = { 0, -35 }, size = { 290, 26 }, scale = printed, key = "POOL_LIMIT", type = 19, color = "#fff6e2a0", overflow = "shrink" },
}
