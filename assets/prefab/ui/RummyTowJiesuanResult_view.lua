-- The end of a match for two.
local t = require "theme"
local page = require "shared/result_page"

return node{ "RummyTowJiesuanResult_view", fill = true,
    t.shade{ "bgmask_tr" },
    node{ "ViewNode_tr", size = { 760, 600 },
        page.won("JS_WON"),
        t.panel{ "normalLostAndSpWinNode_tr", fill = true, hidden = true,
            page.title("JS_LOST"),
            node{ "cards_img", anchor = "top", at = { 0, -110 }, size = { 190, 190 }, image = { "ui_atlas/table/emblem", aspect = true, touch = false } },
            t.text{ "contentDesLabel_txt", at = { 0, -40 }, size = { 600, 110 }, type = 28, key = "R500_LOST", overflow = "shrink" },
            page.leave("btnLeave_tr"), page.again("btnNewGame_tr") } },
}
