local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Buttons", "One gold button a screen: what to do now."){
    p.group("colors_tr", "By what they mean", { 0, 0, 924, 218 }){
        node{ "row_tr", at = { 0, -14 }, size = { 860, 152 }, grid = { cell = { 270, 72 }, spacing = { 25, 8 }, columns = 3 },
            t.gold_button{ "gold_btn", label = "Play now" },
            t.green_button{ "green_btn", label = "Agree" },
            t.blue_button{ "blue_btn", label = "Invite friends" },
            t.wood_button{ "wood_btn", label = "Later" },
            t.red_button{ "red_btn", label = "Leave the table" },
            t.grey_button{ "grey_btn", label = "Not yet" },
        },
    },
    p.group("icons_tr", "Round", { 0, 230, 454, 150 }){
        node{ at = { 0, -14 }, size = { 420, 70 }, row = { spacing = 6, align = "center" },
            t.icon_button{ icon = "icon_plus", color = "gold" }, t.icon_button{ icon = "icon_check", color = "green" },
            t.icon_button{ icon = "icon_friends", color = "blue" }, t.icon_button{ icon = "icon_menu" },
            t.icon_button{ icon = "icon_close", color = "red" }, t.icon_button{ icon = "lock", color = "grey" },
        },
    },
    p.group("states_tr", "Not available: a click says why", { 470, 230, 454, 150 }){
        t.green_button{ "buy_btn", at = { -105, -14 }, size = { 200, 72 }, label = "Buy chips" },
        t.wood_button{ "lock_btn", at = { 105, -14 }, size = { 200, 72 }, label = "Unlock", label_name = "lock_txt" },
    },
    p.group("wait_tr", "Once in ten seconds", { 0, 392, 454, 168 }){
        t.gold_button{ "change_btn", at = { 0, -14 }, size = { 300, 76 }, label = "", label_name = "change_txt" },
    },
    p.group("switch_tr", "Switches that are kept", { 470, 392, 454, 168 }){
        node{ "sound_tr", at = { 0, 18 }, size = { 400, 52 }, 
            node{ anchor = "left", at = { 6, 0 }, size = { 34, 34 }, image = { "ui_atlas/common/icon_sound", color = "ink" } },
            t.text{ anchor = "left", at = { 54, 0 }, size = { 200, 40 }, align = "left", text = "Sound" },
            t.slide_switch{ "switchSound_tr", anchor = "right" } },
        node{ "vibration_tr", at = { 0, -42 }, size = { 400, 52 },
            node{ anchor = "left", at = { 6, 0 }, size = { 34, 34 }, image = { "ui_atlas/common/icon_vibrate", color = "ink" } },
            t.text{ anchor = "left", at = { 54, 0 }, size = { 200, 40 }, align = "left", text = "Vibration" },
            t.slide_switch{ "switchVib_tr", anchor = "right" } },
    },
}
