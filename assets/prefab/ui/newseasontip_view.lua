-- A new season has begun.
local t = require "theme"
local common = "ui_atlas/common/"

return node{ "newseasontip_view", fill = true, mirrored = true,
    t.shade{ "maskBg_tr" },
    node{ "headPos_tr", anchor = "top left", at = { 60, -56 }, size = { 2, 2 } },
    t.panel{ "ViewNode_tr", size = { 720, 460 }, pivot = { 0.5, 0.5 },
        t.title_bar{ "constNode", anchor = "top", at = { 0, 30 }, size = { 440, 72 }, title_key = "SEASON_NEW" },
        node{ "detailNode", fill = true, mirrored = true,
            node{ "rays_img", at = { 0, 70 }, size = { 280, 280 }, rotate = { flat = true }, image = { common .. "rays", color = "#f0b93a50", touch = false } },
            each(4, function(i) return node{ "tier_" .. i, at = { (i - 2.5) * 140, 66 }, size = { 120, 120 }, image = { common .. "icon_level" .. i, touch = false } } end),
            t.text{ "words_txt", at = { 0, -60 }, size = { 600, 90 }, type = 25, key = "SEASON_WORDS", overflow = "shrink" },
            t.gold_button{ "btnConfirm_tr", anchor = "bottom", at = { 0, 30 }, size = { 260, 80 }, key = "SHARED_21" } },
        t.icon_button{ "btnClose_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" } },
}
