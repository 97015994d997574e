-- The room everyone comes back to: the player above, the games in the middle, what else there is to do below.
local t = require "theme"
local common, lobby = "ui_atlas/common/", "ui_atlas/lobby/"

local function red_point(name, at) -- there is something new
    return node{ name, anchor = "top right", at = at or { 2, 2 }, size = { 26, 26 }, hidden = true,
                 image = { "ui_atlas/lobby/pop_msg_red", touch = false } }
end

local function purse(o)
    return node{ o[1], anchor = "bottom left", at = { o.at, 0 }, size = { o.width, 50 }, pivot = { 0.5, 0.5 }, image = common .. "row_dark",
        node{ "icon_img", anchor = "left", at = { 6, 1 }, size = { 40, 40 }, image = { common .. o.icon, touch = false } },
        t.text{ o[1] .. "Label_txt", fill = true, margin = { 50, 2, 46, 4 }, type = 27, color = "money", font = "digits", overflow = "shrink" },
        node{ "more_img", anchor = "right", at = { -7, 1 }, size = { 34, 35 }, image = { common .. "round_gold", touch = false },
              node{ "plus_img", at = { 0, 2 }, size = { 20, 20 }, image = { common .. "icon_plus", color = "ink", touch = false } } } }
end

local function menu(name, icon, ...)
    return node{ name, size = { 90, 92 }, image = { color = "#00000000" }, button = true,
        node{ "round_img", size = { 70, 72 }, image = { common .. "round_wood", touch = false },
              node{ "icon_img", at = { 0, 3 }, size = { 40, 40 }, image = { common .. icon, touch = false } } }, ... }
end

-- A round button at the foot of the room, with its name below.
local function corner(o)
    local picture, color, key = o.picture, o.color, o.key
    o.picture, o.color, o.key = nil, nil, nil
    o.size, o.image, o.button = { 92, 104 }, { color = "#00000000" }, true
    table.insert(o, 2, node{ "round_img", anchor = "top", size = { 76, 78 }, image = { common .. "round_" .. color, touch = false }, picture })
    table.insert(o, 3, t.text{ "name_txt", anchor = "bottom", size = { 100, 28 }, key = key, type = 20, bold = true, color = "cream",
                               text = { outline = "#1a0d07" }, overflow = "shrink" })
    return node(o)
end

-- A way to something that goes on beside the tables; its second line says how it stands.
local function door(o)
    o.anchor, o.fill, o.pivot, o.button, o.mirrored = "left", "height", { 0.5, 0.5 }, true, true
    o.image = o.image or common .. "button_wood"
    local color, icon, key = o.color or "cream", o.icon, o.key
    o.color, o.icon, o.key = nil, nil, nil
    table.insert(o, 2, type(icon) == "string" and node{ "icon_img", anchor = "left", at = { 14, 4 }, size = { 50, 50 }, image = { icon, touch = false } } or icon)
    table.insert(o, 3, t.text{ "name_txt", fill = true, margin = { 72, 12, 12, 44 }, key = key, type = 22, bold = true, color = color,
                               align = "left", overflow = "shrink" })
    return node(o)
end

local function status(name, color, key)
    return t.text{ name, fill = true, margin = { 72, 44, 12, 18 }, key = key, type = 21, color = color, align = "left",
                   text = { markup = true }, overflow = "shrink" }
end

