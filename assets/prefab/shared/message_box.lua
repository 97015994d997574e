-- The frame of the message boxes: title, content, one or two buttons.
local t = require "theme"

return function(o)
    return node{ o[1], fill = true,
        t.shade{ "bgmask_tr" },
        t.panel{ "ViewNode_tr", size = { 720, 420 }, mirrored = true, alike = true,
            t.title{},
            node{ "contentNode", at = { 0, 34 }, size = { 600, 200 }, scroll = o.scroll, o.content },
            t.wood_button{ "btnCancel_tr", anchor = "bottom", at = { -181, 42 }, size = { 270, 78 },
                           key = "SHARED_10", label_name = "cancelLabel_txt" },
            t.gold_button{ "btnSure_tr", anchor = "bottom", at = { 181, 42 }, size = { 270, 78 },
                           key = "SHARED_1", label_name = "sureLabel_txt" },
            t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
        },
    }
end
