-- What goes wrong before the program proper runs: trying again on the right, giving up on the left.
local t = require "theme"

return node{ "globalTipsNode", fill = true,
    t.shade{ "bgmask_tr" },
    t.panel{ "ViewNode_tr", size = { 720, 420 },
        t.title{},
        node{ "contentNode", at = { 0, 34 }, size = { 600, 200 },
            t.text{ "content_txt", fill = true, type = 30 },
        },
        t.red_button{ "btnQuit_tr", click_sound = true, anchor = "bottom", at = { -240, 42 }, size = { 78, 78 },
            node{ "icon_img", at = { 0, 3 }, size = { 40, 40 }, image = { "ui_atlas/common/icon_exit", touch = false } } },
        t.gold_button{ "btnSure_tr", click_sound = true, anchor = "bottom", at = { 50, 42 }, size = { 420, 78 }, label = "", label_name = "sureLabel_txt" },
    },
}
