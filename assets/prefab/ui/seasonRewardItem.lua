-- One row of the season's ladder with its reward.
local t = require "theme"
local common = "ui_atlas/common/"

return t.row{ "seasonRewardItem", size = { 720, 110 },
    node{ "seasonRankHead", anchor = "left", at = { 30, 10 }, size = { 72, 72 }, image = { common .. "icon_level1", touch = false },
        node{ "starsListNode", anchor = "bottom", at = { 0, -20 }, size = { 104, 20 }, row = { spacing = 1, align = "center" }, each(5, function(i)
            return node{ "star_" .. i - 1, size = { 20, 20 }, image = { common .. "star_off", touch = false },
                         node{ "show", fill = true, image = { common .. "star", touch = false } } } end) },
        t.text{ "rankDesLabel", anchor = "left", at = { 104, -10 }, size = { 190, 40 }, type = 25, bold = true, align = "left", overflow = "shrink" } },
    node{ "coins", anchor = "left", at = { 336, 0 }, size = { 160, 40 },
        node{ "icon", anchor = "left", size = { 36, 36 }, image = { common .. "icon_coin", touch = false } },
        t.text{ "value", anchor = "right", size = { 116, 40 }, type = 25, bold = true, font = "digits", overflow = "shrink" } },
    t.gold_button{ "btnReward", anchor = "right", at = { -20, 0 }, size = { 190, 68 }, key = "EMAIL_COLLECT" },
    t.text{ "stateDesLabel", anchor = "right", at = { -20, 0 }, size = { 190, 60 }, type = 22, color = "muted", overflow = "shrink", hidden = true },
}
