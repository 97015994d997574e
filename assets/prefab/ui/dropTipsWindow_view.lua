-- Asks before a round is given up, and whether to ask again.
local t = require "theme"

return node{ "dropTipsWindow_view", fill = true,
    t.shade{ "bgmask_tr" },
    t.panel{ "ViewNode_tr", size = { 720, 420 },
        t.title{ key = "GV_1" },
        node{ "contentNode", at = { 0, 64 }, size = { 600, 130 },
            t.text{ "content_txt", fill = true, type = 30 } },
        node{ "toggle_img", mirrored = true, click_sound = true, at = { 0, -42 }, size = { 330, 84 }, image = { color = "#00000000" },
            node{ "box_img", anchor = "left", size = { 44, 44 }, image = { "ui_atlas/common/check_box", touch = false } },
            t.text{ "dontAsk", fill = true, margin = { 58, 0, 0, 0 }, type = 24, align = "left", key = "GV_DONT_ASK", overflow = "shrink" } },
        node{ "toggleicon_img", mirrored = true, at = { 0, -42 }, size = { 330, 84 }, hidden = true,
            node{ "mark_img", anchor = "left", size = { 44, 44 }, image = { "ui_atlas/common/check_mark", touch = false } } },
        t.wood_button{ "btnCancel_tr", anchor = "bottom", at = { -181, 42 }, size = { 270, 78 },
                       key = "SHARED_10", label_name = "cancelLabel_txt" },
        t.gold_button{ "btnSure_tr", anchor = "bottom", at = { 181, 42 }, size = { 270, 78 },
                       key = "SHARED_9", label_name = "sureLabel_txt" },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
    },
}
