local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Lists", "Ten thousand rows from a dozen."){
    p.group("players_tr", "Players", { 0, 0, 560, 560 }){
        node{ "list_tr", at = { -8, -16 }, size = { 506, 494 }, scroll = { content = "view/content", viewport = "view", bar = "../bar_tr" }, recycle = 8,
            node{ "view", fill = true, mask = true, image = { color = "#00000000" },
                node{ "content", anchor = "top", fill = "width", size = { 0, 100 } } },
        },
        t.row{ "row_tr", size = { 500, 74 }, hidden = true,
            t.text{ "place_txt", anchor = "left", at = { 4, 0 }, size = { 74, 40 }, type = 22, font = "digits", color = "muted" },
            node{ "head_img", anchor = "left", at = { 80, 0 }, size = { 54, 54 }, pivot = { 0.5, 0.5 }, circle = true, image = { touch = false } },
            t.text{ "name_txt", anchor = "left", at = { 148, 0 }, size = { 206, 40 }, type = 24, align = "left", overflow = "shorten" },
            node{ anchor = "right", at = { -108, 0 }, size = { 28, 28 }, image = { "ui_atlas/common/icon_coin2", touch = false } },
            t.text{ "gold_txt", anchor = "right", at = { -8, 0 }, size = { 94, 40 }, type = 23, font = "digits", align = "left" },
        },
        node{ "bar_tr", anchor = "right", at = { -12, -16 }, size = { 12, 494 }, image = "ui_atlas/common/scroll_track", scroll_bar = "thumb_img",
            node{ "thumb_img", fill = true, image = "ui_atlas/common/scroll_thumb" } },
    },
    p.group("grid_tr", "A grid", { 576, 0, 348, 272 }){
        node{ at = { 0, -14 }, size = { 300, 206 }, grid = { cell = { 94, 98 }, spacing = { 9, 9 }, columns = 3 },
            each(6, function(i)
                return node{ "item" .. i, image = "ui_atlas/common/row",
                    node{ at = { 0, 2 }, size = { 62, 62 }, image = "ui_atlas/common/" .. ({ "coins_1", "coins_2", "coins_3", "gems", "chips", "crown" })[i] } }
            end),
        },
    },
    p.group("rules_tr", "Texts of any length", { 576, 288, 348, 272 }){
        node{ "view_tr", at = { 0, -14 }, size = { 312, 208 }, mask = true, image = { color = "#00000000" }, scroll = "content_tr",
            node{ "content_tr", fill = true,
                each({ "Draw a card, then discard one.",
                       "A run is three or more cards of one suit in order. The ace counts high or low, never both.",
                       "A set is three or four cards of the same rank.",
                       "Declare when all your cards lie in runs and sets, and one run is without a joker." }, function(words, i)
                    return t.text{ "rule" .. i, anchor = "top", size = { 296, 30 }, type = 21, align = "left top", text = words, overflow = "wrap", fit = "height" }
                end),
            },
        },
    },
}
