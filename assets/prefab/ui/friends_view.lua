-- Friends, who is rich, who was lucky today, and who is not heard.
local t = require "theme"
local people = require "shared/people_parts"
local room = { 40, 124, 40, 36 }

return node{ "friends_view", fill = true,
    t.shade{ "mask_tr" },
    t.panel{ "ViewNode_tr", size = { 960, 668 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 24 }, title_key = "FRIEND_TITLE" },
        people.tabs{ "normalTab", at = { 0, -58 }, size = { 868, 54 },
            people.tab("btnTop25Nor_tr", "FRIEND_TOP"),
            people.tab("btnFriendsNor_tr", "FRIEND_MINE",
                node{ "friendRedPoint_tr", anchor = "top right", at = { 4, 6 }, size = { 26, 26 }, hidden = true, image = { "ui_atlas/lobby/pop_msg_red", touch = false } }),
            people.tab("btnBestofDayNor_tr", "FRIEND_TODAY"),
            people.tab("btnBlackListNor_tr", "FRIEND_IGNORED") },
        people.page{ "top25Node_tr", margin = { 40, 124, 40, 110 }, rank = true, icon = "icon_trophy", empty = "FRIEND_NO_RANKS" },
        people.page{ "friendsNode_tr", margin = { 40, 124, 40, 110 }, hidden = true, empty = "FRIEND_NONE",
            people.dots(),
            node{ "gift", anchor = "right", at = { -214, 0 }, size = { 46, 46 }, hidden = true, image = { "ui_atlas/common/icon_gift", color = "bad" } },
            people.button("btnSendGold", t.blue_button, "FRIEND_GIVE"),
            people.button("btnSendedGold", t.gold_button, "FRIEND_TAKE") },
        people.page{ "bestOfFriNode_tr", margin = { 40, 124, 40, 110 }, hidden = true, rank = true, icon = "icon_trophy", empty = "FRIEND_NO_RANKS" },
        people.page{ "blackListNode_tr", margin = room, hidden = true, icon = "icon_sound_off", empty = "FRIEND_NO_IGNORED",
            t.wood_button{ "btnRemove", anchor = "right", at = { -12, 0 }, size = { 190, 62 }, type = 22, key = "FRIEND_REMOVE", button = false } },
        t.text{ "time_txt", changes_side = true, mirrored = true, anchor = "bottom left", at = { 88, 42 }, size = { 180, 44 }, type = 28, bold = true, color = "muted", font = "digits", align = "left", hidden = true,
            node{ "clock_img", anchor = "left", at = { -42, 0 }, size = { 34, 34 }, image = { "ui_atlas/common/icon_clock", color = "muted", touch = false } } },
        node{ "addMoreFriends_tr", anchor = "bottom", at = { 0, 28 }, size = { 360, 74 },
            t.gold_button{ "btnAddFriend_tr", fill = true, key = "FRIEND_INVITE", button = false } },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false },
    },
}
