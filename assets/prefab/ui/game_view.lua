-- The table of every rummy game. "secondView_tr" lies on the table: once the camera has arrived, the places in
-- config/scene3dPos.txt say where its things stand. "firstView_tr" stays on the screen.
local t = require "theme"
local parts = require "shared/table_parts"

local common, cards, onTable = "ui_atlas/common/", "ui_atlas/cards/", "ui_atlas/table/"
local clear = { color = "#00000000" }

-- --- On the table ------------------------------------------------------------------------------------------------

local function place(name, ...) return node{ name, size = { 0, 0 }, ... } end

local onTheTable = node{ "secondView_tr", fill = true, hidden = true,
    place("warnPick_tr"),
    -- Larger than those of the hand: they are seen at an angle.
    node{ "pileParent", fill = true, scale = 1.25,
        node{ "pileCard_tr", size = { 113, 163 }, hidden = true,
            node{ "shadow", fill = true, margin = { -12, -8, -16, -22 }, image = { cards .. "shadow", touch = false } },
            parts.stock(),
            node{ "count", hidden = true, z = -18, size = { 56, 46 }, image = { common .. "row_dark", touch = false } },
            t.text{ "RemainCard_txt", z = -18, size = { 54, 34 }, scale = parts.printed, type = 25, bold = true, color = "cream", font = "digits", overflow = "shrink" },
        },
    },
    place("Joker_tr"),
    node{ "area_declare_tr", size = { 113, 163 } },
    node{ "circleBlure_tr", size = { 190, 250 }, hidden = true, image = { cards .. "glow", touch = false } },
    node{ "Table_tr", size = { 150, 200 }, scale = 1.25,
        node{ "slot", size = { 119, 169 }, image = { cards .. "slot", touch = false } },
        place("ThrowCardParent_tr"),
        node{ "throwTouch_tr", fill = true, image = clear },
    },
    node{ "Pointer_tr", size = { 170, 170 }, hidden = true, image = { onTable .. "pointer", touch = false } },
    node{ "headCanvas", fill = true, each(5, function(i) return place("Head" .. i .. "_tr") end) },
    place("backCardParent_tr"),
    node{ "TableBtnRoot_tr", size = { 0, 0 }, scale = 0,
        t.icon_button{ "TableBtn_tr", icon = "icon_eye", at = { 203, 62 }, size = { 50, 52 } },
        t.text{ "TableBtnWord", at = { 212, 24 }, size = { 104, 26 }, type = 18, color = "cream", key = "GV_DISCARDS", overflow = "shrink" } },
    node{ "MaskImge_tr", fill = true, margin = { -600, -300, -600, -300 }, hidden = true, image = { color = "#140a0570", touch = false } },
    -- Its place is the middle of the felt; the pivot keeps it clear of the piles.
    node{ "GinLock_tr", size = { 300, 98 }, pivot = { 0.5, 0.56 }, hidden = true, image = cards .. "btn_declare1",
        node{ "declareTime_txt", fill = true, margin = { 18, 4, 18, 14 }, scale = { 0.85, 1.2, 1 }, text = { size = 42, bold = true, color = "ink", overflow = "shrink" } } },
    node{ "Clock_tr", at = { 0, 120 }, size = { 72, 72 }, hidden = true, image = { common .. "icon_clock", touch = false },
        t.text{ "Clock_txt", anchor = "bottom", at = { 0, -30 }, size = { 80, 30 }, type = 26, bold = true, color = "cream", font = "digits" } },
    node{ "cardRange_tr", anchor = "bottom", size = { 980, 163 } },
    node{ "InitCardPos_tr", anchor = "bottom", at = { 0, 250 }, size = { 0, 0 } },
    -- The middle of the circle on which the hand is fanned.
    node{ "CardPos_tr", anchor = "bottom", at = { 50, -2871 }, size = { 0, 0 } },
    node{ "GroupPos_tr", anchor = "bottom", at = { 50, 57 }, size = { 0, 0 } },
}

-- --- On the screen -----------------------------------------------------------------------------------------------

local function wooden(name, o)
    o[1], o.type = name, o.type or 22
    return t.wood_button(o)
