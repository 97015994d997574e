-- The same offer over a table: a bar that comes down from the upper edge.
local t = require "theme"

local function package(i)
    return t.panel{ "item_" .. i - 1, anchor = "left", at = { (i - 1) * 272, 0 }, size = { 262, 176 }, pivot = { 0.5, 0.5 }, button = true,
        t.text{ "title", anchor = "top", fill = "width", at = { 0, -20 }, size = { 0, 50 }, margin = { 20, 0, 20, 0 }, type = 28, bold = true, overflow = "shrink" },
        node{ "image", anchor = "bottom", at = { 0, 20 }, size = { 210, 76 }, mirrored = true, image = { "ui_atlas/common/button_gold", touch = false },
            node{ "coin_img", anchor = "left", at = { 24, 4 }, size = { 34, 34 }, image = { "ui_atlas/common/icon_coin", touch = false } },
            t.text{ "num", fill = true, margin = { 62, 6, 20, 14 }, type = 28, bold = true, font = "digits", overflow = "shrink" } } }
end

return node{ "innerPrivatePurchase_view", fill = true,
    node{ "mask_tr", fill = true, margin = { 0, -320, 0, -320 }, image = { color = "shade" } },
    t.dark_panel{ "buygems_bluebar", anchor = "top", size = { 1180, 286 }, at = { 0, 10 },
        node{ "constNode", anchor = "top", fill = "width", at = { 0, -14 }, size = { 0, 66 },
            t.text{ "title_tr", size = { 700, 56 }, key = "ROLE_5", type = 30, bold = true, color = "cream", overflow = "shrink" },
            t.icon_button{ "btnClose_tr", changes_side = true, anchor = "right", at = { -14, -2 }, size = { 72, 74 }, icon = "icon_close", color = "red" } },
        node{ "contentsNode", anchor = "bottom", at = { 0, 16 }, size = { 1078, 176 }, mirrored = true, each(4, package) },
    },
}
