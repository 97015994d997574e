-- The wheel of fortune on its stage. Its parts come and go: dial_stage.cpp knows where they stand.
local t = require "theme"
local wheel = require "shared/wheel"
local common, art = "ui_atlas/common/", "ui_atlas/activity/"

local function task(i)
    return t.row{ "task_" .. i, anchor = "top", at = { 0, -(i - 1) * 88 }, size = { 280, 80 }, mirrored = true,
        node{ "icon_img", anchor = "left", at = { 10, 1 }, size = { 56, 56 }, image = { art .. "task_play", touch = false } },
        t.text{ "label_txt", anchor = "right", at = { -10, 15 }, size = { 198, 34 }, type = 21, bold = true, align = "left", overflow = "shrink" },
        t.text{ "progress_txt", anchor = "right", at = { -10, -16 }, size = { 198, 28 }, type = 20, color = "muted", font = "digits", align = "left", overflow = "shrink" },
        node{ "mask", anchor = "right", at = { -8, -14 }, size = { 34, 34 }, hidden = true, image = { common .. "goal_met", touch = false } } }
end

-- off: where it stands, as seen from the middle of the node that moves
local function tasks(parent, ground, rows, off, title)
    return node{ parent, size = { 0, 0 },
        t.panel{ ground, at = { off, 30 }, size = { 326, 372 },
            t.text{ "title_txt", anchor = "top", at = { 0, -24 }, size = { 270, 38 }, type = 25, bold = true, key = title, overflow = "shrink" },
            node{ rows, anchor = "bottom", at = { 0, 30 }, size = { 280, 256 }, each(3, task) } } }
end

local questions = { "LUCKY_SPIN_RULE_1", "LUCKY_SPIN_RULE_2", "LUCKY_SPIN_RULE_3", "LUCKY_SPIN_RULE_4" }
local function rule(i)
    return node{ "rulesItem_" .. i, size = { 820, 74 }, column = { spacing = 4, align = "top" }, fit = "height",
        t.wood_button{ "rulesItem" .. i .. "_tr", size = { 820, 74 }, type = 26, key = questions[i + 1] },
        node{ "itemContent", size = { 800, 96 }, hidden = true, image = { common .. "panel_inner", touch = false },
              t.text{ "label", fill = true, margin = { 24, 8, 24, 10 }, type = 23, overflow = "shrink" } } }
end

