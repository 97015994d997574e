-- Lists of players: friends, rankings, who can be invited.
local t = require "theme"
local common = "ui_atlas/common/"
local people = {}

function people.rank() -- the place in a ranking
    return t.text{ "rank_txt", anchor = "left", at = { 12, 0 }, size = { 56, 40 }, type = 25, bold = true, color = "muted", font = "digits", overflow = "shrink" }
end

-- Gold with its coin before it, both in the middle of their parent. Its parent is mirrored.
function people.purse(name, y, color)
    return t.text{ name, anchor = "top", at = { 20, y }, size = { 0, 42 }, type = 26, color = color, font = "digits", overflow = "overflow", fit = "width", mirrored = true,
        node{ "coin_img", anchor = "left", at = { -42, 1 }, size = { 34, 34 }, image = { common .. "icon_coin", touch = false } } }
end

function people.dots() -- here or away
    local function dot(name, look)
        return node{ name, anchor = "left", at = { 58, 22 }, size = { 22, 22 }, hidden = true, image = { common .. look, touch = false } }
    end
    return { dot("onlinePoint", "online"), dot("outlinePoint", "offline") }
end

function people.button(name, look, key)
    return look{ name, anchor = "right", at = { -12, 0 }, size = { 190, 62 }, type = 22, key = key, button = false, hidden = true }
end

-- A list with its row and the words for when there is none; the other children are the row's own.
function people.page(o)
    local size = { o.width or 860, 81 }
    local x = o.rank and 76 or 14
    local own = {}
    for i = 2, #o do own[#own + 1] = o[i] end
    return node{ o[1], fill = true, margin = o.margin, hidden = o.hidden,
        node{ "list_tr", fill = true, scroll = { content = "view/content", viewport = "view", bar = "bar_tr" }, recycle = 6,
            node{ "view", fill = true, mask = true, image = { color = "#00000000" },
                node{ "content", anchor = "top", fill = "width", size = { 0, 100 } } },
            t.scroll_bar{ at = { 14, 0 } } },
        node{ "row_tr", size = size, hidden = true, mirrored = true, image = common .. "row",
            node{ "interval_img", fill = true, image = { common .. "row_mark", color = "#ffffff50", touch = false } },
            o.rank and people.rank() or false,
            node{ "head_img", anchor = "left", at = { x, 0 }, size = { 64, 64 }, circle = true, image = "ui_atlas/headImage/photoimg_0" },
            node{ "level_img", anchor = "left", at = { x + 33, -18 }, size = { 46, 46 }, image = { common .. "star", touch = false } },
            t.text{ "lv_txt", anchor = "left", at = { x + 43, -19 }, size = { 26, 24 }, type = 16, bold = true, font = "digits", overflow = "shrink" },
            t.text{ "name_txt", anchor = "left", at = { x + 88, 15 }, size = { 320, 34 }, type = 25, bold = true, align = "left", overflow = "shorten" },
            node{ "coin_img", anchor = "left", at = { x + 88, -17 }, size = { 26, 26 }, image = { common .. "icon_coin", touch = false } },
            t.text{ "coin_txt", anchor = "left", at = { x + 120, -17 }, size = { 220, 30 }, type = 22, color = "muted", font = "digits", align = "left", overflow = "shrink" },
            own },
        node{ "empty_tr", fill = true, hidden = true,
            node{ "people_img", at = { 0, 60 }, size = { 110, 110 }, image = { common .. (o.icon or "icon_friends"), color = "muted", touch = false } },
            t.text{ "empty_txt", at = { 0, -50 }, size = { 620, 100 }, type = 26, color = "muted", key = o.empty } } }
end

-- A row of tabs on the line that what they open hangs from. name, at, size
function people.tabs(o)
    o.anchor, o.mirrored, o.alike, o.row = "top", true, true, { spacing = 12, align = "center" }
    return { t.tab_line{ anchor = "top", at = { o.at[1], o.at[2] - o.size[2] + 2 }, size = { o.size[1], 2 } }, node(o) }
end

-- A tab that code lights.
function people.tab(name, key, more)
    return node{ name, size = { 204, 54 }, image = common .. "tab",
        t.text{ "label_txt", fill = true, margin = { 10, 4, 10, 4 }, type = 23, bold = true, color = "cream", key = key, overflow = "shrink" },
        node{ "on_img", fill = true, hidden = true, image = { common .. "tab_on", touch = false },
              t.text{ "label_txt", fill = true, margin = { 10, 4, 10, 4 }, type = 23, bold = true, color = "ink", key = key, overflow = "shrink" } },
        more or false }
end

return people
