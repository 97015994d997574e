-- Sells a moving face, or all of them.
local t = require "theme"

return node{ "buyemoji_view", fill = true,
    t.shade{ "close_img" },
    t.panel{ "Root_tr", size = { 620, 430 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "CHAT_ANIMOJI" },
        node{ "emoji_tr", anchor = "top", at = { 0, -62 }, size = { 130, 130 }, image = { touch = false }, frames = { "yel_face{0}", play = false } },
        t.dialog_check{ anchor = "center", at = { 0, -36 }, size = { 420, 56 }, key = "EMOJI_ALL" },
        t.gold_button{ "ok_img", anchor = "bottom", at = { 0, 38 }, size = { 260, 76 }, button = false, mirrored = true,
            row = { spacing = 10, align = "center", padding = { 20, 0, 20, 10 }, control = "width" },
            node{ "number_img", size = { 40, 40 }, element = { preferred = { 40, 40 } }, image = { "ui_atlas/common/icon_diamond", touch = false } },
            t.text{ "number_txt", size = { 130, 50 }, type = 30, bold = true, font = "digits" } },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false },
    },
}
