-- The hold'em table, over the room: four players around it, the board and the pot in the middle, the own cards and what
-- can be done with them below.
local t = require "theme"
local parts = require "shared/table_parts"

local common, art = "ui_atlas/common/", "ui_atlas/texas/"

local function label(o)
    o.type, o.color, o.overflow = o.type or 21, o.color or "cream", o.overflow or "shrink"
    return t.text(o)
end

-- --- On the table --------------------------------------------------------------------------------------------------

-- Code puts a seat's parts beside its head, which floats over a chair of the room.
local seats = { { -548, 132 }, { 515, 27 }, { 305, 180 }, { -305, 180 }, { -515, 27 } }

local function hand(seat)
    local own = seat == 0
    local function card(i, x, turn)
        return node{ "dealCard" .. seat * 2 + i, at = { x, 0 }, size = { 0, 0 }, turn = turn,
            node{ "card" .. seat * 2 + i .. "_tr", from = "prefab/ui/texas_card", hidden = true, scale = own and 1 or 0.42 } }
    end
    local x = own and 42 or 13
    return node{ "deal" .. seat .. "_tr", anchor = own and "bottom" or "center", at = own and { -380, 124 } or seats[seat + 1], size = { 0, 0 }, card(0, -x, own and 5 or 7), card(1, x, own and -5 or -7) }
end

local function bet(seat)
    return node{ "turnNumber" .. seat .. "_tr", at = seat == 0 and { -200, -128 } or seats[seat + 1], size = { 124, 34 }, pivot = { 0.5, 0.5 }, hidden = true, opacity = 1,
        node{ "ground", fill = true, image = { common .. "row_dark", touch = false } },
        node{ "chip", anchor = "left", at = { 4, 0 }, size = { 28, 28 }, image = { common .. "chip_red", touch = false } },
        label{ "num", fill = true, margin = { 34, 1, 8, 3 }, bold = true, color = "money", font = "digits" },
        label{ "turnState", anchor = "top", at = { 0, 24 }, size = { 140, 26 }, type = 18, bold = true, text = { "", outline = "#0a2a1c" } } }
end

