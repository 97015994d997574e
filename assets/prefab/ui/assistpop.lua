-- Points to the menu.
local t = require "theme"

return node{ "assistpop", anchor = "top right", at = { -96, -26 }, size = { 360, 84 }, pivot = { 1, 0.5 },
    image = { "ui_atlas/common/bubble_right", touch = false },
    t.text{ "content_txt", fill = true, margin = { 18, 8, 28, 12 }, type = 21, color = "ink" },
}
