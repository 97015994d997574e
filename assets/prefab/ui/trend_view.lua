-- What the last rounds at the red versus black table brought: which side won, and with what.
local t = require "theme"

return node{ "trend_view", fill = true,
    t.shade{ "back_tr" },
    t.panel{ "Root_tr", size = { 940, 470 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "RB_TREND" },
        t.icon_button{ "close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false },
        t.text{ "blueWin_txt", anchor = "top left", at = { 50, -50 }, size = { 380, 44 }, type = 28, bold = true, color = "black_suit", overflow = "shrink" },
        t.text{ "redWin_txt", anchor = "top right", at = { -50, -50 }, size = { 380, 44 }, type = 28, bold = true, color = "red_suit", overflow = "shrink" },
        t.inner_panel{ "ground", anchor = "top", at = { 0, -100 }, size = { 868, 76 } },
        node{ "points_tr", anchor = "top", at = { 0, -113 }, size = { 840, 50 }, mirrored = true, row = { spacing = 6, align = "left" },
            node{ "dot", size = { 36, 36 }, image = { "ui_atlas/lobby/pop_msg_blue", touch = false } } },
        node{ "Mask", anchor = "bottom", at = { 0, 32 }, size = { 868, 238 },
            node{ "cardTypes_tr", fill = true, mirrored = true, grid = { cell = { 168, 54 }, spacing = { 7, 7 }, columns = 5, align = "top left" },
                node{ "kind", size = { 168, 54 }, image = { "ui_atlas/common/row_mark", touch = false },
                    t.text{ "Text", fill = true, margin = { 10, 2, 10, 5 }, type = 20, bold = true, overflow = "shrink" } } } },
    },
}
