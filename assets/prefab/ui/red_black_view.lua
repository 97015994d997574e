-- The red versus black table. Hands above, the three fields to bet on in the middle, the player's chips below; the
-- field's height follows the screen's.
local t = require "theme"
local parts = require "shared/table_parts"

local art, common, onTable = "ui_atlas/redblack/", "ui_atlas/common/", "ui_atlas/table/"
local clear = { color = "#00000000" }
local through = { touch = false }  -- a finger reaches the fields below

-- The fields, their chips and their numbers lie in layers of their own, one over the other.
local top, foot, width = 176, 152, 1010
local function layer(o)
    o.fill, o.margin, o.size = "height", { 0, top, 0, foot }, { width, 0 }
    return node(o)
end
-- blue stands for black, as the servers call it.
local sides = { Blue = { x = -330, w = 316 }, Specal = { x = 0, w = 324 }, Red = { x = 330, w = 316 } }
local odds = { 46, 72 }  -- from the top, and how high
local function inField(side, o)
    o.fill, o.margin, o.at, o.size = "height", { 0, 5, 0, 7 }, { sides[side].x, 0 }, { sides[side].w, 0 }
    return node(o)
end

-- --- The hands ---------------------------------------------------------------------------------------------------

local cardX = { -286, -196, -106, 106, 196, 286 }
local function rate(name, text, picture, left)
    return node{ name, anchor = "top", at = { left and -189.75 or 189.75, -5 }, size = { 379.5, 26 }, pivot = { left and 0 or 1, 1 }, image = { picture, touch = false },
        t.text{ text, anchor = left and "left" or "right", at = { left and 12 or -12, 0 }, size = { 80, 24 }, type = 18, bold = true, color = "cream", font = "digits", align = left and "left" or "right" } }
end

-- Behind the winner's emblem.
local function rays(name, x)
    return node{ name, at = { x, -12 }, size = { 10, 10 }, hidden = true,
        node{ "rays", size = { 190, 190 }, softly = 0.3, rotate = { flat = true }, image = { common .. "rays", color = "#ffe49a", touch = false } },
        particles = { common .. "star", rate = 18, most = 40, life = 1.2, speed = 230, gravity = 160, size = 24, spin = 160, playing = true, to = "#ffffff00" } }
end

local hands = node{ "Top", anchor = "top", fill = "width", size = { 0, top },
    rate("bluePro_img", "blueRate_txt", art .. "rate_black", true), rate("redPro_img", "redRate_txt", art .. "rate_red", false),
    node{ "trend_tr", anchor = "top", size = { 759, 46 }, pivot = { 0.5, 0.5 }, image = clear,  -- the whole line opens them
        node{ "rates", anchor = "top", at = { 0, -1 }, size = { 0, 34 }, mirrored = true, image = { common .. "row_dark", touch = false },
            row = { spacing = 8, align = "center", padding = { 14, 0, 16, 3 } }, fit = "width",
            node{ "icon_img", size = { 20, 20 }, image = { common .. "icon_history", touch = false } },
            t.text{ "rates_txt", size = { 0, 30 }, type = 18, bold = true, color = "cream", key = "RB_TREND", overflow = "overflow", fit = "width" } } },
    rays("blueRays_tr", -376), rays("redRays_tr", 376),
    node{ "JokerBlue_img", at = { -376, -12 }, size = { 68, 68 }, image = { art .. "black", touch = false } },
    node{ "JokerRed_img", at = { 376, -12 }, size = { 68, 68 }, image = { art .. "red", touch = false } },
    node{ "cards", size = { 0, 0 }, at = { 0, -5 },
        each(6, function(i) return node{ "CardPos" .. i - 1 .. "_tr", at = { cardX[i], 0 }, size = { 78, 112 }, image = { "ui_atlas/cards/slot", color = "#ffffff70", touch = false } } end),
        each(6, function(i)
            return node{ "Card" .. i - 1 .. "_tr", at = { cardX[i], 0 }, size = { 78, 112 }, turn = { 0, 180, 0 }, hidden = true,
                         image = { "ui_atlas/cards/Spades1", back = "ui_atlas/cards/back", touch = false } }
        end) },
    node{ "blueResult_tr", at = { -196, -68 }, size = { 0, 0 }, hidden = true }, node{ "redResult_tr", at = { 196, -68 }, size = { 0, 0 }, hidden = true },
}

