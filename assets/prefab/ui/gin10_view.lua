-- A table for two: the own player below, the rival across.
local t = require "theme"
local parts = require "shared/table_parts"

local common, cards, onTable = "ui_atlas/common/", "ui_atlas/cards/", "ui_atlas/table/"
local function place(name, o)
    o = o or {}
    o[1], o.size = name, o.size or { 0, 0 }
    return node(o)
end
local function corner(name, at) return place(name, { anchor = at }) end

local function head(i, o)
    o[1], o.size = "Head" .. i .. "_tr", { 130, 130 }
    for _, part in ipairs{
        node{ "head", size = { 130, 130 }, circle = true, image = onTable .. "head_frame",
            node{ "headFront" .. i .. "_img", size = { 98, 98 }, circle = true, image = "ui_atlas/headImage/photoimg_0" },
            node{ "Time" .. i .. "_img", size = { 124, 124 },
                image = { onTable .. "timer_ring", type = "filled", fill = "radial", amount = 0, color = "#37cd14", touch = false } } },
        place("Time" .. i .. "_tr"), place("bar" .. i .. "_tr"), place("pop" .. i .. "_tr"), place("emoji" .. i .. "_tr"),
    } do table.insert(o, part) end
    return node(o)
end

local onTheTable = node{ "secondView_tr", fill = true,
    node{ "pileParent", fill = true,
        node{ "pileCard_tr", size = { 113, 163 }, parts.stock(),
            t.text{ "RemainCard_txt", z = -18, size = { 54, 34 }, type = 25, bold = true, color = "cream", font = "digits", overflow = "shrink" } } },
    place("pileCardInfo_tr"), place("check_tr"), place("Joker_tr"),
    node{ "area_declare_tr", size = { 113, 163 } },
    node{ "circleBlure_tr", size = { 190, 250 }, hidden = true, image = { cards .. "glow", touch = false } },
    node{ "Table_tr", size = { 119, 169 }, image = { cards .. "slot", touch = false } },
    node{ "Pointer_tr", size = { 170, 170 }, hidden = true, image = { onTable .. "pointer", touch = false } },
    head(1, {}),
    node{ "ThrowRange", size = { 700, 260 }, corner("ThrowRangeLB_tr", "bottom left"), corner("ThrowRangeRT_tr", "top right") },
    node{ "DeclareRange", size = { 200, 260 }, corner("DeclareRangeLB_tr", "bottom left"), corner("DeclareRangeRT_tr", "top right") },
    node{ "TableBtnRoot_tr", size = { 0, 0 },
        t.icon_button{ "TableBtn_tr", icon = "icon_eye", at = { 196, 62 }, size = { 50, 52 } } },
    node{ "MaskImge_tr", fill = true, hidden = true, image = { color = "#140a0570", touch = false } },
    t.gold_button{ "selfDeclare_tr", anchor = "bottom", at = { 0, 236 }, size = { 260, 84 }, hidden = true, label_name = "Declare2_txt", label = "", type = 32 },
    node{ "GinLock_tr", size = { 300, 110 }, hidden = true, image = cards .. "btn_declare1",
        node{ "declareTime_txt", fill = true, margin = { 18, 8, 18, 18 }, text = { size = 42, bold = true, color = "ink", overflow = "shrink" } } },
    node{ "Clock_tr", at = { 0, 120 }, size = { 72, 72 }, hidden = true, image = { common .. "icon_clock", touch = false },
        t.text{ "Clock_txt", anchor = "bottom", at = { 0, -30 }, size = { 80, 30 }, type = 26, bold = true, color = "cream", font = "digits" } },
    node{ "cardRange_tr", anchor = "bottom", size = { 980, 163 } },
    place("InitCardPos_tr", { anchor = "bottom", at = { 0, 250 } }),
    place("CardPos_tr", { anchor = "bottom", at = { 50, -2871 } }),
    place("GroupPos_tr", { anchor = "bottom", at = { 50, 57 } }),
}

local function wooden(name, at, key)
    return t.wood_button{ name, anchor = "bottom right", at = at, size = { 124, 58 }, type = 22, key = key }
end
local function choice(name, key)
    return t.wood_button{ name, size = { 260, 60 }, type = 22, key = key }
end

local menu = node{ "Down_tr", anchor = "top right", at = { -38, -104 }, size = { 260, 376 }, hidden = true,
    t.panel{ "ground", fill = true, margin = { -28, -26, -28, -24 } },
    parts.switch("switchSound_tr", "GV_SOUND"), parts.switch("switchVib_tr", "GV_VIBRATION", { 0, -56 }),
    node{ "DownBtns", anchor = "bottom", size = { 260, 262 }, column = { spacing = 6 },
        t.icon_button{ "BtnInBox_tr", icon = "icon_mail", size = { 60, 62 },
            node{ "boxRedPoint_tr", anchor = "top right", at = { 10, 10 }, size = { 30, 30 }, hidden = true, image = { common .. "badge", touch = false },
                t.text{ "boxRedPoint_txt", fill = true, type = 17, bold = true, color = "cream", font = "digits" } } },
        choice("BtnFeedBack_tr", "GV_FEEDBACK"), choice("BtnSwitchTable_tr", "GV_12"), choice("BtnExitLobby_tr", "ROOM_LEAVE") },
}

return node{ "gin10_view", fill = true,
    onTheTable,
    node{ "firstView_tr", fill = true,
        node{ "throwBack_img", fill = true, hidden = true, image = { color = "#140a0590", touch = false } },
        head(0, { anchor = "bottom left", at = { 14, 38 } }),
        t.text{ "Point_txt", anchor = "bottom left", at = { 14, 170 }, size = { 130, 30 }, type = 21, bold = true, color = "money", font = "digits" },
        t.text{ "Coin_txt", anchor = "bottom left", at = { 14, 5 }, size = { 130, 30 }, type = 21, color = "money", font = "digits", overflow = "shrink" },
        wooden("Sort_tr", { -18, 212 }, "GV_SORT"), wooden("Group_tr", { -18, 150 }, "GV_7"),
        t.wood_button{ "Invite_tr", anchor = "bottom", at = { 0, 250 }, size = { 220, 76 }, hidden = true, key = "MES_GAME_15" },
        place("pickCardPos_tr", { anchor = "bottom right", at = { -110, 60 } }),
        parts.corner_button("BtnDown_tr", "menu", { anchor = "top right", at = { -14, -12 } }),
        parts.corner_button("RecordBtn_tr", "history", { anchor = "top right", at = { -84, -12 } }),
        parts.corner_button("chatBtn_tr", "chat", { anchor = "top left", at = { 14, -12 }, parts.unread("chatPop_tr", "chatPop_txt") }),
        parts.corner_button("emojiBtn_tr", "smile", { anchor = "top left", at = { 84, -12 } }),
        parts.notice("NotifyBegin_txt", { 0, -44 }), parts.waiting("WaitRival_txt", { 0, -44 }),
        node{ "TopEv_tr", fill = true, image = { color = "#00000000", touch = false } },
        node{ "ChipNum_tr", size = { 90, 34 }, hidden = true, image = { common .. "row_dark", touch = false } },
        parts.discards,
        menu,
        place("popLeft_tr", { anchor = "left" }), place("popRight_tr", { anchor = "right" }),
        node{ "popParent_tr", fill = true },
    },
}