end

local own = node{ "HeadParent_tr", anchor = "bottom", fill = "width", size = { 0, 170 },
    node{ "purse", anchor = "bottom left", at = { 6, 0 }, size = { 136, 28 }, image = { common .. "row_dark", touch = false } },
    node{ "gold", anchor = "bottom left", at = { 12, 2 }, size = { 24, 24 }, image = { cards .. "gold", touch = false } },
    t.text{ "Coin_txt", text = { "", outline = "#1a0d07" }, anchor = "bottom left", at = { 40, 0 }, size = { 98, 27 }, type = 20, color = "money", font = "digits", overflow = "shrink" },
    node{ "points", anchor = "bottom left", at = { 6, 146 }, size = { 136, 28 }, image = { common .. "row_dark", touch = false },
        t.text{ "label", fill = true, margin = { 56, 0, 28, 2 }, type = 17, color = "cream", align = "left", key = "JS_UI_03", overflow = "shrink" },
        t.text{ "Point_txt", anchor = "left", at = { 4, 0 }, size = { 42, 28 }, type = 21, bold = true, color = "money", font = "digits", align = "right" } },
    node{ "pickCardPos_tr", anchor = "bottom right", at = { -110, 60 }, size = { 0, 0 } },
    wooden("Sort_tr", { anchor = "bottom right", at = { -148, 212 }, size = { 124, 58 }, key = "GV_SORT", image = cards .. "btn_sort" }),
    wooden("Group_tr", { anchor = "bottom right", at = { -18, 212 }, size = { 124, 58 }, label = "", image = cards .. "btn_group" }),
    -- Over buttons that only name an order.
    t.text{ "sort_txt", anchor = "bottom right", at = { -18, 270 }, size = { 254, 28 }, hidden = true, type = 20, color = "cream", key = "GV_SORT", overflow = "shrink" },
    t.gold_button{ "Start_tr", anchor = "bottom", at = { -130, 140 }, size = { 220, 76 }, label = "" },
    t.blue_button{ "Invite_tr", anchor = "bottom", at = { 130, 140 }, size = { 220, 76 }, key = "MES_GAME_15" },
    -- The deal lifts it to its place and size.
    node{ "Head0_tr", anchor = "bottom left", at = { 78, 85 }, size = { 0, 0 }, scale = 0.85 },
}

-- What a hand needs before it can be declared: folded to three marks, or open with its words.
local function mark(name, i, picture)
    return node{ name, anchor = "left", at = { 10 + (i - 1) * 40, 0 }, size = { 34, 34 }, image = { common .. picture, touch = false } }
end
local function goal(name, i)
    return {
        node{ "Help" .. name .. "Tog_img", anchor = "top left", at = { 14, -10 - (i - 1) * 32 }, size = { 28, 28 }, image = { common .. "goal_open", touch = false } },
        t.text{ "Help" .. name .. "_txt", anchor = "top left", at = { 49, -6 - (i - 1) * 32 }, size = { 181, 36 }, type = 17, color = "cream", align = "left", overflow = "shrink" },
    }
end
local folded = t.dark_panel{ "Helper1_tr", anchor = "top left", at = { 206, -14 }, size = { 186, 56 }, pivot = { 0, 0.5 }, hidden = true,
    node{ "HelpGreen_img", hidden = true, image = common .. "goal_met" },
    node{ "HelpGray_img", hidden = true, image = common .. "goal_open" },
    mark("HelpPure_img", 1, "goal_open"), mark("HelpSeq_img", 2, "goal_open"), mark("HelpScore_img", 3, "goal_open"),
    t.icon_button{ "HelpRightBtn_tr", icon = "icon_arrow", anchor = "right", at = { -6, 0 }, size = { 44, 46 } },
}
-- Code moves it to 296: its pivot lies that far to the right.
local open = t.dark_panel{ "Helper_tr", anchor = "top left", at = { 14, -82 }, size = { 246, 156 }, pivot = { 1.146, 0.5 }, hidden = true, mirrored = true,
    node{ "TogGreen_img", hidden = true, image = common .. "goal_met" },
    node{ "TogGray_img", hidden = true, image = common .. "goal_open" },
    goal("Pure", 1), goal("Seq", 2), goal("Score", 3),
    t.icon_button{ "helpBtn_tr", icon = "icon_help", anchor = "bottom left", at = { 14, 4 }, size = { 44, 46 } },
    t.icon_button{ "HelpLeftBtn_tr", icon = "icon_back", anchor = "bottom right", at = { -14, 4 }, size = { 44, 46 } },
}

