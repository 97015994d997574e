-- A player at the card table.
local t = require "theme"

return node{ "seat", size = { 150, 170 },
    node{ "shadow_img", at = { 4, 14 }, size = { 150, 150 }, image = { "ui_atlas/common/shadow_round", touch = false } },
    node{ "mask_tr", at = { 0, 22 }, size = { 104, 104 }, mask = "circle",
        node{ "head_img", fill = true, image = { touch = false } } },
    node{ "frame_img", at = { 0, 22 }, size = { 122, 122 }, image = { "ui_atlas/table/head_frame_gold", touch = false } },
    node{ "plate_img", anchor = "bottom", at = { 0, -12 }, size = { 150, 62 }, image = { "ui_atlas/table/seat", touch = false },
        t.text{ "name_txt", at = { 0, 11 }, size = { 122, 24 }, type = 19, bold = true, color = "cream", overflow = "shorten" },
        t.text{ "money_txt", at = { 0, -10 }, size = { 122, 22 }, type = 18, color = "money", font = "digits" } },
}
