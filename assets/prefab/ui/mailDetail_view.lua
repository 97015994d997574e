-- One mail, with all of its text.
local t = require "theme"

local function reward(name, icon)
    return node{ name, size = { 150, 56 }, hidden = true, mirrored = true,
        node{ "icon_img", anchor = "left", size = { 46, 46 }, image = { "ui_atlas/common/" .. icon, touch = false } },
        t.text{ "amount_txt", fill = true, margin = { 52, 0, 0, 0 }, type = 27, bold = true, font = "digits", align = "left", overflow = "shrink" } }
end

return node{ "mailDetail_view", fill = true,
    t.shade{ "bgmask_tr" },
    t.panel{ "ViewNode_tr", size = { 820, 580 },
        t.title{},
        node{ "sv_tr", at = { 0, 20 }, size = { 710, 330 }, scroll = { content = "Viewport/content_txt", viewport = "Viewport", bar = "bar_tr" },
            node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                t.text{ "content_txt", anchor = "top", fill = "width", type = 26, align = "left top", fit = "height" } },
            t.scroll_bar{ at = { 20, 0 } } },
        node{ "award_tr", anchor = "bottom", at = { 0, 42 }, size = { 710, 96 }, mirrored = true,
            node{ "award", anchor = "left", size = { 470, 60 }, mirrored = true, row = { spacing = 10, align = "left" },
                reward("re_coin_tr", "icon_coin"), reward("re_gem_tr", "icon_diamond"), reward("re_score_tr", "star") },
            t.gold_button{ "btnGet_tr", anchor = "right", size = { 220, 74 }, key = "EMAIL_COLLECT", button = false } },
        t.text{ "time_txt", anchor = "top", at = { 0, -54 }, size = { 300, 32 }, type = 20, color = "muted", font = "digits" },
        t.icon_button{ "icon_close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false },
    },
}
