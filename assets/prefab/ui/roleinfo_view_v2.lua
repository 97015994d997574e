-- A player: pages on the right, their tabs on the left. Panels take the card's place.
local t = require "theme"
local tab = require "shared/side_pages".tab
local common = "ui_atlas/common/"

local function label(o)
    o[1], o.fill, o.overflow = o[1] or "label_txt", true, "shrink"
    return t.text(o)
end

local function page(o)
    o.at, o.size, o.hidden, o.mirrored, o.alike = { 122, -14 }, { 780, 520 }, true, true, true
    return node(o)
end

local plain = { icon_trophy = true, icon_clock = true, icon_history = true, icon_refresh = true }

-- What it is on the left, how much on the right.
local function fact(name, key, icon, i)
    return t.row{ name, anchor = "top right", at = { 0, -(i - 1) * 88 }, size = { 470, 76 }, mirrored = true,
        node{ "icon_img", anchor = "left", at = { 16, 1 }, size = { 38, 38 }, image = { common .. icon, color = plain[icon] and "muted" or "#ffffff", touch = false } },
        t.text{ "label_txt", anchor = "left", at = { 66, 0 }, size = { 190, 50 }, type = 22, color = "muted", align = "left", key = key, overflow = "shrink" },
        t.text{ "value", anchor = "right", at = { -20, 0 }, size = { 180, 50 }, type = 25, bold = true, align = "right", overflow = "shrink" } }
end

local function result(name, key, icon, i)
    return t.row{ name, anchor = "top", at = { 0, -(i - 1) * 108 }, size = { 780, 98 }, mirrored = true,
        node{ "icon_img", anchor = "left", at = { 22, 1 }, size = { 52, 52 }, image = { common .. icon, color = plain[icon] and "muted" or "#ffffff", touch = false } },
        t.text{ "label_txt", anchor = "left", at = { 98, 0 }, size = { 400, 60 }, type = 25, color = "muted", align = "left", key = key, overflow = "shrink" },
        t.text{ "value", anchor = "right", at = { -26, 0 }, size = { 240, 60 }, type = 31, bold = true, align = "right", overflow = "shrink" } }
end

local function wide(name, color, key, x)
    return t[color .. "_button"]{ name, anchor = "bottom", at = { x, 0 }, size = { 230, 76 }, type = 23, key = key, hidden = true }
end

local function panel(o)
    o.fill, o.hidden = true, true
    return node(o)
end

local function gender(name, key, x)
    return node{ name, anchor = "bottom", at = { x, 34 }, size = { 180, 68 }, pivot = { 0.5, 0.5 }, image = common .. "button_wood",
        label{ key = key, color = "cream", type = 23, bold = true, margin = { 14, 4, 14, 12 } },
        node{ "choose", fill = true, hidden = true, image = { common .. "button_gold", touch = false }, label{ key = key, type = 23, bold = true, margin = { 14, 4, 14, 12 } } } }
end

