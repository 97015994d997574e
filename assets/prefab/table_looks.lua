-- What the theme has for card tables, as their code will show it.
local t = require "theme"

local hand = { "Spades1", "Spades2", "Spades3", "Hearts7", "Hearts8", "Jokers0", "Diamonds11", "Clubs11", "Hearts11", "Clubs10", "Diamonds4", "Hearts12", "Clubs13" }
local signs = { "winner", "lost", "drop", "declaring", "declared" }
local names = { "Asha Raghunathan", "Imran", "小明", "Kavya", "Dev" }

return node{ "table_looks", fill = true, image = "ui_atlas/table/felt",
    each(5, function(i) return t.sign{ "sign" .. i, anchor = "top", at = { (i - 3) * 210, -30 }, sign = signs[i] } end),
    each(5, function(i) return t.seat_head{ "head" .. i, anchor = "top", at = { (i - 3) * 210, -130 }, name = names[i], time = i / 5,
                                            head = "ui_atlas/headImage/photoimg_" .. i } end),
    each(13, function(i)
        return t.card{ "card" .. i, anchor = "bottom", at = { (i - 7) * 62, 80 }, face = "ui_atlas/cards/" .. hand[i], wild = hand[i]:find "11" ~= nil }
    end),
    t.meld_bar{ "pure", anchor = "bottom", at = { -310, 32 }, size = { 230, 50 }, label = "pure" },
    t.meld_bar{ "none", anchor = "bottom", at = { 200, 32 }, size = { 400, 50 }, color = "#ff0000b3" },
}
