-- The same offer over a table: a panel that comes down from the upper edge.
local t = require "theme"

local function package(i)
    return t.row{ "item_" .. i - 1, anchor = "left", at = { (i - 1) * 262, 0 }, size = { 250, 170 }, pivot = { 0.5, 0.5 }, button = true,
        t.text{ "title", anchor = "top", fill = "width", at = { 0, -16 }, size = { 0, 50 }, margin = { 16, 0, 16, 0 }, type = 28, bold = true, overflow = "shrink" },
        node{ "image", anchor = "bottom", at = { 0, 14 }, size = { 214, 80 }, mirrored = true, image = { "ui_atlas/common/button_gold", touch = false },
            node{ "coin_img", anchor = "left", at = { 24, 4 }, size = { 34, 34 }, image = { "ui_atlas/common/icon_coin", touch = false } },
            t.text{ "num", fill = true, margin = { 62, 6, 20, 14 }, type = 28, bold = true, font = "digits", overflow = "shrink" } } }
end

return node{ "innerPrivatePurchase_view", fill = true,
    node{ "mask_tr", fill = true, margin = { 0, -320, 0, -320 }, image = { color = "shade" } },
    t.panel{ "buygems_bluebar", anchor = "top", size = { 1120, 262 }, at = { 0, -38 },
        node{ "contentsNode", anchor = "bottom", at = { 0, 34 }, size = { 1036, 170 }, mirrored = true, each(4, package) },
        node{ "constNode", anchor = "top", fill = "width", size = { 0, 72 },
            t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "ROLE_5" },
            t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } } } },
}
