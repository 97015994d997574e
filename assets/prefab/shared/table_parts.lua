-- What the tables of the rummy games have in common.
local t = require "theme"

local common, cards = "ui_atlas/common/", "ui_atlas/cards/"
local parts = {}

-- Type printed on the felt: the table is seen at an angle, so the letters are as much taller.
parts.printed = { 0.88, 1.3, 1 }

-- While the server plays for who is away: dusk over the hand, as high as touches end there.
function parts.away(height)
    return node{ "trusteeship_tr", fill = true, hidden = true,
        node{ "mask", anchor = "bottom", fill = "width", size = { 0, height }, image = { color = "#00000000" },
            node{ "ground", anchor = "bottom", at = { 0, -90 }, fill = "width", margin = { -60, 0, -60, 0 }, size = { 0, 120 }, scale = { 1, height / 83, 1 }, image = { cards .. "shadow", touch = false } },
            t.gold_button{ "trusteCancel_tr", size = { 280, 80 }, key = "GV_CANCEL_AUTO" } } }
end

-- A few backs, each a little higher and not quite in line.
function parts.stock()
    return each(6, function(i)
        return node{ "back" .. i, at = { i * 7 % 3 - 1, i * 5 % 3 }, z = -i * 2.5, size = { 113, 163 },
                     image = cards .. "back" }
    end)
end

-- A line of a menu; the label goes with its switch where a game has no use for it.
function parts.switch(name, key, at)
    return t.slide_switch{ name, anchor = "top right", at = at,
        t.text{ "label_txt", anchor = "right", at = { -104, 0 }, size = { 156, 48 }, type = 22, align = "left", key = key, overflow = "shrink" } }
end
function parts.switches(o)
    table.insert(o, 1, "switch")
    o.size, o.column, o.fit = { 260, 0 }, { spacing = 8, padding = { 0, 0, 0, 10 }, align = "top right" }, "height"
    return node(o)
end

-- The menu opens below the gifts' count, which stays in sight.
function parts.menu(o)
    table.insert(o, 1, "Down_tr")
    o.anchor, o.at, o.size, o.hidden, o.alike = "top right", { -10, -96 }, { 316, 400 }, true, true
    o.column, o.fit = { spacing = 0, padding = { 28, 26, 28, 24 }, align = "top" }, "height"
    return t.panel(o)
end

-- The discards of the round, a row a suit; a cell is as many lines high as there are copies. They come below their
-- button, which closes them too.
local suits = { { "♣", "black_suit" }, { "♦", "red_suit" }, { "♠", "black_suit" }, { "♥", "red_suit" } }
parts.discards = node{ "TableInfoRoot_tr", size = { 400, 210 }, pivot = { -0.13, 0.9 }, mask = true, image = { color = "#00000000", touch = false },
    t.panel{ "TableInfo_tr", anchor = "left", at = { 424, 0 }, size = { 193, 210 }, pivot = { 0, 0.5 },
        each(4, function(i)
            return node{ "Item" .. i .. "_tr", anchor = "top", fill = "width", at = { 0, -17 - (i - 1) * 43 }, size = { 0, 42 },
                t.text{ "suit", anchor = "left", at = { 22, 0 }, size = { 26, 40 }, type = 26, color = suits[i][2], text = suits[i][1] },
                node{ "CardsInfo", anchor = "left", at = { 50, 0 }, size = { 299, 42 }, row = { spacing = 0, align = "left" },
                    each(13, function(n)
                        return t.text{ "cell" .. n, size = { 23, 42 }, type = 16, bold = true, color = suits[i][2], overflow = "overflow",
                            node{ "line", anchor = "right", size = { 1.5, 30 }, image = { color = "#d2bd9000", touch = false } } }
                    end) },
                t.text{ "NoCard", anchor = "left", at = { 54, 0 }, size = { 120, 40 }, type = 18, color = "muted", align = "left", overflow = "shrink" },
            }
        end),
    },
}

function parts.notice(name, at)
    return node{ name, at = at, size = { 620, 60 }, hidden = true,
        text = { size = 32, bold = true, color = "cream", outline = "#1a0d07", overflow = "shrink" } }
end

return parts
