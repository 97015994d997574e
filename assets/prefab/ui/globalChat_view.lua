-- The chat, from the edge where its button stands.
local t = require "theme"
local people = require "shared/people_parts"
local colors = { "wihte", "blue", "green", "purple" }

local function lines(name, hidden)
    return node{ name, fill = true, margin = { 30, 92, 30, 106 }, hidden = hidden, mirrored = true,
        scroll = { content = "view/content", viewport = "view", bar = "bar_tr" },
        node{ "view", fill = true, mask = true, image = { color = "#00000000" },
            node{ "content", anchor = "top", fill = "width", column = { spacing = 8, control = "both", expand = "width" }, fit = "height" } },
        t.scroll_bar{ at = { 14, 0 } } }
end

return node{ "globalChat_view", fill = true,
    t.shade{ "mask_tr" },
    t.dark_panel{ "viewport_tr", anchor = "left", fill = "height", size = { 520, 0 }, mirrored = true,
        node{ "ground_img", fill = true, margin = { 0, 6, 6, 10 }, image = { color = "#1d110af8" } },
        people.tabs{ "tabs_tr", at = { -28, -26 }, size = { 420, 54 },
            people.tab("tabTable_tr", "CHAT_TABLE"), people.tab("tabLobby_tr", "CHAT_LOBBY") },
        t.icon_button{ "close_tr", icon = "icon_close", color = "red", anchor = "top right", at = { -14, -18 }, size = { 62, 64 }, changes_side = false },
        lines("lobbyChatZone_tr"), lines("tableChatZone_tr", true),
        node{ "globalChatItem", size = { 456, 60 }, hidden = true, mirrored = true, column = { spacing = 0, control = "both", expand = "width" },
            t.text{ "name_txt", size = { 456, 28 }, type = 20, bold = true, align = "left", overflow = "overflow" },
            t.text{ "content_txt", size = { 456, 30 }, type = 23, align = "left" } },

        t.field{ "inputCom_tr", anchor = "bottom left", at = { 82, 30 }, size = { 340, 60 }, most = 80 },
        t.icon_button{ "send_btn", icon = "icon_arrow", mirrored = true, color = "green", anchor = "bottom right", at = { -26, 28 }, size = { 62, 64 }, button = false },
        node{ "curColorArea_tr", anchor = "bottom left", at = { 16, 30 }, size = { 60, 60 }, image = "ui_atlas/lobby/chat_wihte",
            t.text{ "price_txt", size = { 50, 30 }, type = 19, bold = true, overflow = "shrink" } },
        t.panel{ "selectArea_tr", anchor = "bottom left", at = { 20, 92 }, size = { 380, 124 }, hidden = true, row = { spacing = 8, align = "center" },
            each(4, function(i)
                return node{ "btn_" .. i - 1, size = { 74, 84 }, image = { color = "#00000000" },
                    node{ "color_img", anchor = "top", size = { 50, 50 }, image = { "ui_atlas/lobby/chat_" .. colors[i], touch = false } },
                    t.text{ "price_txt", anchor = "bottom", size = { 78, 30 }, type = 19, bold = true, overflow = "shrink" } }
            end) },
    },
}
