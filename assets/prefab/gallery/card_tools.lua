-- What the developers' card tools put on their node: each takes its own part.
local t = require "theme"

return node{ "card_tools", fill = true,
    node{ "NewGroupTest", fill = true,
        t.wood_button{ "group_btn", anchor = "top left", size = { 100, 50 } },
        t.field{ "hand_tr", anchor = "top left", at = { 110, 0 }, size = { 900, 50 }, hint = "joker:5 cards:1:A 1:2 1:3 4:10" } },
    node{ "GenerateCardOrgData", fill = true,
        t.wood_button{ "generate_btn", anchor = "top left", size = { 100, 100 }, label = "Generate", type = 14 },
        t.wood_button{ "revert_btn", anchor = "top left", at = { 0, -100 }, size = { 100, 100 }, label = "RevertCards", type = 14 } },
}
