-- Faces for a table, from the top edge.
local t = require "theme"
local people = require "shared/people_parts"

local function list(name, content, hidden, cell)
    return node{ name, fill = true, margin = { 34, 92, 34, 30 }, hidden = hidden,
        scroll = { content = "Viewport/" .. content, viewport = "Viewport", bar = "bar_tr" },
        node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
            node{ content, anchor = "top", fill = "width", fit = "height", grid = { cell = cell, spacing = { 8, 8 }, columns = 7, align = "top" } } },
        t.scroll_bar{ at = { 14, 0 } } }
end

return node{ "game_emoji", fill = true,
    t.panel{ "root_tr", anchor = "top", at = { 0, 340 }, size = { 860, 330 }, hidden = true,
        people.tabs{ "tabs_tr", at = { 0, -26 }, size = { 440, 54 },
            people.tab("DynBtn_tr", "CHAT_ANIMOJI"), people.tab("StaticBtn_tr", "CHAT_EMOJI") },
        list("staticScroll_tr", "staticContent_tr", true, { 98, 98 }),
        list("dynamicScroll_tr", "dynamicContent_tr", false, { 98, 132 }),
        t.icon_button{ "BtnUp_tr", icon = "icon_close", color = "red", anchor = "bottom right", changes_side = true, at = { 20, -20 }, button = false } },
    node{ "staticItem_tr", size = { 98, 98 }, hidden = true, image = { color = "#00000000" },
        node{ "icon", size = { 84, 84 }, image = { touch = false } } },
    t.inner_panel{ "dynamicItem_tr", size = { 98, 132 }, hidden = true,
        node{ "icon", anchor = "top", at = { 0, -8 }, size = { 82, 82 }, image = { touch = false }, frames = { "yel_face{0}", play = false } },
        node{ "price_tr", anchor = "bottom", at = { 0, 6 }, size = { 90, 30 },
            node{ "coin", anchor = "left", at = { 11, 0 }, size = { 26, 26 }, image = { "ui_atlas/common/icon_diamond", touch = false } },
            t.text{ "number", anchor = "right", at = { 0, 0 }, size = { 49, 28 }, type = 20, bold = true, font = "digits", align = "left", overflow = "shrink" } } },
}
