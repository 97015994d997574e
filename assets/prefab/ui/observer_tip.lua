-- For who only watches a table: another one, or wait; later, how long the others still take.
local t = require "theme"

return node{ "observer_tip", size = { 640, 190 }, at = { 0, -150 }, mirrored = true,
    t.panel{ "back", fill = true,
        t.text{ "wait_txt", anchor = "top", at = { 0, -18 }, size = { 580, 70 }, type = 25, color = "ink" },
        t.text{ "time_txt", anchor = "bottom", at = { 0, 24 }, size = { 160, 60 }, type = 44, bold = true, color = "ink", font = "digits" } },
    t.wood_button{ "btn_wait", anchor = "bottom", at = { -150, 20 }, size = { 270, 68 }, type = 24, key = "GV_WAIT" },
    t.gold_button{ "btn_switch", anchor = "bottom", at = { 150, 20 }, size = { 270, 68 }, type = 24, key = "GV_12" },
}
