-- A player at the Teen Patti table. The own head shows the money, the others their names.
local t = require "theme"

local common = "ui_atlas/common/"
local function mark(name, color, key)
    return node{ name, at = { 0, -8 }, size = { 150, 44 }, hidden = true, image = { common .. "ribbon_" .. color, touch = false },
        t.text{ "word_txt", fill = true, margin = { 20, 3, 20, 8 }, type = 20, bold = true, color = color == "gold" and "ink" or "cream", key = key, overflow = "shrink" } }
end

return t.seat_head{ "teenpatti_head",
    node{ "dark", size = { 98, 98 }, hidden = true, circle = true, image = { color = "#140a05b8", touch = false } },
    node{ "plate", anchor = "bottom", at = { 0, -24 }, size = { 146, 38 }, image = { "ui_atlas/table/seat", touch = false } },
    over = {
        node{ "watcher", anchor = "bottom right", at = { -2, 12 }, size = { 40, 40 }, hidden = true, image = { common .. "icon_eye", touch = false } },
        node{ "coinRoot", anchor = "bottom", at = { 0, -24 }, size = { 146, 38 }, hidden = true,
            node{ "coin", anchor = "left", at = { 10, 2 }, size = { 24, 24 }, image = { common .. "icon_coin", touch = false } },
            node{ "gem", anchor = "left", at = { 10, 2 }, size = { 24, 24 }, hidden = true, image = { common .. "icon_diamond", touch = false } },
            t.text{ "coinNum", anchor = "left", at = { 36, 2 }, size = { 100, 28 }, type = 21, color = "money",
                    text = { "", outline = "#1a0d07" }, font = "digits", overflow = "shrink" } },
        node{ "state", at = { 0, 66 }, size = { 170, 170 }, hidden = true,
            node{ "rays", size = { 260, 260 }, at = { 0, -66 }, image = { common .. "rays", touch = false, color = "#ffe49a70" } },
            t.sign{ "sign", sign = "winner" } },
        mark("TeenPatti_defeat", "grey", "SIGN_LOST"),
        node{ "thanCardState", size = { 150, 44 },
            mark("thanCardYes", "gold", "PATTI_AGREES"), mark("thanCardNo", "red", "PATTI_REFUSES"),
            node{ "think", at = { 0, 78 }, size = { 170, 44 }, hidden = true, image = { common .. "tooltip", touch = false },
                t.text{ "think_text", fill = true, margin = { 14, 4, 14, 6 }, type = 20, bold = true, overflow = "shrink" } } },
    },
}
