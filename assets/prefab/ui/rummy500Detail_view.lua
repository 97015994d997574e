-- A match for two so far: the points of the last rounds, and their sum.
local t = require "theme"

local function cell(name, x)
    return t.text{ name, anchor = "left", at = { x, 0 }, size = { 92, 40 }, type = 25, bold = true, font = "digits", overflow = "shrink" }
end
local function row(i)
    return node{ "rank_item" .. i .. "_tr", anchor = "top", at = { 0, -54 - (i - 1) * 66 }, size = { 860, 60 }, hidden = true, mirrored = true, image = "ui_atlas/common/row",
        t.text{ "name", anchor = "left", at = { 20, 0 }, size = { 220, 40 }, type = 23, bold = true, align = "left", overflow = "shorten" },
        each(5, function(k) return cell("point" .. k, 250 + (k - 1) * 96) end),
        cell("total", 746) }
end

return node{ "rummy500Detail_view", fill = true,
    t.shade{ "bgmask_tr" },
    t.panel{ "ViewNode_tr", size = { 940, 420 },
        t.title{},
        t.text{ "goal_txt", anchor = "bottom", at = { 0, 26 }, size = { 820, 36 }, type = 22, color = "muted", key = "R500_GOAL", overflow = "shrink" },
        t.icon_button{ "icon_close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
        node{ "c_rank_tr", anchor = "top", at = { 0, -60 }, size = { 860, 330 },
            node{ "rankingInfo", anchor = "top", size = { 860, 50 }, mirrored = true,
                each(5, function(k)
                    return t.text{ "round" .. k .. "_txt", anchor = "left", at = { 250 + (k - 1) * 96, 0 }, size = { 92, 36 }, type = 19, color = "muted", overflow = "shrink" }
                end),
                t.text{ "total_txt", anchor = "left", at = { 746, 0 }, size = { 92, 36 }, type = 19, color = "muted", key = "JS_TOTAL", overflow = "shrink" } },
            row(1), row(2), row(3), row(4) } },
}
