-- Asks before gold is spent on a face.
local t = require "theme"

return node{ "buyemoji_view_v1", fill = true,
    t.shade{ "mask_tr" },
    t.panel{ "Root_tr", size = { 620, 380 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "CHAT_ANIMOJI" },
        t.text{ "warnMsg_txt", anchor = "top", at = { 0, -62 }, size = { 520, 110 }, type = 27 },
        t.dialog_check{ anchor = "center", at = { 0, -30 }, size = { 420, 56 }, key = "EMOJI_DONT_ASK" },
        t.gold_button{ "ok_img", anchor = "bottom", at = { 0, 38 }, size = { 240, 76 }, key = "SHARED_18", button = false },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false },
    },
}
