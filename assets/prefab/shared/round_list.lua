-- The result of a 13-card round, shared by all its tables: who won, a row for each player, the way out.
local t = require "theme"
local parts = require "shared/result_parts"
local common = "ui_atlas/common/"

-- Where a row's things stand: places and sizes, most with the height of the type. Six players fit on a screen; two have
-- room for more.
local slim = {
    height = 95, head = { 12, -6, 83 }, name = { 102, -14, 150, 30, 21 }, purse = { 140, -51, 22, 20 }, tray = 262,
    sign = { -184, -10, 0.74 }, title = { -204, -54, 112, 30, 16 }, points = { -150, -54, 48, 30, 20 },
    money = { 0, -16, 142, 48, 28 }, total = { 0, -20, 62, 50, 30, 76 }, house = { 0, -68 },
}
local tall = {
    height = 174, head = { 54, -8, 92 }, name = { 12, -102, 176, 30, 22 }, purse = { 62, -135, 24, 21 }, tray = 200,
    sign = { -30, -9, 1 }, title = { -70, -57, 120, 38, 19 }, points = { 0, -57, 62, 38, 25 },
    money = { 0, -101, 190, 46, 30 }, total = { 0, -102, 62, 48, 34, 120 }, house = { 0, -148 },
}

-- A player: head and money, the hand in its groups, what the round brought. strip: the room for the cards.
local function player_row(p, strip, zoom, money)
    local function words(name, place, o)
        table.insert(o, 1, name)
        o.at, o.size, o.type, o.overflow = { place[1], place[2] }, { place[3], place[4] }, place[5], o.overflow or "shrink"
        return t.text(o)
    end
    local function number(name, place, o)
        o.anchor, o.font, o.bold = "top right", "digits", true
        return words(name, place, o)
    end
    local head, purse = p.head, p.purse
    return node{ "Item_tr", anchor = "top", pivot = { .5, .5 }, size = { 1200, p.height }, hidden = true, mirrored = true, image = "ui_atlas/jiesuan/js_grey",
        node{ "red_img", size = { 40, 40 }, hidden = true, image = "ui_atlas/jiesuan/box_red" },
        node{ "green_img", size = { 40, 40 }, hidden = true, image = "ui_atlas/jiesuan/box_green" },
        node{ "tray_img", anchor = "left", at = { p.tray, 0 }, size = { strip[1] + 12, strip[2] }, image = { "ui_atlas/jiesuan/tray", touch = false } },
        node{ "head", fill = true, mirrored = true,
            node{ "mask", anchor = "top left", at = { head[1] + 8, head[2] - 8 }, size = { head[3] - 16, head[3] - 16 }, mask = "circle",
                node{ "head_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
            node{ "frame_img", anchor = "top left", at = { head[1], head[2] }, size = { head[3], head[3] }, image = { "ui_atlas/table/head_frame", touch = false } },
            words("name_txt", p.name, { anchor = "top left", bold = true, overflow = "shorten" }),
            node{ "coin_img", anchor = "top left", at = { purse[1], purse[2] }, size = { purse[3], purse[3] }, image = { common .. money, touch = false } },
            words("getCoinNum_txt", { purse[1] + purse[3] + 6, purse[2] + 3, 90, 30, purse[4] }, { anchor = "top left", font = "digits", align = "left" }),
            t.sign{ "res_img", sign = "lost", anchor = "top right", at = { p.sign[1], p.sign[2] }, scale = p.sign[3] },
            node{ "own_img", fill = true, margin = { -5, -5, -5, -4 }, hidden = true, image = { "ui_atlas/jiesuan/own", touch = false } } },
        node{ "innerScroll_tr", anchor = "left", at = { p.tray + 6, 0 }, size = strip,
            scroll = { content = "Viewport/Content_tr", viewport = "Viewport", horizontal = true, vertical = false },
            node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                node{ "Content_tr", anchor = "left", fill = "height", size = { strip[1], 0 }, scale = zoom,
                    node{ "outer_img", anchor = "top left", pivot = { .5, .5 }, hidden = true, image = { "ui_atlas/jiesuan/group", touch = false } } } } },
        node{ "info", anchor = "right", at = { -14, 0 }, size = { 300, p.height }, mirrored = true,
            words("pointTitle_txt", p.title, { anchor = "top right", color = "muted", align = "right" }),
            node{ "pointback_img", anchor = "top right", at = { p.points[1], p.points[2] }, size = { p.points[3], p.points[4] }, image = { "ui_atlas/jiesuan/box_green", touch = false } },
            number("pointNum_txt", p.points, { color = "cream" }),
            parts.purse{ "purse_img", anchor = "top right", at = { p.money[1], p.money[2] }, size = { p.money[3], p.money[4] } },
            number("coinNum_txt", { p.money[1] - 10, p.money[2] + 1, p.money[3] - 20, p.money[4], p.money[5] }, {}),
            t.house_share{ "house_txt", anchor = "top right", at = p.house, size = { p.money[3], 20 }, hidden = true },
            number("all_pointNum_txt", p.total, { hidden = true, mirrored = true,
                t.text{ "total_txt", anchor = "right", at = { -70, 0 }, size = { p.total[6], 40 }, type = 19, color = "muted", key = "JS_TOTAL", align = "right", overflow = "shrink" } }) },
    }
end

-- strip: the room for a row's cards; money: its sign, usually a coin; zoom: how large they are; foot: room below the rows; stays: no round follows by
-- itself. And what else the table shows.
return function(o)
    local more = {}
    for i = #o, 2, -1 do table.insert(more, 1, table.remove(o)) end
    return node{ o[1], fill = true, mirrored = true,
        node{ "room_img", fill = true, image = "ui_atlas/table/felt" },
        node{ "winback_tr", fill = true, hidden = true,
            node{ "glow_img", anchor = "top", at = { 0, 160 }, size = { 1100, 420 }, image = { common .. "glow", color = "#ffd65e90", touch = false } },
            node{ "stars", anchor = "top", at = { 0, -40 }, size = { 10, 10 },
                particles = { common .. "star", rate = 14, most = 40, life = 1.8, speed = 260, gravity = 60, size = 20, spin = 120, playing = true, to = "#ffffff00" } } },
        node{ "lostback_tr", fill = true, hidden = true, image = { color = "#04150e60", touch = false } },
        node{ "Scroll View", fill = "height", size = { 1220, 0 }, margin = { 0, 112, 0, o.foot or 0 },
            scroll = { content = "Viewport/scrollContent_tr", viewport = "Viewport", bar = "bar_tr" },
            node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                node{ "scrollContent_tr", anchor = "top", fill = "width", size = { 0, 100 } } },
            t.scroll_bar{ at = { -122, 0 } } },  -- rows that do not all fit are at their smallest
        player_row(o.stays and tall or slim, o.strip, o.zoom, o.money or "icon_coin"),
        parts.headline{ "winout_tr", words = "word_txt", key = "JS_ROUND_WON", hidden = true },
        parts.headline{ "lostout_tr", words = "word_txt", key = "JS_LOST", color = "cream", hidden = true },
        t.text{ "title2_txt", anchor = "top right", at = { -40, -30 }, size = { 340, 52 }, type = 26, bold = true, color = "cream", align = "right", overflow = "shrink" },
        node{ "title1_tr", anchor = "top right", at = { -40, -24 }, size = { 340, 64 }, hidden = o.stays, mirrored = true,
            t.text{ "nowRound_tr", anchor = "left", size = { 264, 64 }, type = 24, color = "cream", key = "JS_NEXT", align = "right", overflow = "shrink" },
            t.gold_button{ "gold_tr", anchor = "left", at = { 22, 0 }, size = { 240, 74 }, type = 25, label = "", hidden = true },
            node{ "secondInfo_tr", anchor = "right", size = { 64, 64 }, image = { "ui_atlas/table/timer_track", touch = false },
                t.text{ "time_txt", fill = true, type = 30, bold = true, font = "digits", color = "money" } } },
        node{ "parent", fill = true, mirrored = true,
            node{ "levelParent_tr", fill = true, mirrored = true, hidden = o.stays, parts.leave{ "levelBtn_tr" } },
            t.icon_button{ "share_tr", anchor = "top left", at = { 240, -20 }, icon = "icon_share", color = "blue" } },
        more,
    }
end
