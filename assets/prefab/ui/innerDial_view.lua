-- The tasks of the wheel of fortune, as they stand at a table.
local t = require "theme"
local common = "ui_atlas/common/"

local function tab(name, x, key)
    return node{ name, anchor = "top", at = { x, -78 }, size = { 300, 58 }, image = { "ui_atlas/cards/pj_btn1", type = "sliced" },
        t.text{ "label_txt", fill = true, margin = { 16, 4, 16, 8 }, type = 23, bold = true, color = "cream", key = key, overflow = "shrink" } }
end

local function page(name)
    return node{ name, anchor = "bottom", at = { 0, 26 }, size = { 660, 240 },
        t.text{ "titleDesLabel", size = { 0, 0 }, hidden = true },
        each(3, function(i)
            return node{ "item_" .. i - 1, anchor = "left", at = { (i - 1) * 222, 0 }, size = { 214, 230 },
                t.inner_panel{ "ground_img", fill = true },
                node{ "notFinishNode", anchor = "top", at = { 0, -22 }, size = { 76, 76 }, image = { "ui_atlas/activity/task_play", touch = false } },
                node{ "finishNode", anchor = "top", at = { 0, -22 }, size = { 76, 76 }, hidden = true, image = { common .. "goal_met", touch = false } },
                t.text{ "conditionDesLabel", anchor = "bottom", at = { 0, 60 }, size = { 186, 60 }, type = 23, bold = true, overflow = "shrink" },
                t.text{ "progressLabel", anchor = "bottom", at = { 0, 20 }, size = { 186, 34 }, type = 24, bold = true, font = "digits", overflow = "shrink" } }
        end) }
end

return node{ "innerDial_view", fill = true,
    node{ "back_tr", fill = true, image = { color = "#00000000" } },
    t.panel{ "mainNode", anchor = "top", at = { 0, 20 }, size = { 740, 430 },
        t.text{ "title_txt", anchor = "top", at = { 0, -32 }, size = { 520, 44 }, type = 28, bold = true, key = "LUCKY_SPIN_TITLE_2", overflow = "shrink" },
        tab("btnTabInside", -150, "LUCKY_SPIN_03"), tab("btnTabOutside", 150, "LUCKY_SPIN_02"),
        t.icon_button{ "btnClose", icon = "icon_close", color = "red", anchor = "top right", at = { 8, -26 }, button = false },
        page "inside_tr", page "outside_tr" },
}
