-- Ten seconds about this house: a hand is dealt, turned and won.
local t = require "theme"
local common = "ui_atlas/common/"
local hand = { "Spades10", "Spades11", "Spades12", "Spades13", "Spades1" }
local lines = { "OWN_VIDEO_1", "OWN_VIDEO_2", "OWN_VIDEO_3" }
local tracks = { length = 10 }

local function track(name, what, keys, smooth)
    tracks[#tracks + 1] = { node = name, what = what, keys = keys, smooth = smooth }
end

local function card(i)
    local off, dealt, turned = i - 3, 0.3 + 0.16 * i, 2.2 + 0.22 * i
    local name = "card_" .. i
    track(name, "y", { { 0, -700 }, { dealt, -700 }, { dealt + 0.45, 18 }, { dealt + 0.6, 0 }, { 7, 0 }, { 7.6 + 0.05 * i, 26 }, { 8.2, 0 }, { 10, 0 } })
    track(name, "turn", { { 0, 120 }, { dealt, 120 }, { dealt + 0.5, 0 }, { 10, 0 } })
    track(name, "scale_x", { { 0, 1 }, { turned, 1 }, { turned + 0.14, 0 }, { turned + 0.28, 1 }, { 10, 1 } })
    track(name, "sprite", { { 0, "ui_atlas/cards/back" }, { turned + 0.14, "ui_atlas/cards/" .. hand[i] } })
    return node{ name, at = { off * 112, -62 - off * off * 9 }, size = { 150, 216 }, turn = -off * 7, pivot = { 0.5, 0.5 }, image = { "ui_atlas/cards/back", touch = false } }
end

local function coin(i)
    local name, start, x = "coin_" .. i, 4.2 + i * 7 % 10 * 0.14, (i * 5 % 14 - 6.5) * 88
    track(name, "y", { { 0, 0 }, { start, 0 }, { start + 1.6, -940 }, { start + 1.61, 0 }, { start + 2.3, 0 }, { start + 4, -940 }, { 10, -940 } })
    track(name, "turn", { { 0, 0 }, { 10, i % 2 == 0 and 900 or -900 } })
    track(name, "scale_x", { { 0, 1 }, { 4.5, 1 }, { 5, 0.2 }, { 5.5, 1 }, { 6, 0.2 }, { 6.5, 1 }, { 7, 0.2 }, { 7.5, 1 }, { 8, 0.2 }, { 8.5, 1 }, { 10, 1 } })
    return node{ name, at = { x, 460 }, size = { 58, 58 }, pivot = { 0.5, 0.5 }, image = { common .. "icon_coin2", touch = false } }
end

local function words(i, from, to)
    local name = "words_" .. i
    track(name, "alpha", { { 0, 0 }, { from, 0 }, { from + 0.3, 1 }, { to - 0.2, 1 }, { to, i == 3 and 1 or 0 }, { 10, i == 3 and 1 or 0 } })
    track(name, "scale", { { 0, 0.7 }, { from, 0.7 }, { from + 0.35, 1.06 }, { from + 0.5, 1 }, { 10, 1 } })
    return node{ name, anchor = "bottom", at = { 0, 66 }, size = { 1000, 80 }, pivot = { 0.5, 0.5 }, opacity = 1,
        t.text{ "words_txt", fill = true, type = 46, bold = true, color = "money", text = { "", outline = "#0a2a1c" }, key = lines[i], overflow = "shrink" } }
end

track("light_img", "scale", { { 0, 0.6 }, { 4, 0.9 }, { 4.4, 1.3 }, { 10, 1.15 } }, true)
track("rays_img", "alpha", { { 0, 0 }, { 4, 0 }, { 4.4, 1 }, { 10, 1 } })
track("rays_img", "turn", { { 0, 0 }, { 10, 160 } })
track("logo_img", "scale", { { 0, 0 }, { 4, 0 }, { 4.3, 1.15 }, { 4.5, 1 }, { 10, 1.05 } })
local scene = { each(14, coin), each(5, card), words(1, 0.6, 2.9), words(2, 3.1, 5.6), words(3, 5.8, 10) }

return node{ "own_video", fill = true,
    node{ "clip_tr", fill = true, image = { "ui_atlas/table/felt", type = "simple" }, mask = true,
        node{ "light_img", at = { 0, 30 }, size = { 1100, 760 }, pivot = { 0.5, 0.5 }, image = { common .. "glow", color = "#ffffffa0", touch = false } },
        node{ "rays_img", at = { 0, 60 }, size = { 1100, 1100 }, pivot = { 0.5, 0.5 }, opacity = 1, image = { common .. "rays", color = "#ffe49a80", touch = false } },
        node{ "logo_img", at = { 0, 172 }, size = { 440, 190 }, pivot = { 0.5, 0.5 }, image = { common .. "logo", touch = false } },
        scene,
        effect = { clip = tracks } },
    t.dark_panel{ "left_tr", anchor = "top left", at = { 24, -18 }, size = { 300, 76 },
        t.text{ "left_txt", anchor = "top", at = { 0, -10 }, size = { 260, 34 }, type = 23, color = "cream", bold = true, overflow = "shrink" },
        t.progress{ "progress_tr", mirrored = false, anchor = "bottom", at = { 0, 14 }, size = { 250, 12 } } },
    t.wood_button{ "btnClose_tr", anchor = "top right", at = { -24, -18 }, size = { 310, 70 }, type = 22, key = "OWN_VIDEO_LEAVE" },
}
