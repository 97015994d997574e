-- What the card room announces.
local t = require "theme"

return node{ "lobby_notice_view", fill = true,
    t.shade{ "bgmask_tr" },
    node{ "ViewNode_tr", size = { 820, 560 }, mirrored = true,
        t.panel{ "bar_common_bg1", fill = true,
            t.title{},
            node{ "content", fill = true, mirrored = true, margin = { 52, 66, 52, 36 },
                node{ "sv_tr", fill = true, margin = { 0, 0, 0, 106 }, scroll = { content = "Viewport/text_txt", viewport = "Viewport", bar = "bar_tr" },
                    node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                          t.text{ "text_txt", anchor = "top", fill = "width", type = 27, align = "left top", fit = "height" } },
                    t.scroll_bar{ at = { 18, 0 } } },
                t.gold_button{ "btnGuide_Ry500_tr", anchor = "bottom right", at = { 0, 8 }, size = { 240, 78 }, key = "SHARED_21" } },
            t.icon_button{ "icon_close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } } },
        t.dialog_check{ anchor = "bottom left", at = { 50, 40 }, size = { 420, 90 }, key = "NOTICE_HIDE" },
    },
}
