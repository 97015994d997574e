-- The first thing a player sees: a lit room, the house's name, a table with cards, and how far the loading is.
local t = require "theme"

local function ace(suit)
    return node{ suit, size = { 100, 140 },
        node{ "shadow_img", at = { 0, -4 }, size = { 118, 158 }, image = { "ui_atlas/cards/shadow", touch = false } },
        node{ "face_img", fill = true, image = { "ui_atlas/cards/" .. suit .. "14", touch = false } } }
end

return node{ "loading_view", fill = true,
    require "shared/entrance"(),
    node{ "cards_tr", anchor = "bottom", at = { 0, 166 }, size = { 520, 140 }, row = { spacing = 28, align = "center" },
        ace "Spades", ace "Hearts", ace "Clubs", ace "Diamonds" },
    node{ "effect_img", anchor = "bottom", at = { -400, 73 }, size = { 64, 64 }, image = { touch = false } },
    node{ "bar_sld", anchor = "bottom", at = { 0, 90 }, size = { 700, 30 }, image = "ui_atlas/common/progress_track",
        slider = { fill = "fill_img" },
        node{ "fill_img", fill = true, margin = { 4, 4, 4, 4 }, image = { "ui_atlas/common/slider_fill", touch = false } } },
    t.text{ "progress_txt", anchor = "bottom", at = { 420, 85 }, size = { 110, 40 }, type = 32, color = "money", font = "digits", bold = true, align = "left" },
    t.text{ "tips_txt", anchor = "bottom", at = { 0, 32 }, size = { 900, 44 }, type = 28, color = "cream", overflow = "shrink" },
}
