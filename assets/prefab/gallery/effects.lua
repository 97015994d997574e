local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Effects", "Short, and never in the way."){
    p.group("amount_tr", "Amounts that count", { 0, 0, 454, 272 }){
        node{ "purse_tr", at = { 0, 22 }, size = { 300, 78 }, image = "ui_atlas/common/row_dark",
            node{ anchor = "left", at = { 16, 0 }, size = { 44, 44 }, image = { "ui_atlas/common/icon_coin2", touch = false } },
            t.text{ "gold_txt", at = { 24, 0 }, size = { 220, 60 }, type = 30, font = "digits", color = "money" } },
        t.red_button{ "lose_btn", at = { -105, -76 }, size = { 190, 70 }, label = "Lose 1,500" },
        t.green_button{ "win_btn", at = { 105, -76 }, size = { 190, 70 }, label = "Win 2,500" },
    },
    p.group("light_tr", "Light", { 470, 0, 454, 272 }){
        node{ "coin_tr", at = { -130, -10 }, size = { 150, 150 },
            node{ "rays_img", size = { 200, 200 }, image = { "ui_atlas/common/rays", touch = false }, effect = {
                turn = { length = 12, { node = "", what = "turn", keys = { { 0, 0 }, { 12, 360 } } } } } },
            node{ "gold_img", size = { 86, 86 }, image = { "ui_atlas/common/icon_coin2", touch = false }, rotate = true } },
        t.gold_button{ "shine_btn", at = { 90, -10 }, size = { 220, 78 }, label = "Free spin",
            node{ "clip_tr", fill = true, margin = { 6, 6, 6, 14 }, mask = true,
                node{ "shine_img", at = { -150, 0 }, size = { 46, 110 }, turn = 20, image = { "ui_atlas/common/white", color = "#ffffff70", touch = false },
                      flash = { from = { -150, 0 }, to = { 150, 0 }, seconds = 0.8, wait = { 0.4, 1.6 } } } } },
    },
    p.group("party_tr", "A win", { 0, 288, 454, 272 }){
        node{ "burst_tr", at = { 0, 20 }, size = { 10, 10 },
            particles = { "ui_atlas/common/star", rate = 0, most = 80, life = 1.1, speed = 260, gravity = 420, size = 26, spin = 200, to = "#ffffff00" } },
        node{ "ribbon_tr", at = { 0, 30 }, size = { 300, 64 }, image = "ui_atlas/common/ribbon_gold", pivot = { 0.5, 0.5 },
            t.text{ fill = true, margin = { 40, 2, 40, 10 }, type = 28, bold = true, text = "You win!" } },
        t.green_button{ "party_btn", at = { 0, -80 }, size = { 220, 70 }, label = "Again" },
    },
    p.group("dark_tr", "What the player should see", { 470, 288, 454, 272 }){
        node{ "tools_tr", at = { 0, 34 }, size = { 400, 80 }, row = { spacing = 26, align = "center" },
            t.icon_button{ icon = "icon_sort" }, t.icon_button{ "pick_btn", icon = "icon_check", color = "gold" },
            t.icon_button{ icon = "icon_group" } },
        t.wood_button{ "dark_btn", at = { -105, -74 }, size = { 200, 70 }, label = "Point it out", label_name = "dark_txt" },
        t.wood_button{ "blur_btn", at = { 105, -74 }, size = { 200, 70 }, label = "Blur the rest" },
    },
}
