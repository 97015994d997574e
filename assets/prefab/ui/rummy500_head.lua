-- A player at the Rummy 500 table: how many cards they hold, and what they have laid down.
local t = require "theme"
local common = "ui_atlas/common/"

local function number(name, x, picture, color)
    return {
        node{ name .. "_img", anchor = "left", at = { x, 1 }, size = { 20, 26 }, image = { picture, aspect = true, touch = false } },
        t.text{ name, anchor = "left", at = { x + 22, 1 }, size = { 42, 28 }, type = 21, bold = true, color = color, font = "digits", align = "left", overflow = "shrink" },
    }
end

return t.seat_head{ "rummy500_head",
    over = {
        node{ "lobby_chatbg", anchor = "bottom", at = { 0, -62 }, size = { 150, 38 }, hidden = true, image = { common .. "row_dark", touch = false },
            number("number", 10, "ui_atlas/cards/back", "cream"), number("point", 76, common .. "star", "money") },
        node{ "watcher", anchor = "bottom right", at = { -2, 12 }, size = { 40, 40 }, hidden = true, image = { common .. "icon_eye", touch = false } },
        node{ "state", at = { 0, 54 }, size = { 0, 0 }, hidden = true, t.sign{ "sign", sign = "winner" } },
    },
}
