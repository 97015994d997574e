-- A game's moving picture in the lobby, with its name at the foot. It measures hundreds of pixels, as the lobby wants it.
local t = require "theme"

-- name of the template, picture, key of the game's name; more: nodes over the picture
return function(name, picture, key, ...)
    return node{ name, size = { 2.8, 3.55 },
        node{ "art", scale = 0.01, size = { 280, 355 }, image = { "ui_atlas/games/" .. picture, touch = false } },
        t.text{ "name_txt", scale = 0.01, at = { 0, -1.26 }, size = { 236, 44 }, key = key, type = 27, bold = true, color = "cream", overflow = "shrink" },
        ... }
end
