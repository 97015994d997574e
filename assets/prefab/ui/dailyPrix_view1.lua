-- The daily tournament: prizes, rules and ranking, with one button for what can be done now.
local t = require "theme"
local common = "ui_atlas/common/"
local pages = require "shared/side_pages"
local page = pages.page

local function fact(name, key, icon, value, side)
    return t.row{ name, anchor = "top " .. side, size = { 382, 76 }, mirrored = true,
        node{ "icon_img", anchor = "left", at = { 16, 1 }, size = { 40, 40 }, image = { common .. icon, color = icon == "icon_friends" and "muted" or "#ffffff", touch = false } },
        t.text{ "label_txt", anchor = "left", at = { 68, 0 }, size = { 150, 50 }, type = 22, color = "muted", align = "left", key = key, overflow = "shrink" },
        t.text{ value, anchor = "right", at = { -18, 0 }, size = { 140, 50 }, type = 27, bold = true, align = "right", overflow = "shrink" } }
end

local function rule(name, key, icon, i)
    return { t.row{ "rule_" .. i, anchor = "top", at = { 0, -(i - 1) * 87 }, size = { 780, 80 }, mirrored = true,
        node{ "icon_img", anchor = "left", at = { 20, 1 }, size = { 40, 40 }, image = { common .. icon, color = (icon == "icon_diamond" or icon == "icon_chip") and "#ffffff" or "muted", touch = false } } },
        t.text{ name, anchor = "top", at = { 36, -(i - 1) * 87 - 6 }, size = { 660, 66 }, type = 22, align = "left", key = key } }
end

-- place, head, name, level, results, chips
local function columns(names)
    return {
        node{ "head", anchor = "left", at = { 74, 1 }, size = { 50, 50 }, circle = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } },
        t.text{ names[1], anchor = "left", at = { 138, 0 }, size = { 230, 40 }, type = 22, bold = true, align = "left", overflow = "shorten" },
        node{ "star_img", anchor = "left", at = { 378, 1 }, size = { 28, 28 }, image = { common .. "star", touch = false } },
        t.text{ names[2], anchor = "left", at = { 410, 0 }, size = { 50, 36 }, type = 21, font = "digits", align = "left", overflow = "shrink" },
        t.text{ names[3], anchor = "left", at = { 466, 0 }, size = { 120, 36 }, type = 21, font = "digits", text = { "--", markup = true }, overflow = "shrink" },
        node{ "chip_img", anchor = "right", at = { -134, 1 }, size = { 30, 30 }, image = { common .. "icon_chip", touch = false } },
        t.text{ names[4], text = "--", anchor = "right", at = { -16, 0 }, size = { 112, 36 }, type = 22, bold = true, font = "digits", align = "right", overflow = "shrink" },
    }
end

