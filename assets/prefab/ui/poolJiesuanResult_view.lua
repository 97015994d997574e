-- The end of a pool: the winner's coins, or a word to who is out.
local t = require "theme"

local function leave(name, x)
    return t.wood_button{ name, anchor = "bottom", at = { x, 36 }, size = { 270, 84 }, key = "ROOM_LEAVE",
        node{ "ring_img", anchor = "top right", at = { 16, 16 }, size = { 56, 56 }, circle = true, image = { color = "#3a2010", touch = false } },
        t.text{ "surplusLabel", anchor = "top right", at = { 16, 16 }, size = { 56, 56 }, type = 26, bold = true, font = "digits", color = "money" } }
end

return node{ "poolJiesuanResult_view", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/table/felt" },
    node{ "ViewNode_tr", size = { 780, 600 },
        t.panel{ "normalWinNode_tr", fill = true,
            t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 480, 80 }, title_key = "POOL_WON" },
            node{ "headNode", anchor = "top", at = { 0, -106 }, size = { 240, 240 },
                node{ "light_tr", size = { 350, 350 }, image = { "ui_atlas/common/rays", touch = false } },
                node{ "stars_tr", fill = true,
                    each(5, function(i)
                        local a = math.rad(180 - 45 * (i - 1))
                        return node{ "star" .. i, at = { 134 * math.cos(a), 30 + 110 * math.sin(a) }, size = { 40, 40 }, image = { "ui_atlas/common/star", touch = false } }
                    end) },
                node{ "mask", size = { 150, 150 }, mask = "circle",
                    node{ "headImage_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
                node{ "frame_img", size = { 182, 182 }, image = { "ui_atlas/table/head_frame_gold", touch = false } } },
            node{ "valuePoint", anchor = "bottom", at = { 0, 140 }, size = { 420, 90 }, image = { "ui_atlas/common/row_dark", touch = false },
                node{ "coin_img", anchor = "left", at = { 22, 2 }, size = { 56, 56 }, image = { "ui_atlas/common/icon_coin", touch = false } },
                t.text{ "normalWinCoins_txt", fill = true, margin = { 80, 0, 60, 4 }, type = 48, bold = true, font = "digits", color = "money", overflow = "shrink" } },
            leave("btnLeaveNormalWin_tr", -165),
            t.gold_button{ "btnBackNormalWin_tr", anchor = "bottom", at = { 165, 36 }, size = { 290, 84 }, key = "POOL_AGAIN" } },
        t.panel{ "normalLostAndSpWinNode_tr", fill = true, hidden = true,
            node{ "titleNode", anchor = "top", at = { 0, 30 }, size = { 480, 80 }, image = "ui_atlas/common/title_bar",
                t.text{ "titleLabel_txt", fill = true, margin = { 40, 6, 40, 16 }, type = 32, bold = true, color = "cream", key = "POOL_LOST", overflow = "shrink" } },
            node{ "contentNode", fill = true, margin = { 50, 70, 50, 140 },
                node{ "chips_img", anchor = "top", at = { 0, -10 }, size = { 150, 150 }, image = { "ui_atlas/common/chips", aspect = true, touch = false } },
                t.text{ "contentDesLabel_txt", anchor = "top", at = { 0, -176 }, size = { 620, 84 }, type = 27, key = "POOL_WORDS" },
                node{ "roundInfoNode", anchor = "bottom", at = { 0, 24 }, size = { 620, 76 },
                    node{ "bar_darkbrown2", fill = true, image = { "ui_atlas/common/row_dark", touch = false },
                        t.text{ "lose_tip_txt", fill = true, margin = { 24, 4, 24, 8 }, type = 28, bold = true, color = "cream", overflow = "shrink" } } } },
            leave("btnLeave_tr", -165),
            t.gold_button{ "btnNewGame_tr", anchor = "bottom", at = { 165, 36 }, size = { 290, 84 }, key = "POOL_AGAIN" } } },
}
