-- A helping hand for who has lost all.
local t = require "theme"
local common = "ui_atlas/common/"

local function take(name, words, look, video)
    return look{ name, size = { 400, 88 }, button = false, mirrored = true,
        node{ "coin_img", anchor = "left", at = { 28, 4 }, size = { 46, 46 }, image = { common .. "icon_coin2", touch = false } },
        t.text{ words, fill = true, margin = { 82, 8, video and 86 or 30, 18 }, type = 32, bold = true, font = "digits", overflow = "shrink" },
        video and node{ "video_img", anchor = "right", at = { -26, 4 }, size = { 52, 52 }, image = { "ui_atlas/lobby/video", touch = false } } or false,
        video and t.text{ "first_txt", anchor = "top", at = { 0, 40 }, size = { 600, 34 }, type = 23, color = "muted", key = "DAY_BON_VIDEO_TEXT", overflow = "shrink" } or false }
end

return node{ "broke_help_view", fill = true,
    t.shade{ "mask_tr" },
    t.panel{ "ViewNode_tr", size = { 720, 500 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 460, 72 }, title_key = "ANKRUPTCY_TITLE" },
        node{ "glow_img", anchor = "top", at = { 0, -26 }, size = { 420, 260 }, image = { common .. "glow", touch = false } },
        node{ "yellowlight_tr", anchor = "top", at = { 0, -46 }, size = { 240, 240 }, pivot = { 0.5, 0.5 }, image = { common .. "rays", color = "#ffc94aff", touch = false } },
        node{ "coins_img", anchor = "top", at = { 0, -92 }, size = { 140, 140 }, image = { "ui_atlas/sevensign/sign_gold6", aspect = true, touch = false } },
        t.text{ "content_txt", at = { 0, -36 }, size = { 620, 74 }, type = 27, bold = true, overflow = "shrink" },
        node{ "btnMenu", anchor = "bottom", at = { 0, 46 }, size = { 420, 96 },
            take("btnNor_tr", "btnNor_txt", t.gold_button), take("btnAd_tr", "btnAd_txt", t.gold_button, true) },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } } },
}