return node{ "dailyPrix_view1", fill = true, mirrored = true,
    t.shade{ "maskBg_tr" },
    pages.panel{ "LOBBY_PRIX", tabs = { { "tabInformation_tr", "PRIX_TAB_1" }, { "tabPerformance_tr", "PRIX_TAB_2" }, { "tabSeason_tr", "PRIX_TAB_3" } },

        page{ "award_page_tr",
            fact("jackpot", "PRIX_POOL", "icon_coin", "jackpot_txt", "left"), fact("number", "PRIX_PLAYERS", "icon_friends", "number_txt", "right"),
            node{ "award_c_tr", anchor = "top", at = { 0, -90 }, size = { 780, 268 }, mirrored = true, grid = { cell = { 252, 128 }, spacing = { 12, 12 }, columns = 3 },
                each(6, function(i) return t.inner_panel{ "band_" .. i, size = { 252, 128 }, mirrored = true,
                    node{ "place_img", anchor = "left", at = { i <= 3 and 14 or 24, 0 }, size = i <= 3 and { 78, 78 } or { 58, 58 }, image = { common .. (i <= 3 and "icon_trophy" or "medal"), color = ({ "#f0b93a", "#a9b0b8", "#b9743a" })[i] or "#ffffff", touch = false } },
                    t.text{ "ranking_text", anchor = "top right", at = { -8, -18 }, size = { 140, 40 }, type = 24, color = "muted", align = "left", overflow = "shrink" },
                    node{ "coin_img", anchor = "bottom right", at = { -118, 28 }, size = { 30, 30 }, image = { common .. "icon_coin", touch = false } },
                    t.text{ "aw_value", anchor = "bottom right", at = { -12, 22 }, size = { 102, 42 }, type = 24, bold = true, align = "left", overflow = "shrink" } } end) },
            t.text{ "award_explain1_txt", anchor = "bottom", at = { 0, 4 }, size = { 780, 62 }, type = 21, color = "muted", key = "PRIX_AWARD_RULES", overflow = "shrink" } },

        page{ "help_page_tr",
            rule("help_tip2_txt", "PRIX_RULE_2", "icon_clock", 1), rule("help_tip4_txt", nil, "icon_diamond", 2),
            rule("help_tip6_txt", nil, "icon_friends", 3), rule("help_tip8_txt", nil, "icon_chip", 4), rule("help_tip9_txt", "PRIX_RULE_9", "icon_trophy", 5) },

        page{ "ranking_page_tr",
            node{ "rankingInfo", anchor = "top", size = { 750, 66 }, mirrored = true, image = { common .. "row_mark", touch = false },
                t.text{ "myRanking_txt", anchor = "left", at = { 6, 0 }, size = { 60, 40 }, type = 22, bold = true, text = "--", font = "digits", overflow = "shrink" },
                columns{ "myname_txt", "mylevel_txt", "winOrLost_txt", "myChip_txt" } },
            t.text{ "results_txt", anchor = "top left", at = { 456, -70 }, size = { 140, 28 }, type = 18, color = "muted", key = "WG_CLUB_RESULTS", overflow = "shrink" },
            t.inner_panel{ "ground_img", anchor = "bottom", size = { 780, 326 } },
            node{ "ranking_v_tr", anchor = "bottom", at = { 0, 8 }, size = { 760, 310 }, scroll = { content = "Viewport/c_rank_tr", viewport = "Viewport", bar = "bar_tr" }, recycle = 4,
                node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                      node{ "c_rank_tr", anchor = "top", fill = "width", size = { 0, 100 } } },
                t.scroll_bar{ at = { 6, 0 } } },
            t.text{ "ranking_tip_txt", anchor = "bottom", at = { 0, 113 }, size = { 660, 100 }, type = 25, color = "muted", key = "PRIX_RANKING_TIP", hidden = true },
            t.row{ "rank_item_tr", size = { 750, 62 }, hidden = true, mirrored = true,
                node{ "point_show", fill = true, hidden = true, image = { common .. "row_mark", touch = false } },
                t.text{ "sort_num", anchor = "left", at = { 6, 0 }, size = { 60, 40 }, type = 22, font = "digits", color = "muted", overflow = "shrink" },
                node{ "valid", fill = true, mirrored = true, columns({ "name_value", "lv_value", "result_value", "icon_value" }) },
                t.text{ "invalid", anchor = "left", at = { 74, 0 }, size = { 300, 40 }, type = 21, color = "muted", align = "left", key = "PRIX_FREE", overflow = "shrink" } } },

        t.text{ "endTime_end_txt", anchor = "bottom left", at = { 30, 72 }, size = { 220, 40 }, type = 21, color = "muted", overflow = "shrink",
                t.text{ "endTime_txt", anchor = "bottom", at = { 0, -40 }, size = { 220, 42 }, type = 30, bold = true, font = "digits" } },
        t.text{ "tips_txt", anchor = "bottom", at = { 122, 38 }, size = { 760, 76 }, type = 25, bold = true, hidden = true, overflow = "shrink" },
        t.gold_button{ "btn_policy_tr", anchor = "bottom", at = { 122, 32 }, size = { 380, 86 }, hidden = true, mirrored = true,
            row = { spacing = 12, align = "center", padding = { 20, 0, 20, 12 }, control = "width" },
            t.text{ "btn_policy_txt", size = { 200, 60 }, type = 30, bold = true },
            node{ "gems_img", size = { 34, 34 }, node{ "icon_img", fill = true, image = { common .. "icon_diamond", touch = false } } },
            node{ "coin_img", size = { 34, 34 }, node{ "icon_img", fill = true, image = { common .. "icon_coin", touch = false } } },
            t.text{ "btn_policy_num_txt", size = { 84, 40 }, type = 26, bold = true } } },
}
