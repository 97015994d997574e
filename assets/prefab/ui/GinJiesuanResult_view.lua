-- The end of a 10-card game: the winner's coins, or both players with what they got.
local t, page = require "theme", require "shared/result_page"

local function person(who, x)
    return node{ who .. "HeadInfo", anchor = "top", at = { x, -8 }, size = { 300, 250 },
        node{ "headMask", anchor = "top", at = { 0, -12 }, size = { 110, 110 }, mask = "circle",
            node{ who .. "HeadImage_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
        node{ "frame_img", anchor = "top", size = { 134, 134 }, image = { "ui_atlas/table/head_frame", touch = false } },
        node{ who .. "SignWinnerIcon_tr", anchor = "top", at = { 0, 34 }, size = { 64, 48 }, image = { "ui_atlas/common/crown", aspect = true, touch = false } },
        t.level{ "icon_star", anchor = "top", at = { 56, -88 }, size = { 50, 50 }, words = who .. "Lv_txt" },
        t.text{ who .. "NameLabel_txt", anchor = "top", at = { 0, -136 }, size = { 280, 36 }, type = 26, bold = true, overflow = "shorten" },
        t.text{ who .. "CoinLabel_txt", anchor = "top", at = { 17, -170 }, size = { 0, 36 }, fit = "width", type = 24, font = "digits",
            node{ "coin_img", anchor = "left", at = { -34, 0 }, size = { 28, 28 }, image = { "ui_atlas/common/icon_coin", touch = false } } },
        node{ "points_img", anchor = "top", at = { 0, -210 }, size = { 130, 50 }, image = { "ui_atlas/jiesuan/box_green", touch = false } },
        t.text{ who .. "ChipLabel_txt", anchor = "top", at = { 0, -210 }, size = { 120, 50 }, type = 32, bold = true, font = "digits", color = "cream", overflow = "shrink" } }
end

local function sum(name, label, key, x)
    return node{ name, at = { x, 0 }, size = { 210, 82 },
        t.text{ "name_txt", anchor = "top", at = { 0, -6 }, size = { 196, 30 }, type = 20, color = "#d9b98c", key = key, overflow = "shrink" },
        t.text{ label, anchor = "bottom", at = { 0, 6 }, size = { 196, 42 }, type = 30, bold = true, font = "digits", color = "money", overflow = "shrink" } }
end

return node{ "GinJiesuanResult_view", fill = true,
    t.shade{ "maskBg_tr" },
    node{ "ViewNode_tr", size = { 780, 640 },
        page.won("JS_WON"),
        t.panel{ "normalLostAndSpWinNode_tr", fill = true, hidden = true, mirrored = true,
            node{ "constNode", anchor = "top", size = { 480, 10 }, page.title() },
            node{ "contentNode", fill = true, margin = { 50, 78, 50, 130 }, mirrored = true,
                person("self", -170), person("op", 170),
                t.text{ "versus_txt", anchor = "top", at = { 0, -216 }, size = { 60, 50 }, type = 44, bold = true, text = ":" },
                t.text{ "contentDesLabel_txt", anchor = "bottom", at = { 0, 102 }, size = { 660, 50 }, type = 24, overflow = "shrink" },
                node{ "roundInfoNode", anchor = "bottom", at = { 0, 12 }, size = { 660, 86 }, mirrored = true, image = { "ui_atlas/common/row_dark", touch = false },
                    sum("gameNode", "gameLabel_txt", "MES_GAME_01", -215), sum("jackpotNode", "jackpotLabel_txt", "MES_GAME_13", 0),
                    sum("totalwinNode", "totalwinLabel_txt", "JS_TOTAL", 215) } },
            page.leave("btnLeave_tr"), page.again("btnNewGame_tr") } },
}
