-- Gold for gems, laid out like the packs of gold.
local t = require "theme"
local common, store = "ui_atlas/common/", "ui_atlas/store/"

return node{ "BuyGemToGoldItem", size = { 568, 222 }, opacity = true, mirrored = true, image = common .. "row",
    node{ "icon", anchor = "left", at = { 22, 4 }, size = { 92, 84 }, scale = 1.12, image = { "ui_atlas/sevensign/sign_gold1", touch = false } },
    t.text{ "golds", anchor = "left", at = { 138, 14 }, size = { 150, 56 }, type = 36, bold = true, align = "left", font = "digits", overflow = "shrink" },
    t.text{ "gold_txt", anchor = "left", at = { 138, -24 }, size = { 150, 34 }, type = 22, color = "muted", align = "left", key = "STORE_GOLD", overflow = "shrink" },
    node{ "discountNode_tr", anchor = "right", at = { -170, 2 }, size = { 116, 116 }, image = { store .. "buy_red", touch = false },
        t.text{ "more_txt", fill = true, margin = { 23, 23, 23, 28 }, type = 49, bold = true, color = "cream", text = { outline = "#43260f" }, overflow = "shrink" } },
    t.gold_button{ "btnBuy", anchor = "right", at = { -18, 0 }, size = { 150, 78 }, button = false, mirrored = true,
        node{ "gem_img", anchor = "left", at = { 16, 4 }, size = { 40, 40 }, image = { common .. "icon_diamond", touch = false } },
        t.text{ "num", fill = true, margin = { 60, 6, 14, 14 }, type = 29, bold = true, font = "digits", overflow = "shrink" } },
}
