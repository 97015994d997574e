-- What the tables of the rummy games have in common.
local t = require "theme"

local common, cards = "ui_atlas/common/", "ui_atlas/cards/"
local parts = {}

-- Type printed on the felt: the table is seen at an angle, so the letters are as much taller.
parts.printed = { 0.88, 1.3, 1 }

-- While the server plays for who is away: dusk over the hand, as high as touches end there. x: the button's, from the middle.
function parts.away(height, x)
    return node{ "trusteeship_tr", fill = true, hidden = true,
        node{ "mask", anchor = "bottom", fill = "width", size = { 0, height }, image = { color = "#00000000" },
            node{ "ground", anchor = "bottom", at = { 0, -90 }, fill = "width", margin = { -60, 0, -60, 0 }, size = { 0, 120 }, scale = { 1, height / 83, 1 }, image = { cards .. "shadow", touch = false } },
            t.gold_button{ "trusteCancel_tr", at = { x or 0, 0 }, size = { 280, 80 }, key = "GV_CANCEL_AUTO" } } }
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
    return t.slide_switch{ name, anchor = "top right", at = at, changes_side = true,
        t.text{ "label_txt", changes_side = true, anchor = "right", at = { -104, 0 }, size = { 149, 48 }, type = 22, align = "left", key = key, overflow = "shrink" } }
end
function parts.switches(o)
    table.insert(o, 1, "switch")
    o.size, o.mirrored, o.column, o.fit = { 260, 0 }, true, { spacing = 8, padding = { 0, 0, 0, 10 }, align = "top right" }, "height"
    return node(o)
end

-- --- At the top

function parts.corner_button(name, picture, o)
    o = o or {}
    table.insert(o, 1, name)
    o.icon, o.size = "icon_" .. picture, { 60, 62 }
    return t.icon_button(o)
end

-- How many lines of chat are unread.
function parts.unread(name, number)
    return node{ name, anchor = "top right", at = { 10, 10 }, size = { 30, 30 }, scale = 0, image = { common .. "badge", touch = false },
        t.text{ number, fill = true, type = 17, bold = true, color = "cream", font = "digits" } }
end

-- The gifts for time at the table, with the time until the next.
function parts.gifts(name, o)
    o = o or {}
    o[1], o.size, o.image = name, { 60, 62 }, { color = "#00000000" }
    o[2] = t.icon_button{ "btn_inBox_tr", icon = "icon_gift", size = { 60, 62 }, button = false }
    o[3] = t.text{ "Ol_rewards_schedule_txt", anchor = "bottom", at = { 0, -18 }, size = { 80, 24 }, type = 18, bold = true, color = "cream",
                   text = { "", outline = "#1a0d07" }, overflow = "shrink" }
    return node(o)
end

