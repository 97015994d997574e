-- A table of 10-card gin against the machine: the other side above, deck and pile in the middle, the own hand below.
-- "Hook" is for playing, "JieSuan" for the end of the round.
local t = require "theme"

local function button(name, x, words)
    return t.wood_button{ name, anchor = "bottom", at = { x, 0 }, size = { 150, 60 }, label = words.label, key = words.key, type = 22 }
end
local function side(name, y, words)
    return t.text{ name, at = { 0, y }, size = { 500, 34 }, text = words.text, key = words.key, type = 26, bold = true, color = "cream" }
end

return node{ "UIRoot", fill = true, image = "ui_atlas/table/felt",
    t.player_head{ "head", anchor = "top left", at = { 24, -16 }, head = "ui_atlas/headImage/photoimg_3", name = "Meera" },
    node{ "JieSuan", fill = true,
        node{ "names", fill = true, hidden = true,
            side("other", 232, { text = "Meera" }),
            side("self", -48, { key = "GV_YOU" }),
        },
        node{ "OtherVodiPoint", anchor = "top left", at = { 89, -82 }, size = { 0, 0 } },
        node{ "OtherOri", at = { -260, 120 }, size = { 0, 0 } },
        node{ "OtherDead", at = { 350, 120 }, size = { 0, 0 } },
        node{ "SelfOri", at = { -260, -160 }, size = { 0, 0 } },
        node{ "SelfDead", at = { 350, -160 }, size = { 0, 0 } },
    },
    node{ "Hook", fill = true,
        node{ "slot", at = { 90, 120 }, size = { 113, 163 }, image = { "ui_atlas/cards/slot", touch = false } },
        node{ "pack", at = { -90, 120 }, size = { 113, 163 },
            each(4, function(i)
                return node{ "back" .. i, at = { i * 2 - 8, i * 2 - 8 }, size = { 113, 163 },
                             image = { "ui_atlas/cards/back", touch = false } }
            end) },
        node{ "getCard", at = { -90, 120 }, size = { 113, 163 }, pivot = { 0.5, 0.5 }, image = "ui_atlas/cards/back", button = true },
        t.text{ "Turn", at = { 0, 238 }, size = { 300, 44 }, type = 30, bold = true, color = "money" },
        t.gold_button{ "Gen", at = { 330, 120 }, size = { 200, 76 }, key = "JS_GIN", hidden = true },
        t.gold_button{ "Kike", at = { 330, 120 }, size = { 200, 76 }, key = "GV_KNOCK", hidden = true },
    },
    node{ "Vodi", fill = true,
        node{ "stackPos", at = { 90, 120 }, size = { 0, 0 } },
        node{ "root", anchor = "bottom", at = { 0, 226 }, size = { 0, 0 },
            node{ "circle", size = { 0, 0 } } },
        node{ "Down", anchor = "bottom", fill = "width", size = { 0, 70 }, at = { 0, 8 },
            button("777", -245, { label = "7 7 7" }), button("123", -85, { label = "1 2 3" }), button("Auto", 75, { key = "GV_SORT" }),
            t.green_button{ "Play", anchor = "bottom", at = { 245, 0 }, size = { 170, 60 }, key = "GV_DISCARD", type = 22 },
        },
    },
    t.wood_button{ "again_btn", anchor = "top right", at = { -98, -16 }, size = { 170, 60 }, key = "POOL_AGAIN", type = 22 },
}
