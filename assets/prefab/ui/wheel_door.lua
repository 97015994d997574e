-- The way from the lobby to the wheel of fortune.
local art = "ui_atlas/activity/"

return node{ "wheel_door", anchor = "top right", at = { -622, -8 }, size = { 96, 96 }, pivot = { 0.5, 0.5 }, changes_side = true, image = { color = "#00000000" },
    node{ "rim_img", size = { 94, 94 }, image = { art .. "wheel_rim", type = "simple", touch = false } },
    node{ "wheel_img", size = { 80, 80 }, pivot = { 0.5, 0.5 }, image = { art .. "wheel_outer", type = "simple", touch = false } },
    node{ "hub_img", size = { 34, 34 }, image = { art .. "wheel_hub", type = "simple", touch = false } },
    node{ "point_img", anchor = "top right", at = { 2, 2 }, size = { 30, 30 }, hidden = true, image = { "ui_atlas/lobby/pop_msg_red", touch = false } },
}
