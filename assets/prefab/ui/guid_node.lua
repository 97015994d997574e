-- A new player's hints: arrows over the piles, a hand that shows a movement, and a few words.
local parts = require "shared/table_parts"

-- The name plate of the player opposite stands between them.
local function arrow(name, x)
    return node{ name, size = { 56, 70 }, pivot = { x, 0 }, image = { "ui_atlas/tutorial/arrow", touch = false } }
end

return node{ "guid_node", fill = true,
    arrow("leftArrow", 0.82), arrow("rightArrow", 0.2),
    -- Where the table's own words stand.
    parts.turn("describe_root", { anchor = "bottom", at = { -56, 213 }, pivot = { 0.5, 0.5 }, words = "describe" }),
    node{ "hand", size = { 100, 104 }, pivot = { 0.4, 0.9 }, image = { "ui_atlas/tutorial/hand1", touch = false } },
}
