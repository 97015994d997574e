-- What can be said at a table with one tap. It slides in from the right.
local t = require "theme"

local function tab(name, text, key, x, picture)
    return node{ name, anchor = "top", at = { x, -30 }, size = { 138, 54 }, image = "ui_atlas/cards/" .. picture,
        t.text{ text, fill = true, margin = { 8, 4, 8, 6 }, type = 22, bold = true, color = "cream", overflow = "shrink", key = key } }
end

local function list(name, content, hidden, grid)
    grid[1], grid.anchor, grid.fill, grid.fit = content, "top", "width", "height"
    return node{ name, fill = true, margin = { 30, 96, 30, 32 }, hidden = hidden,
        scroll = { content = "view/" .. content, viewport = "view", bar = "bar_tr" },
        node{ "view", fill = true, mask = true, image = { color = "#00000000" }, node(grid) },
        t.scroll_bar{ at = { 12, 0 } } }
end

return node{ "gamechat_view_v1", fill = true,
    node{ "backTouch_tr", fill = true, image = { color = "#00000000" } },
    t.panel{ "ChatRoot_tr", anchor = "right", size = { 480, 640 }, mirrored = true,
        tab("Phrases_img", "Phrases_txt", "CHAT_PHRASES", -138, "copy00_chat_left_n"),
        tab("Emoji_img", "Emoji_txt", "CHAT_EMOJI", 0, "chat_c_n"),
        tab("Animoji_img", "Animoji_txt", "CHAT_ANIMOJI", 138, "copy00_chat_right_n"),

        list("phrasesScroll_tr", "phrasesScrollcontent_tr", false, { column = { spacing = 4, expand = "width" } }),
        list("emojiScroll_tr", "emojiScrollContent_tr", true, { grid = { cell = { 134, 122 }, spacing = { 6, 6 }, columns = 3, align = "top" } }),
        list("animojiScroll_tr", "animojiScrollContent_tr", true, { grid = { cell = { 204, 216 }, spacing = { 12, 12 }, columns = 2, align = "top" } }),

        node{ "PhraseItem_tr", size = { 416, 60 }, hidden = true, image = { color = "#ffffff00" },
            node{ "line_img", anchor = "bottom", fill = "width", size = { 0, 2 }, image = { color = "#cdb68a80", touch = false } },
            t.text{ "item_txt", fill = true, margin = { 16, 2, 16, 4 }, type = 25, align = "left", overflow = "shrink" } },
        node{ "emojiItem_tr", size = { 134, 122 }, hidden = true, image = { color = "#00000000" },
            node{ "icon", size = { 106, 106 }, image = { touch = false } } },
        t.inner_panel{ "animojiItem_tr", size = { 204, 216 }, hidden = true,
            node{ "icon", anchor = "top", at = { 0, -40 }, size = { 96, 96 }, pivot = { 0.5, 0.5 }, scale = 1.5, image = { touch = false }, frames = { "yel_face{0}", play = false } },
            t.text{ "number", anchor = "bottom", at = { 20, 14 }, size = { 72, 36 }, type = 26, bold = true, font = "digits", align = "left", overflow = "shrink",
                node{ "coin", anchor = "left", at = { -36, 0 }, size = { 30, 30 }, image = { "ui_atlas/common/icon_coin", touch = false } } } },
    },
}
