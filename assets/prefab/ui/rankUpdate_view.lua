-- Up or down the season's ladder.
local t = require "theme"
local common = "ui_atlas/common/"

return node{ "rankUpdate_view", fill = true,
    t.shade{ "maskUI_tr" },
    t.panel{ "ViewNode_tr", size = { 620, 500 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "LOBBY_PERSONAL_15" },
        node{ "rays_img", at = { 0, 76 }, size = { 300, 300 }, rotate = { flat = true }, image = { common .. "rays", color = "#f0b93a40", touch = false } },
        node{ "seasonRankHead", at = { 0, 86 }, size = { 180, 180 }, image = { common .. "icon_level1", touch = false },
            node{ "starsListNode", anchor = "bottom", at = { 0, -46 }, size = { 260, 46 }, mirrored = true, row = { spacing = 4, align = "center" }, each(5, function(i)
                return node{ "star_" .. i - 1, size = { 46, 46 }, image = { common .. "star_off", touch = false },
                             node{ "show", fill = true, pivot = { 0.5, 0.5 }, image = { common .. "star", touch = false } } } end) } },
        t.text{ "rankDesLabel_txt", at = { 0, -76 }, size = { 500, 46 }, type = 30, bold = true, overflow = "shrink" },
        t.progress{ "integralSlider_tr", at = { 0, -120 }, size = { 420, 24 } },
        t.text{ "integralDetailDes_txt", at = { 0, -152 }, size = { 300, 36 }, type = 22, font = "digits", color = "muted" },
        t.text{ "updateLabel_txt", changes_side = true, at = { 190, -152 }, size = { 110, 36 }, type = 24, bold = true, font = "digits" },
        t.text{ "rewardsTips_txt", at = { 0, -194 }, size = { 540, 40 }, type = 24, bold = true, overflow = "shrink" } },
}
