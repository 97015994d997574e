-- Whom to invite to the table.
local t = require "theme"
local people = require "shared/people_parts"
local room = { 40, 124, 40, 116 }

return node{ "privat_friends_view", fill = true,
    t.shade{ "mask_tr" },
    t.panel{ "ViewNode_tr", size = { 960, 668 },
        t.title_bar{ "title_tr", anchor = "top", at = { 0, 24 }, title_key = "INVITE_WHOM" },
        people.tabs{ "tabs_tr", at = { 0, -58 }, size = { 868, 54 },
            people.tab("btnPlayer_tr", "INVITE_PLAYERS"), people.tab("btnFriends_tr", "FRIEND_MINE") },
        people.page{ "PlayerNode_tr", margin = room, empty = "INVITE_NOBODY", people.dots(),
            people.button("btnInvite", t.green_button, "INVITE_ONE") },
        people.page{ "MyFriendsNode_tr", margin = room, hidden = true, empty = "FRIEND_NONE", people.dots(),
            people.button("btnInvite", t.green_button, "INVITE_ONE") },
        t.gold_button{ "btnAddAllFriend_tr", anchor = "bottom", at = { 0, 30 }, size = { 360, 74 }, key = "INVITE_ALL", button = false },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 }, button = false },
    },
}
