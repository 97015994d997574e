-- A pack of gold: what it holds, what comes on top, and its price on the button.
local t = require "theme"
local common, store = "ui_atlas/common/", "ui_atlas/store/"

-- What the pack holds without its bonus, struck out.
local function old_price(at)
    return t.text{ "oldPrice", anchor = "bottom left", at = at, size = { 150, 30 }, type = 21, align = "left", color = "#6b4a2e", font = "digits", overflow = "shrink",
        node{ "line_img", anchor = "left", at = { -2, -1 }, size = { 76, 2 }, changes_side = true, image = { color = "#6b4a2e", touch = false } } }
end

-- What is special about the pack, above what it holds.
local function label(o)
    o.anchor, o.size, o.type, o.bold, o.align, o.overflow = "left", { 162, 32 }, 22, true, "left", "shrink"
    return t.text(o)
end

local function badge_text(o)
    o.fill, o.margin, o.type, o.bold, o.color, o.overflow = true, { 23, 23, 23, 28 }, 49, true, "cream", "shrink"
    o.text = { outline = "#43260f" }
    return t.text(o)
end

return node{ "storeBuyGoldsItem", size = { 568, 144 },
    node{ "contentNode", size = { 568, 144 }, mirrored = true, image = "ui_atlas/mail/mail_bar_yellow",
        node{ "frame_tr", fill = true, margin = { -5, -5, -5, -4 }, image = { "ui_atlas/jiesuan/own", touch = false } },
        node{ "titleIcon_img", anchor = "left", at = { 22, 4 }, size = { 92, 84 }, scale = 1.12, image = { "ui_atlas/sevensign/sign_gold1", touch = false } },
        node{ "activiIcon_tr", anchor = "top left", at = { 138, -17 }, size = { 162, 32 },
            label{ "first_txt", color = "#6d2f96", key = "BUY_L_FIRST" } },
        node{ "normalPriceNode_tr", anchor = "left", at = { 138, 0 }, size = { 170, 56 }, mirrored = true,
            t.text{ "price_txt", fill = true, type = 36, bold = true, align = "left", font = "digits", overflow = "shrink" } },
        node{ "plain_tr", anchor = "left", at = { 138, 0 }, size = { 170, 110 }, mirrored = true, old_price{ 0, 0 } },
        node{ "discountPriceNode_tr", anchor = "left", at = { 138, 0 }, size = { 170, 110 }, mirrored = true,
            t.text{ "nowPrice", fill = true, margin = { 0, 27, 0, 27 }, type = 36, bold = true, align = "left", font = "digits", overflow = "shrink" },
            old_price{ 0, 0 } },
        node{ "discountNode_tr", anchor = "right", at = { -166, 2 }, size = { 116, 116 }, image = { store .. "buy_red", touch = false },
            node{ "oneLine_tr", fill = true, badge_text{ "oneline_txt" } },
            node{ "twoLine_tr", fill = true, hidden = true, mirrored = true,
                label{ "twoline_text", at = { -148, 36 }, color = "#1f5f99" },
                badge_text{ "twoline_disount" } } },
        t.gold_button{ "btnPurchase_tr", anchor = "right", at = { -18, 0 }, size = { 150, 78 }, button = false,
            t.text{ "pay_txt", fill = true, margin = { 16, 6, 16, 14 }, type = 27, bold = true, overflow = "shrink" } } },
}
