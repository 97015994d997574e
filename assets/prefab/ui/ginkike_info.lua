-- The rule of a 10-card table. The one that holds slides up into sight.
local t = require "theme"

local function rule(name, key)
    return t.text{ name, at = { 0, -72 }, size = { 280, 56 }, scale = { 0.8, 1.5, 1 }, type = 28, bold = true, color = "cream", key = key, overflow = "shrink" }
end
return node{ "ginkike_info", size = { 300, 56 },
    node{ "shadow", fill = true, image = { "ui_atlas/common/row_dark", touch = false } },
    node{ "mask", fill = true, mask = true, image = { color = "#00000000", touch = false },
        rule("ginAndKike", "GV_GIN_KNOCK"), rule("gin", "GV_GIN_ONLY") },
}
