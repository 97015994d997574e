-- Asks before a round is given up, and whether to ask again.
local t = require "theme"

return node{ "dropTipsWindow_view", fill = true,
    t.shade{ "bgmask_tr" },
    t.panel{ "ViewNode_tr", size = { 720, 420 }, mirrored = true,
        t.title{ key = "GV_1" },
        node{ "contentNode", at = { 0, 64 }, size = { 600, 130 },
            t.text{ "content_txt", fill = true, type = 30 } },
        t.dialog_check{ at = { 0, -42 }, size = { 330, 84 }, key = "GV_DONT_ASK" },
        t.wood_button{ "btnCancel_tr", anchor = "bottom", at = { -181, 42 }, size = { 270, 78 },
                       key = "GV_PLAY_ON", label_name = "cancelLabel_txt" },
        t.red_button{ "btnSure_tr", anchor = "bottom", at = { 181, 42 }, size = { 270, 78 },
                      key = "GV_1", label_name = "sureLabel_txt" },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
    },
}
