-- A pack of gems, as it stands on the shelf.
local t = require "theme"
local common, store = "ui_atlas/common/", "ui_atlas/store/"

return node{ "storeBuyGemsItem", size = { 183, 440 },
    node{ "contentNode", size = { 183, 440 }, image = common .. "row",
        node{ "buy_yellowborder", fill = true, margin = { -3, -3, -3, -3 }, hidden = true, image = { "ui_atlas/jiesuan/own", touch = false } },
        node{ "displayNode", anchor = "top", at = { 0, -92 }, size = { 160, 120 },
            node{ "glow_img", size = { 210, 210 }, image = { common .. "glow", touch = false } },
            node{ "gems_img", size = { 92, 84 }, scale = 1.5, image = { store .. "gems1", touch = false } } },
        node{ "normalPriceNode", anchor = "bottom", at = { 0, 136 }, size = { 170, 50 },
            t.text{ "normalPrice_txt", fill = true, type = 27, bold = true, overflow = "shrink" } },
        node{ "discountPriceNode", anchor = "bottom", at = { 0, 106 }, size = { 170, 100 },
            t.text{ "nowPrice_txt", anchor = "top", at = { 0, -24 }, size = { 166, 42 }, type = 27, bold = true, overflow = "shrink" },
            t.text{ "oldPrice_txt", anchor = "bottom", size = { 150, 30 }, type = 19, color = "muted", overflow = "shrink",
                node{ "line_img", at = { 0, -1 }, size = { 96, 2 }, image = { color = "muted", touch = false } } } },
        node{ "saveNode", anchor = "top", at = { 0, -12 }, size = { 150, 42 }, image = { common .. "ribbon_red", touch = false },
            t.text{ "save_txt", fill = true, margin = { 29, 3, 29, 8 }, type = 21, bold = true, color = "cream", overflow = "shrink" } },
        t.gold_button{ "btnPay", anchor = "bottom", at = { 0, 18 }, size = { 156, 74 }, button = false,
            t.text{ "pay_txt", fill = true, margin = { 15, 6, 15, 14 }, type = 26, bold = true, overflow = "shrink" } } },
}
