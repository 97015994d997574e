-- What a game of 10-card gin is played for, and how far both players are. It stands on the felt and faces the player.
local t = require "theme"

local function name(of, key, x)
    return t.text{ of .. "_name", at = { x, 28 }, size = { 124, 28 }, key = key, type = 22, color = "#fff6e2e0", overflow = "shrink" }
end
local function number(o)
    o.type, o.bold, o.font = o.type or 32, true, "digits"
    return t.text(o)
end
local function score(of, key, x)
    return { name(of, key, x),
        number{ of .. "_txt", at = { x - 34, -5 }, size = { 60, 38 }, color = "cream", align = "right",
            number{ of .. "Denominator_txt", at = { 66, -1 }, size = { 68, 38 }, type = 26, color = "#fff6e2e0", align = "left" } } }
end
local function money(of, key, x)
    return { name(of, key, x),
        number{ of .. "_txt", at = { x + 17, -5 }, size = { 0, 38 }, color = "money", overflow = "overflow", fit = "width",
            node{ "coin", anchor = "left", at = { -35, 0 }, size = { 30, 30 }, image = { "ui_atlas/cards/gold", touch = false } } } }
end

-- The button to show the hand with has its place between them.
return node{ "gin10game_center", size = { 830, 90 },
    score("SelfScore", "GV_YOU", -352), money("Bet", "MES_GAME_12", -220),
    money("JackPot", "MES_GAME_13", 220), score("RivalScore", "GV_RIVAL", 352),
    t.text{ "JackPot_why", at = { 270, -32 }, size = { 230, 26 }, key = "GIN_JACKPOT", type = 19, color = "#fff6e2e0", overflow = "shrink" },
}
