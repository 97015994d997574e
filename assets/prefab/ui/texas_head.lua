-- A player at the hold'em table, with the chips brought there.
local t = require "theme"

local common = "ui_atlas/common/"
local function mark(name, color, key)
    return node{ name, at = { 0, -4 }, size = { 140, 44 }, pivot = { 0.5, 0.5 }, hidden = true, image = { common .. "ribbon_" .. color, touch = false },
        t.text{ "word_txt", fill = true, margin = { 30, 3, 30, 8 }, type = 20, bold = true, color = "cream", key = key, overflow = "shrink" } }
end

return t.seat_head{ "texas_head",
    node{ "flame", at = { 0, 20 }, size = { 90, 60 }, hidden = true,
        particles = { common .. "glow", playing = true, rate = 30, most = 40, life = 0.9, speed = 110, spread = 50, size = 40, from = "#ffb13ad0", to = "#e0301000", blend = "add" } },
    node{ "dark", size = { 98, 98 }, hidden = true, circle = true, image = { color = "#140a05b8", touch = false } },
    node{ "plate", anchor = "bottom", at = { 0, -53 }, size = { 146, 64 }, image = { "ui_atlas/table/seat", touch = false } },
    over = {
        node{ "coinControl", anchor = "bottom", at = { 0, -52 }, size = { 146, 32 },
            node{ "coinRoot", fill = true,
                node{ "chip", anchor = "left", at = { 18, 4 }, size = { 20, 20 }, image = { common .. "chip_red", touch = false } },
                t.text{ "coinNum", anchor = "left", at = { 38, 3 }, size = { 98, 28 }, type = 20, color = "money",
                    text = { "", outline = "#1a0d07" }, font = "digits", overflow = "shrink" } } },
        mark("fold", "grey", "TEXAS_SHOW_3"), mark("allIn", "red", "TEXAS_SHOW_7"), mark("observer", "grey", "TEXAS_WATCHES"),
        node{ "win", at = { 0, 66 }, size = { 170, 170 }, pivot = { 0.5, 0.5 }, hidden = true,
            node{ "rays", size = { 260, 260 }, at = { 0, -66 }, image = { common .. "rays", touch = false, color = "#ffe49a70" } },
            t.sign{ "sign", sign = "winner" } },
    },
}
