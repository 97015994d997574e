-- The rules of every game, a page each: what it is about, then line by line a picture and what it means.
-- A line: { "cards, or an icon's name", "KEY" }; { cards, "KEY", pays = n } names a hand, the best one first. dot: what
-- marks the cards of such a meld in the hand.
local t = require "theme"
local card_row = require "shared/card_row"
local common = "ui_atlas/common/"

local turn = { "icon_refresh", "HELP_TURN" }
local set = { "9c 9d 9s", "HELP_SET" }
local low_run = { "Ah 2h 3h", "HELP_LOW_RUN" }
local joker = { "8s * 10s", "HELP_JOKER" }

local games = {
    { 7, "malay", "MES_GAME_27", "HELP_MALAY_GOAL",
        { "5h 6h 7h", "HELP_MALAY_RUN" }, { "9c 9d 9s", "HELP_MALAY_SET" }, joker, { "icon_refresh", "HELP_MALAY_TURN" },
        { "icon_check", "HELP_MALAY_END" }, { "icon_coin", "HELP_MALAY_POINTS" }, { "4c 5c 6c 7c 8c", "HELP_MALAY_BOOM" } },
    { 0, "rummy13", "MES_GAME_06", "HELP_13_GOAL",
        { "5h 6h 7h", "HELP_13_PURE", dot = "#00dc1a" }, { "8s * 10s", "HELP_13_RUN", dot = "#ffd400" }, { "9c 9d 9s", "HELP_SET", dot = "#00b0ff" }, { "* 4d+", "HELP_13_JOKER" }, turn,
        { "icon_check", "HELP_13_DECLARE" }, { "icon_coin", "HELP_13_POINTS" }, { "icon_exit", "HELP_13_DROP" },
        { "icon_trophy", "HELP_13_POOL" } },
    { 6, "texas", "TUT_RUL_UI_08", "HELP_TEXAS_GOAL",
        { "icon_chip", "HELP_TEXAS_BETS" }, { "icon_check", "HELP_TEXAS_CALL" }, { "icon_coin", "HELP_TEXAS_ALL_IN" },
        hands = { { "10h Jh Qh Kh Ah", "TEXAS_CARD_TYPE_10" }, { "5s 6s 7s 8s 9s", "TEXAS_CARD_TYPE_9" }, { "Qc Qd Qh Qs 3c", "TEXAS_CARD_TYPE_8" },
                  { "8c 8d 8s Kh Kc", "TEXAS_CARD_TYPE_7" }, { "2d 6d 9d Jd Kd", "TEXAS_CARD_TYPE_6" }, { "4c 5h 6s 7d 8c", "TEXAS_CARD_TYPE_5" },
                  { "7c 7d 7h Ks 2d", "TEXAS_CARD_TYPE_4" }, { "Jc Js 4h 4d Ac", "TEXAS_CARD_TYPE_3" }, { "10d 10s Ah 8c 5d", "TEXAS_CARD_TYPE_2" },
                  { "Ad Jc 9s 6h 3c", "TEXAS_CARD_TYPE_1" } } },
    { 2, "teenpatti", "MES_GAME_19", "HELP_PATTI_GOAL",
        { "icon_chip", "HELP_PATTI_BET" }, { "icon_eye", "HELP_PATTI_SEEN" }, { "icon_user", "HELP_PATTI_SIDE" },
        { "icon_check", "HELP_PATTI_SHOW" },
        hands = { { "Kc Kd Ks", "PATTI_TRAIL" }, { "5h 6h 7h", "GV_22" }, { "8c 9h 10s", "GV_19" }, { "3d 8d Qd", "GV_23" }, { "Jc Jh 6s", "GV_24" }, { "Ac 9d 4h", "GV_25" } } },
    { 3, "gin", "MES_GAME_09", "HELP_GIN_GOAL",
        low_run, set, turn, { "icon_coin", "HELP_GIN_POINTS" }, { "icon_check", "HELP_GIN_KNOCK" }, { "icon_info", "HELP_GIN_UNDERCUT" },
        { "star", "HELP_GIN_GIN" }, { "icon_trophy", "HELP_GIN_END" } },
    { 1, "rummy500", "TUT_RUL_UI_10", "HELP_500_GOAL",
        low_run, { "9c 9d 9s", "HELP_500_SET" }, joker, { "icon_refresh", "HELP_500_TURN" }, { "icon_plus", "HELP_500_LAY" },
        { "icon_coin", "HELP_500_POINTS" }, { "icon_check", "HELP_500_END" }, { "icon_trophy", "HELP_500_PAY" } },
    { 5, "redblack", "TUT_RUL_UI_07", "HELP_RB_GOAL",
        { "icon_coin", "HELP_RB_PAYS" }, { "icon_info", "TIPS_BET_REDANDBLUE_1" }, { "star", "HELP_RB_LUCK" },
        hands = { { "Kc Kd Ks", "PATTI_TRAIL", pays = 11 }, { "5h 6h 7h", "GV_22", pays = 6 }, { "8c 9h 10s", "GV_19", pays = 4 }, { "3d 8d Qd", "GV_23", pays = 3 },
                  { "9c 9h 6s", "GV_24", pays = 2 }, { "Ac 9d 4h", "GV_25" } } },
}

