-- The star on the cup turns once in a while.
local t = require "theme"

return require "shared/lobby_tile"{ "lobbyItem_tournament", game = "tournament", key = "LOBBY_CLUB", seconds = 5.8, moves = {
    star = { scale_x = { { 0, 1 }, { 1, 1 }, { 1.3, 0 }, { 1.6, -1 }, { 1.9, 0 }, { 2.2, 1 }, { 5.8, 1 } }, scale_y = { { 0, 1 }, { 2.2, 1 }, { 2.6, 1.2 }, { 3.1, 1 }, { 5.8, 1 } } },
    cup = { about = { 150, 274 }, turn = { { 0, 0 }, { 3.4, 0 }, { 3.7, 2 }, { 4, -2 }, { 4.3, 1 }, { 4.6, 0 }, { 5.8, 0 } } },
}, node{ "ribbon_img", scale = 0.01, at = { 0, 1.54 }, size = { 236, 46 }, image = { "ui_atlas/common/ribbon_red", touch = false } },
    t.text{ "timeShow", scale = 0.00625, at = { 0, 1.58 }, size = { 256, 58 }, type = 37, bold = true, color = "cream", overflow = "shrink" } }
