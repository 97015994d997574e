-- Why the servers are closed, at any length.
local t = require "theme"

return require "shared/message_box"{ "maintainNotify_view", scroll = { content = "Mask/content_txt", viewport = "Mask", bar = "bar_tr" },
    content = { node{ "Mask", fill = true, mask = true, image = { color = "#00000000" },
                    t.text{ "content_txt", anchor = "top", fill = "width", type = 28, align = "center top", fit = "height" } },
        t.scroll_bar{ at = { 16, 0 } } },
}
