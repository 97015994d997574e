-- The result of a Malay rummy round: what was left in each hand, what it counts, and what that cost or brought.
local t, parts = require "theme", require "shared/result_parts"
local common, art = "ui_atlas/common/", "ui_atlas/malay/"

local columns = { joker = { 664, 76, "MALAY_JOKERS" }, boom = { 748, 96, "MALAY_MULTIPLIER" }, score = { 852, 104, "MALAY_POINTS" } }
local function column(name, color)
    local x, width = table.unpack(columns[name])
    return t.text{ name .. "_txt", anchor = "left", at = { x, 0 }, size = { width, 56 }, type = 31, bold = true, font = "digits", color = color, overflow = "shrink" }
end
local function heading(x, width, key)
    return t.text{ key, anchor = "top left", at = { x, -92 }, size = { width, 30 }, type = 20, color = "#fff6e2b0", key = key, overflow = "shrink" }
end

local function row(i)
    return node{ "SingleItem" .. i .. "_tr", anchor = "top", at = { 0, -(i * 142) }, size = { 1210, 134 }, hidden = true, mirrored = true, image = "ui_atlas/jiesuan/js_grey",
        node{ "selfFrame", fill = true, margin = { -5, -5, -5, -4 }, hidden = true, image = { "ui_atlas/jiesuan/own", touch = false } },
        node{ "head", anchor = "left", at = { 46, 0 }, size = { 140, 130 },
            node{ "mask", anchor = "top", at = { 0, -14 }, size = { 70, 70 }, mask = "circle",
                node{ "headImg", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
            node{ "frame_img", anchor = "top", at = { 0, -7 }, size = { 84, 84 }, image = { "ui_atlas/table/head_frame", touch = false } },
            t.text{ "playerName", anchor = "bottom", at = { 0, 10 }, size = { 140, 28 }, type = 20, bold = true, overflow = "shorten" } },
        node{ "rank", anchor = "top left", at = { 16, 0 }, size = { 40, 50 }, image = { art .. "flag_1", touch = false } },
        node{ "cardsArea", anchor = "left", at = { 196, 0 }, size = { 456, 122 }, image = { "ui_atlas/jiesuan/tray", touch = false },
            node{ "mask", fill = true },
            node{ "totalSorce", anchor = "bottom right", at = { -4, 2 }, size = { 66, 40 }, pivot = { 0.5, 0.5 }, scale = 0, image = { common .. "row_dark", touch = false },
                t.text{ "label", fill = true, margin = { 6, 2, 6, 5 }, type = 23, bold = true, color = "money", font = "digits", overflow = "shrink" } } },
        column("joker", "ink"), column("boom", "ink"), column("score", "ink"),
        parts.purse{ "purse", anchor = "right", at = { -16, 0 }, size = { 228, 56 } },
        node{ "coin", anchor = "right", at = { -204, 1 }, size = { 30, 30 }, image = { common .. "icon_coin", touch = false } },
        t.text{ "settleSorce", anchor = "right", at = { -26, 1 }, size = { 172, 50 }, type = 31, bold = true, font = "digits", overflow = "shrink" },
        node{ "discount", anchor = "top right", at = { -40, -2 }, size = { 130, 36 }, hidden = true, image = { common .. "ribbon_gold", touch = false },
            t.text{ "label", fill = true, margin = { 30, 1, 30, 7 }, type = 19, bold = true, font = "digits", overflow = "shrink" } },
        t.house_share{ "house_txt", anchor = "bottom right", at = { -22, 10 }, size = { 216, 24 }, hidden = true },
        t.text{ "surNode", anchor = "bottom right", at = { -22, 8 }, size = { 166, 26 }, type = 18, bold = true, color = "bad", key = "MALAY_BROKE", hidden = true, overflow = "shrink" },
        node{ "result", anchor = "top left", at = { 68, -65 }, size = { 156, 46 }, scale = 0.62,
            t.sign{ "winner", sign = "winner", hidden = true }, t.sign{ "lost", sign = "lost", hidden = true },
            node{ "win", size = { 156, 46 }, hidden = true, image = { art .. "sign_win", touch = false },
                t.text{ "word_txt", fill = true, margin = { 18, 4, 18, 9 }, type = 23, bold = true, color = "cream", key = "SIGN_WIN", overflow = "shrink" } },
            node{ "out", size = { 156, 46 }, hidden = true, image = { common .. "ribbon_grey", touch = false },
                t.text{ "word_txt", fill = true, margin = { 24, 4, 24, 9 }, type = 23, bold = true, color = "cream", key = "MALAY_OUT", overflow = "shrink" } } } }
end

return node{ "malayRyJiesuan_view", fill = true,
    node{ "room_img", fill = true, margin = { -200, -60, -200, -60 }, image = "ui_atlas/table/felt" },
    node{ "constNode", fill = true, mirrored = true,
        parts.headline{ "title_img" }, parts.leave{ "btnExit_tr" }, parts.go_on{ "btnPlayAgain_tr" }, parts.get_gold{ "gold_tr" },
        parts.seconds{ "surplusTime_tr", "surplusTimeValue_txt" } },
    node{ "contentNode", at = { 0, 0 }, size = { 1210, 720 }, mirrored = true,
        t.text{ "stake_txt", anchor = "top left", at = { 4, -92 }, size = { 186, 30 }, type = 20, color = "#fff6e2b0", align = "left", overflow = "shrink", hidden = true },
        heading(196, 456, "MALAY_LEFT"), heading(columns.joker[1], columns.joker[2], columns.joker[3]),
        heading(columns.boom[1], columns.boom[2], columns.boom[3]), heading(columns.score[1], columns.score[2], columns.score[3]),
        node{ "mask", fill = true, margin = { 0, 128, 0, 0 }, row(0), row(1), row(2), row(3) } },
}