-- --- The fields --------------------------------------------------------------------------------------------------

local function field(side, name, light, picture, key, what)
    return inField(side, { name, image = art .. "area_" .. picture,
        node{ "mark", size = { 168, 168 }, at = { 0, -42 }, image = { art .. "mark_" .. picture, touch = false } },
        t.text{ "name_txt", anchor = "top", at = { 0, -12 }, size = { 250, 36 }, type = 27, bold = true, color = "cream", key = key, overflow = "shrink" },
        node{ "odds", anchor = "top", at = { 0, -odds[1] }, size = { 292, odds[2] }, what },
        node{ light, fill = true, margin = { -14, -14, -14, -14 }, opacity = 0, image = { art .. "light", touch = false } } })
end
local function pays() return t.text{ "odds_txt", fill = true, margin = { 0, 0, 0, 4 }, type = 25, bold = true, color = "money", key = "RB_ODDS", overflow = "shrink" } end

-- Luck pays by the hand that wins: the kind, and how many times the bet.
local function kind(key, times, column, row)
    local wide = row == 0
    local size, x = { wide and 292 or column == 0 and 146 or 126, 24 }, column * 166
    return node{ "kind" .. times, anchor = "top left", at = { x, -24 * row }, size = size, mirrored = true,
        t.text{ "name_txt", anchor = "left", size = { size[1] - 38, 24 }, type = 18, color = "cream", key = key, align = "left", overflow = "shrink" },
        t.text{ "times_txt", anchor = "right", size = { 38, 24 }, type = 19, bold = true, color = "money", font = "digits", align = "right", text = "X" .. times } }
end
local function luck()
    return node{ "kinds", fill = true, mirrored = true,
        kind("RB_LUCK_PAIR", 2, 0, 0),
        kind("RED_BLUE_CARD_TYPE_3", 3, 0, 1), kind("RED_BLUE_CARD_TYPE_4", 4, 1, 1),
        kind("RED_BLUE_CARD_TYPE_5", 6, 0, 2), kind("RED_BLUE_CARD_TYPE_6", 11, 1, 2) }
end

local fields = layer{ "desktop",
    node{ "wood", fill = true, margin = { -42, -30, -42, -36 }, image = art .. "table" },
    field("Blue", "blueArea_tr", "blackHighTip_tr", "black", "RB_BLACK", pays()),
    field("Red", "redArea_tr", "redHighTip_tr", "red", "RB_RED", pays()),
    field("Specal", "specalArea_tr", "resultHighTip_tr", "luck", "RB_LUCK", luck()),
    node{ "nonRaycast_tr", fill = true, hidden = true, image = clear },
}

-- Below the field's name and total, above what the player has bet there.
local function pile(side)
    return node{ side .. "_tr", fill = "height", margin = { 0, odds[1] + odds[2] + 44, 0, 46 }, at = { sides[side].x, 0 }, size = { sides[side].w - 16, 0 } }
end
local coins = layer{ "Coins_tr", pile("Blue"), pile("Red"), pile("Specal") }

local function total(side)
    local y = odds[1] + odds[2]
    return inField(side, { "total" .. side,
        node{ "plate", anchor = "top", at = { 0, -4 - y }, size = { 150, 34 }, image = { common .. "row_dark", touch = false } },
        node{ "coin", anchor = "top", at = { -58, -8 - y }, size = { 26, 26 }, image = { "ui_atlas/cards/gold", touch = false } },
        t.text{ "total" .. side .. "Coin_txt", anchor = "top", at = { 12, -5 - y }, size = { 108, 30 }, type = 21, bold = true, color = "money", font = "digits", text = "0", overflow = "shrink" } })
end
local function own(side)
    return node{ "Self" .. side .. "_tr", anchor = "bottom", at = { sides[side].x, 10 }, size = { 176, 40 }, pivot = { 0.5, 0.5 }, scale = 0, image = { common .. "ribbon_gold", touch = false },
        t.text{ "self" .. side .. "Coin_txt", at = { 0, 3 }, size = { 118, 28 }, type = 22, bold = true, color = "ink", font = "digits", text = "0", overflow = "shrink" } }
end

-- Over a field that has lost.
local function lost(side)
    return inField(side, { "lost" .. side .. "_tr", hidden = true, softly = 0.4, image = { art .. "area_black", color = "#000000a8" } })
