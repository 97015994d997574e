-- A greeting, and the news of a game.
local t = require "theme"

return node{ "newGameTips_view", fill = true,
    t.shade{ "mask_tr" },
    node{ "ViewNode_tr", size = { 820, 480 },
        t.panel{ "grop", fill = true, mirrored = true,
            node{ "game_img", anchor = "left", at = { 44, 6 }, size = { 276, 350 }, image = { "ui_atlas/games/rummy500", touch = false },
                  t.text{ "name_txt", anchor = "bottom", at = { 0, 25 }, size = { 230, 42 }, key = "MES_GAME_07", type = 27, bold = true, color = "cream", overflow = "shrink" } },
            node{ "down", fill = true, margin = { 346, 62, 48, 148 },
                t.text{ "username_txt", anchor = "top", fill = "width", size = { 0, 44 }, type = 32, bold = true, align = "left", overflow = "shorten" },
                t.text{ "words_txt", fill = true, margin = { 0, 56, 0, 0 }, key = "TIPS_500_1", type = 25, align = "left top" } },
            t.gold_button{ "btn_policy_tr", anchor = "bottom right", at = { -96, 46 }, size = { 300, 84 }, key = "TIPS_500_2" },
            t.icon_button{ "act1_close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } } },
    },
}