-- The buttons of GameCommonBtn (core/game_common_btn.h). What is written into it stands between the gifts and the help;
-- whichever of them is shown, no gap stays. layer = false: the view has the layer that closes panels elsewhere.
function parts.bar(o)
    local right = { "rightTopNode", anchor = "top right", at = { -14, -12 }, size = { 270, 62 }, row = { spacing = 10, align = "right" },
        node{ "btnOnlineReward", size = { 0, 62 }, row = {}, fit = "width", parts.gifts("btnOnlineReward_tr", { hidden = true }) } }
    table.move(o, 1, #o, 3, right)
    table.move({ node{ "help", size = { 60, 62 } }, parts.corner_button("btnMenu_tr", "menu") }, 1, 2, #right + 1, right)
    return node{ "btnsParent", fill = true,
        o.layer ~= false and node{ "TopEv_tr", fill = true, image = { color = "#00000000", touch = false } },
        parts.corner_button("btnChat_tr", "chat", { anchor = "top left", at = { 14, -12 }, parts.unread("chatRedPoint_tr", "chatRedPointTips_txt") }),
        parts.corner_button("btnEmoji_tr", "smile", { anchor = "top left", at = { 84, -12 } }),
        node{ "wifi", anchor = "top left", at = { 178, -43 }, size = { 0, 0 }, pivot = { 0.5, 0.5 } },
        parts.corner_button("btnHelp_tr", "help", { anchor = "top right", at = { -84, -12 } }),
        node(right),
    }
end

-- The menu opens below the gifts' count, which stays in sight. leave: the button that does. switches: after those of all
-- tables. switch_table = false: the game has one table for all.
function parts.menu(o)
    local function line(name, key) return t.wood_button{ name, size = { 260, 60 }, type = 22, key = key } end
    local switches = { parts.switch("switchSound_tr", "GV_SOUND"), parts.switch("switchVib_tr", "GV_VIBRATION") }
    table.move(o.switches or {}, 1, #(o.switches or {}), 3, switches)
    o = { "Down_tr", parts.switches(switches), line("BtnStore_tr", "GV_STORE"),
          o.switch_table ~= false and line("BtnSwitchTable_tr", "GV_12"),
          t.red_button{ o.leave or "btnBack_tr", size = { 260, 60 }, type = 22, key = "ROOM_LEAVE" } }
    o.anchor, o.at, o.size, o.hidden, o.alike = "top right", { -10, -96 }, { 316, 400 }, true, true
    o.column, o.fit = { spacing = 0, padding = { 28, 26, 28, 24 }, align = "top" }, "height"
    return t.panel(o)
end

-- The discards of the round, a row a suit; a cell is as many lines high as there are copies. They come below their
-- button. Nothing in them can be pressed: a press closes them, and reaches the hand's cards at their edge.
local suits = { { "♣", "black_suit" }, { "♦", "red_suit" }, { "♠", "black_suit" }, { "♥", "red_suit" } }
parts.discards = node{ "TableInfoRoot_tr", size = { 400, 210 }, pivot = { -0.13, 0.9 }, mask = true, image = { color = "#00000000", touch = false },
    node{ "TableInfo_tr", anchor = "left", at = { 424, 0 }, size = { 193, 210 }, pivot = { 0, 0.5 },
          image = { common .. "panel", touch = false },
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

-- Half of a dark band with a golden edge, which code opens from the middle line. side: 1 above, -1 below.
function parts.half_band(name, side, o)
    o = o or {}
    return node{ name, at = { 0, side * 28 }, size = { o.width or 760, 56 }, turn = side < 0 and 180 or 0, hidden = o.hidden,
                 image = { "ui_atlas/table/banner", type = "filled", fill = "vertical", amount = 0, touch = false } }
end

-- What a table says while no cards are played (table/round_banner.h).
function parts.round_banner(at)
    return node{ "willBegin_tr", at = at, size = { 760, 110 }, hidden = true,
        parts.half_band("willBeginTop_img", 1), parts.half_band("willBeginDown_img", -1),
        t.text{ "willBeginLabel_txt", fill = true, type = 32, bold = true, color = "cream", overflow = "shrink" } }
end

-- Whose turn it is, and what can be done now: at every table the same words on the same ground, as long as they are.
-- words: the text's name; key; width: where little room is, they break.
function parts.turn(name, o)
    local text = { o.words or "words_txt", size = { o.width and o.width - 28 or 0, 32 }, type = 21, color = "cream", key = o.key }
    text.overflow, text.fit = o.width and "wrap" or "overflow", o.width and "height" or "width"
    local list = { align = "center", padding = o.width and { 14, 5, 14, 8 } or { 22, 2, 22, 5 } }
    o.size, o.image = { o.width or 0, 39 }, { common .. "row_dark", touch = false }
    o[o.width and "column" or "row"], o.fit = list, text.fit
    o[1], o[2], o.words, o.key, o.width = name, t.text(text), nil, nil, nil
    return node(o)
end

function parts.notice(name, at)
    return node{ name, at = at, size = { 620, 60 }, hidden = true,
        text = { size = 32, bold = true, color = "cream", outline = "#1a0d07", overflow = "shrink" } }
end

-- The same on the band of round_banner, which stands there at once: who is still missing.
function parts.waiting(name, at)
    return node{ name, at = at, size = { 760, 112 }, hidden = true, image = { "ui_atlas/table/band", touch = false },
        text = { size = 32, bold = true, color = "cream", overflow = "shrink" } }
end

return parts
