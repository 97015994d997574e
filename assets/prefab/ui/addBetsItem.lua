-- Chips on their way to the pot, and how much they are.
local t = require "theme"

return node{ "addBetsItem", size = { 120, 60 },
    each(3, function(i) return node{ "chip" .. i, at = { 0, (i - 2) * 7 + 14 }, size = { 46, 34 }, image = { "ui_atlas/common/chip_flat_" .. ({ "red", "blue", "green" })[i], touch = false } } end),
    node{ "ground", at = { 0, -22 }, size = { 112, 32 }, image = { "ui_atlas/common/row_dark", touch = false } },
    node{ "coin", at = { -38, -21 }, size = { 22, 22 }, image = { "ui_atlas/common/icon_coin", touch = false } },
    node{ "gem", at = { -38, -21 }, size = { 22, 22 }, image = { "ui_atlas/common/icon_diamond", touch = false } },
    t.text{ "coinNum", at = { 12, -21 }, size = { 78, 28 }, type = 20, bold = true, color = "money", font = "digits", overflow = "shrink" },
}
