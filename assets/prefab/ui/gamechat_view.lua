-- What was said at the table, with phrases beside it. It slides up from the lower edge.
local t = require "theme"

local function list(name, content, margin, spacing)
    return node{ name, fill = true, margin = margin, scroll = { content = "Viewport/" .. content, viewport = "Viewport", bar = "bar_tr" },
        node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
            node{ content, anchor = "top", fill = "width", fit = "height", column = { spacing = spacing, control = "both", expand = "width" } } },
        t.scroll_bar{ at = { 14, 0 } } }
end

return node{ "gamechat_view", fill = true,
    t.panel{ "root_tr", anchor = "bottom", size = { 1000, 470 }, mirrored = true,
        list("Chat_Scroll_View", "ChatContent_tr", { 36, 36, 410, 112 }, 6),
        list("PreItem_Scroll_View", "PreContent_tr", { 626, 36, 40, 36 }, 4),
        node{ "ContentItem_tr", size = { 540, 56 }, hidden = true, mirrored = true, column = { spacing = 0, control = "both", expand = "width" },
            t.text{ "name_txt", size = { 540, 26 }, type = 20, bold = true, color = "muted", align = "left", overflow = "shorten" },
            t.text{ "content_txt", size = { 540, 30 }, type = 24, align = "left" } },
        node{ "PreContentItem_tr", size = { 330, 54 }, hidden = true, image = { color = "#00000000" },
            node{ "line_img", anchor = "bottom", fill = "width", size = { 0, 2 }, image = { color = "#cdb68a80", touch = false } },
            t.text{ "item_txt", fill = true, margin = { 10, 2, 10, 4 }, type = 23, align = "left", overflow = "shrink" } },
        t.field{ "input_tr", anchor = "bottom left", at = { 36, 34 }, size = { 466, 60 }, most = 80, hint_key = "CHAT_HINT" },
        t.icon_button{ "btnSend_tr", icon = "icon_arrow", mirrored = true, color = "green", anchor = "bottom left", at = { 514, 31 }, size = { 64, 66 }, button = false },
        node{ "back", changes_side = true, anchor = "top right", at = { 8, 8 }, size = { 64, 66 },
            t.icon_button{ "down_tr", icon = "icon_close", color = "red", button = false } } },
}
