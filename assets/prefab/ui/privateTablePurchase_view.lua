-- Time for private tables: four packages, one of them the best.
local t = require "theme"

local function package(i)
    return node{ "item_" .. i - 1, anchor = "left", at = { (i - 1) * 282, 0 }, size = { 270, 360 }, pivot = { 0.5, 0.5 },
        image = "ui_atlas/common/panel", button = true,
        node{ "friends_img", at = { 0, 64 }, size = { 120, 120 }, image = { ({ "ui_atlas/common/chip_green", "ui_atlas/common/chip_blue", "ui_atlas/common/chip_red", "ui_atlas/common/crown" })[i], touch = false } },
        node{ "btnItem", anchor = "bottom", fill = "width", size = { 0, 170 },
            t.text{ "titleLabel", anchor = "top", fill = "width", size = { 0, 56 }, margin = { 20, 0, 20, 0 }, type = 32, bold = true, overflow = "shrink" },
            node{ "labelBg", anchor = "bottom", at = { 0, 24 }, size = { 216, 84 }, mirrored = true, image = { "ui_atlas/common/button_gold", touch = false },
                node{ "coin_img", anchor = "left", at = { 24, 5 }, size = { 36, 36 }, image = { "ui_atlas/common/icon_coin", touch = false } },
                t.text{ "valueLabel", fill = true, margin = { 66, 6, 20, 16 }, type = 30, bold = true, font = "digits", overflow = "shrink" } } },
        node{ "exclusive", anchor = "top", at = { 0, 18 }, size = { 230, 56 }, hidden = true, image = { "ui_atlas/common/ribbon_red", touch = false },
            t.text{ "best_txt", fill = true, margin = { 30, 4, 30, 12 }, key = "TIME_BEST", type = 22, bold = true, color = "cream", overflow = "shrink" } } }
end

local function words(i, key)
    return t.text{ "pri_words" .. i .. "_tr", fill = true, margin = { 24, 8, 24, 8 }, key = key, type = 27, color = "cream" }
end

return node{ "privateTablePurchase_view", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/lobby/room" },
    node{ "shade_img", fill = true, image = { color = "#140a0560" } },
    t.title_bar{ "title_img", anchor = "top", at = { 0, -24 }, size = { 480, 80 }, title_key = "ROLE_5" },
    t.dark_panel{ "ConstNode", at = { 0, 178 }, size = { 1116, 100 }, words(1, "TIME_WORDS_1"), words(2, "TIME_WORDS_2") },
    node{ "ContentNode", at = { 0, -112 }, size = { 1116, 360 }, mirrored = true, each(4, package) },
    t.icon_button{ "btnClose_tr", anchor = "top right", at = { -24, -20 }, icon = "icon_close", color = "red" },
}
