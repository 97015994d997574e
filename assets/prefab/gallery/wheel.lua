local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Wheel", "Its way to a table, which the lobby doesn't show."){
    p.group("wheel_tr", "The wheel of fortune, with \"Play\" in its corner", { 0, 0, 924, 272 }){
        t.green_button{ "wheel_btn", at = { 0, -20 }, size = { 260, 74 }, label = "Turn to it" } },
}
