-- Who plays at the red versus black table.
local t = require "theme"
local common = "ui_atlas/common/"

local columns = { rank = { 14, 96 }, name = { 190, 210 }, bets = { 410, 150 }, wins = { 570, 130 }, gold = { 708, 150 } }
local function cell(name, column, o)
    o[1], o.anchor, o.at, o.size = name, "left", { columns[column][1], 0 }, { columns[column][2], 40 }
    o.overflow, o.align = "shrink", o.align or "center"
    return t.text(o)
end
local function head(key, column) return cell("head_txt", column, { type = 18, color = "muted", key = key }) end
local function badge(name, picture)
    return node{ name, anchor = "left", at = { 34, 1 }, size = { 54, 54 }, hidden = true, image = { picture, touch = false } }
end

return node{ "rb_list_view", fill = true,
    t.shade{ "back_tr" },
    t.panel{ "Root_tr", size = { 940, 610 }, scale = 0,
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "RB_PLAYERS" },
        t.icon_button{ "close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false },
        node{ "heads", anchor = "top", at = { 0, -48 }, size = { 870, 34 }, mirrored = true, head("RB_LIST_BETS", "bets"), head("RB_LIST_WINS", "wins"), head("RB_LIST_GOLD", "gold") },
        t.row{ "item_tr", size = { 870, 76 }, hidden = true, mirrored = true,
            badge("mostWin", "ui_atlas/redblack/star"), badge("mostCoin", common .. "crown"),
            cell("rank_txt", "rank", { type = 22, bold = true, color = "muted", font = "digits" }),
            node{ "head_img", anchor = "left", at = { 122, 1 }, size = { 58, 58 }, circle = true, image = "ui_atlas/headImage/photoimg_0" },
            cell("name_txt", "name", { type = 24, bold = true, align = "left" }),
            t.text{ "title_txt", anchor = "left", at = { columns.name[1], -18 }, size = { columns.name[2], 26 }, type = 17, color = "muted", align = "left", overflow = "shrink" },
            cell("bet_txt", "bets", { type = 23, font = "digits" }), cell("win_txt", "wins", { type = 23, font = "digits" }),
            cell("coin_txt", "gold", { type = 23, bold = true, font = "digits" }) },
        node{ "scrollView", fill = true, margin = { 32, 86, 32, 34 }, scroll = { content = "Viewport/SVContent_tr", viewport = "Viewport", bar = "bar_tr" },
            node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                node{ "SVContent_tr", anchor = "top", fill = "width", column = { spacing = 6, align = "top" }, fit = "height" } },
            t.scroll_bar{ at = { 12, 0 } } },
    },
}