end

local numbers = layer{ "Number_tr", opacity = through,
    total("Blue"), total("Red"), total("Specal"), own("Blue"), own("Red"), own("Specal"),
    lost("Blue"), lost("Red"), lost("Specal"),
    each(3, function(i) return node{ "starpos" .. i - 1 .. "_tr", anchor = "top", at = { ({ -204, 204, 122 })[i], -12 }, size = { 48, 40 } } end),
    node{ "star_img", anchor = "top", at = { 548, -44 }, size = { 70, 64 }, scale = 0, image = { art .. "star", touch = false } },
    node{ "Time_tr", anchor = "top", at = { 0, 140 }, size = { 112, 112 }, pivot = { 0.5, 0.5 }, scale = 0,
        node{ "ground", size = { 112, 112 }, image = { onTable .. "timer_track", touch = false } },
        node{ "face", size = { 92, 92 }, image = { art .. "clock", touch = false } },
        node{ "Time_img", size = { 112, 112 }, image = { onTable .. "timer_ring", type = "filled", fill = "radial", amount = 1, color = "#ffcf4d", touch = false } },
        t.text{ "Time_txt", at = { 0, 1 }, size = { 84, 60 }, type = 40, bold = true, color = "cream", font = "digits", overflow = "shrink" } },
    node{ "waitNextTipCenter_tr", size = { 620, 66 }, hidden = true, image = { common .. "toast", touch = false },
        t.text{ "words_txt", fill = true, margin = { 28, 6, 28, 10 }, type = 25, color = "cream", key = "RB_JOINED", overflow = "shrink" } },
    node{ "emojiChat_tr", fill = true, margin = { 0, -top, 0, -foot } },  -- people sit all around, up to the screen's edges
}

-- --- People ------------------------------------------------------------------------------------------------------

local function seat(i)
    local right, row = i > 3, (i - 1) % 3
    return node{ "head" .. i .. "_tr", anchor = ({ "top", "center", "bottom" })[row + 1], at = { right and 572 or -572, ({ -6, 12, 30 })[row + 1] }, size = { 108, 108 }, pivot = { 0.5, 0.5 }, image = clear }
end

local others = node{ "head7_tr", anchor = "bottom", at = { 566, 38 }, size = { 96, 96 }, pivot = { 0.5, 0.5 }, image = { art .. "crowd" },
    t.text{ "words_txt", anchor = "bottom", at = { 0, -26 }, size = { 150, 28 }, type = 20, bold = true, color = "cream", text = { "", outline = "#1a0d07" }, key = "RB_PLAYERS", overflow = "shrink" } }

-- --- The player's chips ------------------------------------------------------------------------------------------

local function chipAt(i) return { (i - 3) * 112, 0 } end
local chips = node{ "chips_tr", anchor = "bottom", at = { 0, 16 }, size = { 700, 112 }, pivot = { 0.5, 0.5 },
    each(5, function(i) return node{ "goldLevelSel" .. i - 1 .. "_tr", at = chipAt(i), size = { 128, 128 }, scale = 0, image = { art .. "chosen", touch = false } } end),
    each(5, function(i) return node{ "goldLevel" .. i - 1 .. "_tr", at = chipAt(i), size = { 92, 96 }, image = art .. "chip" .. i - 1 } end),
    node{ "choose_tr", at = { 0, 2 }, size = { 112, 112 }, pivot = { 0.5, 0.5 }, scale = 0, image = { art .. "choose", touch = false } },
    each(5, function(i)
        return t.text{ "chip" .. i - 1 .. "_txt", at = { chipAt(i)[1], 2 }, size = { 62, 36 }, type = 23, bold = true, color = "#ffffff", font = "digits", text = { "", outline = "#1a0d0790" }, overflow = "shrink" }
    end),
}
local wait = parts.turn("waitNextTip_tr", { anchor = "bottom", at = { 0, 50 }, pivot = { 0.5, 0.5 }, scale = 0, key = "RB_CLOSED" })

-- --- What comes over the table -----------------------------------------------------------------------------------

local function half(name, picture, x)
    return node{ name, at = { 0, 0 }, size = { 0, 0 }, node{ "picture", at = { x, 0 }, size = { 1080, 220 }, image = { art .. picture, touch = false } } }
