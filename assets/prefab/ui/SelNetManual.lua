-- For developers, on the log-in view: which log-in server to use.
local t = require "theme"

return node{ "SelNetManual", size = { 260, 56 },
    node{ "drop", fill = true, image = "ui_atlas/common/row", drop_down = { label = "label", list = "list", row = "list/row" },
        t.text{ "label", fill = true, size = 22, color = "ink" },
        node{ "list", anchor = "top", at = { 0, -56 }, size = { 260, 420 }, hidden = true, image = "ui_atlas/common/row",
              column = { control = "width" },
            node{ "row", size = { 260, 42 }, hidden = true, image = { color = "#00000000" }, button = true,
                t.text{ "text", fill = true, size = 20, color = "ink" } },
        },
    },
}
