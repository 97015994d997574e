-- Covers everything while the player has to wait.
local t = require "theme"

return node{ "msg_hide_view", fill = true,
    node{ "back", fill = true, image = { color = "#000000" },
        node{ "topHide", at = { 0, 40 }, size = { 96, 96 }, image = { "ui_atlas/common/spinner", touch = false } },
        t.text{ "info", at = { 0, -40 }, size = { 700, 36 }, type = 24, color = "cream" },
        t.text{ "tips", at = { 0, -90 }, size = { 820, 90 }, type = 26, color = "cream", align = "center top" },
    },
}