return node{ "dial_view", fill = true, curves = wheel.curves,
    wheel.room(),
    node{ "light_img", at = { 0, 60 }, size = { 1200, 900 }, image = { common .. "glow", color = "#ffffffb0", touch = false } },
    node{ "constNode", fill = true,
        wheel.curtain("curtainLeft_tr", "left"), wheel.curtain("curtainRight_tr", "right"),
        node{ "titlePanel_tr", size = { 0, 0 },
            t.title_bar{ "title_tr", at = { 0, -62 }, size = { 480, 70 }, title_key = "LUCKY_SPIN_TITLE_2" } } },
    node{ "spinNode_tr", fill = true,
        tasks("outCircleTaskParentNode_tr", "outCircleBg", "outCircleTaskNode_tr", -482, "LUCKY_SPIN_02"),
        tasks("inCircleTaskParentNode_tr", "inCircleBg", "inCircleTaskNode_tr", 60, "LUCKY_SPIN_03"),
        node{ "bottomBg1_tr", at = { 0, -218 }, size = { 560, 90 }, image = { common .. "shadow_round", touch = false } },
        node{ "dialContentNode", at = { 0, 68 }, size = { 0, 0 },
            node{ "dialBottomNode0_tr", size = { 0, 0 },
                node{ "bottomBg2_tr", at = { 0, -266 }, size = { 460, 100 }, image = { art .. "pedestal", type = "simple", touch = false } },
                node{ "bottomBg0_tr", at = { 0, -266 }, size = { 460, 100 }, image = { art .. "pedestal", type = "simple", touch = false } },
                t.text{ "hint_txt", at = { 0, -408 }, size = { 660, 32 }, type = 22, color = "cream", key = "LUCKY_SPIN_HINT", overflow = "shrink" },
                t.text{ "unlockLabel_txt", at = { 0, -274 }, size = { 360, 36 }, type = 22, color = "cream", bold = true, overflow = "shrink" },
                node{ "surplusTimeNode_tr", at = { 0, -274 }, size = { 220, 40 },
                    node{ "bg", fill = true,
                        node{ "clock_img", anchor = "left", at = { 14, 0 }, size = { 30, 30 }, image = { common .. "icon_clock", touch = false } },
                        t.text{ "surplusTimeLabel_txt", anchor = "right", at = { -10, 0 }, size = { 150, 38 }, type = 26, bold = true, color = "money", font = "digits" } } } },
            wheel.new{ "dialNode_tr", scale = 0.9 },
            node{ "unlock_img", size = { 120, 120 }, hidden = true, image = { common .. "lock", touch = false } } },
        node{ "dialWorkMask_tr", fill = true, hidden = true, image = { color = "#14070a40" } },
        node{ "OpenRewardNode_tr", fill = true,
            node{ "tutorialHandle_tr", size = { 84, 88 }, hidden = true, image = { "ui_atlas/tutorial/hand1", touch = false } },
            t.gold_button{ "btnCollect_tr", at = { 0, -200 }, size = { 320, 92 }, type = 32, key = "LUCKY_SPIN_COLLECT", button = false, hidden = true } },
        node{ "btnListNode_tr", fill = true,
            t.icon_button{ "btnBack_tr", icon = "icon_back", anchor = "top left", at = { 20, -16 }, size = { 72, 74 }, button = false, mirrored = true, changes_side = true },
            t.icon_button{ "btnRules_tr", icon = "icon_help", anchor = "top right", at = { -20, -16 }, size = { 72, 74 }, button = false, changes_side = true },
            t.gold_button{ "btnPlayNow_tr", anchor = "bottom right", at = { -20, 20 }, size = { 220, 76 }, key = "PRIX_BUTTON_2", button = false, hidden = true } } },
    node{ "SettlementNode_tr", size = { 760, 520 }, pivot = { 0.5, 0.5 }, hidden = true,
        node{ "effectNode", fill = true,
            node{ "glow_img", size = { 860, 760 }, image = { common .. "glow", touch = false } },
            node{ "lightEffect_tr", size = { 680, 680 }, pivot = { 0.5, 0.5 }, image = { common .. "rays", color = "#ffe49ac0", touch = false } },
            node{ "starsEffect_tr", at = { 0, 40 }, size = { 560, 380 }, opacity = 1, image = { art .. "glitter", touch = false } } },
        node{ "blueBar_tr", anchor = "bottom", at = { 0, 130 }, size = { 520, 92 }, image = { common .. "ribbon_gold", touch = false },
            t.text{ "word_txt", fill = true, margin = { 74, 8, 74, 22 }, type = 32, bold = true, key = "AWARD_TITLE", overflow = "shrink" } },
        node{ "uimask", at = { 0, 80 }, size = { 170, 170 }, node{ "headImage", size = { 160, 160 }, circle = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } },
              node{ "frame_img", size = { 184, 184 }, image = { "ui_atlas/table/head_frame_gold", touch = false } } },
        node{ "rewardCoinsItem_tr", anchor = "bottom", at = { 0, 36 }, size = { 420, 76 },
            t.dark_panel{ "bar_brown4", fill = true,
                node{ "coinsIcon_img", anchor = "left", at = { 22, 0 }, size = { 48, 48 }, image = { common .. "icon_coin2", touch = false } },
                t.text{ "coinsLabel_txt", fill = true, margin = { 84, 4, 24, 4 }, type = 36, bold = true, color = "money", font = "digits", overflow = "shrink" } } },
        node{ "rewardTableItem_tr", size = { 0, 0 }, hidden = true } },
    node{ "rulesNode_tr", fill = true, hidden = true, column = { spacing = 10, align = "center" },
        node{ "rulesEvent_tr", fill = true, element = { ignored = true }, image = { color = "#140a0560" } },
        t.panel{ "panel_img", size = { 940, 620 }, element = { ignored = true },
            t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 440, 72 }, title_key = "LUCKY_SPIN_RULES" } },
        node{ "btnRulesClose_tr", changes_side = true, at = { 448, 288 }, size = { 74, 76 }, element = { ignored = true }, image = common .. "round_red",
              node{ "icon_img", at = { 0, 3 }, size = { 38, 38 }, image = { common .. "icon_close", touch = false } } },
        each(4, function(i) return rule(i - 1) end) },
}
