-- What a game of 10-card gin is played for, and how far both players are, printed on the felt.
local t = require "theme"
local printed = require "shared/table_parts".printed

local function name(of, key, x)
    return t.text{ of .. "_name", at = { x, 32 }, size = { 150, 30 }, scale = printed, key = key, type = 23, color = "#fff6e2d0", overflow = "shrink" }
end
local function number(o)
    o.scale, o.type, o.bold, o.font = printed, 35, true, "digits"
    return t.text(o)
end
local function score(of, key, x)
    return { name(of, key, x),
        number{ of .. "_txt", at = { x - 40, -12 }, size = { 70, 40 }, color = "cream", align = "right",
            t.text{ of .. "Denominator_txt", at = { 74, -1 }, size = { 70, 40 }, type = 26, font = "digits", color = "#fff6e2c0", align = "left" } } }
end

-- The button to show the hand with has its place between them.
return node{ "gin10game_center", size = { 780, 90 },
    score("SelfScore", "GV_YOU", -345),
    name("Bet_txt", "MES_GAME_12", -215), number{ "Bet_txt", at = { -215, -12 }, size = { 120, 40 }, color = "money", overflow = "shrink" },
    name("JackPot_txt", "MES_GAME_13", 216), number{ "JackPot_txt", at = { 240, -12 }, size = { 100, 40 }, color = "money", align = "left", overflow = "shrink" },
    t.text{ "JackPot_why", at = { 268, -51 }, size = { 240, 26 }, scale = printed, key = "GIN_JACKPOT", type = 19, color = "#fff6e2d0", overflow = "shrink" },
    node{ "gold_img", at = { 178, -12 }, size = { 30, 30 }, image = { "ui_atlas/cards/gold", touch = false } },
    score("RivalScore", "GV_RIVAL", 345),
}
