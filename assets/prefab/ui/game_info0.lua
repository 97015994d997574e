-- What one point is worth, printed on the felt before the cards.
local t = require "theme"
local printed = require "shared/table_parts".printed

return node{ "game_info0", size = { 300, 80 },
    node{ "ImageCoin", at = { -106, 0 }, size = { 54, 42 }, image = { "ui_atlas/cards/bg_table_golds", touch = false } },
    node{ "num_type", at = { -10, 0 }, size = { 130, 46 }, image = { "ui_atlas/cards/bg_table_goldsscore", touch = false } },
    t.text{ "point", at = { 6, 1 }, size = { 84, 34 }, scale = printed, type = 27, font = "digits", bold = true, color = "money" },
    t.text{ "caption", at = { 106, 0 }, size = { 90, 30 }, scale = printed, key = "GV_PER_POINT", type = 20, color = "#fff6e2b0", align = "left",
            overflow = "shrink" },
}
