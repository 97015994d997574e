-- Why the servers are closed. The button closes it, and so does a tap beside the panel.
local t = require "theme"

return node{ "notify_view", fill = true,
    t.shade{ "back_tr" },
    t.panel{ "root_tr", size = { 760, 460 }, scale = 0.6,
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "NET_6" },
        node{ "clock_img", anchor = "top", at = { 0, -62 }, size = { 72, 72 }, image = { "ui_atlas/common/icon_clock", color = "muted", touch = false } },
        node{ "scroll", fill = true, margin = { 56, 146, 56, 136 }, scroll = { content = "Viewport/Content", viewport = "Viewport", bar = "bar_tr" },
            node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                node{ "Content", anchor = "top", fill = "width", column = { expand = "width" }, fit = "height",
                    t.text{ "Content_txt", type = 28, align = "center top", fit = "height" } } },
            t.scroll_bar{ at = { 28, 0 } } },
        t.gold_button{ "btnSure_tr", anchor = "bottom", at = { 0, 42 }, size = { 270, 78 }, key = "SHARED_1" },
    },
}