local colors = { "red", "blue", "green", "purple", "black" }
local function pile(name, stacks)
    return node{ name, at = { 0, 24 }, size = { 200, 60 }, hidden = true,
        each(#stacks, function(s)
            return each(stacks[s], function(i)
                return node{ "chip" .. s .. "_" .. i, at = { (s - (#stacks + 1) / 2) * 40 + i * 7 % 3 - 1, i * 6 - 12 }, size = { 42, 31 }, image = { common .. "chip_flat_" .. colors[s], touch = false } }
            end)
        end) }
end
local pot = node{ "betTotal1_tr", at = { 0, 126 }, size = { 0, 0 }, scale = 0,
    pile("pile1", { 2 }), pile("pile2", { 3, 4, 2 }), pile("pile3", { 4, 6, 5, 6, 3 }),
    node{ "bet", at = { 0, -8 }, size = { 176, 42 }, image = { "ui_atlas/table/pot", touch = false },
        label{ "betTotalNum1_txt", fill = true, margin = { 12, 2, 12, 4 }, type = 26, bold = true, color = "money", font = "digits" } } }

local board = node{ "cards", at = { 0, 8 }, size = { 0, 0 },
    each(5, function(i)
        return node{ "DeskCard" .. i - 1 .. "_tr", at = { (i - 3) * 88, 0 }, size = { 82, 118 }, image = { "ui_atlas/cards/slot", color = "#ffffff30", touch = false },
            node{ "card", from = "prefab/ui/texas_card", hidden = true, scale = 0.72 } }
    end) }

-- --- The result ----------------------------------------------------------------------------------------------------

local function rank(name)
    return node{ name .. "_tr", size = { 44, 56 }, hidden = true, image = { art .. "rank", touch = false },
        t.text{ name .. "_txt", fill = true, margin = { 3, 3, 3, 7 }, type = 29, bold = true, font = "digits", overflow = "shrink" } }
end
local result = node{ "SettleResult", at = { 0, -106 }, size = { 1000, 90 },
    node{ "SettleBack_tr", size = { 1000, 0 }, pivot = { 0.5, 0.5 }, image = { art .. "band", touch = false } },
    node{ "potName_tr", at = { 0, -68 }, size = { 280, 36 }, hidden = true, image = { common .. "row_dark", touch = false },
        label{ "potName_txt", fill = true, margin = { 14, 1, 14, 3 }, type = 20, bold = true } },
    node{ "group", size = { 0, 60 }, row = { spacing = 8, align = "center" }, fit = "width",
        t.text{ "texasTypeInfo_txt", size = { 0, 50 }, type = 32, bold = true, color = "money", overflow = "overflow", fit = "width" },
        node{ "gap", size = { 8, 10 } },
        each(5, function(i) return rank("settleCard" .. i - 1) end),
        t.text{ "cardAdd_tr", size = { 30, 50 }, type = 32, bold = true, color = "cream", text = "+", hidden = true },
        each(4, function(i) return rank("subCard" .. i - 1) end) } }

-- --- What the player does ------------------------------------------------------------------------------------------

local function action(name, color, x, w, key, num)
    local big = color == "gold"
    return node{ name .. "_tr", at = { x, -40 }, size = { w, big and 86 or 78 }, hidden = true,
        name == "fold" and parts.turn("turn_tr", { at = { 207, 68 }, key = "YOUR_TURN" }) or false,
        t[color .. "_button"]{ "btnroot", size = { w, big and 86 or 78 }, pivot = { 0.5, 0.5 },
            t.text{ "label_txt", fill = true, margin = { 16, num and 11 or 6, 16, num and 39 or 14 }, type = num and 21 or 28, bold = true, color = big and "ink" or "cream", key = key, overflow = "shrink" },
            num and t.text{ num, fill = true, margin = { 14, 37, 14, 12 }, type = 25, bold = true, color = big and "ink" or "cream", font = "digits", overflow = "shrink" } or false } }
end
local function choice(name, x, w, key, num)
    return node{ "predic" .. name .. "_tr", at = { x, -44 }, size = { w, 68 }, hidden = true,
        t.wood_button{ "btnroot", size = { w, 68 }, pivot = { 0.5, 0.5 }, mirrored = true,
            node{ "box", anchor = "left", at = { 16, 4 }, size = { 34, 34 }, image = { common .. "check_box", touch = false } },
            node{ "predic" .. name .. "Choose_tr", anchor = "left", at = { 16, 4 }, size = { 34, 34 }, hidden = true, image = { common .. "check_mark", touch = false } },
            t.text{ "label_txt", fill = true, margin = { 58, num and 10 or 6, 14, num and 34 or 14 }, type = num and 18 or 23, bold = true, color = "cream", key = key, overflow = "shrink" },
            num and t.text{ num, fill = true, margin = { 58, 30, 14, 12 }, type = 21, bold = true, color = "money", font = "digits", overflow = "shrink" } or false } }
end
local actions = node{ "actions_tr", anchor = "bottom right", at = { -16, 12 }, size = { 600, 170 },
    action("fold", "red", -207, 180, "TEXAS_SHOW_3"),
    action("check", "blue", -13, 190, "TEXAS_SHOW_5"), action("call", "blue", -13, 190, "TEXAS_SHOW_4", "callNum_txt"),
    action("add", "gold", 192, 206, "TEXAS_SHOW_6"), action("allIn", "gold", 192, 206, "TEXAS_SHOW_7", "allInNum_txt"),
    choice("Fold", -206, 186, "TEXAS_SHOW_3"), choice("Check", -9, 192, "TEXAS_SHOW_5"), choice("Call", -9, 192, "TEXAS_SHOW_4", "predicCallNum_txt"),
    choice("AnyCall", 194, 200, "TEXAS_CALL_ANY"),
}

local function quick(name, x, key)
    return t.wood_button{ name .. "_tr", anchor = "bottom", at = { x, 18 }, size = { 136, 60 }, key = key, type = 21, opacity = 1 }
end
local raise = t.dark_panel{ "addCoinRoot_tr", anchor = "bottom right", at = { -10, 8 }, size = { 640, 254 }, hidden = true,
    t.icon_button{ "subBtn_tr", icon = "icon_minus", anchor = "top left", at = { 18, -20 }, size = { 60, 62 } },
    t.slider{ "addPro_tr", anchor = "top", at = { 0, -28 }, size = { 440, 46 },
        each(3, function(i) return label{ "slider" .. i - 1 .. "_txt", at = { (i - 2) * 110, -33 }, size = { 106, 24 }, type = 17, color = "#fff6e2b0", font = "digits" } end) },
    t.icon_button{ "addBtn_tr", icon = "icon_plus", anchor = "top right", at = { -18, -20 }, size = { 60, 62 } },
    quick("halfPoolBtn", -229, "TEXAS_HALF_POT"), quick("AllPoolBtn", -85, "TEXAS_POT"), quick("AllInBtn", 59, "TEXAS_SHOW_7"),
    node{ "chosen", anchor = "top right", at = { -18, -105 }, size = { 156, 62 }, image = { common .. "row_dark", touch = false },
        label{ "words_txt", anchor = "top", at = { 0, -4 }, size = { 140, 26 }, type = 19, key = "TEXAS_YOU_PAY" },
        label{ "AddBetShow_txt", anchor = "bottom", at = { 0, 4 }, size = { 140, 30 }, type = 25, bold = true, color = "money", font = "digits" } },
    -- Over the bar's buttons lies only what costs nothing: a press that was meant for one of them does no harm, nor does
    -- one for "Raise to" when the panel has just gone.
    t.wood_button{ "backBtn_tr", anchor = "bottom right", at = { -18, 14 }, size = { 150, 68 }, key = "JS_BACK", type = 23 },
    t.gold_button{ "confire_tr", anchor = "top left", at = { 18, -100 }, size = { 442, 68 }, label = "" },
}

-- --- The bar -------------------------------------------------------------------------------------------------------

-- Between the signal and the notices.
local ownGold = node{ "selfcoin", anchor = "top left", at = { 202, -19 }, size = { 132, 46 }, pivot = { 0.5, 0.5 }, image = common .. "row_dark",
    node{ "coin", anchor = "left", at = { 8, 1 }, size = { 26, 26 }, image = { common .. "icon_coin", touch = false } },
    label{ "remainCoin_txt", fill = true, margin = { 36, 2, 24, 4 }, type = 20, bold = true, color = "money", font = "digits" },
    node{ "more", anchor = "right", at = { -7, 1 }, size = { 16, 16 }, image = { common .. "icon_arrow_down", touch = false } } }
local buyIn = t.panel{ "AutoBuy_tr", anchor = "top left", at = { 202, -74 }, size = { 452, 208 }, hidden = true,
    t.text{ "halfOneBetNum_txt", anchor = "top", at = { 0, -28 }, size = { 320, 34 }, type = 23, overflow = "shrink" },
    t.text{ "buyInNum_txt", anchor = "top", at = { 0, -64 }, size = { 320, 34 }, type = 23, bold = true, overflow = "shrink" },
    node{ "AutoBuyIn_tr", anchor = "bottom", at = { 0, 34 }, size = { 388, 52 }, mirrored = true,
        node{ "box", anchor = "left", size = { 44, 44 }, image = { common .. "check_box", touch = false } },
        node{ "tick", anchor = "left", size = { 44, 44 }, hidden = true, image = { common .. "check_mark", touch = false } },
        t.text{ "words", fill = true, margin = { 56, 0, 0, 0 }, type = 22, align = "left", key = "TEXAS_AUTO_BUY_IN", overflow = "shrink" } } }

-- --- The chances ---------------------------------------------------------------------------------------------------

local odds = t.dark_panel{ "ratioResultShow_tr", anchor = "bottom", at = { -108, 112 }, size = { 300, 60 }, hidden = true,
    column = { spacing = 0, padding = { 20, 14, 20, 16 }, align = "top" }, fit = "height",
    label{ "title", size = { 260, 30 }, type = 19, color = "money", key = "TEXAS_ODDS" },
    each(6, function(i)
        return node{ "row" .. i, size = { 260, 34 }, hidden = true, mirrored = true,
            label{ "ItemInfo", anchor = "left", size = { 170, 32 }, align = "left" },
            label{ "ItemRatio", anchor = "right", size = { 86, 32 }, align = "right", bold = true, font = "digits" } }
    end) }
local eye = node{ "ratioShowBtn_tr", anchor = "bottom", at = { -228, 40 }, size = { 60, 62 }, hidden = true,
    t.icon_button{ "root", icon = "icon_eye", size = { 60, 62 },
        node{ "eyeShow_tr", fill = true, hidden = true, image = { common .. "round_gold", touch = false },
            node{ "icon", at = { 0, 3 }, size = { 33, 33 }, image = { common .. "icon_eye", color = "ink", touch = false } } } } }

-- --- The view ------------------------------------------------------------------------------------------------------

return node{ "poker_view", fill = true,
    board,
    node{ "turnNumber", fill = true, pot },
    node{ "heads_tr", fill = true, each(5, function(i) return node{ "head" .. i - 1 .. "_tr", anchor = i == 1 and "bottom" or "center", at = seats[i], size = { 0, 0 } } end) },
    node{ "hands_tr", fill = true, each(5, function(i) return hand(i - 1) end) },
    node{ "bets_tr", fill = true, each(5, function(i) return bet(i - 1) end) },
    result,
    label{ "settleNum_txt", size = { 190, 44 }, type = 34, bold = true, color = "money", font = "digits", hidden = true, text = { "", outline = "#3a2010" } },
    node{ "RatioTexasTypeShow_tr", anchor = "bottom", at = { -375, 12 }, size = { 208, 50 }, hidden = true, image = { common .. "ribbon_gold", touch = false },
        t.text{ "type_txt", fill = true, margin = { 22, 2, 22, 9 }, type = 23, bold = true, overflow = "shrink" } },
    actions,
    node{ "tip_tr", fill = true, hidden = true },
    node{ "commonBtns_tr", fill = true,
        node{ "TopEv_tr", fill = true, image = { color = "#00000000", touch = false } },
        node{ "waitingPlayer_tr", at = { 0, 18 }, size = { 520, 62 }, pivot = { 0.5, 0.5 }, hidden = true, image = { common .. "toast", touch = false },
            node{ "text", at = { 0, 2 }, size = { 0, 40 }, mirrored = true, row = { spacing = 1, align = "center" }, fit = "width",
                label{ "words_txt", size = { 0, 40 }, type = 25, key = "TIPS_PJ_006", overflow = "overflow", fit = "width" },
                label{ "waitingPlayer_txt", size = { 34, 40 }, type = 25, align = "left" } } },
        node{ "beginsSoon_tr", at = { 0, 18 }, size = { 420, 62 }, hidden = true, image = { common .. "toast", touch = false },
            label{ "words_txt", fill = true, margin = { 24, 2, 24, 6 }, type = 25, key = "TIPS_PJ_017" } },
        parts.bar{ layer = false }, ownGold,
        eye, odds, buyIn, raise,
        require "shared/online_rewards"(),
        node{ "robot_tr", anchor = "bottom", fill = "width", size = { 0, 200 }, hidden = true, image = { color = "#00000000" },
            node{ "ground", anchor = "bottom", at = { 0, -90 }, fill = "width", margin = { -60, 0, -60, 0 }, size = { 0, 120 }, scale = { 1, 3, 1 }, image = { "ui_atlas/cards/shadow", color = "#000000", touch = false } },
            t.gold_button{ "robotBtn_tr", size = { 280, 80 }, key = "GV_CANCEL_AUTO" } },
        parts.menu{ leave = "BtnClose_tr" },
    },
    node{ "PopEmojiShow_tr", fill = true },
}
