-- The gifts for a day's rounds: the panel below the button of every table.
local t = require "theme"
local common = "ui_atlas/common/"

return function(o)
    o = o or {}
    o[1], o.anchor, o.at, o.size, o.hidden = "Ol_rewards_win_tr", "top right", o.at or { -14, -96 }, { 790, 216 }, true
    o.mirrored = true
    o.image = o.image or common .. "row_dark"  -- heads and cards lie below it
    o[2] = node{ "steps", anchor = "right", at = { -18, 0 }, size = { 650, 180 }, mirrored = true, row = { spacing = 10, align = "center" },
        each(5, function(i)
            return node{ "rewards_schedule" .. i .. "_tr", size = { 122, 176 },
                t.text{ "rewards_schedule", anchor = "top", size = { 112, 32 }, type = 20, bold = true, color = "cream", text = { "", markup = true }, overflow = "shrink" },
                node{ "coins_img", anchor = "top", at = { 0, -30 }, size = { 62, 56 }, image = { "ui_atlas/sevensign/sign_gold" .. i + 1, aspect = true, touch = false } },
                t.gold_button{ "rewards_get", anchor = "bottom", size = { 112, 62 }, button = false, type = 22, key = "EMAIL_COLLECT",
                    t.text{ "rewards_get", anchor = "top", at = { 0, 28 }, size = { 112, 30 }, type = 23, bold = true, font = "digits", color = "money", overflow = "shrink" } },
                node{ "rewards_induce", anchor = "bottom", at = { 0, 8 }, size = { 48, 48 }, hidden = true, image = { common .. "goal_met", touch = false } } }
        end) }
    -- What the button says, with its name: beside it stand rounds.
    o[4] = t.text{ "reached_txt", anchor = "top left", at = { 10, -18 }, size = { 104, 32 }, type = 21, bold = true, color = "cream", text = { "", markup = true }, overflow = "shrink" }
    -- To the tasks of the wheel of fortune.
    o[3] = node{ "wheel_btn", anchor = "left", at = { 16, 0 }, size = { 92, 92 }, pivot = { 0.5, 0.5 }, image = { "ui_atlas/activity/wheel_rim", type = "simple" },
        node{ "wheel_img", size = { 78, 78 }, image = { "ui_atlas/activity/wheel_outer", type = "simple", touch = false } },
        node{ "hub_img", size = { 34, 34 }, image = { "ui_atlas/activity/wheel_hub", type = "simple", touch = false } } }
    return t.dark_panel(o)
end
