-- What a game of 10-card gin is played for, and how far both players are, printed on the felt.
local t = require "theme"
local printed = require "shared/table_parts".printed

local function entry(name, key, x, color, ...)
    return {
        t.text{ name .. "_name", at = { x, 26 }, size = { 130, 26 }, scale = printed, key = key, type = 19, color = "#fff6e2a0", overflow = "shrink" },
        t.text{ name, at = { x, -10 }, size = { 130, 34 }, scale = printed, type = 28, bold = true, font = "digits", color = color, ... },
    }
end
local function score(name, key, x)
    return {
        t.text{ name .. "_name", at = { x, 26 }, size = { 130, 26 }, scale = printed, key = key, type = 19, color = "#fff6e2a0", overflow = "shrink" },
        t.text{ name .. "_txt", at = { x - 34, -10 }, size = { 60, 34 }, scale = printed, type = 28, bold = true, font = "digits", color = "cream", align = "right",
            t.text{ name .. "Denominator_txt", at = { 62, -1 }, size = { 60, 34 }, type = 21, font = "digits", color = "#fff6e2b0", align = "left" },
        },
    }
end

-- The button to show the hand with has its place between them.
return node{ "gin10game_center", size = { 780, 80 },
    score("SelfScore", "GV_YOU", -325),
    entry("Bet_txt", "MES_GAME_12", -205, "money"),
    entry("JackPot_txt", "MES_GAME_13", 205, "money"),
    score("RivalScore", "GV_RIVAL", 325),
    node{ "gold_img", at = { 0, -10 }, size = { 30, 30 }, image = { "ui_atlas/cards/gold", touch = false } },
}
