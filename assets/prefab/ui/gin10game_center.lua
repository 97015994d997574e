-- What a game of 10-card gin is played for, and how far both players are, printed on the felt.
local t = require "theme"

local function entry(name, key, x, color, ...)
    return {
        t.text{ name .. "_name", at = { x, 20 }, size = { 130, 26 }, key = key, type = 19, color = "#fff6e2a0", overflow = "shrink" },
        t.text{ name, at = { x, -10 }, size = { 130, 34 }, type = 28, bold = true, font = "digits", color = color, ... },
    }
end
local function score(name, key, x)
    return {
        t.text{ name .. "_name", at = { x, 20 }, size = { 130, 26 }, key = key, type = 19, color = "#fff6e2a0", overflow = "shrink" },
        t.text{ name .. "_txt", at = { x - 34, -10 }, size = { 60, 34 }, type = 28, bold = true, font = "digits", color = "cream", align = "right",
            t.text{ name .. "Denominator_txt", at = { 62, -1 }, size = { 60, 34 }, type = 21, font = "digits", color = "#fff6e2b0", align = "left" },
        },
    }
end

return node{ "gin10game_center", size = { 560, 80 },
    score("SelfScore", "GV_YOU", -210),
    entry("Bet_txt", "MES_GAME_12", -70, "money"),
    entry("JackPot_txt", "MES_GAME_13", 70, "money"),
    score("RivalScore", "GV_RIVAL", 210),
    node{ "gold_img", at = { 0, -10 }, size = { 30, 30 }, image = { "ui_atlas/cards/gold", touch = false } },
}
