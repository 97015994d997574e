-- What players agree to before their first word.
local t = require "theme"

return node{ "chat_warm_view", fill = true,
    t.shade{ "backTouch_tr" },
    t.panel{ "content_tr", anchor = "left", size = { 520, 480 },
        t.text{ "title_txt", anchor = "top", at = { 0, -36 }, size = { 440, 50 }, type = 30, bold = true, key = "RULE_CHAT_TITLE", overflow = "shrink" },
        t.text{ "words_txt", fill = true, margin = { 46, 100, 46, 140 }, type = 25, align = "left top", key = "RULE_CHAT_TEXT" },
        t.gold_button{ "Gree_tr", anchor = "bottom", at = { 0, 44 }, size = { 300, 78 }, key = "RULE_CHAT_AGREE", button = false },
    },
}
