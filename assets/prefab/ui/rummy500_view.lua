-- The Rummy 500 table. Everybody's melds in the middle, below them the stock and the pile, then the own hand.
local t = require "theme"
local parts = require "shared/table_parts"

local art, common = "ui_atlas/rummy500/", "ui_atlas/common/"
local function label(name, o)
    table.insert(o, 1, name)
    o.type, o.color, o.overflow = o.type or 21, o.color or "cream", o.overflow or "shrink"
    return t.text(o)
end
local function light(name, o)
    table.insert(o, 1, name)
    o.hidden, o.image = true, { art .. "target", touch = o.touch or false }
    o.touch = nil
    return node(o)
end

-- --- The table -----------------------------------------------------------------------------------------------------

-- Lit where the chosen cards may go; the last one is for a new meld.
local targets = node{ "targets_tr", fill = true,
    each(19, function(i)
        local isNew = i == 19
        return light("meld" .. i - 1, { size = { 120, 120 }, touch = true,
            isNew and label("new_txt", { fill = true, margin = { 14, 8, 14, 8 }, type = 20, bold = true, color = "money", key = "R500_MELD_HERE" }) or false })
    end) }

local strip = node{ "strip", anchor = "bottom", at = { 0, 204 }, size = { 1250, 114 },
    node{ "pilecardPos_tr", anchor = "left", at = { 8, 0 }, size = { 84, 112 }, pivot = { 0.5, 0.5 } },
    node{ "pilecard_tr", anchor = "left", at = { 8, 0 }, size = { 84, 112 }, pivot = { 0.5, 0.5 }, image = { color = "#00000000" },
        node{ "cards", size = { 0, 0 }, scale = 0.62,
            each(4, function(i) return node{ "back" .. i, at = { i - 2, (i - 2) * 2 }, size = { 113, 163 }, node{ "back", fill = true, image = { "ui_atlas/cards/back", touch = false } } } end) },
        node{ "count", anchor = "bottom", at = { 0, 6 }, size = { 54, 34 }, image = { common .. "row_dark", touch = false },
            label("remaincard_txt", { fill = true, margin = { 4, 0, 4, 3 }, type = 22, bold = true, color = "money", font = "digits" }) },
        light("pickCardAreaTip_img", { fill = true, margin = { -6, -5, -6, -5 } }) },
    node{ "disArea_img", anchor = "left", at = { 102, 0 }, size = { 740, 112 }, image = art .. "tray",
        label("discardarea_txt", { fill = true, margin = { 20, 10, 20, 10 }, type = 20, color = "#fff6e270", key = "R500_PILE" }) },
    node{ "discard_tr", anchor = "left", at = { 102, 0 }, size = { 740, 112 } },
    light("discardHigh_img", { anchor = "left", at = { 96, 0 }, size = { 752, 124 } }),
    parts.turn("card_tips_tr", { anchor = "right", at = { -6, 0 }, words = "card_tips_txt", width = 386 }),
}

-- --- The own place -------------------------------------------------------------------------------------------------

local self = node{ "selfInfo", fill = true,
    node{ "head0_tr", anchor = "bottom left", at = { 88, 118 }, size = { 0, 0 }, scale = 0.86 },
    node{ "gold", anchor = "bottom left", at = { 14, 10 }, size = { 148, 40 }, image = { common .. "row_dark", touch = false },
        node{ "coin", anchor = "left", at = { 10, 1 }, size = { 25, 25 }, image = { common .. "icon_coin", touch = false } },
        label("gold_txt", { anchor = "left", at = { 38, 1 }, size = { 102, 30 }, type = 21, bold = true, color = "money", font = "digits" }) },
    node{ "score", anchor = "bottom left", at = { 160, 140 }, size = { 76, 38 }, image = { common .. "row_dark", touch = false },
        node{ "star", anchor = "left", at = { 7, 1 }, size = { 22, 22 }, image = { common .. "star", touch = false } },
        label("meldPoint_txt", { anchor = "left", at = { 31, 1 }, size = { 40, 28 }, type = 21, bold = true, color = "money", font = "digits" }) },
    t.gold_button{ "hintBtn_tr", anchor = "bottom right", at = { -14, 100 }, size = { 176, 74 }, type = 26, key = "R500_HINT" },
    t.wood_button{ "sortBtn_tr", anchor = "bottom right", at = { -14, 18 }, size = { 176, 74 }, type = 24, key = "R500_BY_RANK" },
}

