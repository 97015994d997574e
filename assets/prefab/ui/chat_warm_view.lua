-- What players agree to before their first word.
local t = require "theme"

return node{ "chat_warm_view", fill = true,
    t.shade{ "backTouch_tr" },
    t.panel{ "content_tr", anchor = "left", size = { 520, 480 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, title_key = "RULE_CHAT_TITLE" },
        t.text{ "words_txt", fill = true, margin = { 46, 72, 46, 140 }, type = 25, align = "left top", key = "RULE_CHAT_TEXT" },
        t.gold_button{ "Gree_tr", anchor = "bottom", at = { 0, 44 }, size = { 300, 78 }, key = "RULE_CHAT_AGREE", button = false },
    },
}
