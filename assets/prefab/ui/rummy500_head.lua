-- A player at the Rummy 500 table: how many cards they hold, and what they have laid down.
local t = require "theme"
local common = "ui_atlas/common/"

return t.seat_head{ "rummy500_head", name_type = 27,
    over = {
        node{ "lobby_chatbg", fill = true, hidden = true,
            node{ "cards", anchor = "bottom right", at = { 10, 4 }, size = { 48, 58 }, image = { "ui_atlas/rummy500/card_count", touch = false },
                t.text{ "number", fill = true, margin = { 3, 2, 3, 2 }, type = 29, bold = true, color = "cream", font = "digits", overflow = "shrink" } },
            node{ "score", anchor = "bottom", at = { 0, -78 }, size = { 122, 46 }, image = { common .. "row_dark", touch = false },
                node{ "star", anchor = "left", at = { 12, 1 }, size = { 28, 28 }, image = { common .. "star", touch = false } },
                t.text{ "point", anchor = "left", at = { 44, 1 }, size = { 68, 36 }, type = 29, bold = true, color = "money", font = "digits", overflow = "shrink" } } },
        node{ "watcher", anchor = "bottom right", at = { -2, 12 }, size = { 40, 40 }, hidden = true, image = { common .. "icon_eye", touch = false } },
        node{ "state", at = { 0, 54 }, size = { 0, 0 }, hidden = true, t.sign{ "sign", sign = "winner" } },
    },
}
