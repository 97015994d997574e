-- Offers to send gold to one friend.
local t = require "theme"

return node{ "sendGoldsItem", size = { 420, 214 },
    t.inner_panel{ "sendGoldsNode", fill = true,
        node{ "headImage", anchor = "top left", at = { 22, -22 }, size = { 84, 84 }, circle = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } },
        t.text{ "title", anchor = "top left", at = { 122, -20 }, size = { 280, 34 }, type = 25, bold = true, align = "left", overflow = "shrink" },
        t.text{ "content", anchor = "top left", at = { 122, -56 }, size = { 280, 84 }, type = 22, color = "muted", align = "left top", overflow = "shrink" },
        t.gold_button{ "btnSend", anchor = "bottom", at = { 0, 14 }, size = { 260, 72 }, key = "FRIEND_GIVE", button = false } } }
