local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Controls", "Everything answers to a thumb."){
    p.group("choice_tr", "Choices", { 0, 0, 454, 270 }){
        node{ "checks_tr", at = { -100, -14 }, size = { 210, 170 }, column = { spacing = 16 },
            t.check_box{ "sort_tr", size = { 210, 44 }, label = "Sort my cards", on = true },
            t.check_box{ "hints_tr", size = { 210, 44 }, label = "Show hints" },
            t.check_box{ "faces_tr", size = { 210, 44 }, label = "Faces", on = true },
        },
        node{ "radios_tr", at = { 118, -14 }, size = { 180, 170 }, column = { spacing = 16 }, toggle_group = true,
            t.radio{ "two_tr", size = { 180, 44 }, label = "2 players", group = "..", on = true },
            t.radio{ "four_tr", size = { 180, 44 }, label = "4 players", group = ".." },
            t.radio{ "six_tr", size = { 180, 44 }, label = "6 players", group = ".." },
        },
    },
    p.group("values_tr", "Amounts", { 470, 0, 454, 270 }){
        t.text{ "bet_txt", at = { 0, 54 }, size = { 400, 44 }, type = 32, bold = true, font = "digits" },
        t.slider{ "bet_tr", at = { 0, 2 }, size = { 400, 46 }, range = { 100, 5000 }, whole = true },
        t.progress{ "level_tr", at = { 0, -54 }, size = { 400, 22 } },
        t.text{ "level_txt", at = { 0, -88 }, size = { 400, 28 }, type = 19, color = "muted", text = "" },
    },
    p.group("fields_tr", "Text fields", { 0, 286, 454, 274 }){
        t.field{ "name_tr", at = { 0, 48 }, size = { 400, 56 }, hint = "Your name", most = 16, content = "name" },
        t.field{ "code_tr", at = { 0, -20 }, size = { 400, 56 }, hint = "Table code", most = 6, content = "integer" },
        t.field{ "secret_tr", at = { 0, -88 }, size = { 400, 56 }, hint = "Password", content = "password" },
    },
    p.group("lists_tr", "One of many", { 470, 286, 454, 274 }){
        t.drop_down{ "game_tr", at = { 0, 48 }, size = { 400, 56 },
                     options = { "13-card rummy", "10-card rummy", "Rummy 500", "Teen Patti" } },
        node{ "tabs_tr", at = { 0, -44 }, size = { 400, 52 }, toggle_group = true, row = { spacing = 5 },
            t.tab{ "day_tr", size = { 130, 52 }, label = "Today", group = "..", on = true },
            t.tab{ "week_tr", size = { 130, 52 }, label = "Week", group = ".." },
            t.tab{ "all_tr", size = { 130, 52 }, label = "All time", group = ".." },
        },
        t.text{ "tab_txt", at = { 0, -92 }, size = { 400, 30 }, type = 20, color = "muted", text = "" },
    },
}
