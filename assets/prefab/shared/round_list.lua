-- The result of a 13-card round, shared by all its tables: who won, a row for each player, the way out.
local t = require "theme"
local common = "ui_atlas/common/"

-- A player: head and money, the hand in its groups, what the round brought. strip: the room for the cards.
local function player_row(strip, zoom, money)
    local function number(name, at, size, type, o)
        table.insert(o, 1, name)
        o.anchor, o.at, o.size, o.type, o.font, o.bold, o.overflow = "top right", at, size, type, "digits", true, "shrink"
        return t.text(o)
    end
    return node{ "Item_tr", anchor = "top", pivot = { .5, .5 }, size = { 1200, 174 }, hidden = true, mirrored = true, image = "ui_atlas/jiesuan/js_grey",
        node{ "red_img", size = { 40, 40 }, hidden = true, image = "ui_atlas/jiesuan/box_red" },
        node{ "green_img", size = { 40, 40 }, hidden = true, image = "ui_atlas/jiesuan/box_green" },
        node{ "tray_img", anchor = "left", at = { 200, 0 }, size = { strip[1] + 12, 158 }, image = { "ui_atlas/jiesuan/tray", touch = false } },
        node{ "head", fill = true, mirrored = true,
            node{ "mask", anchor = "top left", at = { 62, -16 }, size = { 76, 76 }, mask = "circle",
                node{ "head_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
            node{ "frame_img", anchor = "top left", at = { 54, -8 }, size = { 92, 92 }, image = { "ui_atlas/table/head_frame", touch = false } },
            t.text{ "name_txt", anchor = "top left", at = { 12, -102 }, size = { 176, 30 }, type = 22, bold = true, overflow = "shorten" },
            node{ "coin_img", anchor = "top left", at = { 42, -135 }, size = { 24, 24 }, image = { common .. money, touch = false } },
            t.text{ "getCoinNum_txt", anchor = "top left", at = { 68, -132 }, size = { 84, 30 }, type = 21, font = "digits", overflow = "shrink" },
            t.sign{ "res_img", sign = "lost", anchor = "top right", at = { -30, -12 } },
            node{ "own_img", fill = true, margin = { -5, -5, -5, -4 }, hidden = true, image = { "ui_atlas/jiesuan/own", touch = false } } },
        node{ "innerScroll_tr", anchor = "left", at = { 206, 0 }, size = strip,
            scroll = { content = "Viewport/Content_tr", viewport = "Viewport", horizontal = true, vertical = false },
            node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                node{ "Content_tr", anchor = "left", fill = "height", size = { strip[1], 0 }, scale = zoom,
                    node{ "outer_img", anchor = "top left", pivot = { .5, .5 }, hidden = true, image = { "ui_atlas/jiesuan/group", touch = false } } } } },
        node{ "info", anchor = "right", at = { -14, 0 }, size = { 190, 174 }, mirrored = true,
            t.text{ "pointTitle_txt", anchor = "top right", at = { -70, -64 }, size = { 120, 40 }, type = 19, color = "muted", align = "right", overflow = "shrink" },
            node{ "pointback_img", anchor = "top right", at = { 0, -64 }, size = { 62, 40 }, image = { "ui_atlas/jiesuan/box_green", touch = false } },
            number("pointNum_txt", { 0, -64 }, { 62, 40 }, 25, { color = "cream" }),
            number("coinNum_txt", { 0, -110 }, { 190, 52 }, 36, { text = { "", outline = "#43260f" } }),
            number("all_pointNum_txt", { 0, -110 }, { 62, 52 }, 34, { hidden = true, mirrored = true,
                t.text{ "total_txt", anchor = "right", at = { -70, 0 }, size = { 120, 40 }, type = 19, color = "muted", key = "JS_TOTAL", align = "right", overflow = "shrink" } }) },
    }
end

local function banner(name, key, color)
    return node{ name, anchor = "top", at = { 0, -18 }, size = { 440, 80 }, hidden = true, image = { common .. "title_bar", touch = false },
        t.text{ "word_txt", fill = true, margin = { 40, 6, 40, 16 }, type = 36, bold = true, color = color, key = key, overflow = "shrink" } }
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
            t.scroll_bar{ at = { 6, 0 } } },
        player_row(o.strip, o.zoom, o.money or "icon_coin"),
        banner("winout_tr", "JS_WON", "money"),
        banner("lostout_tr", "JS_LOST", "cream"),
        t.text{ "title2_txt", anchor = "top right", at = { -40, -30 }, size = { 340, 52 }, type = 26, bold = true, color = "cream", align = "right", overflow = "shrink" },
        node{ "title1_tr", anchor = "top right", at = { -40, -24 }, size = { 340, 64 }, hidden = o.stays, mirrored = true,
            t.text{ "nowRound_tr", anchor = "left", size = { 264, 64 }, type = 24, color = "cream", key = "JS_NEXT", align = "right", overflow = "shrink" },
            node{ "secondInfo_tr", anchor = "right", size = { 64, 64 }, image = { "ui_atlas/table/timer_track", touch = false },
                t.text{ "time_txt", fill = true, type = 30, bold = true, font = "digits", color = "money" } } },
        node{ "parent", anchor = "top left", at = { 40, -20 }, size = { 320, 72 }, mirrored = true,
            node{ "levelParent_tr", anchor = "left", size = { 190, 72 }, hidden = o.stays,
                t.wood_button{ "levelBtn_tr", fill = true, key = "ROOM_LEAVE" } },
            t.icon_button{ "share_tr", anchor = "left", at = { o.stays and 0 or 206, 0 }, icon = "icon_share", color = "blue" } },
        more,
    }
end
