-- The end of a match for two.
local t = require "theme"
local page = require "shared/result_page"

return node{ "RummyTowJiesuanResult_view", fill = true,
    t.shade{ "bgmask_tr" },
    node{ "ViewNode_tr", size = { 760, 600 },
        page.won("JS_WON"),
        t.panel{ "normalLostAndSpWinNode_tr", fill = true, hidden = true, mirrored = true,
            node{ "stage_img", fill = true, margin = { 28, 26, 28, 134 }, image = { "ui_atlas/jiesuan/tray", touch = false } },
            page.title("JS_LOST"),
            node{ "cards", size = { 0, 0 },
                each(3, function(i)
                    return t.card{ "card" .. i, at = { (i - 2) * 74, 96 - math.abs(i - 2) * 8 }, turn = (2 - i) * 12, size = { 125, 180 },
                                   face = "ui_atlas/cards/" .. ({ "Clubs5", "Hearts5", "Spades5" })[i] }
                end) },
            t.text{ "contentDesLabel_txt", at = { 0, -64 }, size = { 600, 60 }, type = 30, color = "cream", key = "R500_LOST", overflow = "shrink" },
            t.text{ "lose_tip_txt", at = { 0, -118 }, size = { 600, 44 }, type = 24, color = "money", key = "TIPS_LOBBY_6", overflow = "shrink" },
            page.leave("btnLeave_tr"), page.again("btnNewGame_tr") } },
}
