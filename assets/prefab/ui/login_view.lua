-- Where the player chooses an account.
local t = require "theme"
local account = require "shared/account_button"

return node{ "login_view", fill = true,
    node{ "bgLayer_tr", fill = true, require "shared/entrance"() },
    node{ "effectLayer_tr", fill = true },
    node{ "logicLayer_tr", fill = true,
        t.gold_button{ "btnGuest_tr", anchor = "bottom", at = { 0, 184 }, size = { 420, 88 }, type = 32, key = "LOGIN_LNG_01" },
        node{ "btnsNode", anchor = "bottom", at = { 0, 72 }, size = { 900, 84 }, mirrored = true, row = { spacing = 40, align = "center" },
            account{ "btnGoogle_tr", sign = "G", tint = "#3a73d8", key = "LOGIN_LNG_02" },
            account{ "btn_fcb_tr", sign = "f", tint = "#2d5ba8", look = t.blue_button, reward = true, key = "LOGIN_LNG_03" },
            account{ "btnApple_tr", sign = "A", tint = "ink", label = "Apple", hidden = true },
        },
        t.text{ "version_txt", anchor = "bottom right", at = { -24, 14 }, size = { 300, 28 }, type = 18, color = "cream", align = "right" },
    },
}
