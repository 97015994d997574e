-- The gold of a result, counted over all else (src/table/jackpot.h). won, lost: keys of the words above.
local t = require "theme"
local common = "ui_atlas/common/"

local function word(key, color)
    return t.text{ "word_txt", anchor = "top", at = { 0, -14 }, size = { 600, 110 }, type = 76, bold = true, color = color, key = key,
                   text = { "", outline = "#43260f", outline_width = 4 }, overflow = "shrink" }
end
local function rays(color) return node{ "rays_img", size = { 620, 620 }, rotate = false, image = { common .. "rays", color = color, touch = false } } end

return function(won, lost)
    return node{ "JackpotNode", fill = true, hidden = true,
        t.shade{ "shade_img" },
        node{ "effectEndNode", size = { 10, 10 },
            node{ "jackpotGoldsEffect", size = { 10, 10 }, hidden = true,
                particles = { common .. "icon_coin", rate = 60, most = 160, life = 2.4, speed = 620, spread = 180, gravity = 520, size = 44, spin = 200, playing = true } } },
        node{ "jackpot", size = { 620, 250 },
            node{ "win", fill = true, rays("#ffffffb0"), word(won, "gold") },
            node{ "lost", fill = true, hidden = true, rays("#ffffff38"), word(lost, "cream") },
            node{ "value_img", anchor = "bottom", at = { 0, 24 }, size = { 400, 96 }, image = { common .. "row_dark", touch = false } },
            t.text{ "jackpotValue", anchor = "bottom", at = { 0, 26 }, size = { 370, 90 }, type = 56, bold = true, font = "digits", color = "money", overflow = "shrink" } },
        node{ "goldParent", fill = true } }
end
