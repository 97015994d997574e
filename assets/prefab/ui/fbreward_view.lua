-- Gold for a visit to the group.
local t = require "theme"
local common = "ui_atlas/common/"

return node{ "fbreward_view", fill = true,
    t.shade{ "mask_tr" },
    t.panel{ "ViewNode_tr", size = { 680, 480 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 420, 72 }, title_key = "GROUP_TITLE" },
        node{ "yellowlight_tr", anchor = "top", at = { 0, -40 }, size = { 230, 230 }, pivot = { 0.5, 0.5 }, image = { common .. "rays", color = "#ffc94aff", touch = false } },
        node{ "group_img", anchor = "top", at = { 0, -92 }, size = { 126, 126 }, image = { "ui_atlas/lobby/active_10", touch = false } },
        t.text{ "content_txt", at = { 0, -50 }, size = { 580, 84 }, type = 26, bold = true, overflow = "shrink" },
        t.blue_button{ "btn_send_tr", anchor = "bottom", at = { 0, 46 }, size = { 360, 88 }, type = 29, key = "GROUP_GO", label_name = "btn_send_txt", button = false },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false } },
}
