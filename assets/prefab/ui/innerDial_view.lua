-- The tasks of the wheel of fortune, as they stand at a table.
local t = require "theme"
local common = "ui_atlas/common/"

-- "choose" lies over the open one.
local function tab(name, x, key)
    local function label(color)
        return t.text{ "label_txt", fill = true, margin = { 16, 4, 16, 4 }, type = 23, bold = true, color = color, key = key, overflow = "shrink" }
    end
    return node{ name, anchor = "top", at = { x, -48 }, size = { 290, 54 }, changes_side = true, image = common .. "tab", label("cream"),
        node{ "choose", fill = true, hidden = true, image = { common .. "tab_on", touch = false }, label("ink") } }
end

local function page(name)
    return node{ name, anchor = "bottom", at = { 0, 32 }, size = { 660, 206 }, mirrored = true,
        t.text{ "titleDesLabel", size = { 0, 0 }, hidden = true },
        each(3, function(i)
            return node{ "item_" .. i - 1, anchor = "left", at = { (i - 1) * 222, 0 }, size = { 214, 206 },
                t.inner_panel{ "ground_img", fill = true },
                node{ "notFinishNode", anchor = "top", at = { 0, -16 }, size = { 70, 70 }, image = { "ui_atlas/activity/task_play", touch = false } },
                node{ "finishNode", anchor = "top", at = { 0, -16 }, size = { 70, 70 }, hidden = true, image = { common .. "goal_met", touch = false } },
                t.text{ "conditionDesLabel", anchor = "bottom", at = { 0, 56 }, size = { 190, 60 }, type = 23, bold = true, overflow = "shrink" },
                t.text{ "progressLabel", anchor = "bottom", at = { 0, 18 }, size = { 186, 34 }, type = 24, bold = true, font = "digits", overflow = "shrink" } }
        end) }
end

return node{ "innerDial_view", fill = true,
    t.shade{ "back_tr", margin = { 0, -500, 0, -500 } },  -- it slides with the panel, and covers the table all the while
    t.panel{ "mainNode", anchor = "top", at = { 0, -38 }, size = { 740, 362 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 400, 72 }, title_key = "LUCKY_SPIN_TITLE_2" },
        t.tab_line{ anchor = "top", at = { 0, -100 }, size = { 656, 2 } },
        tab("btnTabInside", -151, "LUCKY_SPIN_03"), tab("btnTabOutside", 151, "LUCKY_SPIN_02"),
        t.icon_button{ "btnClose", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false },
        page "inside_tr", page "outside_tr" },
}
