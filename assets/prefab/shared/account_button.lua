-- A button with the sign of an account's maker; `reward` adds a ribbon for what a log-in brings.
local t = require "theme"

return function(o)
    local sign, tint, reward, key, label = o.sign, o.tint, o.reward, o.key, o.label
    o.sign, o.tint, o.reward, o.key, o.label = nil, nil, nil, nil, nil
    o.size = o.size or { 420, 80 }
    o.click_sound, o.mirrored = true, true
    local button = o.look or t.wood_button
    o.look = nil
    o[#o + 1] = node{ "sign_tr", anchor = "left", at = { 18, 3 }, size = { 48, 48 },
        node{ "ground_img", fill = true, circle = true, image = { color = "cream", touch = false } },
        t.text{ "sign_txt", fill = true, margin = { 0, 0, 0, 2 }, text = sign, type = 34, color = tint, bold = true } }
    o[#o + 1] = t.text{ "label_txt", fill = true, margin = { 78, 6, 20, 14 }, text = label, key = key, type = 26, color = "cream",
                        bold = true, overflow = "shrink" }
    if reward then
        o[#o + 1] = node{ "Image", anchor = "top right", at = { 28, 30 }, size = { 272, 44 }, image = { "ui_atlas/common/ribbon_red", touch = false },
            t.text{ "faceAward_txt", fill = true, margin = { 40, 2, 40, 8 }, type = 20, color = "cream", bold = true, overflow = "shrink" } }
    end
    return button(o)
end
