-- A new player's hints: arrows over the piles, a hand that shows a movement, and a few words.
local t = require "theme"

-- The name plate of the player opposite stands between them.
local function arrow(name, x)
    return node{ name, size = { 56, 70 }, pivot = { x, 0 }, image = { "ui_atlas/tutorial/arrow", touch = false } }
end

return node{ "guid_node", fill = true,
    arrow("leftArrow", 0.82), arrow("rightArrow", 0.2),
    -- Where the table's own words stand, beside the chips of who has dropped.
    node{ "describe_root", anchor = "bottom", at = { -56, 207 }, size = { 620, 54 }, pivot = { 0.5, 0.5 }, image = { "ui_atlas/common/tooltip", touch = false },
        t.text{ "describe", fill = true, margin = { 20, 3, 20, 5 }, type = 25, bold = true, overflow = "shrink" } },
    node{ "hand", size = { 100, 104 }, pivot = { 0.4, 0.9 }, image = { "ui_atlas/tutorial/hand1", touch = false } },
}
