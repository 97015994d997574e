-- The wish to compare cards, which flies from one player to the other.
local t = require "theme"

local function word(name, key)
    return node{ name, fill = true, t.text{ "word_txt", fill = true, margin = { 30, 4, 30, 12 }, type = 26, bold = true, color = "ink", key = key, overflow = "shrink" } }
end
return node{ "ThanCardTipsItem", size = { 220, 60 }, image = { "ui_atlas/common/ribbon_gold", touch = false },
    word("show", "GV_33"), word("sideShow", "GV_37"),
}
