local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Lobby offers", "What the lobby can show, and nothing opens by itself yet."){
    p.group("tips_tr", "A new game", { 0, 0, 454, 272 }){
        t.text{ at = { 0, 40 }, size = { 400, 70 }, type = 22, color = "muted", overflow = "wrap",
                text = "Greets the player, and leads to the game in the lobby's row." },
        t.green_button{ "tips_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Tell me" } },
    p.group("time_tr", "Time at private tables", { 470, 0, 454, 272 }){
        t.text{ at = { 0, 40 }, size = { 400, 70 }, type = 22, color = "muted", overflow = "wrap",
                text = "Slides over whatever is shown, a table too." },
        t.green_button{ "time_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Show prices" } },
}
