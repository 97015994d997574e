-- A pop-up on a blurred picture of the screen.
local t = require "theme"

return node{ "blurred", fill = true,
    node{ "ground_img", fill = true, raw_image = { color = "#00000019" } },
    t.panel{ "panel_tr", size = { 480, 280 },
        t.text{ at = { 0, 46 }, size = { 400, 100 }, type = 27, text = "The room stays in sight, but out of the way." },
        t.gold_button{ "close_btn", anchor = "bottom", at = { 0, 40 }, key = "SHARED_21", label_name = "close_txt" },
    },
}
