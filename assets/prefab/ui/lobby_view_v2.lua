-- The room everyone comes back to: the player above, the games in the middle, what else there is to do below.
local t = require "theme"
local common = "ui_atlas/common/"

local function red_point(name, at) -- there is something new
    return node{ name, anchor = "top right", at = at or { 2, 2 }, size = { 26, 26 }, hidden = true,
                 image = { "ui_atlas/lobby/pop_msg_red", touch = false } }
end

local function purse(o)
    return node{ o[1], anchor = "left", at = { o.at, 0 }, size = { o.width, 52 }, image = { common .. "row_dark", touch = false },
        node{ "icon_img", anchor = "left", at = { 6, 1 }, size = { 42, 42 }, image = { common .. o.icon, touch = false } },
        t.text{ o[1] .. "Label_txt", fill = true, margin = { 54, 2, 16, 4 }, type = 28, color = "money", font = "digits", overflow = "shrink" } }
end

local function menu(name, icon, ...)
    return node{ name, size = { 84, 92 }, image = { color = "#00000000" }, button = true,
        node{ "round_img", size = { 70, 72 }, image = { common .. "round_wood", touch = false },
              node{ "icon_img", at = { 0, 3 }, size = { 40, 40 }, image = { common .. icon, touch = false } } }, ... }
end

-- A way to something that goes on beside the tables; its second line says how it stands.
local function door(o)
    o.anchor, o.fill, o.pivot, o.button = "left", "height", { 0.5, 0.5 }, true
    o.image = o.image or common .. "button_wood"
    local color, icon, key = o.color or "cream", o.icon, o.key
    o.color, o.icon, o.key = nil, nil, nil
    table.insert(o, 2, node{ "icon_img", anchor = "left", at = { 14, 4 }, size = { 50, 50 }, image = { common .. icon, touch = false } })
    table.insert(o, 3, t.text{ "name_txt", fill = true, margin = { 72, 12, 12, 44 }, key = key, type = 22, bold = true, color = color,
                               align = "left", overflow = "shrink" })
    return node(o)
end

local function status(name, color, key)
    return t.text{ name, fill = true, margin = { 72, 44, 12, 18 }, key = key, type = 21, color = color, align = "left",
                   text = { markup = true }, overflow = "shrink" }
end

