-- The notation at work: a small dialog with a list of three gifts.
local t = require "theme"

return node{ "example_view", fill = true,
    t.dialog{ "dialog_tr", size = { 680, 440 }, title = "Today's gifts",

        node{ "gifts_tr", at = { 0, 20 }, size = { 560, 180 }, row = { spacing = 20, align = "center" },
            each(3, function(i)
                return node{ "gift" .. i, size = { 170, 180 }, image = "ui_atlas/common/panel_inner",
                    node{ "icon_img", at = { 0, 16 }, size = { 96, 96 }, image = "ui_atlas/common/coins_" .. i },
                    node{ "count_txt", anchor = "bottom", at = { 0, 10 }, size = { 150, 34 },
                        text = { tostring(i * 100), size = 26, color = "ink", font = "digits" } },
                }
            end),
        },

        t.gold_button{ "take_btn", anchor = "bottom", at = { -130, 36 }, label = "Take" },
        t.wood_button{ "later_btn", anchor = "bottom", at = { 130, 36 }, label = "Later" },
    },
}
