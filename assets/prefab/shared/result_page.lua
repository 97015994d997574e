-- The end of a game of rummy: the winner's page, and what all such pages share.
local t = require "theme"
local page = {}

-- Counts the seconds until the table is left.
function page.leave(name)
    return t.wood_button{ name, anchor = "bottom", at = { -165, 36 }, size = { 270, 84 }, key = "ROOM_LEAVE", mirrored = true,
        node{ "ring_img", anchor = "top right", at = { 16, 10 }, size = { 56, 56 }, circle = true, image = { color = "#3a2010", touch = false } },
        t.text{ "surplusLabel", anchor = "top right", at = { 16, 10 }, size = { 56, 56 }, type = 26, bold = true, font = "digits", color = "money" } }
end

function page.again(name)
    return t.gold_button{ name, anchor = "bottom", at = { 165, 36 }, size = { 290, 84 }, key = "POOL_AGAIN" }
end

function page.title(key)
    return node{ "titleNode", anchor = "top", at = { 0, 30 }, size = { 480, 80 }, image = "ui_atlas/common/title_bar",
        t.text{ "titleLabel_txt", fill = true, margin = { 40, 6, 40, 16 }, type = 32, bold = true, color = "cream", key = key, overflow = "shrink" } }
end

function page.won(title)
    return t.panel{ "normalWinNode_tr", fill = true, mirrored = true,
        node{ "stage_img", fill = true, margin = { 28, 26, 28, 134 }, mask = true, image = { "ui_atlas/jiesuan/tray", touch = false },
            node{ "glow_img", anchor = "top", at = { 0, 40 }, size = { 700, 460 }, image = { "ui_atlas/common/glow", color = "#ffd65e48", touch = false } },
            node{ "rain", anchor = "top", at = { 0, -30 }, size = { 10, 10 },
                particles = { "ui_atlas/common/star", rate = 9, most = 24, life = 2.2, speed = 260, gravity = 150, size = 20, spin = 120, playing = true, to = "#ffffff00" } } },
        node{ "headNode", anchor = "top", at = { 0, -106 }, size = { 240, 240 },
            node{ "light_tr", size = { 420, 420 }, image = { "ui_atlas/common/rays", touch = false } },
            node{ "stars_tr", fill = true,
                each(5, function(i)
                    local a = math.rad(180 - 45 * (i - 1))
                    return node{ "star" .. i, at = { 134 * math.cos(a), 30 + 110 * math.sin(a) }, size = { 40, 40 }, image = { "ui_atlas/common/star", touch = false } }
                end) },
            node{ "mask", size = { 150, 150 }, mask = "circle",
                node{ "headImage_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
            node{ "frame_img", size = { 182, 182 }, image = { "ui_atlas/table/head_frame_gold", touch = false } } },
        page.title(title),
        node{ "valuePoint", anchor = "bottom", at = { 0, 146 }, size = { 420, 92 }, mirrored = true, image = { "ui_atlas/common/toast", touch = false },
            node{ "coin_img", anchor = "left", at = { 26, 2 }, size = { 56, 56 }, image = { "ui_atlas/common/icon_coin", touch = false } },
            t.text{ "normalWinCoins_txt", fill = true, margin = { 80, 0, 60, 18 }, type = 46, bold = true, font = "digits", color = "money", overflow = "shrink" },
            t.house_share{ "house_txt", anchor = "bottom", at = { 8, 9 }, color = "#fff6e2b0" } },
        page.leave("btnLeaveNormalWin_tr"), page.again("btnBackNormalWin_tr") }
end

return page
