-- The phone's own store asks: not a part of the game, and it does not look like one.
local t = require "theme"

local function button(o)
    o.image, o.pivot, o.size = { "ui_atlas/common/white", color = o.color }, { 0.5, 0.5 }, { 250, 70 }
    local words, key = o.words, o.key
    o.color, o.words, o.key = nil, nil, nil
    o[#o + 1] = t.text{ "label_txt", fill = true, margin = { 14, 4, 14, 4 }, type = 26, bold = true, color = words, key = key, overflow = "shrink" }
    return node(o)
end

return node{ "purchase_sheet", fill = true,
    t.shade{ "mask_tr" },
    node{ "ViewNode_tr", anchor = "bottom", size = { 640, 330 }, pivot = { 0.5, 0 }, image = { "ui_atlas/common/white", color = "#f4f6f8" },
        t.text{ "store_txt", anchor = "top", at = { 0, -20 }, size = { 580, 34 }, type = 21, color = "#5b6670", key = "PAY_STORE", overflow = "shrink" },
        t.text{ "product_txt", anchor = "top left", at = { 32, -74 }, size = { 380, 50 }, type = 31, bold = true, color = "#1d2433", align = "left", changes_side = true, overflow = "shrink" },
        t.text{ "price_txt", anchor = "top right", at = { -32, -74 }, size = { 180, 50 }, type = 31, bold = true, color = "#1d2433", align = "right", changes_side = true, overflow = "shrink" },
        t.text{ "words_txt", anchor = "top", at = { 0, -134 }, size = { 576, 62 }, type = 21, color = "#5b6670", key = "PAY_WORDS", overflow = "shrink" },
        button{ "cancel_tr", anchor = "bottom", at = { -140, 34 }, changes_side = true, color = "#dde3e8", words = "#1d2433", key = "PAY_CANCEL" },
        button{ "buy_tr", anchor = "bottom", at = { 140, 34 }, changes_side = true, color = "#1a73c8", words = "#ffffff", key = "PAY_BUY" } },
}
