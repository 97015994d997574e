-- A toast. Beside its words and its cross, touches reach what it lies on. transNode covers the screen, so that sliding it
-- up by the height of the strip takes the strip off it.
local t = require "theme"

return node{ "tipsMessage", fill = true,
    node{ "transNode", fill = true,
        node{ "bg_img", anchor = "top", size = { 610, 78 }, image = { "ui_atlas/common/toast", touch = false } },
        t.text{ "content_txt", anchor = "top", at = { 0, -7 }, size = { 466, 60 }, type = 25, color = "cream", overflow = "shrink", text = { "", touch = true } },
        node{ "btnClose_tr", changes_side = true, anchor = "top", at = { 260, -5 }, pivot = { 0.5, 0.5 }, size = { 44, 64 },
              image = { color = "#00000000" }, button = { target = "icon_img" },
              node{ "icon_img", size = { 28, 28 }, image = { "ui_atlas/common/icon_close", touch = false } } },
    },
}
