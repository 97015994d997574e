-- Lies over the table for a whole lesson.
local t = require "theme"
local common, tutorial = "ui_atlas/common/", "ui_atlas/tutorial/"

-- Code moves it: y = 0 in sight, 175 above the edge.
local tips = node{ "TipsNode_tr", anchor = "top", size = { 860, 130 }, hidden = true,
    t.dark_panel{ "tipsBg", fill = true, margin = { 0, 10, 0, 6 }, mirrored = true,
        t.text{ "content_txt", fill = true, margin = { 34, 10, 220, 14 }, type = 27, color = "cream", align = "left" },
        t.gold_button{ "tipsSureBtn_tr", anchor = "right", at = { -20, 2 }, size = { 180, 72 }, label_name = "tipsBtnLabel_txt", label = "" },
    },
}

-- The guide and the words change sides: code places them.
local bubble = node{ "GuideTipsNode_tr", fill = true, hidden = true,
    node{ "guideTips_tr", size = { 640, 150 }, pivot = { 0.5, 0.5 }, image = common .. "tooltip",
        node{ "guider_tr", size = { 122, 122 }, pivot = { 0.5, 0.55 },
            node{ "mask", size = { 109, 109 }, mask = "circle",
                node{ "face", fill = true, image = { "ui_atlas/headImage/photoimg_3", touch = false } } },
            node{ "frame", fill = true, image = { "ui_atlas/table/head_frame", touch = false } },
        },
        t.text{ "guideTips_txt", size = { 420, 122 }, pivot = { 0.5, 0.5 }, type = 26, bold = true },
    },
}

local leave = node{ "noviceGuideLeaveView_tr", fill = true, hidden = true,
    t.shade{ "mask" },
    t.panel{ "ViewNode_tr", size = { 620, 380 }, mirrored = true,
        node{ "titleNode", anchor = "top", at = { 0, 30 }, size = { 400, 72 }, image = common .. "title_bar",
            t.text{ "popTitle_txt", fill = true, margin = { 40, 6, 40, 14 }, type = 30, bold = true, color = "cream", key = "TUT_TITLE", overflow = "shrink" } },
        t.text{ "popContent_txt", at = { 0, 34 }, size = { 520, 150 }, type = 28, bold = true, key = "TUT_LEAVE" },
        t.wood_button{ "btnPopClose_tr", anchor = "bottom", at = { -142, 40 }, size = { 250, 80 }, key = "TUT_TUT_UI_05" },
        t.gold_button{ "btnPopContinue_tr", anchor = "bottom", at = { 142, 40 }, size = { 250, 80 }, key = "TUT_GO_ON" },
    },
}

return node{ "noviceGuide_view", fill = true,
    bubble,
    tips,
    node{ "ContentNode", fill = true,
        node{ "arrow_tr", size = { 64, 78 }, pivot = { 0.5, 0 }, hidden = true, image = { tutorial .. "arrow", touch = false } },
        node{ "finger_tr", size = { 92, 96 }, pivot = { 0.41, 1.2 }, hidden = true, image = { tutorial .. "hand1", touch = false } },
    },
    t.icon_button{ "guideEvent_tr", size = { 84, 86 }, icon = "icon_check", color = "gold", hidden = true },
    node{ "BtnNode", fill = true,
        t.icon_button{ "btnLeave_tr", icon = "icon_exit", anchor = "top right", at = { -14, -12 }, size = { 64, 66 } } },
    leave,
}
