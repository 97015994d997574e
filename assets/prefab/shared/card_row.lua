-- Cards side by side: card_row{ "7h 8h * 10h", height = 78 }, where * is a joker and 7c+ a card of the wild rank.
local suits = { c = "Clubs", d = "Diamonds", h = "Hearts", s = "Spades" }
local ranks = { A = 1, J = 11, Q = 12, K = 13 }

return function(o)
    local height = o.height or 78
    local width = math.floor(height * 150 / 216)
    local _, count = o[1]:gsub("%S+", "")
    local step, cards = count > 4 and math.floor(width * 0.84) or width + 3, {}
    for word in o[1]:gmatch("%S+") do
        local rank, suit, wild = word:match("^(%w-)([cdhs])(%+?)$")
        cards[#cards + 1] = node{ "card_" .. #cards + 1, anchor = "left", at = { #cards * step, 0 }, size = { width, height },
            image = { "ui_atlas/cards/" .. (suit and suits[suit] .. (ranks[rank] or rank) or "Jokers0"), touch = false },
            wild == "+" and node{ "wild_img", anchor = "bottom left", at = { 2, height * 0.28 }, size = { height * 0.2, height * 0.2 }, image = { "ui_atlas/cards/wild", touch = false } } or false }
    end
    width = width + (#cards - 1) * step
    return node{ o.name or "cards_tr", anchor = o.anchor, at = o.at, size = { width, height }, element = { min = { width, height }, preferred = { width, height } }, cards }
end
