local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Lessons", "A light that no lesson needs. It closes in on what is pressed."){
    node{ "light_tr", size = { 924, 560 }, mask = true, image = { "ui_atlas/common/panel_inner" },
        t.gold_button{ "a_btn", at = { -280, 150 }, size = { 200, 76 }, label = "Take a card" },
        t.blue_button{ "b_btn", at = { 300, 60 }, size = { 130, 76 }, label = "Drop" },
        t.green_button{ "c_btn", at = { -60, -90 }, size = { 320, 76 }, label = "Declare" },
        t.wood_button{ "off_btn", at = { 330, -210 }, size = { 210, 76 }, label = "All the light" },
        node{ "dark_tr", fill = true } },
}
