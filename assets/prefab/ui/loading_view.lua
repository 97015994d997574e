-- The first thing a player sees.
local t = require "theme"

local function ace(suit)
    return node{ suit, size = { 92, 130 }, image = { "ui_atlas/cards/" .. suit .. "14", touch = false } }
end

return node{ "loading_view", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/table/lobby" },
    node{ "glow_img", at = { 0, 120 }, size = { 900, 520 }, image = { "ui_atlas/common/glow", touch = false } },
    node{ "logo_img", at = { 0, 140 }, size = { 600, 240 }, image = { "ui_atlas/common/logo", touch = false } },
    node{ "cards_tr", at = { 0, -70 }, size = { 460, 130 }, row = { spacing = 24, align = "center" },
        ace "Clubs", ace "Diamonds", ace "Spades", ace "Hearts" },
    node{ "bar_sld", anchor = "bottom", at = { 0, 96 }, size = { 720, 26 }, image = "ui_atlas/common/slider_track",
        slider = { fill = "fill_img" },
        node{ "fill_img", fill = true, image = { "ui_atlas/common/slider_fill", touch = false } } },
    t.text{ "progress_txt", anchor = "bottom", at = { 430, 90 }, size = { 100, 40 }, type = 28, color = "money", font = "digits", align = "left" },
    node{ "effect_img", anchor = "bottom", at = { -400, 84 }, size = { 50, 50 }, image = { touch = false } },
    t.text{ "tips_txt", anchor = "bottom", at = { 0, 44 }, size = { 900, 40 }, type = 26, color = "cream", overflow = "shrink" },
}