-- --- What opens over the table -------------------------------------------------------------------------------------

local function choice(i)
    return node{ "chose_" .. i, size = { 210, 130 }, image = "ui_atlas/jiesuan/tray",
        node{ "row", fill = true, row = { spacing = 8, align = "center" },
            each(2, function(c) return node{ "card" .. c - 1, size = { 76, 110 }, image = { "ui_atlas/cards/Spades1", touch = false } } end) } }
end
local jokers = node{ "jokerChose_tr", fill = true, hidden = true,
    t.shade{ "jokerChooseBg_tr" },
    t.panel{ "jokerChoseBg", at = { 0, 40 }, size = { 950, 260 },
        label("title_txt", { anchor = "top", at = { 0, -26 }, size = { 680, 40 }, type = 27, bold = true, color = "ink", key = "R500_JOKER" }),
        t.icon_button{ "close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
        node{ "rows", anchor = "bottom", at = { 0, 34 }, size = { 870, 136 }, mirrored = true, row = { spacing = 18, align = "center" },
            each(2, function(i) return t.card{ "joker" .. i - 1, size = { 76, 110 } } end),
            choice(0), choice(1), choice(2) } },
}

local viewer = node{ "discardPile_tr", fill = true, hidden = true,
    t.shade{ "discardPile_closeclick_tr" },
    t.panel{ "discardUp_tr", at = { 0, 30 }, size = { 1230, 462 },
        label("title_txt", { anchor = "top", fill = "width", margin = { 80, 0, 80, 0 }, at = { 0, -24 }, size = { 0, 56 }, type = 26, bold = true, color = "ink" }),
        t.icon_button{ "close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
        node{ "discardbg_tr", fill = true, margin = { 32, 92, 32, 34 }, image = { "ui_atlas/jiesuan/tray", touch = false } } },
}

return node{ "rummy500_view", fill = true,
    strip,
    node{ "area", fill = true, margin = { 134, 118, 134, 320 },
        label("empty_txt", { size = { 620, 120 }, type = 25, color = "#fff6e2a0", overflow = "wrap", hidden = true, key = "R500_EMPTY" }),
        targets, node{ "melds_tr", fill = true } },
    node{ "headimg", fill = true,
        node{ "head1_tr", anchor = "right", at = { -66, 90 }, size = { 0, 0 }, scale = 0.78 },
        node{ "head2_tr", anchor = "top", at = { 0, -56 }, size = { 0, 0 }, scale = 0.74 },
        node{ "head3_tr", anchor = "left", at = { 66, 90 }, size = { 0, 0 }, scale = 0.78 } },
    self,
    node{ "HandCards_tr", anchor = "bottom", at = { 0, -1430 }, size = { 0, 0 } },
    -- The deal: where the stock stands meanwhile, and the row in which the cards turn up.
    node{ "cards_tr", size = { 0, 0 },
        node{ "dealPos_tr", at = { 0, 140 }, size = { 0, 0 } }, node{ "dealingCardMiddle_tr", at = { 0, -20 }, size = { 0, 0 } } },
    node{ "groupAni_tr", size = { 300, 70 }, hidden = true, image = { common .. "ribbon_gold", touch = false },
        label("kind_txt", { fill = true, margin = { 30, 4, 30, 12 }, type = 30, bold = true, color = "ink" }) },
    parts.round_banner{ 0, 14 },
    node{ "host_tr", at = { 0, 112 }, size = { 480, 80 }, hidden = true,
        t.gold_button{ "start_tr", at = { -125, 0 }, size = { 230, 76 }, key = "SHARED_26" },
        t.blue_button{ "invite_tr", at = { 125, 0 }, size = { 230, 76 }, key = "MES_GAME_15" } },
    node{ "finger_tr", size = { 0, 0 }, hidden = true,
        node{ "hand_img", at = { 12, -46 }, size = { 96, 100 }, image = { art .. "finger", touch = false } } },
    node{ "topCanvas_tr", fill = true },
    node{ "showPop_tr", fill = true },
    parts.bar{ parts.corner_button("btnPointDetail_tr", "history", { hidden = true }) },
    require "shared/online_rewards"(),
    parts.menu{}, viewer, jokers,
    parts.away(200),
}
