-- The buttons that the tables share, over a felt.
local t = require "theme"
local parts = require "shared/table_parts"

return node{ "bar", fill = true, image = "ui_atlas/table/felt",
    node{ "emblem_img", size = { 300, 150 }, image = { "ui_atlas/table/emblem", touch = false } },
    parts.bar{},
    t.dark_panel{ "Ol_rewards_win_tr", anchor = "top right", at = { -14, -96 }, size = { 420, 130 }, hidden = true,
        node{ size = { 380, 90 }, row = { spacing = 10, align = "center" },
            each(5, function(i)
                return node{ size = { 66, 84 },
                    node{ anchor = "top", size = { 50, 50 }, image = { "ui_atlas/common/" .. (i < 3 and "icon_check" or "coins_" .. i - 2), touch = false } },
                    t.text{ anchor = "bottom", size = { 66, 26 }, type = 18, color = "money", text = i * 5 .. " min" } }
            end) },
    },
    parts.menu{},
}
