-- Gems for gold: three sizes, one exchange at a time.
local t = require "theme"
local common, store = "ui_atlas/common/", "ui_atlas/store/"

return node{ "gold2gem_view", fill = true,
    t.shade{ "mask_tr" },
    node{ "ViewNode_tr", at = { 0, 20 }, size = { 860, 500 }, image = common .. "panel",
        node{ "constNode", fill = true,
            t.title_bar{ "title_img", anchor = "top", at = { 0, 30 }, size = { 460, 72 } },
            t.text{ "title_txt", anchor = "top", at = { 0, 24 }, size = { 380, 52 }, type = 30, bold = true, color = "cream", key = "EXCHANGE_GEM_TITLE_1", overflow = "shrink" },
            t.text{ "des_txt", anchor = "top", at = { 0, -60 }, size = { 740, 66 }, type = 23, color = "muted", key = "EXCHANGE_GEM_WORDS", overflow = "shrink" },
            node{ "btnMenu_tr", anchor = "bottom", at = { 0, 46 }, size = { 780, 300 }, mirrored = true,
                each(3, function(i)
                    return node{ "btn_" .. (i - 1), at = { (i - 2) * 262, 0 }, size = { 246, 296 }, pivot = { 0.5, 0.5 }, image = common .. "row", button = true,
                        node{ "glow_img", at = { 0, 70 }, size = { 180, 180 }, image = { common .. "glow", touch = false } },
                        node{ "gems_img", at = { 0, 72 }, size = { 138, 126 }, image = { store .. "gems" .. i, touch = false } },
                        t.text{ "gems_txt", at = { 0, -18 }, size = { 220, 44 }, type = 30, bold = true, overflow = "shrink" },
                        node{ "cost", anchor = "bottom", at = { 0, 18 }, size = { 204, 72 }, mirrored = true, image = { common .. "button_gold", touch = false },
                            node{ "gold_img", anchor = "left", at = { 22, 4 }, size = { 40, 40 }, image = { common .. "icon_coin", touch = false } },
                            t.text{ "value", fill = true, margin = { 66, 6, 20, 14 }, type = 28, bold = true, font = "digits", overflow = "shrink" } } }
                end) },
            t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false } } },
}
