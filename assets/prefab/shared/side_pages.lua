-- A card with tall tabs at its side and a page for each; code shows "choose" on the open one:
--   pages.panel{ "TITLE", tabs = { { "name_tr", "KEY" }, … }, pages.page{ "first_page_tr", … }, … }
local t = require "theme"
local common = "ui_atlas/common/"
local pages = {}

local function label(key, color)
    return t.text{ "label_txt", fill = true, margin = { 16, 6, 16, 14 }, key = key, color = color, type = 24, bold = true, overflow = "shrink" }
end

-- place: 1 is the topmost. more: lies on it, such as a red point.
function pages.tab(place, name, key, more)
    return node{ name, anchor = "top", at = { 0, -(place - 1) * 108 }, size = { 220, 92 }, pivot = { 0.5, 0.5 }, image = common .. "button_wood",
        label(key, "cream"),
        node{ "choose", fill = true, hidden = true, image = { common .. "button_gold", touch = false }, label(key) },
        more or false }
end

function pages.panel(o)
    local title, tabs = o[1], o.tabs
    o[1], o.tabs, o.size, o.mirrored, o.image = "ViewNode_tr", nil, { 1080, 640 }, true, common .. "panel"
    table.insert(o, 2, node{ "titleNode", fill = true, mirrored = true,
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 420, 72 }, title_key = title },
        t.icon_button{ "btnClose_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" } })
    table.insert(o, 3, node{ "tabsNode", anchor = "top left", at = { 30, -74 }, size = { 220, 310 }, alike = true,
        each(#tabs, function(i) return pages.tab(i, table.unpack(tabs[i])) end) })
    return node(o)
end

function pages.page(o)
    o.anchor, o.at, o.size, o.hidden, o.mirrored = "top", { 122, -74 }, { 780, 428 }, true, true
    return node(o)
end

return pages
