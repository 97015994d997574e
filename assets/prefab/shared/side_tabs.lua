-- The tall tabs at the side of a card: side_tabs{ { "name_tr", "KEY" }, … }. Code shows "choose" on the open one.
local t = require "theme"
local common = "ui_atlas/common/"

local function label(key, color)
    return t.text{ "label_txt", fill = true, margin = { 16, 6, 16, 14 }, key = key, color = color, type = 24, bold = true, overflow = "shrink" }
end

return function(tabs)
    return each(#tabs, function(i)
        local name, key = table.unpack(tabs[i])
        return node{ name, anchor = "top", at = { 0, -(i - 1) * 108 }, size = { 220, 92 }, pivot = { 0.5, 0.5 }, image = common .. "button_wood",
            label(key, "cream"),
            node{ "choose", fill = true, hidden = true, image = { common .. "button_gold", touch = false }, label(key) } }
    end)
end
