-- Seven days, and what the chosen one brings: so much, or twice that for a video.
local t = require "theme"
local common = "ui_atlas/common/"

local function half(o)
    o.size, o.anchor = { 530, 176 }, o.left and "left" or "right"
    o.left = nil
    return node(o)
end
local function words(title, content, key)
    return { t.text{ title, anchor = "top", at = { 0, -10 }, size = { 490, 38 }, type = 27, bold = true, key = key .. "_TITLE", overflow = "shrink" },
             t.text{ content, anchor = "top", at = { 0, -48 }, size = { 490, 34 }, type = 21, color = "muted", key = key .. "_TEXT", overflow = "shrink" } }
end
local function price(name, color)
    return { node{ "coin_img", anchor = "left", at = { 26, 4 }, size = { 42, 42 }, image = { common .. "icon_coin2", touch = false } },
             t.text{ name, fill = true, margin = { 74, 6, 24, 16 }, type = 31, color = color, bold = true, font = "digits", overflow = "shrink" } }
end

return node{ "sevenDayDaily_view", fill = true,
    t.shade{ "mask_tr" },
    t.panel{ "ViewNode_tr", size = { 1160, 600 },
        node{ "constNode", fill = true,
            node{ "title_img", anchor = "top", at = { 0, 30 }, size = { 620, 72 }, image = common .. "title_bar" },
            t.text{ "title_txt", anchor = "top", at = { 0, 24 }, size = { 540, 52 }, type = 30, color = "cream", bold = true, overflow = "shrink" },
            t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } } },
        node{ "signPartNode", anchor = "top", at = { 0, -66 }, size = { 1080, 250 },
            node{ "bar_darkbrown2", fill = true,
                node{ "Viewport", fill = true,
                    node{ "Content_tr", fill = true, mirrored = true, row = { spacing = 12, align = "center" } } } } },
        node{ "bonusDetailNode", anchor = "bottom", at = { 0, 44 }, size = { 1080, 196 },
            t.inner_panel{ "bar_darkbrown2", fill = true, mirrored = true,
                half{ "normalNode_tr", left = true, words("normalTitle_txt", "normalContent_txt", "DAY_BON_PLAIN"),
                    t.green_button{ "btnCollect_tr", anchor = "bottom", at = { 0, 12 }, size = { 270, 78 }, button = false, mirrored = true, price("normalRewardNum_txt", "cream") } },
                node{ "line_img", size = { 3, 140 }, image = { color = "#d2bd90", touch = false } },
                half{ "adsNode_tr", words("adsTitle_txt", "adsContent_txt", "DAY_BON_VIDEO"),
                    t.gold_button{ "btnMore_tr", anchor = "bottom", at = { 0, 12 }, size = { 330, 78 }, button = false, mirrored = true, price "adsRewardNum_txt",
                        node{ "video_img", anchor = "right", at = { -18, 4 }, size = { 48, 48 }, image = { "ui_atlas/lobby/video", touch = false } } } },
                half{ "loadingAdsNode_tr", hidden = true,
                    node{ "video_img", at = { 0, 34 }, size = { 64, 64 }, image = { "ui_atlas/lobby/video", color = "#ffffff80", touch = false } },
                    t.text{ "loadingAdLabel_txt", at = { 0, -36 }, size = { 480, 50 }, type = 25, color = "muted", overflow = "shrink" } } } } },
}
