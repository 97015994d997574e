-- The lobby's store: a stall in the same room.
local t = require "theme"
local pages = require "shared/store_pages"

return node{ "store_view", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/lobby/room" },
    node{ "awning_img", at = { 0, 312 }, size = { 2080, 96 }, image = { "ui_atlas/store/awning", type = "tiled", touch = false } },
    pages(),
    node{ "offer_tr", at = { -529, 222 }, size = { 132, 96 }, pivot = { 0.5, 0.5 }, changes_side = true, hidden = true, image = { color = "#00000000" },
        node{ "glow_img", at = { 0, 12 }, size = { 128, 110 }, image = { "ui_atlas/common/glow", color = "#ffe49a", touch = false } },
        node{ "chest_img", at = { 0, 14 }, size = { 78, 69 }, image = { "ui_atlas/sevensign/sign_gold7", touch = false } },
        node{ "bar_img", anchor = "bottom", at = { 0, 0 }, size = { 124, 32 }, image = { "ui_atlas/common/row_dark", touch = false } },
        t.text{ "time_txt", anchor = "bottom", at = { 0, 1 }, size = { 112, 30 }, type = 23, color = "money", font = "digits", overflow = "shrink" } },
    t.title_bar{ "title_tr", at = { 0, 318 }, size = { 380, 72 }, title_key = "STORE_TITLE" },
}
