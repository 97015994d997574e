-- Covers everything while the player has to wait.
local t = require "theme"

return node{ "msg_hide_view", fill = true,
    node{ "back", fill = true, image = { color = "#000000" },
        node{ "plate_img", at = { 0, -94 }, size = { 880, 120 }, image = { "ui_atlas/common/toast", touch = false } },
        node{ "topHide", at = { 0, 40 }, size = { 96, 96 }, image = { "ui_atlas/common/spinner", touch = false } },
        t.text{ "tips", at = { 0, -94 }, size = { 820, 90 }, type = 26, color = "cream" },
    },
}
