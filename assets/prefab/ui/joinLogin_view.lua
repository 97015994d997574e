-- Invites a guest to bind an account.
local t = require "theme"
local account = require "shared/account_button"

return node{ "joinLogin_view", fill = true,
    t.shade{ "bgmask_tr" },
    t.panel{ "ViewNode_tr", size = { 720, 440 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "NET_4" },
        node{ "contentNode", at = { 0, 104 }, size = { 650, 110 },
            t.text{ "content_txt", fill = true, type = 28 } },
        account{ "btnFacebookConnect_tr", at = { 0, -44 }, size = { 460, 80 }, sign = "f", tint = "#2d5ba8", look = t.blue_button,
                 reward = true, key = "LOGIN_LNG_03" },
        account{ "btnGoogleConnect_tr", at = { 0, -140 }, size = { 460, 80 }, sign = "G", tint = "#3a73d8", key = "LOGIN_LNG_02" },
        account{ "btnIosConnect_tr", at = { 0, -140 }, size = { 460, 80 }, sign = "A", tint = "ink", label = "Apple", hidden = true },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } },
    },
}
