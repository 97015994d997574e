-- A player at the Malay rummy table: how many cards they hold, and whether they still play.
local t = require "theme"
local common, art = "ui_atlas/common/", "ui_atlas/malay/"

local function mark(name, key)
    return node{ name, at = { 0, -4 }, size = { 138, 42 }, hidden = true, image = { common .. "ribbon_grey", touch = false },
        t.text{ "word_txt", fill = true, margin = { 24, 2, 24, 8 }, type = 19, bold = true, color = "cream", key = key, overflow = "shrink" } }
end

return t.seat_head{ "malayRy_head", name_type = 26,
    node{ "grayImg", size = { 98, 98 }, hidden = true, circle = true, image = { color = "#140a05a8", touch = false } },
    over = {
        node{ "info", fill = true, hidden = true,
            node{ "posImg", anchor = "top left", at = { 4, 0 }, size = { 36, 36 }, image = { art .. "img_p1", touch = false } },
            node{ "surplus", anchor = "bottom right", at = { 16, 2 }, size = { 42, 50 }, image = { art .. "card_bg1", touch = false },
                t.text{ "number", fill = true, margin = { 2, 2, 2, 2 }, type = 25, bold = true, color = "cream", font = "digits", overflow = "shrink" } },
            node{ "watcher", anchor = "bottom right", at = { -2, 12 }, size = { 40, 40 }, hidden = true, image = { common .. "icon_eye", touch = false } },
            mark("foldImg", "MALAY_FOLDED"), mark("outImg", "MALAY_OUT") },
    },
}
