-- What stands on the screen before the card table, which is a scene of its own.
local t = require "theme"

return node{ "card_table", fill = true,
    t.gold_button{ "deal_btn", anchor = "bottom right", at = { -18, 16 }, size = { 178, 68 }, label = "Deal again", type = 24 },
}
