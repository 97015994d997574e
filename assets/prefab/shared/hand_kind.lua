-- What a hand of three is worth, on a ribbon across its cards. Code shows it sixty times as large as written here, and gilds the winner's.
local t = require "theme"

return function(kind, name)
    return node{ "cardsGrpType" .. kind, size = { 4, 1 },
        node{ "ribbon", scale = 1 / 60, size = { 0, 0 },
            node{ "shown", size = { 236, 58 }, image = { "ui_atlas/common/ribbon_grey", touch = false }, opacity = 1,
                t.text{ "name_txt", at = { 0, 5 }, size = { 176, 36 }, type = 25, bold = true, color = "cream", key = name, overflow = "shrink" } } },
        effect = { newanimation = { length = 0.3,
            { node = "ribbon/shown", what = "scale", keys = { { 0, 0.3 }, { 0.18, 1.12 }, { 0.3, 1 } } },
            { node = "ribbon/shown", what = "alpha", keys = { { 0, 0 }, { 0.1, 1 } } } } } }
end
