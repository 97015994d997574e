-- The Teen Patti table, over the room: four players around it, the own hand and what can be done with it below.
local t = require "theme"
local parts = require "shared/table_parts"

local common, cards, onTable = "ui_atlas/common/", "ui_atlas/cards/", "ui_atlas/table/"

local function label(name, o)
    table.insert(o, 1, name)
    o.type, o.color, o.overflow = o.type or 21, o.color or "cream", "shrink"
    return t.text(o)
end

-- --- On the table --------------------------------------------------------------------------------------------------

-- "parent" takes the cards; they lie 35 apart from its middle on, and are seen at 0.65 of their size.
local function hand(pos, o)
    local isOwn = pos == 0
    local scale = isOwn and 1.75 or 1
    local see = isOwn
        and t.gold_button{ "btnSee", at = { 0, -6 }, size = { 170, 70 }, hidden = true, key = "GV_27", label_name = "state" }
        or node{ "btnSee", at = { 0, -50 }, size = { 84, 30 }, hidden = true, image = { common .. "row_dark", touch = false },
            label("state", { fill = true, margin = { 6, 0, 6, 2 }, type = 17, key = "PATTI_SEEN" }) }
    return node{ "cardGroup_" .. pos, anchor = o.anchor, at = o.at, size = { 10, 10 },
        node{ "ThanCardEffect", size = { 190 * scale, 150 * scale }, hidden = true, image = { common .. "glow", color = "#ffd86ac0", touch = false } },
        node{ "parent", at = { -35 * scale, 0 }, size = { 0, 0 }, scale = scale, turn = isOwn and 0 or { 38, 0, 0 } },
        node{ "stateLabel", size = { 132, 42 }, hidden = true, image = { common .. "ribbon_grey", touch = false },
            label("stateLabel", { fill = true, margin = { 16, 2, 16, 8 }, bold = true, key = "GV_29" }) },
        node{ "resultTypeNode", at = { 0, isOwn and -74 or -58 }, size = { 210, 50 }, hidden = true, image = { common .. "ribbon_gold", touch = false },
            label("result", { fill = true, margin = { 24, 2, 24, 9 }, type = 23, bold = true, color = "ink" }) },
        see,
        node{ "handType", at = { 0, isOwn and -74 or -50 }, size = { isOwn and 190 or 140, isOwn and 40 or 32 }, hidden = true,
            image = { common .. "row_dark", touch = false },
            label("type", { fill = true, margin = { 8, 1, 8, 3 }, type = isOwn and 22 or 18 }) },
        node{ "ThanCardBtn", size = { 0, 0 } },
    }
end

local colors = { "red", "blue", "green", "purple", "black" }
local pile = node{ "pile_tr", at = { 0, 6 }, size = { 200, 80 }, pivot = { 0.5, 0 },
    each(40, function(i)
        local stack = (i - 1) % 5
        local x = ({ 0, -44, 44, -22, 22 })[stack + 1]
        local low = stack > 2 and -16 or 0
        return node{ "chip" .. i, at = { x + i * 7 % 3 - 1, low + (i - 1 - stack) / 5 * 6 - 14 }, size = { 46, 34 },
                     image = { common .. "chip_flat_" .. colors[(i * 3 + stack) % 5 + 1], touch = false } }
    end) }
local pot = node{ "deskChips_tr", at = { 0, 95 }, size = { 0, 0 },
    node{ "deskNode_tr", size = { 240, 120 }, hidden = true,
        pile,
        node{ "ground", at = { 0, -56 }, size = { 170, 44 }, image = { onTable .. "pot", touch = false } },
        label("totalChips_txt", { at = { 0, -55 }, size = { 140, 36 }, type = 26, bold = true, color = "money", font = "digits" }),
    },
}

-- What has become of the pot, under the place where it lay.
local won = node{ "won_tr", at = { 0, -56 }, size = { 340, 84 }, hidden = true, image = { common .. "row_dark", touch = false },
    label("won_txt", { anchor = "top", at = { 0, -7 }, size = { 300, 44 }, type = 30, bold = true, color = "money" }),
    t.house_share{ "share_txt", anchor = "bottom", at = { 0, 9 }, type = 18, color = "#cbb594" },
}

-- Whose answer all wait for, in the same place.
local awaited = parts.turn("awaited_tr", { at = { 0, -46 }, hidden = true, words = "awaited_txt" })

-- Marigolds and oil lamps, between the corners' buttons: it is played at festivals.
local festive = node{ "festive", anchor = "top", size = { 0, 0 },
    each(4, function(i)
        return node{ "lamp" .. i, at = { (i - 2.5) * 163, -42 }, size = { 72, 78 }, image = { "ui_atlas/teenpatti/lamp", touch = false } }
    end),
    each(5, function(i)
        return node{ "garland" .. i, at = { (i - 3) * 163, -30 }, size = { 181, 72 }, image = { "ui_atlas/teenpatti/garland", touch = false } }
    end),
}

