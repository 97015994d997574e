local t = require "theme"

-- The own head shows neither name nor coins: its plate goes with them.
return t.seat_head{ "gin13_head",
    node{ "plate", anchor = "bottom", at = { 0, -52 }, size = { 150, 62 }, image = { "ui_atlas/table/seat", touch = false } },
    node{ "observer", anchor = "bottom left", size = { 40, 40 }, scale = 0, image = { "ui_atlas/common/icon_eye", touch = false } },
    node{ "state_root", size = { 156, 46 }, scale = 0, t.sign{ "state" } },
    over = {  -- what is won and lost floats up from the coins, over the name
        node{ "coinControl", anchor = "bottom", at = { 0, -52 }, size = { 150, 62 },
            node{ "coinRoot", fill = true,
                t.text{ "coinNum", anchor = "bottom", at = { 0, 9 }, size = { 124, 24 }, type = 20, color = "money", font = "digits", text = { "", outline = "#1a0d07" },
                        overflow = "shrink" } } },
    },
}
