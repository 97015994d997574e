-- A friend invites: the player and the host side by side, between them what is to be played.
local t = require "theme"
local people = require "shared/people_parts"

local function player(side, mark)
    return node{ "friendItem", fill = true, image = "ui_atlas/common/panel_dark",
        node{ "interval" .. mark .. "_img", at = { 0, -60 }, size = { 240, 4 }, image = { "ui_atlas/common/divider", touch = false } },
        node{ "headNode", anchor = "top", at = { 0, -28 }, size = { 180, 180 }, mirrored = true,
            node{ "headMask", size = { 150, 150 }, mask = "circle",
                  node{ "head" .. mark .. "_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
            node{ "frame_img", fill = true, image = { "ui_atlas/table/head_frame", touch = false } },
            t.level{ "icon_star", anchor = "bottom right", at = { 6, 2 }, size = { 60, 60 }, words = "lv" .. mark .. "_txt" } },
        node{ "infoNode", anchor = "bottom", at = { 0, 20 }, size = { 280, 110 }, mirrored = true,
            t.text{ "name" .. mark .. "_txt", anchor = "top", size = { 270, 46 }, type = 28, bold = true, color = "cream", overflow = "shrink" },
            people.purse("coin" .. mark .. "_txt", -62, "money") },
    }
end

local function row(i)
    return t.text{ "title" .. i .. "_txt", anchor = "top left", at = { 34, -78 - (i - 1) * 78 }, size = { 188, 64 }, key = i == 1 and "MES_GAME_01" or nil,
        color = "muted", align = "left", overflow = "shrink", mirrored = true,
        t.inner_panel{ "bg", anchor = "left", at = { 196, 0 }, size = { 250, 64 },
            t.text{ "value" .. i .. "_txt", fill = true, margin = { 14, 4, 14, 4 }, type = 26, bold = true, overflow = "shrink" } } }
end

return node{ "private_room", fill = true,
    node{ "bg_tr", fill = true, image = "ui_atlas/lobby/room" },
    node{ "shade_img", fill = true, image = { color = "#140a0560" } },
    node{ "ViewNode_tr", fill = true, mirrored = true,
        node{ "left_tr", at = { -442, 60 }, size = { 320, 400 }, player("left", "L") },
        node{ "right_tr", at = { 442, 60 }, size = { 320, 400 }, mirrored = true, player("right", "R"),
            t.wood_button{ "btnBlock_tr", anchor = "bottom right", at = { 4, -174 }, size = { 200, 64 }, type = 24, key = "PROFILE_BLOCK" } },
        node{ "middle_tr", at = { 0, 60 }, size = { 520, 440 }, mirrored = true,
            t.panel{ "panel_img", fill = true },
            each(4, row),
            t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "INVITE_TITLE", size = { 400, 76 } } },
        node{ "btngroup_tr", at = { 0, -282 }, size = { 640, 100 }, mirrored = true,
            t.wood_button{ "levelupClose_tr", anchor = "left", size = { 300, 96 }, mirrored = true,
                t.text{ "leave_tr", fill = true, margin = { 20, 6, 76, 16 }, key = "INVITE_LATER", type = 28, bold = true, color = "cream", overflow = "shrink" },
                t.text{ "countDown_txt", anchor = "right", at = { -18, 5 }, size = { 58, 60 }, text = "10", type = 30, color = "money", font = "digits" } },
            t.gold_button{ "btnPolicy_tr", anchor = "right", size = { 300, 96 },
                t.text{ "accept_tr", fill = true, margin = { 20, 6, 20, 16 }, key = "INVITE_JOIN", type = 32, bold = true, overflow = "shrink" } } },
    },
}