-- --- What the player does ------------------------------------------------------------------------------------------

local amount = node{ "chipArea", at = { 154, 52 }, size = { 172, 56 }, image = { common .. "row_dark", touch = false },
    label("chipContent_txt", { fill = true, margin = { 50, 2, 14, 4 }, type = 27, bold = true, color = "money", font = "digits",
        node{ "chip_coin_tr", anchor = "left", at = { -38, 0 }, size = { 32, 32 }, image = { common .. "icon_coin", touch = false } },
        node{ "chip_gem_tr", anchor = "left", at = { -38, 0 }, size = { 32, 32 }, hidden = true, image = { common .. "icon_diamond", touch = false } } }) }

local operator = node{ "operatorNode_tr", anchor = "bottom right", at = { -16, 12 }, size = { 600, 170 }, hidden = true,
    t.red_button{ "BtnPack_tr", at = { -207, -40 }, size = { 180, 78 }, key = "PATTI_PACK", label_name = "BtnPack_label_txt" },
    t.blue_button{ "btnShow_tr", at = { -15, -40 }, size = { 190, 78 }, label = "", label_name = "btnShow_txt" },
    t.gold_button{ "BtnBlind_tr", at = { 190, -40 }, size = { 206, 86 }, label = "", label_name = "BtnBlind_label_txt", type = 32 },
    parts.turn("turn_tr", { at = { -150, 52 }, key = "YOUR_TURN" }),
    t.icon_button{ "btnReduce_tr", icon = "icon_minus", at = { 38, 52 } },
    amount,
    t.icon_button{ "btnAdd_tr", icon = "icon_plus", at = { 268, 52 } },
}

local function limit(name, x, y)
    return label(name, { at = { x, y }, size = { 250, 34 }, type = 20, align = "left" })
end
local limits = t.dark_panel{ "infoShowAreaNode_tr", anchor = "bottom right", at = { -16, 14 }, size = { 560, 104 }, mirrored = true,
    limit("bootValue_txt", -136, 22), limit("blinds_txt", 136, 22), limit("maxChaal_txt", -136, -18), limit("maxPot_txt", 136, -18),
}

local answer = t.dark_panel{ "affirmThanCard_tr", anchor = "bottom right", at = { -16, 12 }, size = { 480, 172 }, hidden = true,
    label("ask_txt", { anchor = "top", at = { 0, -8 }, size = { 440, 68 }, type = 24, key = "PATTI_ASKED" }),
    t.red_button{ "btn_no_tr", anchor = "bottom", at = { -116, 14 }, size = { 216, 76 }, key = "PATTI_NO" },
    t.gold_button{ "btn_yes_tr", anchor = "bottom", at = { 116, 14 }, size = { 216, 76 }, key = "PATTI_YES" },
}

-- --- The view ------------------------------------------------------------------------------------------------------

return node{ "teenPatti_view", fill = true,
    node{ "light", at = { 0, 40 }, size = { 1000, 440 }, image = { common .. "glow", color = "#ffe9a82c", touch = false } },
    festive,
    node{ "dealCardRoot_tr", at = { 0, 95 }, size = { 0, 0 } },
    node{ "chipsNodeParent_tr", size = { 0, 0 } },
    node{ "cardsGroupParent_tr", fill = true,
        node{ "thanCard_tr", fill = true, margin = { -600, -300, -600, -300 }, hidden = true, softly = 0.3, image = { color = "#0a0503a8", touch = false } },
        hand(1, { at = { 380, 0 } }), hand(2, { at = { 240, 90 } }), hand(3, { at = { -240, 90 } }), hand(4, { at = { -380, 0 } }),
        hand(0, { anchor = "bottom", at = { -230, 115 } }) },
    node{ "headParent_tr", fill = true,
        each(5, function(i)
            local at = ({ { -548, 106 }, { 515, 27 }, { 305, 180 }, { -305, 180 }, { -515, 27 } })[i]
            return node{ "head" .. (i - 1) .. "_tr", anchor = i == 1 and "bottom" or "center", at = at, size = { 0, 0 } }
        end) },
    won, awaited,
    pot,  -- chips fly over the cards
    node{ "constNode", fill = true, parts.round_banner{ 0, 10 } },
    node{ "effectNode", at = { 0, -79 }, size = { 500, 110 },  -- below the pot, between the packed hands
        parts.half_band("forceResultTopBg_tr", 1, { width = 520, hidden = true }), parts.half_band("forceResultDownBg_tr", -1, { width = 520, hidden = true }),
        label("forceResult_txt", { fill = true, hidden = true, type = 32, bold = true, color = "money", key = "PATTI_FORCED" }) },
    limits, operator, answer,
    node{ "firstView_tr", fill = true },
    parts.bar{},
    require "shared/online_rewards"(),
    parts.menu{},
    node{ "popShow_tr", fill = true },
    parts.away(220, -230),  -- over the own hand: the limits beside it stay readable
}
