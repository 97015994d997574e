-- Somebody wants to be friends. transNode covers the screen, so that sliding it up takes the banner off it. Of a page
-- below, the banner hides only the headline: not its cross, nor its tabs.
local t = require "theme"

return node{ "friendAddTips", fill = true,
    node{ "transNode", fill = true,
        t.panel{ "bg_img", anchor = "top", size = { 820, 94 }, mirrored = true,
            node{ "headImage", anchor = "left", at = { 22, 1 }, size = { 62, 62 }, circle = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } },
            t.text{ "content_txt", fill = true, margin = { 98, 12, 392, 14 }, type = 23, align = "left" },
            t.green_button{ "btnYes", anchor = "right", at = { -264, 1 }, size = { 116, 62 }, type = 23, key = "SHARED_9", button = false },
            t.wood_button{ "btnNo", anchor = "right", at = { -142, 1 }, size = { 116, 62 }, type = 23, key = "SHARED_10", button = false },
            t.red_button{ "btnBlock", anchor = "right", at = { -20, 1 }, size = { 116, 62 }, type = 21, key = "PROFILE_BLOCK", button = false } },
    },
}
