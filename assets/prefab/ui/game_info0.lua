-- What one point is worth, printed on the felt behind the cards.
local t = require "theme"

return node{ "game_info0", size = { 300, 80 },
    node{ "ImageCoin", at = { 22, 118 }, size = { 54, 42 }, image = { "ui_atlas/cards/bg_table_golds", touch = false } },
    t.text{ "point", at = { 112, 118 }, size = { 110, 44 }, type = 34, font = "digits", bold = true, color = "money",
            align = "left" },
    node{ "num_type", at = { 74, 84 }, size = { 104, 32 }, image = { "ui_atlas/cards/bg_table_goldsscore", touch = false } },
}
