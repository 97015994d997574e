-- All that brings a reward.
local t = require "theme"
local common = "ui_atlas/common/"

return node{ "allActive_view", fill = true,
    t.shade{ "maskBg_tr" },
    t.panel{ "ViewNode_tr", size = { 980, 640 },
        node{ "titleNode", anchor = "top", at = { 0, 30 }, size = { 420, 72 }, image = common .. "title_bar",
              t.text{ "title_txt", fill = true, margin = { 40, 6, 40, 14 }, type = 30, color = "cream", bold = true, overflow = "shrink" } },
        node{ "rankListNode_tr", fill = true, margin = { 36, 68, 36, 34 },
            node{ "bg", fill = true,
                node{ "rankScroll_tr", fill = true, scroll = { content = "Viewport/rankList_tr", viewport = "Viewport", bar = "bar_tr" },
                    node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                        node{ "rankList_tr", anchor = "top", fill = "width", size = { 0, 100 }, column = { spacing = 8, align = "top" }, fit = "height" } },
                    t.scroll_bar{ at = { 14, 0 } } },
                t.row{ "winnerRankItem_tr", size = { 890, 96 }, hidden = true, mirrored = true,
                    node{ "icon", anchor = "left", at = { 16, 0 }, size = { 76, 76 }, image = { "ui_atlas/lobby/active_1", touch = false } },
                    t.text{ "title", anchor = "left", at = { 110, 20 }, size = { 470, 38 }, type = 27, bold = true, align = "left", overflow = "shrink" },
                    t.text{ "detail", anchor = "left", at = { 110, -18 }, size = { 470, 34 }, type = 21, color = "muted", align = "left", overflow = "shrink" },
                    t.text{ "schedule", anchor = "right", at = { -190, 0 }, size = { 100, 40 }, type = 26, bold = true, font = "digits", text = { markup = true }, overflow = "shrink" },
                    node{ "fulfill", anchor = "right", at = { -72, 0 }, size = { 56, 56 }, hidden = true, image = { common .. "goal_met", touch = false } },
                    t.gold_button{ "btnGO", anchor = "right", at = { -18, 0 }, size = { 160, 68 }, type = 26, key = "ACTIVE_GO", button = false } } } },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false } },
}
