-- Five rewards for five videos.
local t = require "theme"
local common = "ui_atlas/common/"

local function slot(i)
    return node{ "slot_" .. i, size = { 178, 236 },
        node{ "ground_img", fill = true, image = { "ui_atlas/sevensign/sign_bg2", touch = false } },
        node{ "light", fill = true, margin = { -5, -5, -5, -5 }, hidden = true, image = { "ui_atlas/sevensign/frame", touch = false },
              node{ "rays_img", at = { 0, 22 }, size = { 170, 170 }, image = { common .. "rays", color = "#ffc94ac0", touch = false } } },
        node{ "icon", at = { 0, 22 }, size = { 104, 96 }, image = { "ui_atlas/sevensign/sign_gold1", aspect = true, touch = false } },
        t.text{ "numlabel", anchor = "bottom", at = { 0, 24 }, size = { 150, 42 }, type = 30, bold = true, font = "digits", overflow = "shrink" },
        node{ "signed", at = { 42, -8 }, size = { 58, 58 }, hidden = true, image = { common .. "goal_met", touch = false } },
        node{ "itemSurplusTimeNode", anchor = "top", at = { 0, -8 }, size = { 158, 36 }, hidden = true,
              image = { common .. "toast", touch = false },
              t.text{ "timeLabel", fill = true, margin = { 10, 2, 10, 4 }, type = 21, color = "cream", font = "digits", overflow = "shrink" } } }
end

return node{ "rewardsFromAds_view", fill = true,
    t.shade{ "mask_tr" },
    t.panel{ "ViewNode_tr", size = { 1080, 590 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { 460, 72 }, title_key = "WATCH_title_1" },
        node{ "constNode", fill = true,
            node{ "bar_blue2", fill = true,
                t.text{ "surplusTime_txt", anchor = "top", at = { 0, -48 }, size = { 500, 36 }, type = 23, color = "muted", overflow = "shrink" },
                t.icon_button{ "btnClose1_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } } },
            t.text{ "curRewardLabel_txt", anchor = "bottom", at = { 0, 150 }, size = { 940, 50 }, type = 27, bold = true, overflow = "shrink" } },
        node{ "RewardNode", anchor = "top", at = { 0, -96 }, size = { 980, 240 }, mirrored = true, row = { spacing = 18, align = "center" }, each(5, slot) },
        node{ "btnNode", anchor = "bottom", at = { 0, 44 }, size = { 460, 100 },
            node{ "normalStateNode_tr", fill = true,
                t.gold_button{ "btnWathchAds_tr", size = { 440, 96 }, button = false,
                    node{ "DetailInfoBtn_tr", fill = true, hidden = true, mirrored = true,
                        t.text{ "label", anchor = "left", at = { 42, 4 }, size = { 176, 50 }, type = 27, bold = true, align = "right", overflow = "shrink" },
                        node{ "icon_coin", at = { 34, 4 }, size = { 48, 48 }, image = { common .. "icon_coin2", touch = false } },
                        node{ "icon_diamond", at = { 34, 4 }, size = { 48, 48 }, image = { common .. "icon_diamond", touch = false } },
                        t.text{ "curRewardNumLabel_txt", anchor = "right", at = { -22, 4 }, size = { 130, 50 }, type = 31, bold = true, align = "left", font = "digits", overflow = "shrink" } },
                    node{ "watchVideoBtn_tr", fill = true, mirrored = true,
                        node{ "video_img", anchor = "left", at = { 44, 4 }, size = { 58, 58 }, image = { "ui_atlas/lobby/video", touch = false } },
                        t.text{ "label", anchor = "right", at = { -34, 4 }, size = { 288, 50 }, type = 29, bold = true, key = "WATCH_button_1", overflow = "shrink" } } } },
            node{ "gainedStateNode_tr", fill = true, hidden = true,
                t.wood_button{ "btnNextRewardSurplus_tr", size = { 360, 90 }, mirrored = true,
                    node{ "clock_img", anchor = "left", at = { 40, 4 }, size = { 42, 42 }, image = { common .. "icon_clock", touch = false } },
                    t.text{ "nextSurplus_txt", fill = true, margin = { 92, 8, 40, 18 }, type = 31, bold = true, color = "cream", font = "digits", overflow = "shrink" } } } } },
}
