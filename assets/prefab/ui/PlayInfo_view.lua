-- The choice of a stake: games on the left, beside them who wins most, and the stakes below. No stake lies where the
-- lobby's tiles open this page, however far they are scrolled: whoever taps on there would play for it.
local t = require "theme"

local games = {
    { "MES_GAME_06", "rummy13" }, { "MES_GAME_27", "malay" }, { "GAME_DET_TYPE_04", "gin" },
    { "TUT_RUL_UI_08", "texas" }, { "MES_GAME_19", "teenpatti" },
}

local function label(o)
    return t.text{ "label_txt", fill = true, margin = o.margin or { 16, 4, 16, 6 }, key = o.key, type = o.type or 25, bold = true,
                   color = o.color, overflow = "shrink", align = o.align }
end

local function tab(name, key)
    return node{ name, size = { 216, 107 }, pivot = { 0.5, 0.5 }, image = "ui_atlas/common/button_wood", button = true,
        node{ "normal", fill = true, label{ key = key, color = "cream", margin = { 16, 6, 16, 14 } } },
        node{ "choose", fill = true, hidden = true, image = { "ui_atlas/common/button_gold", touch = false },
              label{ key = key, color = "ink", margin = { 16, 6, 16, 14 } } } }
end

local gold = { "chip_flat_green", "chip_flat_blue", "chip_flat_red", "chip_flat_purple", "chip_flat_black", "coins_3" }

