-- Every look of the theme on one sheet: what there is, and how it is asked for.
local t = require "theme"

local function place(column, row) return { 40 + column * 300, -30 - row * 82 } end

local buttons = { "gold", "green", "wood", "red", "blue", "grey" }

return node{ "looks_view", fill = true, image = { color = "#14563f" },
    t.panel{ "panel", anchor = "left", at = { 10, 0 }, size = { 940, 700 } },

    each(buttons, function(color, i)
        return t[color .. "_button"]{ color .. "_btn", anchor = "top left", at = place(0, i - 1), label = color }
    end),
    each(buttons, function(color, i)
        return t.icon_button{ color .. "_icon", anchor = "top left", at = { 40 + (i - 1) * 70, -536 }, color = color,
                              icon = "icon_settings" }
    end),

    t.title_bar{ "title", anchor = "top left", at = { 340, -30 }, size = { 280, 72 }, title = "Title bar" },
    t.switch{ "switch_on", anchor = "top left", at = { 340, -130 }, on = true },
    t.switch{ "switch_off", anchor = "top left", at = { 440, -130 } },
    t.check_box{ "check", anchor = "top left", at = { 340, -190 }, on = true, label = "Check box" },
    node{ "choice", toggle_group = true, anchor = "top left", at = { 340, -250 }, size = { 240, 100 },
        t.radio{ "one", anchor = "top", on = true, group = "..", label = "One" },
        t.radio{ "two", anchor = "bottom", group = "..", label = "Or the other" },
    },
    t.slider{ "slider", anchor = "top left", at = { 340, -370 }, size = { 260, 46 }, value = 0.4 },
    t.progress{ "progress", anchor = "top left", at = { 340, -440 }, size = { 200, 20 }, value = 0.7 },
    t.field{ "field", anchor = "top left", at = { 340, -480 }, size = { 260, 56 }, hint = "Your name" },

    t.scroll_list{ "list", anchor = "top left", at = { 640, -30 }, size = { 270, 300 },
        each(6, function(i)
            return t.row{ "row" .. i, size = { 270, 60 },
                t.text{ "name_txt", fill = true, text = "Row " .. i } }
        end),
    },
    t.inner_panel{ "inner", anchor = "top left", at = { 640, -350 }, size = { 270, 90 },
        t.text{ "words", fill = true, text = "Inner panel", color = "muted" },
        t.house_share{ "house_txt", anchor = "bottom", at = { 0, 6 } } },
    t.level{ "level", anchor = "top left", at = { 556, -418 }, size = { 54, 54 }, level = "21" },
    t.tab_line{ anchor = "top left", at = { 460, -660 }, size = { 450, 2 } },
    node{ "tabs", toggle_group = true, anchor = "top left", at = { 460, -610 }, size = { 450, 52 },
        t.tab{ "first", anchor = "left", on = true, group = "..", label = "First" },
        t.tab{ "second", anchor = "left", at = { 180, 0 }, group = "..", label = "Second" },
    },

    t.player_head{ "head", anchor = "right", at = { -100, 180 }, name = "Priya", head = "ui_atlas/headImage/photoimg_3" },
    t.dark_panel{ "dark", anchor = "right", at = { -40, -30 }, size = { 240, 120 },
        t.text{ "words", fill = true, text = "Dark panel", color = "money" } },
    t.dialog{ "dialog", anchor = "right", at = { -20, -230 }, size = { 290, 200 }, close = false, title = "Dialog" },
}
