-- One of the seven days.
local t = require "theme"
local common = "ui_atlas/common/"

return node{ "sevenSignItem", size = { 142, 220 }, image = { color = "#00000000" },
    node{ "itemBg_img", fill = true, image = { "ui_atlas/sevensign/sign_bg2", touch = false } },
    node{ "light_img", at = { 0, 4 }, size = { 170, 170 }, pivot = { 0.5, 0.5 }, hidden = true, image = { common .. "rays", color = "#ffc94ac0", touch = false } },
    node{ "gold_img", at = { 0, 4 }, size = { 92, 84 }, pivot = { 0.5, 0.5 }, image = { "ui_atlas/sevensign/sign_gold1", touch = false } },
    t.text{ "dayTxt", anchor = "top", at = { 0, -14 }, size = { 122, 34 }, type = 22, bold = true, overflow = "shrink" },
    t.text{ "rewards_txt", anchor = "bottom", at = { 0, 18 }, size = { 122, 34 }, type = 25, bold = true, font = "digits", overflow = "shrink" },
    node{ "gainedBg", fill = true, margin = { 2, 2, 2, 4 }, image = { "ui_atlas/sevensign/sign_bg2", color = "#ffffff60", touch = false } },
    node{ "signed_img", at = { 36, -18 }, size = { 56, 56 }, hidden = true, image = { common .. "goal_met", touch = false } },
    node{ "frame_img", fill = true, margin = { -5, -5, -5, -5 }, hidden = true, image = { "ui_atlas/sevensign/frame", touch = false } },
}
