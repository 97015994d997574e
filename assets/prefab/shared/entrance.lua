-- The hall that a player comes through: loading and log-in look the same, so that one passes into the other.
return function()
    return {
        node{ "room_img", fill = true, image = "ui_atlas/launch/room" },
        node{ "glow_img", anchor = "top", at = { 0, 80 }, size = { 1100, 600 }, image = { "ui_atlas/common/glow", touch = false } },
        node{ "logo_img", anchor = "top", at = { 0, -48 }, size = { 620, 248 }, image = { "ui_atlas/common/logo", touch = false } },
    }
end
