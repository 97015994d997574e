local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Dialogs", "They speak the language chosen at the lower left."){
    p.group("toast_tr", "Toasts", { 0, 0, 454, 272 }){
        t.text{ at = { 0, 40 }, size = { 400, 70 }, type = 22, color = "muted", overflow = "wrap",
                text = "Short news from the top of the screen, one after the other." },
        t.green_button{ "toast_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Show a toast" } },
    p.group("box_tr", "Questions", { 470, 0, 454, 272 }){
        t.text{ at = { 0, 40 }, size = { 400, 70 }, type = 22, color = "muted", overflow = "wrap",
                text = "One question, one answer. The first tap decides." },
        t.green_button{ "box_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Ask me" } },
    p.group("busy_tr", "Waiting", { 0, 288, 454, 272 }){
        t.text{ at = { 0, 40 }, size = { 400, 70 }, type = 22, color = "muted", overflow = "wrap",
                text = "Covers the screen until every request has been answered." },
        t.green_button{ "busy_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Wait 3 seconds" } },
    p.group("back_tr", "The back key", { 470, 288, 454, 272 }){
        t.text{ at = { 0, 40 }, size = { 400, 70 }, type = 22, color = "muted", overflow = "wrap",
                text = "In front of everything, before the game is left." },
        t.green_button{ "back_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Go back" } },
}
