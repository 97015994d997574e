-- Points up to the menu.
local t = require "theme"

return node{ "assistpop", anchor = "top right", at = { -10, -88 }, size = { 264, 110 }, pivot = { 0.87, 1 },
    image = { "ui_atlas/common/tooltip", touch = false },
    node{ "tip", anchor = "top right", at = { -22, 11 }, size = { 24, 14 }, pivot = { 0.5, 0.5 }, turn = 180, image = { "ui_atlas/common/tooltip_tip", touch = false } },
    t.text{ "content_txt", fill = true, margin = { 12, 8, 12, 12 }, type = 20, color = "ink" },
}
