-- The strip on which broadcasts run past: below the heads, above what is played. Touches fall through it, also while
-- it waits unseen above a window.
local t = require "theme"

return node{ "horseLamp_view", fill = true,
    node{ "rect_tr", anchor = "top", at = { 0, -104 }, size = { 630, 38 }, opacity = { 1, touch = false }, mirrored = true,
        image = "ui_atlas/common/row_dark",
        node{ "icon_img", anchor = "left", at = { 10, 1 }, size = { 28, 28 }, image = "ui_atlas/common/star" },
        node{ "mask_tr", fill = true, margin = { 44, 1, 14, 3 }, mask = true,
              t.text{ "content_txt", anchor = "right", pivot = { 0, 0.5 }, size = { 0, 34 }, type = 23, color = "money", align = "left", overflow = "overflow" } } },
}
