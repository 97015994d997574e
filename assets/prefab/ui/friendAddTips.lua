-- Somebody wants to be friends. transNode covers the screen, so that sliding it up takes the banner off it.
local t = require "theme"

return node{ "friendAddTips", fill = true,
    node{ "transNode", fill = true,
        t.panel{ "bg_img", anchor = "top", size = { 920, 150 }, mirrored = true,
            node{ "headInfo", anchor = "left", at = { 34, 2 }, size = { 96, 110 }, mirrored = true,
                node{ "headImage", anchor = "top", size = { 76, 76 }, circle = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } },
                t.text{ "name", anchor = "bottom", size = { 110, 28 }, type = 18, bold = true, overflow = "shorten" } },
            t.text{ "content_txt", fill = true, margin = { 156, 24, 466, 26 }, type = 25, align = "left" },
            t.green_button{ "btnYes", anchor = "right", at = { -334, 0 }, size = { 128, 68 }, type = 24, key = "SHARED_9", button = false },
            t.wood_button{ "btnNo", anchor = "right", at = { -190, 0 }, size = { 128, 68 }, type = 24, key = "SHARED_10", button = false },
            t.red_button{ "btnBlock", anchor = "right", at = { -36, 0 }, size = { 138, 68 }, type = 22, key = "PROFILE_BLOCK", button = false } },
    },
}
