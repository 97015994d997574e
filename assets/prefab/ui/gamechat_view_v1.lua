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
    t.panel{ "ChatRoot_tr", anchor = "right", size = { 480, 640 },
        tab("Phrases_img", "Phrases_txt", "CHAT_PHRASES", -138, "copy00_chat_left_n"),
        tab("Emoji_img", "Emoji_txt", "CHAT_EMOJI", 0, "chat_c_n"),
        tab("Animoji_img", "Animoji_txt", "CHAT_ANIMOJI", 138, "copy00_chat_right_n"),

        list("phrasesScroll_tr", "phrasesScrollcontent_tr", false, { column = { spacing = 4, expand = "width" } }),
        list("emojiScroll_tr", "emojiScrollContent_tr", true, { grid = { cell = { 98, 98 }, spacing = { 6, 6 }, columns = 4, align = "top" } }),
        list("animojiScroll_tr", "animojiScrollContent_tr", true, { grid = { cell = { 98, 132 }, spacing = { 6, 8 }, columns = 4, align = "top" } }),

        node{ "PhraseItem_tr", size = { 416, 60 }, hidden = true, image = { color = "#ffffff00" },
            node{ "line_img", anchor = "bottom", fill = "width", size = { 0, 2 }, image = { color = "#cdb68a80", touch = false } },
            t.text{ "item_txt", fill = true, margin = { 16, 2, 16, 4 }, type = 25, align = "left", overflow = "shrink" } },
        node{ "emojiItem_tr", size = { 98, 98 }, hidden = true, image = { color = "#00000000" },
            node{ "icon", size = { 84, 84 }, image = { touch = false } } },
        t.inner_panel{ "animojiItem_tr", size = { 98, 132 }, hidden = true,
            node{ "icon", anchor = "top", at = { 0, -8 }, size = { 82, 82 }, image = { touch = false }, frames = { "yel_face{0}", play = false } },
            t.text{ "number", anchor = "bottom", at = { 20, 8 }, size = { 54, 28 }, type = 20, bold = true, font = "digits", align = "left", overflow = "shrink",
                node{ "coin", anchor = "left", at = { -28, 0 }, size = { 24, 24 }, image = { "ui_atlas/common/icon_coin", touch = false } } } },
    },
}
