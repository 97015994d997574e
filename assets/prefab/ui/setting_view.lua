-- The settings: pages on the right, their tabs on the left.
local t = require "theme"
local common = "ui_atlas/common/"

-- In the order of the pages; a code from a friend stands last, since some players do not see it.
local tabs = { { "tabSetting_tr", "SETTINGS_TAB_1", 0 }, { "tabInviteCode_tr", "SETTINGS_TAB_2", 3 },
               { "tabNotification_tr", "SETTINGS_TAB_3", 1 }, { "tabUser_tr", "SETTINGS_TAB_4", 2 } }
local function tab_column(name, color)
    return node{ name, at = { -460, 71 }, size = { 236, 390 }, alike = true, each(4, function(i)
        return t[color .. "_button"]{ tabs[i][1], anchor = "top", at = { 0, -tabs[i][3] * 100 }, size = { 236, 88 }, type = 24, key = tabs[i][2] }
    end) }
end

local function page(o)
    o.at, o.size, o.hidden = { 132, -14 }, { 892, 560 }, true
    return node(o)
end

local function label(o)
    return t.text{ "label_txt", fill = true, margin = o.margin or { 18, 4, 18, 4 }, key = o.key, text = o.text, type = o.type or 24, bold = o.bold,
                   color = o.color, align = o.align or "center", overflow = "shrink" }
end

-- A row that is pressed anywhere.
local function switch(name, icon, key)
    return t.row{ name, size = { 470, 66 }, mirrored = true, image = common .. "row",
        node{ "icon_img", anchor = "left", at = { 18, 1 }, size = { 34, 34 }, image = { common .. icon, color = "muted", touch = false } },
        label{ key = key, align = "left", margin = { 68, 8, 110, 10 } },
        node{ "openIcon", anchor = "right", at = { -18, 1 }, size = { 76, 40 }, image = { common .. "switch_on", touch = false },
              node{ "knob_img", anchor = "right", at = { -2, 0 }, size = { 36, 36 }, image = { common .. "switch_knob", touch = false } } },
        node{ "closeIcon", anchor = "right", at = { -18, 1 }, size = { 76, 40 }, hidden = true, image = { common .. "switch_off", touch = false },
              node{ "knob_img", anchor = "left", at = { 2, 0 }, size = { 36, 36 }, image = { common .. "switch_knob", touch = false } } } }
end

-- One of several; "choose" lies over it while it is the one.
local function choice(name, width, words, anchor, at)
    words.color, words.type, words.bold, words.margin = "cream", 22, true, { 14, 3, 14, 10 }
    local marked = { key = words.key, text = words.text, color = "ink", type = 22, bold = true, margin = words.margin }
    return node{ name, anchor = anchor, at = at, size = { width, 56 }, pivot = { 0.5, 0.5 }, image = common .. "button_wood", label(words),
                 node{ "choose", fill = true, hidden = true, image = { common .. "button_gold", touch = false }, label(marked) } }
end

-- Each in its own words: so it is found by who reads no other.
local languages = { { "eng", "English" }, { "hin", "हिन्दी" }, { "ban", "বাংলা" }, { "mar", "मराठी" }, { "guj", "ગુજરાતી" },
                    { "urd", "اردو" }, { "chn", "简体中文" } }

local function account(name, color, key, x)
    return t[color .. "_button"]{ name, anchor = "right", at = { x, 2 }, size = { 212, 68 }, type = 21, key = key }
end

local function words(name, key)
    return t.text{ name, anchor = "top", fill = "width", type = 23, text = { markup = true }, align = "left top", key = key, hidden = true, fit = "height" }
end

local function agreement(name, key, x)
    return node{ name, anchor = "top", at = { x, 0 }, size = { 330, 56 }, image = common .. "tab", label{ key = key, bold = true, color = "cream" },
                 node{ "on_img", fill = true, hidden = true, image = { common .. "tab_on", touch = false }, label{ key = key, bold = true } } }
end

