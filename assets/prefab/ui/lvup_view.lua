-- A new level, and what comes with it.
local t = require "theme"
local common = "ui_atlas/common/"

local function reward(name, picture, words)
    return t.panel{ name, size = { 270, 190 }, hidden = true,
        node{ "icon_img", anchor = "top", at = { 0, -20 }, size = { 88, 88 }, image = { picture, touch = false } },
        t.text{ words, anchor = "bottom", at = { 0, 20 }, size = { 206, 60 }, type = 23, bold = true } }
end

return node{ "lvup_view", fill = true,
    t.shade{ "maskUI_tr" },
    node{ "viewNode_tr", at = { 0, 130 }, size = { 420, 300 }, opacity = { 1, touch = false }, pivot = { 0.5, 0.5 },
        node{ "effectBg_tr", at = { 0, 30 }, size = { 420, 420 }, rotate = { flat = true }, image = { common .. "rays", color = "#ffe49a90", touch = false } },
        node{ "stars_tr", at = { 0, 40 }, size = { 190, 190 }, image = { common .. "star", touch = false } },
        node{ "startsEffect_tr", at = { 0, 40 }, size = { 400, 240 }, each(6, function(i)
            return node{ "star_" .. i, at = { ({ -170, -130, -60, 70, 140, 180 })[i], ({ -20, 70, 110, 108, 60, -30 })[i] }, size = { 34, 34 }, image = { common .. "star", touch = false } } end) },
        t.text{ "level_txt", at = { 0, 28 }, size = { 90, 70 }, type = 46, bold = true, font = "digits", overflow = "shrink" },
        node{ "lvUpWord_tr", anchor = "bottom", at = { 0, 10 }, size = { 400, 76 }, image = { common .. "ribbon_gold", touch = false },
              t.text{ "word_txt", fill = true, margin = { 60, 6, 60, 18 }, type = 28, bold = true, key = "LEVEL_UP", overflow = "shrink" } },
        t.text{ "mail_txt", at = { 0, -162 }, size = { 620, 32 }, type = 21, bold = true, color = "cream", key = "LEVEL_MAIL", overflow = "shrink" } },
    node{ "rewardNode_tr", at = { 0, -172 }, size = { 900, 200 }, mirrored = true, opacity = { 1, touch = false },
        reward("coinNode_tr", common .. "coins_3", "coin_txt"), reward("privateNode_tr", "ui_atlas/levelup/privatetable", "private_txt"),
        reward("chatNode_tr", common .. "icon_chat", "chat_txt") },
    t.icon_button{ "btnClose_tr", at = { 310, 205 }, changes_side = true, size = { 74, 76 }, icon = "icon_close", color = "red", hidden = true },
}
