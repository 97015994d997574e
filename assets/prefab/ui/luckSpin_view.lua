-- A spin for who came back.
local t = require "theme"
local wheel = require "shared/wheel"
local common = "ui_atlas/common/"

return node{ "luckSpin_view", fill = true, curves = wheel.curves,
    node{ "mask_tr", fill = true, wheel.room(0.25), wheel.curtain("curtainLeft_img", "left", 0.25), wheel.curtain("curtainRight_img", "right", 0.25) },
    node{ "ViewNode_tr", size = { 900, 720 },
        node{ "glow_img", size = { 1100, 900 }, image = { common .. "glow", touch = false } },
        node{ "spinNode_tr", fill = true,
            node{ "dialContentNode", at = { 0, 10 }, size = { 700, 640 },
                wheel.new{ "dialNode_tr", at = { 0, 26 } },
                t.text{ "swipe_tr", at = { 0, -338 }, size = { 660, 38 }, type = 28, bold = true, color = "money", key = "LUCKY_SPIN_SWIPE", overflow = "shrink" },
                node{ "tutorialHandle_tr", size = { 84, 88 }, hidden = true, image = { "ui_atlas/tutorial/hand1", touch = false } } },
            t.title_bar{ "title_tr", anchor = "bottom", at = { 0, 50 }, size = { 440, 72 }, title_key = "LUCKY_SPIN_TITLE" },
            t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, -20 }, size = { 74, 76 }, button = false } } },
}
