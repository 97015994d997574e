-- Gold for gems.
local t = require "theme"
local common, store = "ui_atlas/common/", "ui_atlas/store/"

return node{ "BuyGemToGoldItem", size = { 568, 222 }, opacity = true, mirrored = true, image = common .. "row",
    node{ "icon", anchor = "left", at = { 34, 4 }, size = { 92, 84 }, scale = 1.35, image = { "ui_atlas/sevensign/sign_gold1", touch = false } },
    t.text{ "golds", anchor = "left", at = { 178, 16 }, size = { 176, 56 }, type = 38, bold = true, align = "left", font = "digits", overflow = "shrink" },
    t.text{ "gold_txt", anchor = "left", at = { 178, -26 }, size = { 176, 34 }, type = 22, color = "muted", align = "left", key = "STORE_GOLD", overflow = "shrink" },
    node{ "discountNode_tr", anchor = "top left", at = { 12, -10 }, size = { 84, 84 }, image = { store .. "buy_red", touch = false },
        t.text{ "more_txt", fill = true, margin = { 10, 10, 10, 14 }, type = 22, bold = true, color = "cream", overflow = "shrink" } },
    t.gold_button{ "btnBuy", anchor = "right", at = { -22, 0 }, size = { 170, 82 }, button = false, mirrored = true,
        node{ "gem_img", anchor = "left", at = { 18, 4 }, size = { 44, 44 }, image = { common .. "icon_diamond", touch = false } },
        t.text{ "num", fill = true, margin = { 66, 6, 14, 14 }, type = 30, bold = true, font = "digits", overflow = "shrink" } },
}
