-- The Malay rummy table: everybody's melds in the middle, the players around them, and below the own hand in one row.
local t = require "theme"
local parts = require "shared/table_parts"

local art, common = "ui_atlas/malay/", "ui_atlas/common/"
local function label(name, o)
    table.insert(o, 1, name)
    o.type, o.color, o.overflow = o.type or 21, o.color or "cream", o.overflow or "shrink"
    return t.text(o)
end

-- --- The melds -----------------------------------------------------------------------------------------------------

-- A place for a meld. While the chosen cards can go there it is lit, and a finger points at it.
local slots = each(24, function(i)
    return node{ "tabItem_" .. i - 1, size = { 200, 110 }, hidden = true,
        node{ "tray", fill = true, image = { art .. "tray", touch = false } },
        node{ "frame", fill = true, margin = { -5, -5, -5, -5 }, hidden = true, image = art .. "lit",
            label("new_txt", { fill = true, margin = { 16, 8, 16, 8 }, type = 21, bold = true, color = "money", key = "MALAY_MELD_HERE" }) } }
end)
-- Who has laid what since the first player's last turn.
local marks = each(8, function(i)
    return node{ "mark" .. i - 1, size = { 60, 60 }, hidden = true, image = { art .. "border_p1", touch = false } }
end)
local fingers = each(24, function(i)
    return node{ "finger" .. i - 1, size = { 54, 56 }, hidden = true, image = { "ui_atlas/tutorial/hand1", touch = false } }
end)

local melds = node{ "tableNode_tr", fill = true, margin = { 128, 88, 128, 248 },
    node{ "tableContent_tr", fill = true, slots },
    node{ "flagRoot_tr", fill = true, marks },
    node{ "cardsArea_tr", fill = true },
    node{ "badgeLayer_tr", fill = true, each(8, function(i)
        return node{ "badge" .. i - 1, size = { 26, 26 }, hidden = true, image = { art .. "img_p1", touch = false } }
    end) },
    node{ "fingerLayer_tr", fill = true, fingers },
    node{ "aniMidderLayer", fill = true, node{ "midderLayer_tr", fill = true } },
    node{ "boomLayer_tr", fill = true },
    -- Over a meld that has raised the multiplier.
    node{ "boomEffect", size = { 0, 0 }, hidden = true,
        node{ "rays_img", size = { 420, 420 }, pivot = { 0.5, 0.5 }, image = { common .. "rays", color = "#ffe49a", touch = false } },
        node{ "stars", size = { 10, 10 },
            particles = { common .. "star", rate = 0, most = 40, life = 1.1, speed = 380, gravity = 420, size = 30, spin = 200, to = "#ffffff00" } } },
    node{ "flyBoom_tr", size = { 150, 84 }, hidden = true, image = { common .. "ribbon_gold", touch = false },
        label("boom_txt", { fill = true, margin = { 26, 4, 26, 14 }, type = 38, bold = true, color = "ink", font = "digits" }) },
}

-- --- The own place -------------------------------------------------------------------------------------------------

local hand = node{ "handAreaNode_tr", fill = true,
    node{ "handCardsArea_tr", anchor = "bottom", fill = "width", margin = { 172, 0, 206, 0 }, at = { 0, 8 }, size = { 0, 152 } },
    node{ "vsBtns_tr", anchor = "bottom right", at = { -12, 8 }, size = { 182, 162 }, hidden = true,
        t.gold_button{ "btnHint_tr", anchor = "top right", size = { 176, 76 }, type = 26, key = "MALAY_HINT" },
        t.wood_button{ "btnSort_tr", anchor = "bottom right", size = { 176, 76 }, type = 24, key = "MALAY_BY_RANK" } },
}
local gold = node{ "gold", anchor = "bottom left", at = { 12, 8 }, size = { 148, 40 }, image = { common .. "row_dark", touch = false },
    node{ "coin", anchor = "left", at = { 10, 1 }, size = { 25, 25 }, image = { common .. "icon_coin", touch = false } },
    label("gold_txt", { anchor = "left", at = { 38, 1 }, size = { 102, 30 }, type = 21, bold = true, color = "money", font = "digits" }) }
local tips = parts.turn("tips_tr", { anchor = "bottom", at = { -17, 208 }, hidden = true, words = "tips_txt" })

local function head(i, o)
    table.insert(o, 1, "malayRy_head_" .. i)
    o.size = { 0, 0 }
    return node(o)
end
local heads = node{ "headNode_tr", fill = true,
    head(0, { anchor = "bottom left", at = { 84, 116 }, scale = 0.84 }),
    head(1, { anchor = "right", at = { -76, 66 }, scale = 0.8 }),
    head(2, { anchor = "top", at = { 0, -46 }, scale = 0.62 }),
    head(3, { anchor = "left", at = { 68, 66 }, scale = 0.8 }) }

-- --- What opens over the table -------------------------------------------------------------------------------------

local choices = node{ "selPage_tr", fill = true, hidden = true,
    t.shade{ "shade_tr" },
    t.panel{ "panel_tr", size = { 980, 560 },
        label("title_txt", { anchor = "top", at = { 0, -28 }, size = { 820, 44 }, type = 28, bold = true, color = "ink", key = "MALAY_JOKER" }),
        t.icon_button{ "close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
        node{ "selCont_tr", fill = true, margin = { 40, 84, 40, 40 },
            each(9, function(i)
                return node{ "selItem_" .. i - 1, size = { 286, 130 }, hidden = true, image = common .. "row",
                    node{ "cardsArea", fill = true, margin = { 8, 8, 8, 10 } } }
            end) } },
}

-- What the points are worth in this round; a touch tells why.
local multiplier = node{ "popNode_tr", anchor = "top right", at = { -236, -16 }, size = { 236, 54 }, image = common .. "row_dark",
    label("pay_txt", { anchor = "left", at = { 16, 1 }, size = { 132, 40 }, type = 22, key = "MALAY_PAY" }),
    label("boom_txt", { anchor = "right", at = { -12, 1 }, size = { 72, 40 }, type = 29, bold = true, color = "money", font = "digits" }) }
local explained = node{ "boomTipNode_tr", fill = true, hidden = true, image = { color = "#00000000" },
    node{ "bubble", anchor = "top right", at = { -60, -82 }, size = { 500, 150 }, image = { common .. "tooltip", touch = false },
        label("why_txt", { fill = true, margin = { 22, 12, 22, 16 }, type = 21, color = "ink", key = "MALAY_BOOM", overflow = "wrap" }) } }

return node{ "malayRy_view", fill = true,
    node{ "contentNode", fill = true, melds, heads, gold, tips, hand },
    parts.round_banner{ 0, -20 },
    multiplier, parts.bar{},
    node{ "PopEmojiShow_tr", fill = true },
    node{ "popShow_tr", fill = true },
    require "shared/online_rewards"(),
    parts.menu{ switch_table = false }, explained, choices,
    parts.away(200),
}
