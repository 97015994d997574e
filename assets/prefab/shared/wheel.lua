-- Two rings that turn against each other, under one pointer. Sectors stand clockwise from it.
local t = require "theme"
local art = "ui_atlas/activity/"
local wheel = {}

-- Quickly up to speed, then ever slower: the last sector takes a second.
local keys = {}
for i = 0, 30 do
    local time = 1 - (1 - i / 30) ^ 1.6 -- closer together towards the end
    local way = time < 0.1 and time * time / 0.2 or 0.05 + 0.3 * (1 - (1 - (time - 0.1) / 0.9) ^ 3)
    keys[i + 1] = { time, way / 0.35 }
end
wheel.curves = { { keys = keys, smooth = true } }

local function around(radius, degrees)
    local a = math.rad(degrees)
    return { radius * math.sin(a), radius * math.cos(a) }
end

local function ring(o)
    return node{ o.outside, size = { o.size, o.size },
        node{ o.name, size = { o.size, o.size }, pivot = { 0.5, 0.5 }, image = { art .. o.art, touch = o.touch or false },
            node{ o.name == "dialOutCircle_tr" and "dialOutCircleNode_tr" or "dialInCircleNode_tr", size = { 0, 0 },
                each(o.count, function(i)
                    local degrees = (i - 1) * 360 / o.count
                    return node{ "sector_" .. i, at = around(o.radius, degrees), size = { 96, 90 }, pivot = { 0.5, 0.5 }, turn = -degrees, o.sector(i) }
                end) } } }
end

local function outer(i)
    local dark = i % 2 == 1
    return { t.text{ "rewardLabel", at = { 0, 22 }, size = { 96, 32 }, type = 24, bold = true, color = dark and "money" or "ink", font = "digits", overflow = "shrink" },
             node{ "icon", at = { 0, -16 }, size = { 40, 40 }, image = { "ui_atlas/common/icon_coin2", touch = false } } }
end

local function inner(i)
    local color = i % 2 == 1 and "cream" or "ink"
    return { t.text{ "normalLabel", at = { 0, 6 }, size = { 66, 46 }, type = 33, bold = true, color = color, overflow = "shrink" },
             node{ "icon", at = { 0, 6 }, size = { 54, 50 }, hidden = true, image = { "ui_atlas/levelup/privatetable", touch = false } },
             node{ "fullLabel", at = { 0, 8 }, size = { 46, 46 }, hidden = true, image = { "ui_atlas/common/icon_refresh", color = color, touch = false } } }  -- spin again
end

-- Where the wheels stand. softly: it comes by itself, in so many seconds
function wheel.room(softly)
    return { node{ "ground_img", fill = true, softly = softly, image = "ui_atlas/lobby/room" },
             node{ "shade_img", fill = true, softly = softly, image = { color = "#14070ab0", touch = false } } }
end

function wheel.curtain(name, side, softly)
    return node{ name, anchor = side, fill = "height", size = { 300, 0 }, pivot = { side == "right" and 1 or 0, 0.5 },
        node{ "cloth_img", fill = true, scale = { side == "right" and -1 or 1, 1, 1 }, pivot = { 0.5, 0.5 }, softly = softly, image = { art .. "curtain", type = "simple", touch = false } } }
end

-- scale
function wheel.new(o)
    o.size, o.pivot = { 560, 560 }, { 0.5, 0.5 }
    for _, part in ipairs{
        node{ "rim_img", size = { 560, 560 }, image = { art .. "wheel_rim", touch = false } },
        ring{ outside = "outCircleNode", name = "dialOutCircle_tr", art = "wheel_outer", size = 470, radius = 180, count = 12, touch = true, sector = outer },
        ring{ outside = "inCircleNode", name = "dialInCircle_tr", art = "wheel_inner", size = 262, radius = 90, count = 8, sector = inner },
        node{ "won_img", at = { 0, 118 }, size = { 150, 240 }, opacity = 0, image = { art .. "wheel_won", touch = false } },
        node{ "hub_img", size = { 104, 104 }, image = { art .. "wheel_hub", touch = false } },
        node{ "lightEffectNode", size = { 0, 0 },
            node{ "lightListNode_tr", size = { 0, 0 }, each(24, function(i)
                return node{ "lamp_" .. i, at = around(254, (i - 0.5) * 15), size = { 28, 28 }, image = { art .. "lamp", touch = false },
                    node{ "on_img", size = { 44, 44 }, hidden = true, image = { art .. "lamp_on", touch = false } } }
            end) } },
        node{ "pointer_img", at = { 0, 258 }, size = { 64, 84 }, pivot = { 0.5, 0.7 }, image = { art .. "wheel_pointer", touch = false } } } do
        o[#o + 1] = part
    end
    return node(o)
end

return wheel
