-- The tournament's rounds: the own rank, and whether another table follows.
local t, parts = require "theme", require "shared/result_parts"

local function bar(name, y)
    return node{ name, at = { 0, y }, size = { 300, 4 }, image = { "ui_atlas/common/progress_fill", type = "filled", fill = "horizontal", amount = 0, touch = false } }
end

return require "shared/round_list"{ "jiesuan_prix_view", strip = { 760, 159 }, foot = 100, stays = true, money = "icon_chip",
    node{ "willBegin_tr", anchor = "bottom right", at = { -40, 10 }, size = { 340, 76 }, hidden = true, image = { "ui_atlas/common/row_dark", touch = false },
        bar("willBeginTop_img", 26), bar("willBeginDown_img", -26),
        t.text{ "willBeginLabel_txt", fill = true, margin = { 20, 10, 20, 10 }, type = 30, bold = true, color = "money", overflow = "shrink" } },
    node{ "opPlan", fill = true, mirrored = true,
        node{ "noGame_tr", anchor = "bottom left", at = { 40, 16 }, size = { 700, 64 }, image = { "ui_atlas/common/row_dark", touch = false },
            t.text{ "noGame_txt", fill = true, margin = { 24, 4, 24, 8 }, type = 25, color = "cream", overflow = "shrink" } },
        node{ "nextGame_tr", fill = true, mirrored = true,
            parts.leave{ "opPlanBtn1_tr" }, parts.go_on{ "opPlanBtn2_tr", label = "", label_name = "opPlanBtn2_txt" } } },
}
