-- What the results of all games share, each in its one place: above in the middle who has won; on the left the way out, on
-- the right the way on, with the seconds until it comes by itself; and what was won or lost, on dark ground.
local t = require "theme"
local common = "ui_atlas/common/"
local parts = {}

-- words: the text's name; key, color, hidden
function parts.headline(o)
    return node{ o[1], anchor = "top", at = { 0, -14 }, size = { 460, 78 }, hidden = o.hidden, image = { common .. "title_bar", touch = false },
        t.text{ o.words or "title_txt", fill = true, margin = { 40, 6, 40, 15 }, type = 34, bold = true, color = o.color or "money", key = o.key, overflow = "shrink" } }
end

local function place(o, side, width, key)
    o.anchor, o.at, o.size, o.type = "top " .. side, { side == "left" and 24 or -24, -18 }, { width, 70 }, 25
    o.key = o.key or not o.label and key or nil
    return o
end
function parts.leave(o) return t.wood_button(place(o, "left", 200, "ROOM_LEAVE")) end
function parts.go_on(o) return t.gold_button(place(o, "right", 230, "GV_PLAY_ON")) end

-- Stands in the place of the way on for who can't pay the next round. Code writes what is missing.
function parts.get_gold(o)
    o.label, o.hidden = "", true
    return t.gold_button(place(o, "right", 230))
end

-- The seconds, beside the way on. o[2]: the text's name
function parts.seconds(o)
    return node{ o[1], anchor = "top right", at = { -266, -20 }, size = { 64, 64 }, hidden = o.hidden, image = { "ui_atlas/table/timer_track", touch = false },
        t.text{ o[2], fill = true, type = 30, bold = true, font = "digits", color = "money" } }
end

-- The ground of a sum: green and red read well on it, pale rows would glare.
function parts.purse(o)
    o.image = { common .. "row_dark", color = "#808080", touch = false }
    return node(o)
end

return parts
