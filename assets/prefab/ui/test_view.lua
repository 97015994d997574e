-- The smallest pop-up: one button that closes it.
local t = require "theme"

return node{ "test_view", fill = true,
    t.shade{ "mask_tr" },
    node{ "ViewNode_tr", size = { 480, 280 },
        t.panel{ "bg", fill = true, t.green_button{ "btn_tr", key = "SHARED_1" } } },
}
