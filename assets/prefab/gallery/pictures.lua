local t = require "theme"
local p = require "shared/gallery_parts"
local heads = "ui_atlas/headImage/photoimg_"

local function head(i, more)
    local o = node{ "head" .. i, size = { 96, 96 }, circle = true, image = heads .. i }
    for k, v in pairs(more or {}) do o[k] = v end
    return o
end

return p.page("Pictures", "A state changes the look, never the picture."){
    p.group("heads_tr", "Players", { 0, 0, 924, 172 }){
        node{ at = { 0, -14 }, size = { 880, 96 }, row = { spacing = 34, align = "center" },
            each(7, function(i) return head(i) end) },
    },
    p.group("states_tr", "States of a seat", { 0, 186, 454, 186 }){
        node{ "seats_tr", at = { 0, -14 }, size = { 420, 130 }, row = { spacing = 12, align = "center" },
            each({ "Playing", "Away", "Folded" }, function(name, i)
                return node{ "seat" .. i, size = { 130, 130 },
                    node{ "head_img", anchor = "top", size = { 92, 92 }, pivot = { 0.5, 0.5 }, circle = true, image = heads .. (i + 7) },
                    t.text{ "state_txt", anchor = "bottom", size = { 130, 30 }, type = 20, text = name } }
            end) },
    },
    p.group("faces_tr", "Faces", { 470, 186, 454, 186 }){
        node{ at = { 0, -14 }, size = { 420, 110 }, row = { spacing = 10, align = "center" },
            each(4, function(i)
                return node{ size = { 96, 96 },
                    node{ "face" .. i, size = { 96, 96 }, image = { "ui_atlas/dynamic_face/yel_face" .. i * 8, touch = false },
                          frames = { "yel_face{0}", range = { i * 8 - 7, i * 8 }, seconds = 0.8 } } }
            end) },
    },
    p.group("filled_tr", "Filled", { 0, 386, 454, 174 }){
        node{ "timer_tr", at = { -130, -14 }, size = { 100, 100 },
            node{ fill = true, image = { "ui_atlas/table/timer_track", color = "#24130c30" } },
            node{ "ring_img", fill = true, image = { "ui_atlas/table/timer_ring", color = "good", type = "filled", fill = "radial", amount = 0.7 } },
            t.text{ "left_txt", fill = true, type = 30, font = "digits", text = "" } },
        t.progress{ "bar_tr", at = { 80, 6 }, size = { 240, 22 } },
        t.text{ at = { 80, -30 }, size = { 240, 30 }, type = 19, color = "muted", text = "Rings and bars" },
    },
    p.group("cards_tr", "Two sides", { 470, 386, 454, 174 }){
        node{ "hand_tr", at = { 0, -14 }, size = { 420, 124 }, row = { spacing = 14, align = "center" },
            each({ "Spades1", "Hearts13", "Diamonds7", "Clubs11" }, function(card, i)
                return node{ "card" .. i, size = { 86, 120 }, pivot = { 0.5, 0.5 },
                             image = { "ui_atlas/cards/" .. card, back = "ui_atlas/cards/back" }, button = { shrinks = false } }
            end) },
    },
}
