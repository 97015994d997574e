local t = require "theme"
local p = require "shared/gallery_parts"

local function words(text)
    return t.text{ at = { 0, 40 }, size = { 400, 80 }, type = 22, color = "muted", overflow = "wrap", text = text }
end

return p.page("People", "Panels that no game opens. Asha sits at this table, and hears what you say."){
    p.group("faces_tr", "Faces, and where to buy them", { 0, 0, 454, 272 }){
        words("Slides down over a table. A moving face that is not yours yet is for sale."),
        t.green_button{ "faces_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Show them" } },
    p.group("chat_tr", "The table's talk", { 470, 0, 454, 272 }){
        words("Every line said at the table, with phrases beside them."),
        t.green_button{ "chat_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Read it" } },
    p.group("gold_tr", "Gold for a friend", { 0, 288, 454, 272 }){
        node{ "card_tr", at = { 0, -16 }, size = { 420, 214 } } },
    p.group("asha_tr", "Asha", { 470, 288, 454, 272 }){
        node{ "head_img", at = { 0, -10 }, size = { 120, 120 }, circle = true, image = { "ui_atlas/headImage/photoimg_3", touch = false } } },
}
