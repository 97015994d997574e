-- One bet, before it is placed.
local t = require "theme"
local common = "ui_atlas/common/"

local function icon(name, picture)
    return node{ name, size = { 38, 38 }, node{ "icon_img", fill = true, image = { common .. picture, touch = false } } }
end

return node{ "winningBetTip_view", fill = true,
    t.shade{ "bgmask_tr" },
    t.panel{ "ViewNode_tr", size = { 720, 430 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "WG_BET" },
        node{ "contentNode", anchor = "top", at = { 0, -62 }, size = { 640, 150 },
              t.text{ "content_txt", fill = true, type = 27, bold = true, overflow = "shrink" } },
        t.dialog_check{ anchor = "bottom", at = { 0, 142 }, size = { 420, 56 }, key = "WG_NOT_AGAIN" },
        t.gold_button{ "btnSure_tr", anchor = "bottom", at = { 0, 36 }, size = { 320, 86 }, mirrored = true,
            row = { spacing = 12, align = "center", padding = { 20, 0, 20, 12 }, control = "width" },
            t.text{ "label_txt", size = { 100, 60 }, type = 30, bold = true, key = "WG_PLACE" },
            icon("icon_coin", "icon_coin"), icon("icon_gem", "icon_diamond"),
            t.text{ "goldText", size = { 100, 60 }, type = 30, bold = true } },
        t.icon_button{ "btnClose_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" } },
}
