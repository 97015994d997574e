-- Who is here: head, name, money, and how well the lobby is reached.
local t = require "theme"

local function purse(name, picture, at)
    return node{ name, anchor = "right", at = { at, 0 }, size = { 210, 48 }, image = { "ui_atlas/common/row_dark", touch = false },
        node{ "icon_img", anchor = "left", at = { 8, 1 }, size = { 36, 36 }, image = { "ui_atlas/common/" .. picture, touch = false } },
        t.text{ "amount_txt", fill = true, margin = { 50, 0, 14, 2 }, type = 26, color = "money", font = "digits", align = "right", overflow = "shrink" } }
end

return node{ "lobby_view_v2", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/table/lobby" },
    node{ "logo_img", at = { 0, -20 }, size = { 600, 240 }, image = { "ui_atlas/common/logo", touch = false } },
    t.dark_panel{ "top_tr", anchor = "top", fill = "width", at = { 0, -14 }, size = { 0, 96 }, margin = { 16, 0, 16, 0 },
        node{ "head_tr", anchor = "left", at = { 16, 0 }, size = { 72, 72 },
            node{ "mask_tr", fill = true, margin = { 4, 4, 4, 4 }, mask = "circle",
                node{ "head_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
            node{ "frame_img", fill = true, image = { "ui_atlas/table/head_frame", touch = false } } },
        t.text{ "name_txt", anchor = "left", at = { 104, 0 }, size = { 330, 44 }, type = 28, color = "cream", bold = true, align = "left", overflow = "shorten" },
        purse("gold_tr", "icon_coin", -392),
        purse("gems_tr", "icon_diamond", -168),
        node{ "net_img", anchor = "right", at = { -102, 0 }, size = { 40, 40 }, image = { "ui_atlas/cards/copy00_wifi1", touch = false } },
        t.icon_button{ "logout_btn", anchor = "right", at = { -18, 0 }, icon = "icon_exit" },
    },
}
