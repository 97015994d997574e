-- The result of a Rummy 500 round: what each player has laid down, what was left in the hand, and what that brought.
local t, parts = require "theme", require "shared/result_parts"
local common = "ui_atlas/common/"

local function number(name, x, size, type, o)
    o = o or {}
    o[1], o.anchor, o.at, o.size, o.type, o.bold, o.font, o.overflow = name, "right", { x, 0 }, size, type, true, "digits", "shrink"
    return t.text(o)
end
local function heading(name, x, width, key)
    return t.text{ name, anchor = "top right", at = { x, -92 }, size = { width, 30 }, type = 20, color = "#fff6e2b0", key = key, overflow = "shrink" }
end

-- Cards, and a badge with what they count.
local function group(name, x, width, color)
    return node{ name, anchor = "left", at = { x, 0 }, size = { width, 122 }, image = { "ui_atlas/jiesuan/tray", touch = false },
        node{ "mask", fill = true, margin = { 0, 0, 6, 0 } },
        node{ "totalSorce", anchor = "right", at = { -8, 0 }, size = { 58, 38 }, pivot = { 0.5, 0.5 }, scale = 0, hidden = true,
              image = { "ui_atlas/jiesuan/box_" .. color, touch = false },
            t.text{ "score", fill = true, margin = { 4, 1, 4, 3 }, type = 23, bold = true, color = "cream", font = "digits", overflow = "shrink" } } }
end

local function row(i)
    return node{ "SingleItem" .. i .. "_tr", anchor = "top", at = { 0, -(i * 142) }, size = { 1210, 134 }, hidden = true, mirrored = true, image = "ui_atlas/jiesuan/js_grey",
        node{ "own", fill = true, margin = { -5, -5, -5, -4 }, hidden = true, image = { "ui_atlas/jiesuan/own", touch = false } },
        node{ "head", anchor = "left", at = { 22, 0 }, size = { 130, 130 },
            node{ "mask", anchor = "top", at = { 0, -14 }, size = { 70, 70 }, mask = "circle",
                node{ "headImg", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
            node{ "frame_img", anchor = "top", at = { 0, -7 }, size = { 84, 84 }, image = { "ui_atlas/table/head_frame", touch = false } },
            t.text{ "playerName", anchor = "bottom", at = { 0, 10 }, size = { 140, 28 }, type = 20, bold = true, overflow = "shorten" } },
        group("winNode", 168, 430, "green"), group("lostNode", 606, 210, "red"),
        number("singleScore", -288, { 90, 56 }, 34), number("allScore", -184, { 90, 56 }, 30, { color = "muted" }),
        parts.purse{ "purse", anchor = "right", at = { -10, 0 }, size = { 166, 52 } },
        node{ "coin", anchor = "right", at = { -142, 0 }, size = { 28, 28 }, image = { common .. "icon_coin", touch = false } },
        number("winGold", -16, { 122, 56 }, 29),
        t.house_share{ "house_txt", anchor = "bottom right", at = { -12, 18 }, size = { 162, 24 }, hidden = true },
        t.sign{ "result", sign = "winner", anchor = "top left", at = { 39, -65 }, scale = 0.62, hidden = true },
        node{ "gone", anchor = "top left", at = { 39, -65 }, size = { 156, 46 }, scale = 0.62, hidden = true, image = { common .. "ribbon_grey", touch = false },
            t.text{ "word_txt", fill = true, margin = { 24, 4, 24, 9 }, type = 23, bold = true, color = "cream", key = "R500_GONE", overflow = "shrink" } } }
end

return node{ "ry500jiesuan_view", fill = true,
    node{ "room_img", fill = true, margin = { -200, -60, -200, -60 }, image = "ui_atlas/table/felt" },
    node{ "contentNode", at = { 0, 0 }, size = { 1210, 720 }, mirrored = true,
        t.text{ "stake_txt", anchor = "top left", at = { 4, -92 }, size = { 160, 30 }, type = 20, color = "#fff6e2b0", align = "left", overflow = "shrink", hidden = true },
        t.text{ "laid_txt", anchor = "top left", at = { 168, -92 }, size = { 430, 30 }, type = 20, color = "#fff6e2b0", key = "R500_LAID", overflow = "shrink" },
        t.text{ "left_txt", anchor = "top left", at = { 606, -92 }, size = { 210, 30 }, type = 20, color = "#fff6e2b0", key = "R500_LEFT", overflow = "shrink" },
        heading("score_txt", -288, 90, "JS_UI_04"), heading("total_txt", -176, 106, "JS_TOTAL"),
        t.text{ "goal_txt", anchor = "top", at = { 0, -430 }, size = { 900, 40 }, type = 24, color = "#fff6e2b0", key = "R500_GOAL", overflow = "shrink", hidden = true },
        node{ "mask", fill = true, margin = { 0, 128, 0, 0 }, row(0), row(1), row(2), row(3) } },
    require "shared/jackpot"("SIGN_WIN", "SIGN_LOST"),
    node{ "constNode", fill = true, mirrored = true,
        parts.headline{ "title_img" },
        t.icon_button{ "btnShare_tr", icon = "icon_share", color = "blue", anchor = "top left", at = { 236, -16 }, hidden = true },
        parts.leave{ "btnLeave_tr" }, parts.go_on{ "btnClose_tr" }, parts.get_gold{ "gold_tr" }, parts.seconds{ "surplusTime_tr", "surplusTimeValue_txt" } },
}