return node{ "lobby_view_v2", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/lobby/room" },
    node{ "AlphaEvent_tr", fill = true, opacity = true, mirrored = true,

        node{ "HeadInfo", anchor = "top left", at = { 14, -10 }, size = { 480, 92 }, mirrored = true,
            node{ "headMask", anchor = "left", at = { 4, 0 }, size = { 84, 84 }, mask = "circle",
                  node{ "headImage_img", fill = true, image = "ui_atlas/headImage/photoimg_0", button = { shrinks = false } } },
            node{ "head_image_frame_lobby", anchor = "left", size = { 92, 92 }, image = { "ui_atlas/table/head_frame", touch = false },
                  red_point("roleInfoRedPoint_tr") },
            t.level{ "headLv", anchor = "bottom left", at = { 52, -8 }, size = { 54, 54 }, words = "headLv_txt" },
            t.text{ "name_txt", anchor = "top left", at = { 110, 0 }, size = { 300, 38 }, type = 26, color = "cream", bold = true, align = "left", overflow = "shorten" },
            purse{ "headCoin", at = 106, width = 196, icon = "icon_coin" },
            purse{ "headGem", at = 310, width = 166, icon = "icon_diamond" },
        },
        node{ "menuNode", anchor = "top right", at = { -12, -10 }, size = { 450, 92 }, mirrored = true, row = { align = "right" },
            menu("btnFriends_tr", "icon_friends", red_point("friendRedPoint_tr", { -10, -8 })),
            menu("btnMail_tr", "icon_mail", red_point("mailRedPoint_tr", { -10, -8 })),
            menu("btnHelp_tr", "icon_help"),
            menu("btnSetting_tr", "icon_settings"),
        },

        node{ "ItemsContainer_tr", fill = true, margin = { 0, 112, 0, 12 },
            node{ "lobbyItemScrollRect_tr", fill = true, mirrored = true, scroll = { content = "Viewport/Content_tr", viewport = "Viewport", horizontal = true, vertical = false },
                node{ "Viewport", fill = true, mirrored = true, margin = { 0, 0, 0, 110 }, mask = true, image = { color = "#00000000" },
                    node{ "Content_tr", anchor = "left", fill = "height", fit = "width" } },
                node{ "billboard", alike = true, anchor = "bottom", fill = "width", size = { 0, 98 }, margin = { 210, 0, 114, 0 }, mirrored = true,
                      row = { spacing = 10, align = "center", control = "width", expand = "width" },
                    door{ "btnPrivateTable_tr", image = "ui_atlas/lobby/lobby_btn1", key = "LOBBY_EXCHANGE", status("surTime", "cream"),
                          icon = node{ "icon_img", anchor = "left", at = { 14, 4 }, size = { 50, 50 },
                                       node{ "gold_img", anchor = "top left", at = { -3, 2 }, size = { 32, 32 }, image = { common .. "icon_coin", touch = false } },
                                       node{ "gem_img", anchor = "bottom right", at = { 3, -3 }, size = { 34, 34 }, image = { common .. "icon_diamond", touch = false } } } },
                    door{ "btnFreeGold_tr", icon = lobby .. "gift", key = "LOBBY_REWARDS", status("more_txt", "cream", "LOBBY_REWARDS_2") },
                    door{ "btnTournament_tr", icon = lobby .. "cup", key = "LOBBY_PRIX", status("signUpGame_txt", "cream"), red_point("prize_tr") },
                    door{ "btnFootball_tr", icon = lobby .. "ball", key = "LOBBY_GOALS", status("more_txt", "cream", "LOBBY_GOALS_2"), red_point("Football_tr") },
                },
            },
            node{ "lobbyItem_tr", size = { 276, 350 }, hidden = true, pivot = { 0.5, 0.5 }, image = { color = "#00000000" }, button = true,
                  node{ "icon", size = { 276, 350 }, image = { touch = false } } },
        },

        corner{ "lobbyChat_tr", anchor = "bottom left", at = { 16, 10 }, opacity = true, color = "blue", key = "LOBBY_CHAT",
              picture = node{ "icon_img", at = { 0, 3 }, size = { 44, 44 }, image = { common .. "icon_chat", touch = false } },
              node{ "unread_img", anchor = "top right", at = { 2, 8 }, size = { 36, 36 }, hidden = true, image = { common .. "badge", touch = false } },
              t.text{ "unread_txt", anchor = "top right", at = { -4, 2 }, size = { 24, 24 }, type = 20, bold = true, color = "cream", font = "digits", overflow = "shrink" } },
        corner{ "winning_tr", anchor = "bottom left", at = { 112, 10 }, color = "green", key = "LOBBY_BETS",
              picture = node{ "icon_img", at = { 0, 3 }, size = { 54, 54 }, image = { lobby .. "ticket", touch = false } } },
        corner{ "buychip_tr", anchor = "bottom right", at = { -16, 10 }, color = "gold", key = "GV_STORE",
              picture = node{ "icon_img", at = { 0, 3 }, size = { 44, 44 }, image = { common .. "icon_shop", color = "ink", touch = false } },
              node{ "offer_tr", anchor = "top", at = { 0, 24 }, size = { 108, 28 }, hidden = true,
                    t.text{ "time_txt", fill = true, type = 21, bold = true, color = "money", text = { outline = "#1a0d07" }, overflow = "shrink" } } },
        node{ "rewardFromAds_tr", anchor = "top right", at = { -474, -10 }, size = { 130, 92 }, pivot = { 0.5, 0.5 }, hidden = true, image = common .. "button_wood", button = true,
              node{ "icon_img", at = { 0, 17 }, size = { 52, 52 }, image = { lobby .. "video", touch = false } },
              node{ "readyNode", anchor = "top right", at = { 4, 4 }, size = { 30, 30 }, image = { lobby .. "pop_msg_red", touch = false },
                    t.text{ "free_txt", at = { -54, -55 }, size = { 114, 28 }, key = "LOBBY_VIDEO", type = 21, bold = true, color = "cream", overflow = "shrink" } },
              node{ "notReadyNode", anchor = "bottom", fill = "width", size = { 0, 32 }, margin = { 6, 0, 6, 0 }, at = { 0, -2 }, hidden = true, image = { common .. "row_dark", touch = false },
                    t.text{ "timeLabel", fill = true, margin = { 6, 0, 6, 2 }, type = 22, color = "cream", font = "digits", overflow = "shrink" } } },
    },
}
