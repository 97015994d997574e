-- A pile of seven chips: its foot on the table, y is up.
local t = require "theme"
return function(color)
    return node{ "chip_model", size = { 52, 52 },
        node{ "shadow", turn = { 90, 0, 0 }, size = { 92, 88 }, image = { "ui_atlas/common/shadow_round", touch = false } },
        each(7, function(i)
            local up = i * 7.5
            return node{ "coin" .. i, position = { 0, up, 0 }, size = { 52, 52 },
                node{ "side", turn = { 90, 0, 0 }, z = -3, size = { 52, 52 }, image = { "ui_atlas/common/chip_" .. color, color = "#777777", touch = false } },
                node{ "top", turn = { 90, 0, 0 }, size = { 52, 52 }, image = { "ui_atlas/common/chip_" .. color, touch = false } },
            }
        end),
    }
end