return node{ "lobby_view_v2", fill = true,
    node{ "room_img", fill = true, image = "ui_atlas/table/lobby" },
    node{ "AlphaEvent_tr", fill = true, opacity = true,

        node{ "HeadInfo", anchor = "top left", at = { 16, -10 }, size = { 760, 92 }, mirrored = true,
            node{ "headMask", anchor = "left", at = { 4, 0 }, size = { 84, 84 }, mask = "circle",
                  node{ "headImage_img", fill = true, image = "ui_atlas/headImage/photoimg_0", button = { shrinks = false } } },
            node{ "head_image_frame_lobby", anchor = "left", size = { 92, 92 }, image = { "ui_atlas/table/head_frame", touch = false },
                  red_point("roleInfoRedPoint_tr") },
            node{ "headLv", anchor = "bottom left", at = { 62, -2 }, size = { 38, 38 }, image = { common .. "badge", touch = false },
                  t.text{ "headLv_txt", fill = true, margin = { 3, 2, 3, 4 }, type = 19, font = "digits", overflow = "shrink" } },
            t.text{ "name_txt", anchor = "left", at = { 108, 0 }, size = { 190, 44 }, type = 26, color = "cream", bold = true, align = "left", overflow = "shorten" },
            purse{ "headCoin", at = 310, width = 200, icon = "icon_coin" },
            purse{ "headGem", at = 522, width = 150, icon = "icon_diamond" },
            node{ "net_img", anchor = "left", at = { 684, 0 }, size = { 40, 40 }, hidden = true, image = { "ui_atlas/cards/copy00_wifi1", touch = false } },
        },
        node{ "menuNode", anchor = "top right", at = { -12, -10 }, size = { 420, 92 }, row = { align = "right" },
            menu("btnFriends_tr", "icon_friends", red_point("friendRedPoint_tr")),
            menu("btnMail_tr", "icon_mail", red_point("mailRedPoint_tr")),
            menu("btnHelp_tr", "icon_help"),
            menu("btnSetting_tr", "icon_settings"),
            menu("logout_btn", "icon_exit"),
        },

        node{ "ItemsContainer_tr", fill = true, margin = { 0, 112, 0, 12 },
            node{ "lobbyItemScrollRect_tr", fill = true, scroll = { content = "Viewport/Content_tr", viewport = "Viewport", horizontal = true, vertical = false },
                node{ "Viewport", fill = true, margin = { 0, 0, 0, 110 }, mask = true, image = { color = "#00000000" },
                    node{ "Content_tr", anchor = "left", fill = "height", fit = "width", row = { spacing = 14, padding = { 20, 0, 20, 0 }, align = "left" } } },
                node{ "billboard", anchor = "bottom", fill = "width", size = { 0, 98 }, margin = { 216, 0, 116, 0 },
                      row = { spacing = 10, align = "center", control = "width", expand = "width" },
                    door{ "btnPrivateTable_tr", image = "ui_atlas/lobby/lobby_btn1", icon = "gems", key = "LOBBY_EXCHANGE", color = "ink", status("surTime", "ink") },
                    door{ "btnFreeGold_tr", icon = "icon_gift", key = "LOBBY_REWARDS", status("more_txt", "cream", "LOBBY_REWARDS_2") },
                    door{ "btnTournament_tr", icon = "icon_trophy", key = "LOBBY_PRIX", status("signUpGame_txt", "cream") },
                    door{ "btnFootball_tr", icon = "icon_clock", key = "LOBBY_GOALS", status("more_txt", "cream", "LOBBY_GOALS_2"), red_point("Football_tr") },
                },
            },
            node{ "lobbyItem_tr", size = { 280, 355 }, hidden = true, pivot = { 0.5, 0.5 }, image = { color = "#00000000" }, button = true,
                  node{ "icon", size = { 280, 355 }, image = { touch = false } } },
        },

        node{ "lobbyChat_tr", anchor = "bottom left", at = { 16, 12 }, size = { 92, 98 }, opacity = true, image = { color = "#00000000" }, button = true,
              node{ "round_img", size = { 84, 86 }, image = { common .. "round_blue", touch = false },
                    node{ "icon_img", at = { 0, 3 }, size = { 48, 48 }, image = { common .. "icon_chat", touch = false } } },
              t.text{ "unread_txt", anchor = "top", at = { 0, 6 }, size = { 92, 26 }, type = 20, bold = true, color = "money", overflow = "shrink" } },
        node{ "winning_tr", anchor = "bottom left", at = { 112, 12 }, size = { 92, 98 }, image = { color = "#00000000" }, button = true,
              node{ "round_img", size = { 84, 86 }, image = { common .. "round_green", touch = false },
                    node{ "icon_img", at = { 0, 3 }, size = { 48, 48 }, image = { common .. "star", touch = false } } } },
        node{ "buychip_tr", anchor = "bottom right", at = { -16, 12 }, size = { 92, 98 }, image = { color = "#00000000" }, button = true,
              node{ "round_img", size = { 84, 86 }, image = { common .. "round_gold", touch = false },
                    node{ "icon_img", at = { 0, 3 }, size = { 48, 48 }, image = { common .. "icon_shop", color = "ink", touch = false } } } },
        node{ "rewardFromAds_tr", anchor = "bottom right", at = { -16, 122 }, size = { 130, 98 }, hidden = true, image = common .. "button_green", button = true,
              node{ "readyNode", fill = true, node{ "icon_img", at = { 0, 4 }, size = { 60, 60 }, image = { common .. "icon_gift", touch = false } } },
              node{ "notReadyNode", fill = true, hidden = true,
                    t.text{ "timeLabel", fill = true, margin = { 12, 6, 12, 14 }, type = 24, color = "cream", font = "digits", overflow = "shrink" } } },
    },
}
