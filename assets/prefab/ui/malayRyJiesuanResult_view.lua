-- Who has won a round of Malay rummy; or that the player is out of it, and may leave.
local t = require "theme"
local common = "ui_atlas/common/"

return node{ "malayRyJiesuanResult_view", fill = true,
    t.shade{ "bgmask_tr" },
    node{ "ViewNode_tr", at = { 0, 20 }, size = { 640, 540 }, mirrored = true,
        node{ "headNode", at = { 0, 70 }, size = { 300, 300 },
            node{ "light_tr", size = { 560, 560 }, pivot = { 0.5, 0.5 }, image = { common .. "rays", touch = false, color = "#ffe49a90" } },
            node{ "mask", size = { 190, 190 }, mask = "circle",
                node{ "headImage_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
            node{ "frame_img", size = { 228, 228 }, image = { "ui_atlas/table/head_frame_gold", touch = false } },
            node{ "stars_tr", at = { 0, 118 }, size = { 300, 100 }, opacity = 1,
                node{ "star1", at = { -78, -8 }, size = { 58, 58 }, turn = 14, image = { common .. "star", touch = false } },
                node{ "star2", at = { 0, 12 }, size = { 78, 78 }, image = { common .. "star", touch = false } },
                node{ "star3", at = { 78, -8 }, size = { 58, 58 }, turn = -14, image = { common .. "star", touch = false } } },
            node{ "ribbon_img", at = { 0, -106 }, size = { 440, 84 }, image = { common .. "ribbon_red", touch = false },
                t.text{ "ribbon_txt", fill = true, margin = { 54, 4, 54, 15 }, type = 36, bold = true, color = "cream", overflow = "shrink" } } },
        node{ "why_img", at = { 0, -126 }, size = { 900, 108 }, hidden = true, image = { common .. "row_dark", touch = false } },
        t.text{ "why_txt", at = { 0, -126 }, size = { 860, 104 }, type = 25, color = "cream", key = "MALAY_OUT_WHY", overflow = "wrap" },
        t.red_button{ "btnBack_tr", anchor = "bottom", at = { -140, 8 }, size = { 250, 76 }, key = "ROOM_LEAVE" },
        t.gold_button{ "btnStay_tr", anchor = "bottom", at = { 140, 8 }, size = { 250, 76 }, key = "MALAY_STAY" } },
}
