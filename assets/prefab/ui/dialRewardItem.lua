-- One thing that the wheel has brought.
local t = require "theme"
local art = "ui_atlas/activity/"

return node{ "dialRewardItem", size = { 150, 150 }, pivot = { 0.5, 0.5 }, opacity = 1,
    node{ "lightEffect", size = { 230, 230 }, pivot = { 0.5, 0.5 }, image = { art .. "luckspin_light1", touch = false } },
    node{ "ItemNode", size = { 150, 150 },
        node{ "itemBg", size = { 150, 150 }, image = { art .. "luckspin_bonus2", type = "simple", touch = false },
            node{ "onlyText", fill = true, t.text{ "content", fill = true, margin = { 18, 30, 18, 30 }, type = 44, bold = true, color = "cream", overflow = "shrink" } },
            node{ "IconAndText", fill = true,
                node{ "pic", at = { 0, 17 }, size = { 92, 84 }, scale = 0.8, pivot = { 0.5, 0.5 }, image = { "ui_atlas/sevensign/sign_gold7", touch = false } },
                t.text{ "labelDes", anchor = "bottom", at = { 0, 21 }, size = { 104, 32 }, type = 24, bold = true, font = "digits", text = { "", outline = "#fff6e2" }, overflow = "shrink" } } } },
}
