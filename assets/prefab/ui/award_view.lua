-- What was given, in a burst of light.
local t = require "theme"
local common = "ui_atlas/common/"

local function currencies(gold, gem, size, anchor, at)
    local function picture(name, sprite)
        return node{ name, anchor = anchor, at = at, size = size, hidden = name == "gem_tr", image = { common .. sprite, touch = false } }
    end
    return { picture("gold_tr", gold), picture("gem_tr", gem) }
end

return node{ "award_view", fill = true,
    t.shade{ "maskUI_tr", image = { color = "#140a05f8" } },
    node{ "viewNode_tr", at = { 0, 70 }, size = { 760, 420 },
        node{ "glow_img", at = { 0, 60 }, size = { 760, 620 }, image = { common .. "glow", touch = false } },
        node{ "effectBg_tr", at = { 0, 60 }, size = { 620, 620 }, pivot = { 0.5, 0.5 }, image = { common .. "rays", color = "#ffe49ac0", touch = false } },
        node{ "startsEffect_img", at = { 0, 70 }, size = { 460, 300 }, image = { "ui_atlas/activity/glitter", color = "#ffffff00", touch = false } },
        node{ "stars_tr", at = { 0, 90 }, size = { 200, 200 }, pivot = { 0.5, 0.5 }, currencies("coins_3", "gems", { 190, 190 }) },
        node{ "lvUpWord_tr", at = { 0, -40 }, size = { 520, 92 }, pivot = { 0.5, 0.5 }, image = { common .. "ribbon_gold", touch = false },
              t.text{ "word_txt", fill = true, margin = { 74, 8, 74, 22 }, type = 34, bold = true, key = "AWARD_TITLE", overflow = "shrink" } },
        t.text{ "describe_txt", at = { 0, -142 }, size = { 760, 84 }, pivot = { 0.5, 0.5 }, type = 30, color = "cream", bold = true, overflow = "shrink" } },
    -- The sum stands above its button: on it, it would read like a price.
    t.gold_button{ "btnOk_tr", at = { 0, -244 }, size = { 280, 84 }, opacity = 1, mirrored = true, type = 32, key = "EMAIL_COLLECT",
        t.text{ "collectCoin_txt", at = { 29, 84 }, size = { 0, 60 }, fit = "width", mirrored = true, type = 44, bold = true, font = "digits", color = "money",
                currencies("icon_coin2", "icon_diamond", { 50, 50 }, "left", { -58, 0 }) } },
}
