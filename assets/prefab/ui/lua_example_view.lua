local t = require "theme"

return node{ "lua_example_view", fill = true,
    t.shade{ "mask_tr" },
    t.dialog{ "ViewNode_tr", size = { 560, 360 }, title_key = "SHARED_22",
        t.text{ "hello_txt", at = { 0, 30 }, size = { 460, 120 }, type = 40, align = "center" },
        t.gold_button{ "count_btn", anchor = "bottom", at = { 0, 44 }, key = "SHARED_18" },
    },
}
