-- In a button: what it does, and the seconds until that happens by itself.
local t = require "theme"

return node{ "timewithdes", fill = true, mirrored = true,
    t.text{ "decribe", anchor = "left", at = { 20, 3 }, size = { 170, 54 }, type = 28, bold = true, overflow = "shrink" },
    t.text{ "backTime", anchor = "right", at = { -20, 3 }, size = { 50, 54 }, type = 30, bold = true, font = "digits" },
}
