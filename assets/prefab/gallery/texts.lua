local t = require "theme"
local p = require "shared/gallery_parts"

local languages = {
    { "English", "Your turn: draw a card, then discard one." },
    { "中文", "轮到你了：请摸一张牌，再打出一张。" },
    { "हिन्दी", "आपकी बारी है: एक पत्ता उठाइए, फिर एक फेंकिए।" },
    { "ગુજરાતી", "તમારો વારો છે: એક પત્તું ઉપાડો, પછી એક ફેંકો." },
    { "मराठी", "तुमची पाळी आहे: एक पत्ता उचला, मग एक टाका." },
    { "বাংলা", "আপনার পালা: একটি তাস তুলুন, তারপর একটি ফেলুন।" },
    { "اردو", "آپ کی باری ہے: ایک پتا اٹھائیں، پھر ایک پھینکیں۔", "right" },
}

return p.page("Texts", "Seven languages, two directions."){
    p.group("languages_tr", "Languages", { 0, 0, 560, 400 }){
        node{ at = { 0, -16 }, size = { 520, 340 }, column = { spacing = 2 },
            each(languages, function(l)
                return node{ size = { 520, 46 },
                    t.text{ anchor = "left", size = { 100, 40 }, type = 18, color = "muted", align = l[3] or "left", text = l[1] },
                    t.text{ anchor = "right", size = { 416, 40 }, type = 23, align = "left", text = l[2], overflow = "shrink" },
                }
            end),
        },
    },
    p.group("styles_tr", "Styles", { 576, 0, 348, 400 }){
        node{ "lines_tr", at = { 0, -16 }, size = { 316, 340 }, column = { spacing = 5, align = "center top" },
            t.text{ size = { 316, 52 }, type = 36, font = "title", bold = true, text = "Grand Final" },
            t.text{ size = { 316, 40 }, type = 26, text = { "Plain, <b>bold</b>, <i>slanted</i>", markup = true } },
            t.text{ size = { 316, 40 }, type = 26, text = { "You win <color=#2f8f57>+1,200</color>", markup = true } },
            node{ size = { 316, 66 }, image = "ui_atlas/common/row_dark",
                t.text{ fill = true, type = 30, font = "digits", text = { "1,234.5M", outline = "#5a3410", outline_width = 2 }, color = "money" } },
            node{ size = { 316, 66 }, image = "ui_atlas/common/row_dark",
                t.text{ fill = true, type = 30, bold = true, color = "cream", text = { "Round 3", shadow = "#000000c0", shadow_at = { 0, -3 } } } },
            node{ "follow_tr", size = { 100, 46 }, image = "ui_atlas/common/tooltip",
                t.text{ "follow_txt", at = { 0, 2 }, size = { 60, 36 }, type = 22, text = "", overflow = "shorten" } },
        },
    },
    p.group("fit_tr", "Too long for its place", { 0, 414, 560, 146 }){
        t.text{ "short_txt", anchor = "left", at = { 20, 8 }, size = { 300, 40 }, type = 24, align = "left", text = "", overflow = "overflow" },
        t.text{ "small_txt", anchor = "left", at = { 20, -36 }, size = { 300, 40 }, type = 24, align = "left",
                text = "Maharani Gayatri of the Seven Rivers", overflow = "shrink" },
        t.text{ anchor = "right", at = { -20, 8 }, size = { 190, 40 }, type = 19, color = "muted", align = "left", text = "is cut" },
        t.text{ anchor = "right", at = { -20, -36 }, size = { 190, 40 }, type = 19, color = "muted", align = "left", text = "or grows smaller" },
    },
    p.group("hint_tr", "Hints with pictures", { 576, 414, 348, 146 }){
        t.text{ "hint_txt", at = { 0, -14 }, size = { 312, 96 }, type = 23, overflow = "wrap", hint = true, text = "" },
    },
}