local width = 910

local function picture(what, height)
    if what:match(" ") then return card_row{ what, height = height } end
    return node{ "icon_img", size = { 50, 50 }, element = { min = { 50, 50 }, preferred = { 50, 50 } },
                 image = { common .. what, color = what:match("^icon_[^c]") and "muted" or what == "icon_check" and "good" or "#ffffff", touch = false } }
end

local function line(i, l)
    return node{ "line_" .. i, mirrored = true, image = { common .. "row", touch = false }, element = { min = { 0, 78 } },
        row = { spacing = 22, padding = { 20, 12, 24, 16 }, align = "left", control = "both" },
        picture(l[1], 78),
        l.dot and node{ "dot_img", size = { 28, 28 }, element = { min = { 28, 28 }, preferred = { 28, 28 } }, image = { "ui_atlas/cards/spot", color = l.dot, touch = false } } or false,
        t.text{ "words_txt", type = 24, align = "left", key = l[2], element = { flexible = { 1, 0 } } } }
end

local function hand(h, cell)
    local _, cards = h[1]:gsub("%S+", "")
    return node{ "hand_" .. h[2], size = cell, mirrored = true, image = { common .. "row", touch = false },
        card_row{ h[1], height = 62, anchor = "left", at = { 16, 2 } },
        t.text{ "name_txt", anchor = "right", at = { h.pays and -84 or -16, 2 }, size = { cell[1] - 54 - (cards > 4 and 194 or cards * 46) - (h.pays and 68 or 0), 62 }, type = 22, align = "left", key = h[2], overflow = "shrink" },
        h.pays and t.text{ "pays_txt", anchor = "right", at = { -16, 2 }, size = { 64, 44 }, type = 26, bold = true, color = "good", font = "digits", text = "X" .. h.pays } or false }
end

-- Two columns; the best hand first.
local function hands(list)
    local cell = { (width - 12) / 2, 84 }
    return {
        t.text{ "ranks_txt", type = 25, bold = true, align = "left", key = "HELP_RANKS", element = { min = { 0, 44 } } },
        each((#list + 1) // 2, function(i) -- rows change sides with the language, a grid would not
            return node{ "hands_" .. i, mirrored = true, row = { spacing = 12 }, hand(list[2 * i - 1], cell), hand(list[2 * i], cell) }
        end) }
end

local pages = {}

function pages.tabs(tab)
    return each(#games, function(i) return tab("rules" .. games[i][1], games[i][3], i, #games) end)
end

function pages.contents()
    return each(#games, function(g)
        local game = games[g]
        local lines = {}
        for i = 5, #game do lines[#lines + 1] = line(i - 4, game[i]) end
        return node{ "content_" .. game[1], alike = true, anchor = "top", fill = "width", size = { 0, 100 }, hidden = true,
            column = { spacing = 8, padding = { 0, 4, 0, 12 }, control = "both", expand = "width" }, fit = "height",
            node{ "goal_tr", mirrored = true, row = { spacing = 20, padding = { 6, 0, 10, 8 }, align = "left", control = "both" },
                node{ "game_img", size = { 90, 114 }, element = { min = { 90, 114 }, preferred = { 90, 114 } }, image = { "ui_atlas/games/" .. game[2], touch = false } },
                node{ "words_tr", column = { spacing = 0, control = "both", expand = "width" }, element = { flexible = { 1, 0 } },
                    t.text{ "name_txt", type = 30, bold = true, align = "left", key = game[3] },
                    t.text{ "goal_txt", type = 24, align = "left", key = game[4] } } },
            lines, game.hands and hands(game.hands) or false }
    end)
end

return pages
