-- The end of a pool: the winner's coins, or a word to who is out.
local t, page = require "theme", require "shared/result_page"

return node{ "poolJiesuanResult_view", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/table/felt" },
    node{ "ViewNode_tr", size = { 780, 600 },
        page.won("POOL_WON"),
        t.panel{ "normalLostAndSpWinNode_tr", fill = true, hidden = true, mirrored = true,
            page.title("POOL_LOST"),
            node{ "contentNode", fill = true, margin = { 50, 70, 50, 140 },
                node{ "chips_img", anchor = "top", at = { 0, -10 }, size = { 150, 150 }, image = { "ui_atlas/common/chips", aspect = true, touch = false } },
                t.text{ "contentDesLabel_txt", anchor = "top", at = { 0, -176 }, size = { 620, 84 }, type = 27, key = "POOL_WORDS" },
                node{ "roundInfoNode", anchor = "bottom", at = { 0, 24 }, size = { 620, 76 },
                    node{ "bar_darkbrown2", fill = true, image = { "ui_atlas/common/row_dark", touch = false },
                        t.text{ "lose_tip_txt", fill = true, margin = { 24, 4, 24, 8 }, type = 28, bold = true, color = "cream", overflow = "shrink" } } } },
            page.leave("btnLeave_tr"), page.again("btnNewGame_tr") } },
}
