-- The help centre: the rules of the games, videos, a letter to us, and the lessons.
local t = require "theme"
local rules = require "shared/rules_pages"
local common = "ui_atlas/common/"

local function label(key, color, type)
    return t.text{ "label_txt", fill = true, margin = { 14, 4, 14, 10 }, key = key, color = color, type = type or 23, bold = true, overflow = "shrink" }
end

-- "choose" lies over the open one.
local function tab(o)
    return node{ o[1], anchor = o.anchor, at = o.at, size = o.size, pivot = { 0.5, 0.5 }, hidden = o.hidden, image = common .. "button_wood", label(o.key, "cream"),
        node{ "choose", fill = true, hidden = true, image = { common .. "button_gold", touch = false }, label(o.key, "ink") } }
end

-- The pages' own tabs hang together, as on all pages.
local function page_tab(name, key)
    return node{ name, size = { 270, 56 }, image = common .. "tab", label(key, "cream"),
        node{ "choose", fill = true, hidden = true, image = { common .. "tab_on", touch = false }, label(key, "ink") } }
end

local function page(o)
    o.anchor, o.at, o.size, o.hidden, o.mirrored = "bottom", { 0, 34 }, { 1180, 502 }, true, true
    return node(o)
end

-- of: how many there are; they stand closer where they would not fit.
local function side_tab(name, key, i, of)
    local step = math.min(72, 504 // (of or 1))
    return tab{ name, key = key, anchor = "top", at = { 0, -(i - 1) * step }, size = { 224, step - 6 } }
end

local function video(i, key, art)
    return node{ "vedio" .. i .. "_tr", anchor = "top", at = { (i - 1) * 390, -24 }, size = { 366, 430 }, pivot = { 0.5, 0.5 }, image = common .. "row",
        node{ "game_img", anchor = "top", at = { 0, -26 }, size = { 232, 294 }, image = { "ui_atlas/games/" .. art, touch = false } },
        node{ "play_img", anchor = "top", at = { 0, -128 }, size = { 90, 92 }, image = { common .. "round_gold", touch = false },
              node{ "icon_img", at = { 3, 3 }, size = { 48, 48 }, image = { common .. "icon_arrow", color = "ink", touch = false } } },
        t.text{ "name_txt", anchor = "bottom", at = { 0, 26 }, size = { 330, 60 }, type = 27, bold = true, key = key, overflow = "shrink" } }
end

local function lesson(name, key, art)
    return node{ "_" .. name .. "Card_tr", fill = true, hidden = true, mirrored = true,
        node{ "game_img", at = { -250, 0 }, size = { 316, 400 }, image = { "ui_atlas/games/" .. art, touch = false } },
        t.text{ "name_txt", at = { 170, 130 }, size = { 470, 60 }, type = 36, bold = true, key = key, overflow = "shrink" },
        t.text{ "words_txt", at = { 170, 30 }, size = { 470, 110 }, type = 26, key = "ACTIVE_CONTENT_4" },
        t.gold_button{ "btnGuide_" .. name .. "_tr", at = { 170, -110 }, size = { 320, 90 }, type = 30, key = "SHARED_26" } }
end

return node{ "help_view", fill = true, mirrored = true,
    node{ "room_img", fill = true, image = "ui_atlas/table/lobby" },
    t.shade{ "mask_tr" },
    t.panel{ "help_bg", size = { 1250, 664 }, t.title_bar{ "title_tr", anchor = "top", at = { 0, 24 }, size = { 360, 66 }, title_key = "HELP_TITLE" } },
    node{ "help0", size = { 1250, 664 },
        t.tab_line{ anchor = "top", at = { 0, -112 }, size = { 1180, 2 } },
        node{ "normalNode_tr", anchor = "top", at = { 0, -58 }, size = { 1160, 56 }, mirrored = true, row = { spacing = 14, align = "center" },
            page_tab("rules_tr", "PRIX_TAB_2"), page_tab("video_tr", "HELP_VIDEOS"), page_tab("report_tr", "HELP_REPORT"),
            page_tab("lessons_tr", "ACTIVE_TITLE_4") } },
    node{ "help1", size = { 1250, 664 },
        node{ "contentNode_tr", fill = true,
            page{ "rules_tr",
                node{ "rulesTabContent_tr", alike = true, anchor = "top left", size = { 224, 500 }, rules.tabs(side_tab) },
                node{ "rulesContent_tr", anchor = "right", fill = "height", at = { -16, 0 }, size = { 912, 0 }, scroll = { content = "view/content", viewport = "view", bar = "bar_tr" },
                    node{ "view", fill = true, mask = true, image = { color = "#00000000" },
                          node{ "content", anchor = "top", fill = "width", size = { 0, 100 }, column = { control = "both", expand = "width" }, fit = "height", rules.contents() } },
                    t.scroll_bar{ at = { 14, 0 } } } },
            page{ "video_tr", video(0, "MES_GAME_06", "rummy13"), video(1, "MES_GAME_09", "gin"), video(2, "MES_GAME_19", "teenpatti") },
            page{ "report_tr",
                t.text{ "words_txt", anchor = "top", at = { 0, -6 }, size = { 1060, 70 }, type = 26, key = "HELP_REPORT_WORDS" },
                node{ "feedBackInputField_tr", anchor = "top", at = { 0, -86 }, size = { 1060, 290 }, image = common .. "input",
                      field = { text = "value_txt", hint = "hint_txt", most = 512, multiline = true },
                      t.text{ "hint_txt", fill = true, margin = { 22, 16, 22, 16 }, type = 25, color = "muted", align = "left top", key = "HELP_REPORT_HINT" },
                      t.text{ "value_txt", fill = true, margin = { 22, 16, 22, 16 }, type = 25, align = "left top" } },
                t.blue_button{ "facebookBtn_tr", anchor = "bottom left", at = { 60, 18 }, size = { 330, 84 }, key = "HELP_FACEBOOK" },
                t.gold_button{ "sendFeedbackBtn_tr", anchor = "bottom right", at = { -60, 18 }, size = { 330, 84 }, type = 30, key = "HELP_SEND" } },
            page{ "lessons_tr",
                node{ "tabs_tr", anchor = "top left", size = { 224, 500 },
                    side_tab("_MalayRyCardTab_tr", "MES_GAME_27", 1), side_tab("_13CardTab_tr", "MES_GAME_06", 2), side_tab("_10CardTab_tr", "MES_GAME_09", 3),
                    side_tab("_Ry500CardTab_tr", "MES_GAME_07", 4) },
                node{ "pages_tr", anchor = "right", size = { 930, 502 }, pivot = { 0.5, 0.5 },
                    lesson("13", "MES_GAME_06", "rummy13"), lesson("10", "MES_GAME_09", "gin"), lesson("Ry500", "MES_GAME_07", "rummy500"), lesson("MalayRy", "MES_GAME_27", "malay") } } } },
    node{ "constNode", size = { 1250, 664 },
        t.icon_button{ "btnClose_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" } },
}
