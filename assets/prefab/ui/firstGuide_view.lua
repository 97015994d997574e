-- Before the first table of a game: learn it, or go on.
local t = require "theme"

return node{ "firstGuide_view", fill = true,
    t.shade{ "mask_tr" },
    node{ "ViewNode_tr", size = { 720, 420 },
        t.panel{ "bg", fill = true, mirrored = true,
            node{ "face", anchor = "top", at = { 0, 62 }, size = { 150, 150 },
                node{ "mask", size = { 134, 134 }, mask = "circle",
                    node{ "face", fill = true, image = { "ui_atlas/headImage/photoimg_3", touch = false } } },
                node{ "frame", fill = true, image = { "ui_atlas/table/head_frame", touch = false } } },
            t.text{ "content_txt", anchor = "top", at = { 0, -104 }, size = { 600, 150 }, type = 32, bold = true },
            t.wood_button{ "skip_tr", anchor = "bottom", at = { -166, 42 }, size = { 290, 84 }, key = "TUT_SKIP" },
            t.gold_button{ "btn_tr", anchor = "bottom", at = { 166, 42 }, size = { 290, 84 }, key = "TUT_SHOW_ME" } } },
}
