-- The back key's question; tables ask with it before they are left. Its buttons stand in the middle, one or two.
local t = require "theme"

return node{ "messagebox_model", fill = true,
    t.shade{ "back_tr" },
    t.panel{ "ViewNode_tr", size = { 720, 420 },
        t.title{},
        t.text{ "content_txt", at = { 0, 34 }, size = { 600, 200 }, type = 30 },
        node{ "btns", anchor = "bottom", at = { 0, 42 }, size = { 640, 78 }, mirrored = true, row = { spacing = 40, align = "center" },
            t.wood_button{ "NoBtn_tr", size = { 270, 78 }, label = "", label_name = "NoBtn_txt" },
            t.gold_button{ "OkBtn_tr", size = { 270, 78 }, label = "", label_name = "OkBtn_txt" } },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
    },
}
