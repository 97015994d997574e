-- The last look before a table: the player on the left, the others on the right, the rules between them.
local t = require "theme"
local people = require "shared/people_parts"

local function person(mark)
    return { t.text{ "palyerName" .. mark .. "_txt", anchor = "top", at = { 0, -206 }, size = { 250, 44 }, type = 28, bold = true, overflow = "shrink" },
        node{ "uimask", anchor = "top", at = { 0, -44 }, size = { 140, 140 }, mask = "circle",
              node{ "headImage" .. mark .. "_img", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
        node{ "frame_img", anchor = "top", at = { 0, -29 }, size = { 170, 170 }, image = { "ui_atlas/table/head_frame", touch = false } },
        t.level{ "lvNode", anchor = "top", at = { 66, -146 }, size = { 56, 56 }, words = "lv" .. mark .. "_txt" },
        people.purse("mulCoin" .. mark .. "_txt", -254) }
end

local function bar(i)
    return node{ "bar_blue" .. i, anchor = "top", at = { 0, -(i - 1) * 84 }, size = { 448, 68 }, mirrored = true,
        t.text{ "title" .. i .. "_txt", fill = true, margin = { 0, 4, 256, 4 }, key = i == 1 and "MES_GAME_01" or nil, color = "muted", align = "left", overflow = "shrink" },
        t.inner_panel{ "field_img", anchor = "right", size = { 250, 68 } },
        t.text{ "value" .. i .. "_txt", fill = true, margin = { 212, 4, 14, 4 }, type = 26, bold = true, overflow = "shrink" } }
end

local function waiting(name, key)
    return t.text{ name, fill = true, margin = { 20, 210, 20, 20 }, key = key, color = "muted" }
end

return node{ "roundDetail_view", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/lobby/room" },
    t.shade{ "maskBg_tr" },
    node{ "ViewNode_tr", size = { 1120, 600 }, mirrored = true, image = "ui_atlas/common/panel",
        node{ "gameInfoNode", at = { 0, 72 }, size = { 448, 320 }, each(4, bar) },
        node{ "playerInfoNode", anchor = "left", at = { 60, 72 }, size = { 250, 320 }, mirrored = true, person("") },
        t.inner_panel{ "otherPlayersNode_tr", anchor = "right", at = { -60, 72 }, size = { 250, 320 },
            node{ "friends_img", anchor = "top", at = { 0, -50 }, size = { 130, 130 }, image = { "ui_atlas/common/icon_friends", color = "muted", touch = false } },
            waiting("researchRound_txt", "ROOM_SEARCH") },
        t.inner_panel{ "emptyPlayersNode_tr", anchor = "right", at = { -60, 72 }, size = { 250, 320 }, hidden = true,
            node{ "seat_img", anchor = "top", at = { 0, -50 }, size = { 130, 130 }, image = { "ui_atlas/common/icon_user", color = "muted", touch = false } },
            waiting("emptyRound_txt", "MES_GAME_14"), waiting("privateRound_txt", "MES_GAME_17") },
        node{ "gin10InfoNode_tr", anchor = "right", at = { -60, 72 }, size = { 250, 320 }, hidden = true, mirrored = true, person("2") },
        t.wood_button{ "btnLeave_tr", anchor = "bottom left", at = { 60, 40 }, size = { 300, 96 }, key = "ROOM_LEAVE" },
        t.gold_button{ "btnReady_tr", anchor = "bottom right", at = { -60, 40 }, size = { 300, 96 }, key = "SHARED_17", label_name = "ready_txt" },
        node{ "timeNode", anchor = "bottom", at = { 0, 36 }, size = { 104, 104 }, image = { "ui_atlas/table/timer_track", touch = false },
            t.text{ "surplusTime_txt", fill = true, type = 40, bold = true, font = "digits" } },
    },
}