-- A button: what one plays for, whose purse is right for it, and the way in. The chosen one is gold.
local function stake(i)
    local place = i < 6 and i or i - 6
    local money = i < 6 and "icon_coin" or "icon_diamond"
    local function picture(name, x, size, color)
        return node{ name .. "_img", anchor = "left", at = { x, 0 }, size = { size, size }, image = { "ui_atlas/common/" .. name, color = color, touch = false } }
    end
    return node{ "stake_" .. i, anchor = "top left", at = { place % 3 * 314 - 1, -(place // 3) * 74 }, size = { 316, 75 },
        pivot = { 0.5, 0.5 }, image = { "ui_atlas/lobby/stake", touch = false }, button = true, hidden = true, mirrored = true,
        node{ "face", fill = true, margin = { 5, 4, 5, 5 }, image = { color = "#00000000" } }, -- a press on the shadow takes no stake
        node{ "choose", fill = true, hidden = true, image = { "ui_atlas/common/button_gold", touch = false } },
        node{ "chip_img", anchor = "left", at = { 13, 2 }, size = { 46, 46 }, image = { "ui_atlas/common/" .. gold[place + 1], touch = false } },
        node{ "typeNode", anchor = "top left", at = { 67, -7 }, size = { 186, 32 }, mirrored = true,
              t.text{ "value", fill = true, type = 25, bold = true, align = "left", overflow = "shrink" } },
        node{ "moneyNode", anchor = "bottom left", at = { 64, 10 }, size = { 186, 28 }, mirrored = true,
              picture("icon_user", 0, 21, "muted"), picture(money, 23, 22),
              t.text{ "range", fill = true, margin = { 50, 0, 0, 0 }, type = 19, align = "left", overflow = "shrink" } },
        node{ "go_img", anchor = "right", at = { -12, 1 }, size = { 44, 46 }, image = { "ui_atlas/common/round_green", touch = false },
              node{ "play_img", at = { 2, 3 }, size = { 23, 23 }, mirrored = true, image = { "ui_atlas/common/icon_arrow", touch = false } } },
        node{ "lock_img", anchor = "right", at = { -17, 2 }, size = { 34, 38 }, hidden = true, image = { "ui_atlas/common/lock", touch = false } },
    }
end

-- A thumb's press beside a small button means that button; one between two prices, or above them, means none.
local function gaps()
    local places = { { 0, 8, 942, 12 }, { 0, -70, 942, 8 }, { 310, 0, 8, 149 }, { 624, 0, 8, 149 } }
    return each(#places, function(i)
        local x, y, width, height = table.unpack(places[i])
        return node{ "gap", anchor = "top left", at = { x, y }, size = { width, height }, image = { color = "#00000000" } }
    end)
end

-- Kinds of one game: each a name and a text.
local function sub_tabs(name, ...)
    local kinds = { ... }
    local width = 314
    return node{ name, fill = true, hidden = true, mirrored = true, alike = true, t.tab_line{ anchor = "bottom", at = { 0, 2 }, fill = "width", size = { 0, 2 } }, each(#kinds, function(i)
        local kind, at, size = kinds[i], { (i - 1) * width + 2, 0 }, { width - 4, 52 }
        return { node{ kind[1] .. "_tr", anchor = "left", at = at, size = size, image = "ui_atlas/common/tab", button = true,
                       label{ key = kind[2], color = "cream" } },
                 node{ kind[1] .. "Image_tr", anchor = "left", at = at, size = size, hidden = true, image = { "ui_atlas/common/tab_on", touch = false },
                       label{ key = kind[2], color = "ink" } } }
    end) }
end

return node{ "PlayInfo_view", fill = true,
    t.shade{ "maskBg_tr" },
    node{ "ViewNode_tr", fill = "height", size = { 1240, 0 }, margin = { 0, 20, 0, 20 }, mirrored = true,
        t.panel{ "panel_img", fill = true, margin = { 0, 0, 0, -14 } },
        node{ "titleNode", anchor = "top", at = { 0, 16 }, size = { 460, 72 }, image = "ui_atlas/common/title_bar",
              t.text{ "title_txt", fill = true, margin = { 40, 6, 40, 14 }, type = 30, color = "cream", bold = true, overflow = "shrink" } },

        node{ "own", anchor = "top left", at = { 36, -27 }, size = { 208, 46 }, mirrored = true, image = { "ui_atlas/common/row_dark", touch = false },
              node{ "coin_img", anchor = "left", at = { 8, 0 }, size = { 32, 32 }, image = { "ui_atlas/common/icon_coin", touch = false } },
              node{ "gem_img", anchor = "left", at = { 8, 0 }, size = { 32, 32 }, hidden = true, image = { "ui_atlas/common/icon_diamond", touch = false } },
              t.text{ "own_txt", fill = true, margin = { 46, 2, 14, 4 }, type = 25, bold = true, color = "cream", font = "digits", overflow = "shrink" } },

        node{ "tabsNode_tr", alike = true, anchor = "left", at = { 32, 0 }, fill = "height", size = { 216, 0 }, margin = { 0, 80, 0, 24 },
              column = { spacing = 10, align = "center", expand = "height" }, each(5, function(i) return tab("game_" .. i, games[i][1]) end) },

        node{ "detailInfoNode", anchor = "bottom right", at = { -32, 23 }, size = { 942, 212 }, mirrored = true,
            node{ "bg1", anchor = "top", fill = "width", size = { 0, 56 },
                node{ "titleBg", fill = true,
                      node{ "OneTabNode_tr", fill = true, mirrored = true, t.tab_line{ anchor = "bottom", at = { 0, 2 }, fill = "width", size = { 0, 2 } },
                            node{ "tab_img", anchor = "left", at = { 2, 0 }, size = { 310, 52 }, image = { "ui_atlas/common/tab_on", touch = false },
                                  label{ key = "PLAY_CHOOSE" } },
                            t.text{ "more", fill = true, margin = { 334, 4, 20, 6 }, color = "muted", align = "left", overflow = "shrink" } } },
                sub_tabs("twoTabNode_tr", { "TabGold", "PLAY_GOLD" }, { "TabGem", "PLAY_GEMS" }),
                sub_tabs("MalayTabNode_tr", { "Tab4", "MES_GAME_27" }, { "Tab3", "MES_GAME_26" }),
                sub_tabs("RummyTabNode_tr", { "TabPoints", "PLAY_POINTS" }, { "TabPool", "MES_GAME_10" }, { "TabPrivate", "ROLE_5" }) },
            t.text{ "wait_txt", fill = true, margin = { 0, 62, 0, 0 }, type = 28, color = "muted" },
            node{ "GoldNode_tr", alike = true, fill = true, mirrored = true, margin = { 0, 62, 0, 0 }, each(6, function(i) return stake(i - 1) end), gaps() },
            node{ "GemNode_tr", alike = true, fill = true, mirrored = true, margin = { 0, 62, 0, 0 }, hidden = true, each(4, function(i) return stake(i + 5) end), gaps() },
        },

        node{ "rankListNode_tr", anchor = "right", at = { -32, 0 }, fill = "height", size = { 942, 0 }, margin = { 0, 84, 0, 242 },
            t.inner_panel{ "bg", fill = true,
                t.text{ "rankTitle_txt", anchor = "top", at = { 0, -8 }, size = { 290, 44 }, key = "PLAY_RANK", bold = true, overflow = "shrink" },
                t.text{ "rankNoData_tr", size = { 260, 160 }, key = "PLAY_NO_RANK", color = "muted" },
                node{ "rankScroll_tr", fill = true, margin = { 10, 50, 10, 12 }, hidden = true,
                      scroll = { content = "Viewport/rankList_tr", viewport = "Viewport" },
                      node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                            node{ "rankList_tr", anchor = "top", fill = "width", column = { spacing = 4, expand = "width" }, fit = "height" } } },
                node{ "winnerRankItem_tr", size = { 922, 64 }, hidden = true, mirrored = true,
                    node{ "topRankBg", fill = true, image = { "ui_atlas/lobby/ph_bg1", touch = false } },
                    node{ "rankImg", anchor = "left", at = { 12, 0 }, size = { 40, 40 }, image = { "ui_atlas/common/crown", touch = false } },
                    node{ "rank", anchor = "left", at = { 12, 0 }, size = { 40, 40 }, image = { "ui_atlas/common/medal", touch = false },
                          t.text{ "rank_txt", fill = true, type = 21, font = "digits", overflow = "shrink" } },
                    node{ "headMask", anchor = "left", at = { 66, 0 }, size = { 54, 54 }, mask = "circle",
                          node{ "headImage", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
                    t.text{ "username", fill = true, margin = { 138, 8, 224, 8 }, type = 24, bold = true, align = "left", overflow = "shorten" },
                    t.text{ "winRate", fill = true, margin = { 382, 8, 72, 8 }, type = 22, color = "muted", align = "right", overflow = "shrink" },
                    node{ "areaImg", anchor = "right", at = { -18, 0 }, size = { 36, 27 }, image = { "ui_atlas/roleinfo/area_0", touch = false } } },
            },
        },

        -- Private tables: in place of the games, and over the ranking.
        node{ "privateTabs_tr", fill = true, hidden = true, mirrored = true,
            node{ "privateTabs", anchor = "left", at = { 32, 0 }, fill = "height", size = { 216, 0 }, margin = { 0, 80, 0, 24 }, alike = true,
                each(3, function(i)
                    local key = ({ "MES_GAME_06", "MES_GAME_09", "MES_GAME_07" })[i]
                    return node{ "privateTabItem" .. i - 1 .. "_tr", anchor = "top", at = { 0, -(i - 1) * 117 }, size = { 216, 107 },
                        pivot = { 0.5, 0.5 }, image = "ui_atlas/common/button_wood", button = true,
                        label{ key = key, color = "cream", margin = { 16, 6, 16, 14 } },
                        node{ "choose", fill = true, hidden = true, image = { "ui_atlas/common/button_gold", touch = false },
                              label{ key = key, color = "ink", margin = { 16, 6, 16, 14 } } } }
                end),
                t.inner_panel{ "surTimeNode_tr", anchor = "bottom", size = { 208, 92 }, hidden = true,
                    t.text{ "surTime_txt", fill = true, margin = { 10, 6, 10, 6 }, type = 24, bold = true, overflow = "shrink" } } },
            t.inner_panel{ "privateWords", anchor = "right", at = { -32, 0 }, fill = "height", size = { 942, 0 }, margin = { 0, 84, 0, 242 },
                node{ "friends_img", at = { 0, 59 }, size = { 120, 120 }, image = { "ui_atlas/common/icon_friends", color = "muted", touch = false } },
                t.text{ "words_txt", at = { 0, -66 }, size = { 440, 160 }, key = "PLAY_PRIVATE", color = "muted" } },
        },

        t.icon_button{ "btnClose_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" },
    },
}
