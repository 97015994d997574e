-- The player's invitation, and three ways to send it.
local t = require "theme"
local common = "ui_atlas/common/"

return node{ "share_view", fill = true,
    t.shade{ "mask_tr" },
    t.panel{ "ViewNode_tr", size = { 900, 560 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 460, 72 }, title_key = "SHARE_TITLE" },
        node{ "constNode", anchor = "top", at = { 0, -60 }, size = { 760, 130 },
            t.text{ "label_txt", anchor = "top", size = { 600, 34 }, type = 23, color = "muted", key = "SHARE_CODE", overflow = "shrink" },
            t.inner_panel{ "bar_blue1", anchor = "bottom", size = { 440, 84 },
                t.text{ "nameLabel_txt", fill = true, margin = { 20, 6, 20, 8 }, type = 44, bold = true, font = "digits", text = "…", overflow = "shrink" } } },
        node{ "you_img", anchor = "left", at = { 62, 12 }, size = { 44, 44 }, changes_side = true, image = { common .. "icon_coin2", touch = false } },
        t.text{ "shareResuleDes_txt", at = { 24, 12 }, size = { 700, 60 }, changes_side = true, type = 24, bold = true, align = "left", overflow = "shrink" },
        node{ "they_img", anchor = "left", at = { 62, -58 }, size = { 44, 44 }, changes_side = true, image = { common .. "icon_coin2", touch = false } },
        t.text{ "friendResultDes_txt", at = { 24, -58 }, size = { 700, 60 }, changes_side = true, type = 24, bold = true, align = "left", overflow = "shrink" },
        t.blue_button{ "shareFbBtn_tr", anchor = "bottom", at = { -270, 46 }, size = { 250, 84 }, changes_side = true, type = 25, label = "Facebook", button = false },
        t.green_button{ "shareWhatsAppBtn_tr", anchor = "bottom", at = { 0, 46 }, size = { 250, 84 }, type = 25, label = "WhatsApp", button = false },
        t.gold_button{ "shareLocalBtn_tr", anchor = "bottom", at = { 270, 46 }, size = { 250, 84 }, changes_side = true, type = 25, key = "SHARE_OTHER", button = false },
        t.icon_button{ "BtnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false } },
}
