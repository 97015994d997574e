-- The club of those who bet on matches: the season's best, what one wins there, and the rules.
local t = require "theme"
local common = "ui_atlas/common/"
local pages = require "shared/side_pages"
local page = pages.page

local function line(key, icon, i)
    return t.row{ "line_" .. i, anchor = "top", at = { 0, -(i - 1) * 108 }, size = { 780, 98 }, mirrored = true,
        node{ "icon_img", anchor = "left", at = { 22, 1 }, size = { 52, 52 }, image = { common .. icon, color = icon == "icon_coin" and "#ffffff" or "muted", touch = false } },
        t.text{ "label_txt", anchor = "right", at = { -20, 0 }, size = { 660, 84 }, type = 24, align = "left", key = key, overflow = "shrink" } }
end

-- head, name, rate, results, money
local function columns(name_width)
    return {
        node{ "head", anchor = "left", at = { 74, 1 }, size = { 50, 50 }, circle = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } },
        t.text{ "name_value", anchor = "left", at = { 138, 0 }, size = { name_width, 40 }, type = 22, bold = true, align = "left", overflow = "shorten" },
        t.text{ "lv_value", text = "--", anchor = "left", at = { 372, 0 }, size = { 84, 36 }, type = 21, font = "digits", overflow = "shrink" },
        t.text{ "result_value", anchor = "left", at = { 466, 0 }, size = { 110, 36 }, type = 21, font = "digits", text = { "--", markup = true }, overflow = "shrink" },
        node{ "coin_img", anchor = "right", at = { -144, 1 }, size = { 30, 30 }, image = { common .. "icon_coin", touch = false } },
        t.text{ "icon_value", text = "--", anchor = "right", at = { -16, 0 }, size = { 122, 36 }, type = 22, bold = true, font = "digits", align = "right", overflow = "shrink" },
    }
end

local function heading(name, key, x, width)
    return t.text{ name, anchor = "top left", at = { x, -70 }, size = { width, 28 }, type = 18, color = "muted", key = key, overflow = "shrink" }
end

local function place(color, bold)
    return t.text{ "sort_num", anchor = "left", at = { 6, 0 }, size = { 60, 40 }, type = 22, text = "--", font = "digits", color = color, bold = bold, overflow = "shrink" }
end

return node{ "winningclub_view", fill = true, mirrored = true,
    t.shade{ "maskBg_tr" },
    pages.panel{ "WG_CLUB", tabs = { { "tabSeason_tr", "PRIX_TAB_3" }, { "tabInformation_tr", "WG_CLUB_GAIN" }, { "tabPerformance_tr", "PRIX_TAB_2" } },

        page{ "award_page_tr", alike = true, line("WG_CLUB_PRIZE_2", "icon_coin", 1), line("WG_CLUB_PRIZE_1", "icon_trophy", 2) },
        page{ "help_page_tr", alike = true, line("WG_CLUB_RULE_1", "icon_clock", 1), line("WG_CLUB_RULE_2", "icon_coin", 2), line("WG_CLUB_RULE_3", "icon_refresh", 3) },

        page{ "ranking_page_tr",
            node{ "rankingInfo", anchor = "top", size = { 750, 66 }, mirrored = true, image = { common .. "row_mark", touch = false },
                place("ink", true), columns(180),
                t.icon_button{ "btninfo_tr", anchor = "left", at = { 322, 0 }, size = { 48, 50 }, icon = "icon_info", color = "wood" } },
            heading("rate_txt", "PROFILE_RATE", 352, 124), heading("results_txt", "WG_CLUB_RESULTS", 466, 130), heading("money_txt", "WG_CLUB_MONEY", 604, 150),
            t.inner_panel{ "ground_img", anchor = "bottom", size = { 780, 326 } },
            t.text{ "noRank_txt", anchor = "bottom", at = { 0, 150 }, size = { 600, 70 }, color = "muted", key = "PLAY_NO_RANK", hidden = true },
            node{ "ranking_v_tr", anchor = "bottom", at = { 0, 8 }, size = { 760, 310 }, scroll = { content = "Viewport/c_rank_tr", viewport = "Viewport", bar = "bar_tr" }, recycle = 4,
                node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                      node{ "c_rank_tr", anchor = "top", fill = "width", size = { 0, 100 } } },
                t.scroll_bar{ at = { 6, 0 } } },
            t.row{ "rank_item_tr", size = { 750, 62 }, hidden = true, mirrored = true,
                place "muted", columns(230) } },

        t.text{ "endTime_txt", anchor = "bottom left", at = { 26, 40 }, size = { 230, 70 }, type = 24, bold = true, color = "good", overflow = "shrink" },
        t.gold_button{ "btn_policy_tr", anchor = "bottom", at = { 122, 32 }, size = { 380, 86 }, key = "WG_CLUB_BET", type = 30 } },

    node{ "btntip_tr", fill = true, hidden = true, image = { color = "#00000000" },
        t.panel{ "panel_tr", size = { 620, 220 }, t.text{ "tip_content_txt", fill = true, margin = { 40, 30, 40, 36 }, type = 25, key = "WG_CLUB_TIP" } } },
}
