local t = require "theme"

return t.seat_head{ "ginpool13_head",
    node{ "pointRoot", anchor = "bottom", at = { 0, -52 }, size = { 150, 62 }, pivot = { 0.5, 0.5 }, image = { "ui_atlas/table/seat", touch = false },
        t.text{ "pointNum", anchor = "bottom", at = { 0, 9 }, size = { 124, 24 }, type = 20, color = "money", font = "digits", overflow = "shrink" },
    },
    t.sign{ "state", hidden = true },
    t.text{ "lostPoint", at = { 0, 78 }, size = { 130, 34 }, type = 26, bold = true, color = "money", font = "digits" },
}