return node{ "roleinfo_view_v2", fill = true, mirrored = true,
    t.shade{ "maskBg_tr" },
    node{ "ViewNode_tr", size = { 1080, 630 }, mirrored = true, image = common .. "panel",
        node{ "titleNode", anchor = "top", at = { 0, 30 }, size = { 420, 72 }, image = common .. "title_bar",
              label{ "title_txt", type = 30, color = "cream", bold = true, margin = { 40, 6, 40, 14 } } },
        node{ "tabsNode", anchor = "left", at = { 30, 31 }, size = { 220, 430 }, alike = true,
              tab(1, "tabInformation_tr", "LOBBY_PERSONAL_2"), tab(2, "tabPerformance_tr", "LOBBY_PERSONAL_14"),
              tab(3, "tabSeason_tr", "LOBBY_PERSONAL_15",
                  node{ "tabSeasonRedPoint_tr", anchor = "top right", at = { 4, 4 }, size = { 30, 30 }, hidden = true, image = { "ui_atlas/lobby/pop_msg_red", touch = false } }),
              tab(2, "tabSendGift_tr", "HEAD_SEND_GIFT_1") },  -- for others, in the place of the own results

        page{ "informationNode_tr",
            node{ "headMask", anchor = "top left", at = { 62, -8 }, size = { 150, 150 }, mask = "circle",
                  node{ "head_img", fill = true, image = "ui_atlas/headImage/photoimg_0" } },
            node{ "frame_img", anchor = "top left", at = { 47, 7 }, size = { 180, 180 }, image = { "ui_atlas/table/head_frame", touch = false } },
            node{ "edit_img", anchor = "top left", at = { 178, -118 }, size = { 46, 47 }, hidden = true, image = common .. "round_gold",
                  node{ "pen_img", at = { 0, 2 }, size = { 24, 24 }, image = { common .. "icon_edit", color = "ink", touch = false } } },
            t.text{ "userName_txt", anchor = "top left", at = { 0, -182 }, size = { 274, 44 }, type = 27, bold = true, overflow = "shorten" },
            t.text{ "id_txt", anchor = "top left", at = { 0, -224 }, size = { 274, 30 }, type = 19, color = "muted" },
            t.level{ "lvStar_tr", anchor = "top left", at = { 103, -262 }, size = { 68, 68 }, image = common .. "star" },
            node{ "grading_img", anchor = "top left", at = { 100, -342 }, size = { 74, 74 }, hidden = true, image = { common .. "icon_level1", touch = false } },
            t.text{ "grad_title_txt", anchor = "top left", at = { 0, -418 }, size = { 274, 34 }, type = 20, color = "muted", hidden = true, overflow = "shrink" },
            fact("coins", "PLAY_GOLD", "icon_coin", 1), fact("gems", "PLAY_GEMS", "icon_diamond", 2),
            fact("highestWin", "PROFILE_BEST", "icon_trophy", 3), fact("roundDetail", "WG_CLUB_RESULTS", "icon_history", 4),
            fact("PrivateTable", "ROLE_5", "icon_clock", 5),
            wide("btnAddFriend_tr", "green", "PROFILE_ADD", 35), wide("btnRemoveFriend_tr", "wood", "PROFILE_REMOVE", 35),
            wide("btnAddBlackList_tr", "red", "PROFILE_BLOCK", 275) },

        page{ "performanceNode_tr",
            result("played", "PROFILE_PLAYED", "icon_history", 1), result("won", "PROFILE_WON", "icon_trophy", 2),
            result("lost", "PROFILE_LOST", "icon_refresh", 3), result("rate", "PROFILE_RATE", "star", 4) },

        page{ "seasonNode_tr",
            node{ "seasonInfoBg_img", anchor = "top left", size = { 350, 356 }, image = "ui_atlas/roleinfo/season_bg1" },
            t.text{ "seasonPos_txt", anchor = "top left", at = { 16, -12 }, size = { 60, 34 }, type = 23, bold = true },
            t.text{ "seasonTime_txt", anchor = "top left", at = { 84, -12 }, size = { 250, 34 }, type = 18, bold = true, overflow = "shrink" },
            node{ "seasonRankHead_tr", anchor = "top left", at = { 100, -54 }, size = { 150, 150 }, image = common .. "icon_level1",
                  node{ "starsListNode", anchor = "bottom", at = { 0, -34 }, size = { 180, 34 }, mirrored = true, row = { spacing = 2, align = "center" }, each(5, function(i)
                      return node{ "star_" .. i - 1, size = { 34, 34 }, image = { common .. "star_off", touch = false },
                                   node{ "show", fill = true, image = { common .. "star", touch = false } } } end) } },
            t.text{ "rank_txt", anchor = "top left", at = { 16, -244 }, size = { 318, 38 }, type = 25, bold = true, overflow = "shrink" },
            t.progress{ "expSlider_tr", anchor = "top left", at = { 30, -290 }, size = { 290, 22 } },
            t.text{ "expLabel_txt", anchor = "top left", at = { 30, -314 }, size = { 290, 32 }, type = 20, bold = true, font = "digits" },
            t.inner_panel{ "rewardsNode_tr", anchor = "bottom left", size = { 350, 150 }, mirrored = true,
                t.text{ "label_txt", anchor = "top", at = { 0, -6 }, size = { 320, 36 }, type = 20, color = "muted", key = "SEASON_BOXES", overflow = "shrink" },
                each(4, function(i)
                    return node{ "awardItem_" .. i - 1, anchor = "bottom left", at = { 12 + (i - 1) * 82, 14 }, size = { 80, 86 }, image = { color = "#00000000" },
                        node{ "icon", size = { 66, 66 }, pivot = { 0.5, 0.5 }, image = { "ui_atlas/lobby/gift", touch = false } },
                        node{ "gainedSign", anchor = "bottom right", size = { 34, 34 }, hidden = true, image = { common .. "check_mark", touch = false } } } end) },
            t.text{ "label_txt", anchor = "top right", at = { -210, -2 }, size = { 200, 40 }, type = 22, bold = true, align = "left", key = "SEASON_BEST", overflow = "shrink" },
            t.text{ "myRank_txt", anchor = "top right", at = { -8, -2 }, size = { 200, 40 }, type = 20, color = "muted", align = "right", overflow = "shrink" },
            t.inner_panel{ "ground_img", anchor = "bottom right", size = { 416, 474 } },
            t.text{ "noRank_txt", anchor = "bottom right", at = { -30, 190 }, size = { 356, 90 }, color = "muted", key = "PLAY_NO_RANK" },
            node{ "rankListNode", anchor = "bottom right", at = { -6, 8 }, size = { 404, 458 }, scroll = { content = "Viewport/rankListContent_tr", viewport = "Viewport", bar = "bar_tr" }, recycle = 4,
                node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                      node{ "rankListContent_tr", anchor = "top", fill = "width", size = { 0, 100 } } },
                t.scroll_bar{ at = { 4, 0 } } },
            t.row{ "seasonRankItem_tr", size = { 396, 72 }, hidden = true, mirrored = true,
                t.text{ "rankIndexLabel", anchor = "left", at = { 4, 0 }, size = { 42, 40 }, type = 20, font = "digits", color = "muted", overflow = "shrink" },
                node{ "headImg", anchor = "left", at = { 48, 1 }, size = { 54, 54 }, circle = true, image = { touch = false } },
                t.text{ "nameLabel", anchor = "left", at = { 112, 14 }, size = { 196, 34 }, type = 21, bold = true, align = "left", overflow = "shorten" },
                node{ "coin_img", anchor = "left", at = { 112, -15 }, size = { 22, 22 }, image = { common .. "icon_coin", touch = false } },
                t.text{ "coins", anchor = "left", at = { 138, -15 }, size = { 80, 28 }, type = 18, align = "left", color = "muted", overflow = "shrink" },
                node{ "gem_img", anchor = "left", at = { 222, -15 }, size = { 22, 22 }, image = { common .. "icon_diamond", touch = false } },
                t.text{ "gems", anchor = "left", at = { 248, -15 }, size = { 50, 28 }, type = 18, align = "left", color = "muted", overflow = "shrink" },
                node{ "rankImg", anchor = "right", at = { -22, 13 }, size = { 42, 42 }, image = { touch = false } },
                t.text{ "stars", anchor = "right", at = { -6, -20 }, size = { 74, 26 }, type = 18, bold = true, overflow = "shrink" } } },

        page{ "giftNode_tr",
            t.text{ "words_txt", anchor = "top", at = { 0, -20 }, size = { 720, 70 }, key = "PROFILE_GIFT", color = "muted", overflow = "shrink" },
            each(4, function(i)
                return t.inner_panel{ "gift_" .. i - 1, anchor = "left", at = { 6 + (i - 1) * 194, -20 }, size = { 186, 290 },
                    node{ "gems_img", anchor = "top", at = { 0, -34 }, size = { 140, 128 }, image = { "ui_atlas/store/gems" .. ({ 1, 3, 4, 6 })[i], touch = false } },
                    t.gold_button{ "back", anchor = "bottom", at = { 0, 22 }, size = { 156, 76 }, label = "", label_name = "num", type = 26 } } end) },

        t.icon_button{ "btnClose_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" },
    },

    panel{ "levelTips_tr", mirrored = true, image = { color = "#00000000" },
        t.panel{ "panel_tr", at = { -396, -186 }, size = { 252, 220 },
            t.text{ "levelInfo_txt", anchor = "top", at = { 0, -18 }, size = { 208, 70 }, type = 22, bold = true },
            t.text{ "levelDes_txt", anchor = "bottom", at = { 0, 20 }, size = { 208, 104 }, type = 20, color = "muted", key = "PROFILE_LEVEL" } } },

    panel{ "chooseHeadIcon_tr",
        node{ "chooseHeadIconMask_tr", fill = true, image = { color = "#00000000" } },
        t.panel{ "panel_tr", size = { 900, 600 }, mirrored = true,
            t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "PROFILE_FACE" },
            node{ "list_tr", anchor = "top", at = { 0, -64 }, size = { 800, 400 }, scroll = { content = "Viewport/HeadIconContent_tr", viewport = "Viewport", bar = "bar_tr" },
                node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                      node{ "HeadIconContent_tr", anchor = "top", fill = "width", mirrored = true, grid = { cell = { 124, 124 }, spacing = { 10, 10 }, columns = 6 }, fit = "height" } },
                t.scroll_bar{ at = { 12, 0 } } },
            node{ "headIcon_tr", size = { 124, 124 }, hidden = true, image = { color = "#00000000" },
                node{ "chooseBg", fill = true, hidden = true, image = { common .. "row_mark", touch = false } },
                node{ "areaImg", size = { 104, 104 }, circle = true, image = { touch = false } } },
            gender("btnGenderBoy_tr", "PROFILE_MAN", -300), gender("btnGenderGirl_tr", "PROFILE_WOMAN", -106),
            t.green_button{ "btnChooseGender_tr", anchor = "bottom", at = { 250, 30 }, size = { 250, 78 }, key = "SHARED_1" },
            t.icon_button{ "btnCloseHeadIcon_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" } } },

    panel{ "rewardRulesNode_tr",
        node{ "rewardRulesMask_tr", fill = true, image = { color = "#00000000" } },
        t.panel{ "panel_tr", size = { 1080, 624 },
            t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "SEASON_LADDER" },
            node{ "ruleContent_tr", anchor = "top", at = { 0, -74 }, size = { 1008, 468 }, mirrored = true, row = { spacing = 12 }, each(4, function(tier)
                return t.inner_panel{ "tier_" .. tier - 1, size = { 243, 468 },
                    node{ "rankImg", anchor = "top", at = { 0, -10 }, size = { 84, 84 }, image = { common .. "icon_level" .. tier, touch = false } },
                    t.text{ "label", anchor = "top", at = { 0, -98 }, size = { 220, 36 }, type = 24, bold = true, overflow = "shrink" },
                    each(5, function(i) return node{ "singleRulesItem_" .. i - 1, anchor = "top", at = { 0, -142 - (i - 1) * 64 }, size = { 220, 56 },
                        node{ "stars", anchor = "top", size = { 130, 26 }, row = { align = "center" }, each(i, function() return node{ size = { 25, 25 }, image = { common .. "star", touch = false } } end) },
                        t.text{ "label", anchor = "bottom", size = { 220, 28 }, type = 22, color = "muted" } } end) } end) },
            t.text{ "rulesTipsLabel_txt", anchor = "bottom", at = { 0, 26 }, size = { 980, 40 }, type = 21, color = "muted", key = "SEASON_WORDS", overflow = "shrink" },
            t.icon_button{ "btnCloseRules_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" } } },
}
