-- A pack of gold: what it holds, what comes on top, and its price on the button.
local t = require "theme"
local common, store = "ui_atlas/common/", "ui_atlas/store/"

-- What the pack holds without its bonus, struck out.
local function old_price(at)
    return t.text{ "oldPrice", anchor = "bottom left", at = at, size = { 150, 30 }, type = 21, align = "left", color = "#6b4a2e", font = "digits", overflow = "shrink",
        node{ "line_img", anchor = "left", at = { -2, -1 }, size = { 76, 2 }, changes_side = true, image = { color = "#6b4a2e", touch = false } } }
end

return node{ "storeBuyGoldsItem", size = { 568, 144 },
    node{ "contentNode", size = { 568, 144 }, mirrored = true, image = "ui_atlas/mail/mail_bar_yellow",
        node{ "frame_tr", fill = true, margin = { -5, -5, -5, -4 }, image = { "ui_atlas/jiesuan/own", touch = false } },
        node{ "titleIcon_img", anchor = "left", at = { 22, 4 }, size = { 92, 84 }, scale = 1.12, image = { "ui_atlas/sevensign/sign_gold1", touch = false } },
        node{ "activiIcon_tr", anchor = "top left", at = { 138, -18 }, size = { 240, 30 },
            t.text{ "first_txt", fill = true, type = 20, bold = true, color = "#6d2f96", align = "left", key = "BUY_L_FIRST", overflow = "shrink" } },
        node{ "normalPriceNode_tr", anchor = "left", at = { 138, 0 }, size = { 170, 56 }, mirrored = true,
            t.text{ "price_txt", fill = true, type = 36, bold = true, align = "left", font = "digits", overflow = "shrink" } },
        node{ "plain_tr", anchor = "left", at = { 138, 0 }, size = { 170, 110 }, mirrored = true, old_price{ 0, 0 } },
        node{ "discountPriceNode_tr", anchor = "left", at = { 138, 0 }, size = { 170, 110 }, mirrored = true,
            t.text{ "nowPrice", fill = true, margin = { 0, 14, 0, 40 }, type = 36, bold = true, align = "left", font = "digits", overflow = "shrink" },
            old_price{ 0, 14 } },
        node{ "discountNode_tr", anchor = "right", at = { -172, 2 }, size = { 104, 104 }, pivot = { 0.5, 0.5 }, scale = 1.12, image = { store .. "buy_red", touch = false },
            node{ "oneLine_tr", fill = true, t.text{ "oneline_txt", fill = true, margin = { 21, 21, 21, 25 }, type = 44, bold = true, color = "cream", text = { outline = "#43260f" }, overflow = "shrink" } },
            node{ "twoLine_tr", fill = true, hidden = true,
                t.text{ "twoline_text", anchor = "top", at = { 0, -24 }, size = { 62, 32 }, type = 17, bold = true, color = "cream", overflow = "shrink" },
                t.text{ "twoline_disount", anchor = "bottom", at = { 0, 22 }, size = { 76, 32 }, type = 23, bold = true, color = "money", overflow = "shrink" } } },
        t.gold_button{ "btnPurchase_tr", anchor = "right", at = { -18, 0 }, size = { 150, 78 }, button = false,
            t.text{ "pay_txt", fill = true, margin = { 16, 6, 16, 14 }, type = 27, bold = true, overflow = "shrink" } } },
}
