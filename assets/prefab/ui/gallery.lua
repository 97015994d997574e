-- The living manual: pages at the left, the chosen one beside them.
local t = require "theme"

return node{ "gallery", fill = true, image = "ui_atlas/table/lobby",
    node{ "page_tr", fill = true, margin = { 256, 12, 12, 12 } },
    t.dark_panel{ "rail_tr", anchor = "left", fill = "height", at = { 14, 0 }, size = { 232, 0 }, margin = { 0, 14, 0, 14 },
        node{ "logo_img", anchor = "top", at = { 0, -14 }, size = { 200, 86 }, image = { "ui_atlas/common/logo", touch = false } },
        node{ "pages_tr", anchor = "top", at = { 0, -116 }, size = { 204, 400 }, toggle_group = true,
            column = { spacing = 2 }, fit = "height",
            node{ "tab_tr", size = { 204, 31 }, image = "ui_atlas/common/row_dark", toggle = { mark = "on_img", group = "..", shrinks = false },
                t.text{ "label_txt", fill = true, margin = { 20, 0, 10, 2 }, type = 20, color = "cream", align = "left" },
                node{ "on_img", fill = true, image = { "ui_atlas/common/row", touch = false },
                    t.text{ "label_txt", fill = true, margin = { 20, 0, 10, 2 }, type = 20, bold = true, align = "left" } } } },
        t.drop_down{ "language_tr", anchor = "bottom", at = { 0, 16 }, size = { 204, 52 }, up = true,
                     options = { "English", "中文", "हिन्दी", "ગુજરાતી", "मराठी", "বাংলা", "اردو" } },
    },
    t.icon_button{ "menu_btn", icon = "icon_menu", anchor = "top right", at = { -18, -14 }, hidden = true },
}