local drop = node{ "Drop_tr", anchor = "bottom left", at = { 4, 204 }, size = { 148, 66 }, pivot = { 0.5, 0.5 }, image = clear,
    node{ "back", anchor = "left", size = { 148, 66 }, pivot = { 0, 0.5 }, image = { common .. "button_red", touch = false } },
    node{ "toggleGreen", anchor = "right", at = { -12, 3 }, size = { 30, 30 }, scale = 0, image = { common .. "check_box", touch = false },
        node{ "mark", fill = true, image = { common .. "check_mark", touch = false } } },
    node{ "toggleGray", anchor = "right", at = { -12, 3 }, size = { 30, 30 }, scale = 0, image = { common .. "check_box", touch = false } },
    t.text{ "label", anchor = "left", at = { 10, 14 }, size = { 97, 30 }, type = 19, bold = true, color = "cream", key = "GV_1", overflow = "shrink" },
    t.text{ "drop_txt", anchor = "left", at = { 38, -9 }, size = { 68, 26 }, type = 19, bold = true, color = "cream", font = "digits", overflow = "shrink",
        node{ "coin", anchor = "left", at = { -24, 0 }, size = { 24, 24 }, image = { cards .. "coin_small", touch = false } } },
}

local buttons = node{ "OutBtns_tr", fill = true,
    folded, open, drop,
    t.gold_button{ "selfDeclare_tr", anchor = "bottom", at = { 0, 236 }, size = { 260, 84 }, hidden = true, label_name = "Declare2_txt", label = "", type = 32 },
    node{ "rightTopBtn_tr", anchor = "top right", at = { -14, -12 }, size = { 400, 62 }, row = { spacing = 10, align = "right" },
        parts.gifts("Ol_rewards_tr"), parts.corner_button("RecordBtn_tr", "history"), parts.corner_button("BtnDown_tr", "menu"),
    },
    parts.corner_button("chatBtn_tr", "chat", { anchor = "top left", at = { 14, -12 }, parts.unread("chatPop_tr", "chatPop_txt") }),
    parts.corner_button("emojiBtn_tr", "smile", { anchor = "top left", at = { 84, -12 } }),
    parts.corner_button("GinHelpBtn_tr", "help", { hidden = true }),
}

return node{ "game_view", fill = true,
    onTheTable,
    node{ "firstView_tr", fill = true,
        node{ "throwBack_img", fill = true, margin = { -600, -300, -600, -300 }, hidden = true, image = { color = "#140a0590", touch = false } },
        own,
        buttons,
        node{ "TopEv_tr", fill = true, image = { color = "#00000000", touch = false } },
        node{ "netQuality", anchor = "top left", at = { 158, -24 }, size = { 36, 36 },
            node{ "netQuality_img", fill = true, image = { cards .. "copy00_wifi1", touch = false } } },
        node{ "ChipNum_tr", size = { 90, 34 }, hidden = true, image = { common .. "row_dark", touch = false },
            t.text{ "number", size = { 80, 30 }, type = 20, bold = true, color = "money", font = "digits" } },
        parts.notice("NotifyBegin_txt", { 0, -44 }), parts.waiting("WaitRival_txt", { 0, 16 }), parts.notice("countdown_txt", { 0, 320 }),
        parts.discards,
        parts.menu{ switches = { parts.switch("switchAssist_tr", "GV_ASSIST") } },
        require "shared/online_rewards"(),
        parts.away(250),
        parts.turn("turn_tr", { anchor = "bottom", at = { -56, 213 }, hidden = true }),
        node{ "JiesuanViewParent_tr", fill = true }, node{ "CardsJiesuanHold_tr", fill = true },
        node{ "popParent_tr", fill = true },
    },
}
