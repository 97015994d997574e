-- The lobby's store: a stall in the same room.
local t = require "theme"
local pages = require "shared/store_pages"

return node{ "store_view", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/lobby/room" },
    node{ "awning_img", at = { 0, 312 }, size = { 2080, 96 }, image = { "ui_atlas/store/awning", type = "tiled", touch = false } },
    pages(),
    t.title_bar{ "title_tr", at = { 0, 318 }, size = { 380, 72 }, title_key = "STORE_TITLE" },
}
