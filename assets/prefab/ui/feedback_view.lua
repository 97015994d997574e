-- Five stars and a few words about the card room.
local t = require "theme"
local common = "ui_atlas/common/"

return node{ "feedback_view", fill = true, mirrored = true,
    t.shade{ "mask_tr" },
    t.panel{ "ViewNode_tr", size = { 760, 560 }, pivot = { 0.5, 0.5 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 480, 72 }, title_key = "HELP_RATE" },
        t.text{ "award_txt", anchor = "top", at = { 0, -62 }, size = { 660, 66 }, type = 26, overflow = "shrink" },
        node{ "stars", anchor = "top", at = { 0, -138 }, size = { 600, 104 }, mirrored = true, row = { spacing = 16, align = "center" },
            each(5, function(i)
                return node{ "star_back" .. i .. "_tr", size = { 100, 100 }, pivot = { 0.5, 0.5 }, image = common .. "star_off",
                    node{ "star" .. i .. "_img", fill = true, hidden = true, image = { common .. "star", touch = false } } }
            end) },
        node{ "InputField_tr", anchor = "top", at = { 0, -262 }, size = { 660, 140 }, image = common .. "input",
              field = { text = "value_txt", hint = "hint_txt", most = 512, multiline = true },
              t.text{ "hint_txt", fill = true, margin = { 20, 14, 20, 14 }, color = "muted", align = "left top", key = "HELP_RATE_HINT" },
              t.text{ "value_txt", fill = true, margin = { 20, 14, 20, 14 }, align = "left top" } },
        t.gold_button{ "btnOk_tr", anchor = "bottom", at = { 0, 38 }, size = { 320, 88 }, type = 30, key = "HELP_SEND" },
        t.icon_button{ "btnClose_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" } },
}