end
local versus = node{ "gameBeginAniNode_tr", fill = true, opacity = through, hidden = true,
    node{ "shade", fill = true, margin = { -600, -300, -600, -300 }, softly = 0.7, image = { color = "#14070a90", touch = false } },
    half("blackPart", "versus_black", -448), half("redPart", "versus_red", 516),
    node{ "vsPart", size = { 0, 0 }, hidden = true,
        node{ "mark", size = { 0, 0 },
            node{ "rays", size = { 380, 380 }, image = { common .. "rays", touch = false }, opacity = 1 },
            node{ "letters", size = { 208, 195 }, image = { art .. "versus", touch = false } },
            effect = { newanimation = { length = 1.25,
                { node = "letters", what = "scale", keys = { { 0, 3 }, { 0.2, 0.9 }, { 0.3, 1 }, { 1.25, 1.06 } } },
                { node = "rays", what = "scale", keys = { { 0, 0 }, { 0.2, 0 }, { 0.4, 1.1 }, { 1.25, 1.3 } } },
                { node = "rays", what = "turn", keys = { { 0, 0 }, { 1.25, 40 } } } } } } },
}

local function drawn(name, picture, y, size) -- from one side to the other
    return node{ name, at = { 0, y }, size = size, hidden = true, image = { art .. picture, type = "filled", fill = "horizontal", amount = 0, touch = false } }
end
local band = { 1100, 104 }
local function headline(name, o)
    o[1], o.size, o.type, o.bold, o.color, o.text, o.overflow = name, { 900, 80 }, 46, true, "money", { "", outline = "#3a1206" }, "shrink"
    return t.text(o)
end
-- They pop up on the band, and go after some seconds.
local function called(name, seconds, key, behind)
    return node{ name, size = { 0, 0 }, hidden = true,
        node{ "words", size = { 0, 0 }, opacity = 1, node{ "band", size = band, image = { art .. "band", touch = false } }, behind or false,
            headline("words_txt", { key = key }) },
        effect = { newanimation = { length = seconds,
            { node = "words", what = "scale", keys = { { 0, 0.4 }, { 0.2, 1.1 }, { 0.3, 1 }, { seconds - 0.2, 1 }, { seconds, 1.2 } } },
            { node = "words", what = "alpha", keys = { { 0, 0 }, { 0.15, 1 }, { seconds - 0.2, 1 }, { seconds, 0 } } } } } }
end
local banner = node{ "willBegin_tr", fill = true, margin = { 0, 34, 0, -34 },  -- below the fields' sums
    opacity = through, hidden = true,
    drawn("willBeginBand_img", "band", 0, band),
    drawn("willBeginTop_img", "band_edge", 50, { 1000, 7 }), drawn("willBeginDown_img", "band_edge", -50, { 1000, 7 }),
    headline("willBeginLabel_txt", { hidden = true }),
    called("BetStart_tr", 1.5, "RB_BET_NOW"),
    called("winner_tr", 3, nil, {
        node{ "top", at = { 0, 50 }, size = { 1000, 7 }, image = { art .. "band_edge", touch = false } },
        node{ "foot", at = { 0, -50 }, size = { 1000, 7 }, image = { art .. "band_edge", touch = false } } }),
}

-- --- The buttons that all tables share ---------------------------------------------------------------------------

local bar = node{ "commonBtn_tr", fill = true,
    parts.bar{},
    parts.menu{ leave = "BtnClose_tr", switch_table = false },
    require "shared/online_rewards"(),
}

-- A straight line would do for the shake; it swings out and comes back.
return node{ "red_black_view", fill = true,
    curves = {
        { keys = { { 0, 0 }, { 0.25, 1 }, { 0.55, -0.25 }, { 1, 0 } }, smooth = true },
        { keys = { { 0, 1 }, { 1, 0 } } },
        { keys = { { 0, 0 }, { 0.5, 1 }, { 1, 0 } }, smooth = true },
    },
    node{ "room", fill = true, margin = { -200, -100, -200, -100 }, image = art .. "room" },
    fields, hands, coins,
    layer{ "heads", each(6, seat) },
    node{ "head0_tr", anchor = "bottom", at = { -562, 12 }, size = { 130, 130 }, pivot = { 0.5, 0.5 }, image = clear },
    others, chips, wait, numbers, versus, banner, bar,
}