return node{ "setting_view", fill = true, mirrored = true,
    node{ "room_img", fill = true, image = "ui_atlas/table/lobby" },
    t.shade{ "mask_tr" },
    t.panel{ "ground_tr", size = { 1220, 660 }, t.title_bar{ "title_tr", anchor = "top", at = { 0, 24 }, title_key = "SETTINGS_1" } },
    tab_column("normalTabs_tr", "wood"), tab_column("selectTabs_tr", "gold"),

    node{ "constNode", size = { 1220, 660 }, mirrored = true,
        t.text{ "versionTip_txt", anchor = "bottom left", at = { 32, 66 }, size = { 236, 28 }, type = 18, color = "muted", overflow = "shrink" },
        node{ "route_img", anchor = "bottom left", at = { 122, 36 }, size = { 24, 24 }, image = { common .. "icon_globe", color = "muted", touch = false } },
        t.text{ "accelerator_txt", anchor = "bottom left", at = { 152, 34 }, size = { 60, 28 }, type = 18, color = "muted", align = "left" },
        t.icon_button{ "btnClose_tr", anchor = "top right", at = { 8, 8 }, icon = "icon_close", color = "red" } },

    page{ "settingNode_tr", mirrored = true,
        t.inner_panel{ "connectNode", anchor = "top", size = { 892, 104 }, mirrored = true,
            t.text{ "connectRewardTips_txt", anchor = "left", at = { 24, 0 }, size = { 392, 80 }, type = 22, align = "left", overflow = "wrap" },
            account("btnGoogleConnect_tr", "wood", "SETTINGS_GOOGLE", -236),
            account("btnFacebookConnect_tr", "blue", "SETTINGS_FACEBOOK", -14),
            account("btnFacebookLogout_tr", "wood", "SETTINGS_LOGOUT", -14) },
        node{ "setDetailNode_0", anchor = "bottom left", size = { 404, 436 },
            t.inner_panel{ "anti_tr", anchor = "top", fill = "width", size = { 0, 118 }, mirrored = true,
                t.text{ "label_txt", anchor = "top", at = { 0, -8 }, size = { 370, 40 }, key = "SETTINGS_ANTI", overflow = "shrink" },
                choice("antiOpen", 178, { key = "SETTINGS_ON" }, "bottom left", { 16, 12 }),
                choice("antiClose", 178, { key = "SETTINGS_OFF" }, "bottom right", { -16, 12 }) },
            t.inner_panel{ "languages_tr", anchor = "bottom", fill = "width", size = { 0, 306 },
                t.text{ "label_txt", anchor = "top", at = { 0, -8 }, size = { 370, 40 }, key = "SETTINGS_LANGUAGE", overflow = "shrink" } },
            node{ "language_tr", anchor = "bottom", at = { 0, 12 }, size = { 372, 238 }, mirrored = true, grid = { cell = { 178, 56 }, spacing = { 16, 5 }, columns = 2 },
                  each(#languages, function(i) return choice(languages[i][1], 178, { text = languages[i][2] }) end) } },
        node{ "setDetailNode_1", alike = true, anchor = "bottom right", size = { 470, 436 }, column = { spacing = 8, align = "top" },
            switch("SoundsNode_tr", "icon_sound", "SETTINGS_SOUND"),
            switch("MusicNode_tr", "icon_music", "SETTINGS_MUSIC"),
            switch("VibrationNode_tr", "icon_vibrate", "SETTINGS_VIBRATION"),
            switch("NotificationsNode_tr", "icon_mail", "SETTINGS_NOTICES"),
            switch("FriendsRequestsNode_tr", "icon_friends", "SETTINGS_FRIENDS"),
            switch("ChallengeRequestsNode_tr", "icon_trophy", "SETTINGS_CHALLENGES") } },

    page{ "inviteCodeNode_tr",
        node{ "gift_img", at = { 0, 150 }, size = { 130, 130 }, image = { "ui_atlas/lobby/gift", touch = false } },
        t.text{ "tips_txt", at = { 0, 44 }, size = { 700, 90 }, key = "SETTINGS_CODE", overflow = "shrink" },
        t.field{ "inputCode_tr", at = { 0, -50 }, size = { 460, 64 }, hint_key = "SETTINGS_CODE_HINT", most = 40, content = "code" },
        t.gold_button{ "confirm_tr", at = { 0, -150 }, size = { 300, 84 }, key = "SHARED_1" } },

    page{ "notificationNode_tr", mirrored = true,
        t.text{ "tips_txt", anchor = "top", at = { 0, 4 }, size = { 860, 40 }, type = 22, key = "SETTINGS_friend_1", color = "muted", overflow = "shrink" },
        node{ "searchNode", anchor = "top", at = { 0, -44 }, size = { 892, 60 }, mirrored = true,
            t.field{ "searchInput_tr", anchor = "left", size = { 380, 56 }, hint_key = "SETTINGS_friend_2", most = 40 },
            node{ "btnSearch_tr", anchor = "left", at = { 388, 0 }, size = { 36, 36 }, image = { common .. "icon_search", color = "muted", touch = false } },
            t.text{ "selectAllLabel_txt", anchor = "right", at = { -86, 0 }, size = { 330, 44 }, type = 22, align = "right", overflow = "shrink" },
            node{ "chooseAll_tr", anchor = "right", at = { -27, 0 }, size = { 44, 44 }, image = common .. "check_box",
                  node{ "selectAll", fill = true, hidden = true, image = { common .. "check_mark", touch = false } } } },
        t.inner_panel{ "bar_dark", anchor = "top", at = { 0, -112 }, size = { 892, 362 },
            t.text{ "noFriends_txt", size = { 600, 90 }, key = "SETTINGS_friend_3", color = "muted", hidden = true },
            node{ "list_tr", fill = true, margin = { 10, 10, 10, 10 }, scroll = { content = "Viewport/searchContent_tr", viewport = "Viewport", bar = "bar_tr" }, recycle = 4,
                node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                      node{ "searchContent_tr", anchor = "top", fill = "width", size = { 0, 100 } } },
                t.scroll_bar{ at = { 6, 0 } } },
            node{ "onlineNotificationItem", size = { 866, 68 }, hidden = true, mirrored = true, image = { color = "#00000000" },
                node{ "mask_tr", fill = true, image = { common .. "row", touch = false } },
                node{ "headImage", anchor = "left", at = { 14, 1 }, size = { 56, 56 }, circle = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } },
                t.text{ "nameLabel", anchor = "left", at = { 86, 0 }, size = { 330, 44 }, bold = true, align = "left", overflow = "shorten" },
                node{ "star_img", anchor = "left", at = { 430, 1 }, size = { 30, 30 }, image = { common .. "star", touch = false } },
                t.text{ "lv_txt", anchor = "left", at = { 466, 0 }, size = { 60, 40 }, type = 22, font = "digits", align = "left" },
                node{ "coin_img", anchor = "left", at = { 540, 1 }, size = { 30, 30 }, image = { common .. "icon_coin", touch = false } },
                t.text{ "coins_txt", anchor = "left", at = { 576, 0 }, size = { 180, 40 }, type = 22, font = "digits", align = "left", overflow = "shrink" },
                node{ "btnadd", anchor = "right", at = { -14, 1 }, size = { 44, 44 }, image = { common .. "check_box", touch = false },
                      node{ "Checkmark", fill = true, hidden = true, image = { common .. "check_mark", touch = false } } } } },
        t.gold_button{ "btnCreate_tr", anchor = "bottom", size = { 280, 76 }, key = "SETTINGS_SAVE" } },

    page{ "userAgreementNode_tr", mirrored = true, alike = true,
        t.inner_panel{ "ContentNode", anchor = "bottom", size = { 892, 506 },
            t.text{ "noContent_tr", size = { 600, 90 }, key = "SETTINGS_READ", color = "muted" },
            node{ "content_tr", fill = true, hidden = true, margin = { 28, 20, 28, 20 }, scroll = { content = "Viewport/content_0", viewport = "Viewport", bar = "bar_tr" },
                node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
                      words("content_0", "SETTINGS_POLICY_TEXT"), words("content_1", "SETTINGS_TERMS_TEXT") },
                t.scroll_bar{ at = { 18, 0 } } } },
        agreement("btnPolicy_tr", "SETTINGS_POLICY", -174), agreement("btnTermsOfService_tr", "SETTINGS_TERMS", 174) },
}
