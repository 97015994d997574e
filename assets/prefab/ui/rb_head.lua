-- A player at the red versus black table: the ranked show their names, the player their gold.
local t = require "theme"
local art, cards = "ui_atlas/redblack/", "ui_atlas/cards/"

local function badge(name, picture)
    return node{ name, at = { 46, 46 }, size = { 50, 50 }, scale = 0, image = { picture, touch = false } }
end

return node{ "rb_head", size = { 130, 130 }, pivot = { 0.5, 0.5 },
    node{ "frame", size = { 130, 130 }, circle = true, image = "ui_atlas/table/head_frame" },
    node{ "headImg", size = { 98, 98 }, circle = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } },
    badge("proCap", art .. "star"), badge("winCap", "ui_atlas/common/crown"),
    t.text{ "name", at = { 0, -78 }, size = { 164, 34 }, type = 25, bold = true, color = "cream", text = { "", outline = "#1a0d07" }, overflow = "overflow" },
    node{ "coinControl", at = { 134, -26 }, size = { 150, 42 }, image = { "ui_atlas/common/row_dark", touch = false },
        node{ "coinRoot", fill = true,
            node{ "coin", anchor = "left", at = { 6, 1 }, size = { 32, 32 }, image = { cards .. "gold", touch = false } },
            t.text{ "coinNum", fill = true, margin = { 42, 2, 8, 4 }, type = 24, color = "money", font = "digits", overflow = "shrink" } } },
    t.text{ "winText", at = { 0, 20 }, size = { 240, 44 }, type = 36, bold = true, color = "#ffe49a00", font = "digits", text = { "", outline = "#4a1a06" }, overflow = "overflow" },
    t.text{ "lostText", at = { 0, 20 }, size = { 240, 44 }, type = 34, bold = true, color = "#ffffff00", font = "digits", text = { "", outline = "#1a0d07" }, overflow = "overflow" },
}
