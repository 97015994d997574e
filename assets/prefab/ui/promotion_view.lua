-- One pack that is worth more for a time.
local t = require "theme"
local common, store = "ui_atlas/common/", "ui_atlas/store/"

return node{ "promotion_view", fill = true,
    t.shade{ "mask_tr" },
    node{ "ViewNode_tr", size = { 760, 540 }, image = common .. "panel",
        node{ "constNode", fill = true,
            node{ "ani", anchor = "top", at = { 0, -60 }, size = { 340, 220 },
                node{ "rays_img", size = { 330, 330 }, rotate = { flat = true }, image = { common .. "rays", color = "#f0b93a60", touch = false } },
                node{ "light1_tr", at = { 0, 6 }, size = { 420, 260 }, image = { common .. "glow", color = "#ffe49a", touch = false } },
                node{ "light2_tr", at = { 0, 6 }, size = { 500, 300 }, hidden = true, image = { common .. "glow", color = "#ffe49a", touch = false } },
                node{ "chest_img", at = { 0, 6 }, size = { 212, 188 }, image = { "ui_atlas/sevensign/sign_gold7", touch = false } } },
            node{ "bar_blue2", anchor = "top", at = { 0, 30 }, size = { 760, 72 },
                t.title_bar{ "title_tr", size = { 440, 72 }, title_key = "OFFER_TITLE" },
                t.icon_button{ "close_tr", icon = "icon_close", color = "red", at = { 351, -12 }, size = { 74, 76 }, changes_side = true, button = false } },
            node{ "details", fill = true, mirrored = true,
                t.text{ "curRewardLabel_txt", anchor = "bottom", at = { 0, 238 }, size = { 640, 36 }, type = 23, color = "muted", key = "OFFER_WORDS", overflow = "shrink" },
                t.text{ "original_cargo_txt", anchor = "bottom", at = { -124, 176 }, size = { 170, 40 }, type = 28, color = "muted", font = "digits", overflow = "shrink",
                    node{ "line_img", at = { 0, -1 }, size = { 124, 3 }, image = { color = "muted", touch = false } } },
                node{ "coin_img", anchor = "bottom", at = { 10, 166 }, size = { 60, 60 }, image = { common .. "icon_coin", touch = false } },
                t.text{ "cargo_txt", anchor = "bottom", at = { 180, 158 }, size = { 250, 76 }, type = 54, bold = true, align = "left", font = "digits", overflow = "shrink" },
                node{ "timebg", anchor = "bottom", at = { -190, 56 }, size = { 230, 70 }, mirrored = true, image = { common .. "row_dark", touch = false },
                    node{ "clock_img", anchor = "left", at = { 16, 1 }, size = { 38, 38 }, image = { common .. "icon_clock", touch = false } },
                    t.text{ "time_txt", fill = true, margin = { 60, 2, 16, 4 }, type = 29, color = "money", font = "digits", overflow = "shrink" } },
                t.gold_button{ "buy_tr", anchor = "bottom", at = { 130, 46 }, size = { 340, 92 }, button = false,
                    t.text{ "price_txt", fill = true, margin = { 18, 6, 18, 14 }, type = 34, bold = true, overflow = "shrink" } } } } },
}
