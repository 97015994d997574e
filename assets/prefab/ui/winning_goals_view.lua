-- Matches to bet on: the tabs on the left, their matches beside them, and the player's own bets.
local t = require "theme"
local common = "ui_atlas/common/"
local width = 884

local function label(name, o)
    o[1], o.fill, o.overflow, o.margin = name, true, "shrink", { 14, 4, 14, 12 }
    o.type, o.bold = 23, true
    return t.text(o)
end

local function option(i)
    return node{ "option" .. i .. "_tr", size = { 224, 80 }, pivot = { 0.5, 0.5 }, image = { color = "#00000000" },
        node{ "unselected", fill = true, image = { common .. "button_wood", touch = false }, label("europe", { color = "cream" }) },
        node{ "selected", fill = true, hidden = true, image = { common .. "button_gold", touch = false }, label("feature", {}) } }
end

local function money(name, x, size)
    return { node{ "icon_coin", anchor = "left", at = { x, 1 }, size = { size, size }, image = { common .. "icon_coin", touch = false } },
             node{ "icon_gem", anchor = "left", at = { x, 1 }, size = { size, size }, hidden = true, image = { common .. "icon_diamond", touch = false } } }
end

local function team(name, side)
    local emblem = { anchor = side, size = { 72, 78 } }
    return node{ name, anchor = "top " .. side, at = { side == "left" and 18 or -18, -12 }, size = { 300, 78 }, mirrored = true,
        node{ "border_team", anchor = side, size = emblem.size, hidden = true, image = { "ui_atlas/winning_goals/goal_default", touch = false } },
        node{ "border_base", anchor = side, size = emblem.size, image = { "ui_atlas/winning_goals/shield", touch = false },
              t.text{ "letter_txt", fill = true, margin = { 6, 6, 6, 14 }, type = 34, bold = true, color = "cream", text = { outline = "#2a1a10" }, overflow = "shrink" } },
        t.text{ "namename", anchor = side, at = { side == "left" and 84 or -84, 0 }, size = { 214, 74 }, type = 25, bold = true, align = side } }
end

-- What each match shows; the other children are the row's own.
local function match(o)
    o.size, o.hidden, o.mirrored, o.image = { width - 24, 172 }, true, true, common .. "row"
    for i, part in ipairs{
        team("left", "left"), team("right", "right"),
        t.text{ "main_title_txt", anchor = "top", at = { 0, -8 }, size = { 240, 28 }, type = 19, color = "muted", overflow = "shrink" },
        t.text{ "startTime", anchor = "top", at = { 0, -36 }, size = { 230, 40 }, type = 30, bold = true, font = "digits", overflow = "shrink" },
        t.text{ "main_Kick_off_time_txt", anchor = "top", at = { 0, -76 }, size = { 230, 26 }, type = 18, color = "muted", overflow = "shrink" },
        t.text{ "concede", anchor = "bottom", at = { 0, 24 }, size = { 190, 34 }, type = 21, bold = true, color = "good", overflow = "shrink" },
    } do table.insert(o, i + 1, part) end
    return node(o)
end

-- The button with the stake, and beside it what it may bring.
local function side(i, letter, x)
    local at = i == 1 and "bottom left" or "bottom right"
    local function from(edge, y) return { i == 1 and edge or -edge, y } end
    return {
        t.gold_button{ "main_btn" .. i .. "_new_tr", anchor = at, at = from(18, 10), size = { 158, 66 }, mirrored = true, label = "",
            money("icon", 20, 32), t.text{ "text", fill = true, margin = { 56, 4, 14, 12 }, type = 25, bold = true, overflow = "shrink" } },
        t.grey_button{ "main_btn" .. i .. "_disabled_tr", anchor = at, at = from(18, 10), size = { 158, 66 }, key = "WG_CLOSED", type = 21, hidden = true, button = false },
        t.text{ "may_win_txt", anchor = at, at = from(190, 52), size = { 130, 26 }, type = 18, color = "muted", align = i == 1 and "left" or "right", key = "WG_MAY_WIN", overflow = "shrink" },
        t.text{ letter .. "CoinText", anchor = at, at = from(i == 1 and 224 or 190, 14), size = { 84, 40 }, fit = "width", mirrored = true, type = 23, bold = true, color = "good",
            money("icon", -34, 30) } }
end

-- The player's bet below the team, and beside it what became of it.
local function placed(i)
    local edge = i == 1 and "left" or "right"
    local function from(x, y) return { i == 1 and x or -x, y } end
    return node{ "side" .. i, anchor = "bottom " .. edge, size = { 330, 82 }, mirrored = true,
        t.text{ "stake", anchor = edge, at = from(i == 1 and 92 or 20, 0), size = { 76, 40 }, fit = "width", mirrored = true, type = 23, bold = true,
            node{ "check_img", anchor = "left", at = { -74, 0 }, size = { 34, 34 }, image = { common .. "check_mark", touch = false } },
            money("icon", -34, 30) },
        t.text{ "result_txt", anchor = edge, at = from(190, 19), size = { 136, 28 }, type = 18, align = edge, overflow = "shrink" },
        t.text{ "result_amount", anchor = edge, at = from(190, -12), size = { 136, 40 }, type = 26, bold = true, align = edge, overflow = "shrink" } }
end

local function list(name, content, top, bottom)
    return node{ name, anchor = "right", size = { width, 0 }, fill = "height", margin = { 0, top, 0, bottom }, hidden = true,
        scroll = { content = "Viewport/" .. content, viewport = "Viewport", bar = "bar_tr" }, recycle = 8,
        node{ "Viewport", fill = true, mask = true, image = { color = "#00000000" },
              node{ content, anchor = "top", fill = "width", size = { 0, 100 } } },
        t.scroll_bar{ at = { 4, 0 } } }
end

local function sport(name, key)
    return node{ name, size = { 200, 50 }, mirrored = true, image = { color = "#00000000" },
        node{ "box_img", anchor = "left", size = { 42, 42 }, image = { common .. "check_box", touch = false } },
        node{ "icon", anchor = "left", size = { 42, 42 }, image = { common .. "check_mark", touch = false } },
        t.text{ "label_txt", fill = true, margin = { 52, 2, 4, 2 }, type = 22, align = "left", key = key, overflow = "shrink" } }
end

local function rule(key, icon, i)
    return t.row{ "rule_" .. i, anchor = "top", at = { 0, -(i - 1) * 112 }, size = { width - 24, 102 }, mirrored = true,
        node{ "icon_img", anchor = "left", at = { 24, 1 }, size = { 52, 52 }, image = { common .. icon, color = icon == "icon_coin" and "#ffffff" or "muted", touch = false } },
        t.text{ "label_txt", fill = true, margin = { 100, 8, 24, 12 }, type = 24, align = "left", key = key, overflow = "shrink" } }
end

return node{ "winning_goals_view", fill = true, mirrored = true,
    t.shade{ "mask_tr" },
    t.panel{ "ground_tr", at = { 0, -14 }, size = { 1220, 660 }, t.title_bar{ "title_tr", anchor = "top", at = { 0, 24 }, title_key = "LOBBY_GOALS" } },
    node{ "main", size = { 1150, 540 }, at = { 0, -28 }, mirrored = true,
        node{ "right_cho", anchor = "top left", size = { 224, 540 }, column = { spacing = 10 }, each(6, option) },
        match{ "item_tr", side(1, "a"), side(2, "b"),
            node{ "help_pop", anchor = "bottom", at = { 0, 5 }, size = { 240, 64 }, hidden = true, image = { common .. "tooltip", touch = false },
                  t.text{ "label_txt", fill = true, margin = { 10, 2, 10, 6 }, type = 18, key = "WG_CLOSED_WHY" } } },
        match{ "myitem_tr", placed(1), placed(2) },
        list("mainScrollView", "Content", 0, 0), list("myScrollView", "Content", 64, 14),
        node{ "chType_tr", anchor = "top right", size = { width, 56 }, hidden = true, mirrored = true, row = { spacing = 24, align = "center" },
              sport("soccer_tr", "WG_LABEL_6"), sport("basketball_tr", "WG_LABEL_7"), sport("mvp_tr", "WG_LABEL_5") },
        node{ "empty", anchor = "right", size = { width, 300 }, hidden = true,
              node{ "ball_img", at = { 0, 50 }, size = { 120, 120 }, image = { "ui_atlas/lobby/ball", touch = false } },
              t.text{ "empty_txt", at = { 0, -60 }, size = { 700, 80 }, type = 26, color = "muted", key = "WG_EMPTY", overflow = "shrink" } },
        node{ "help", anchor = "top right", at = { -12, 0 }, size = { width - 24, 540 }, hidden = true,
              rule("WG_RULE_1", "icon_clock", 1), rule("WG_RULE_2", "icon_coin", 2), rule("WG_RULE_3", "icon_trophy", 3), rule("WG_RULE_4", "icon_refresh", 4) } },
    node{ "anilayer", fill = true },
    t.icon_button{ "btnClose_tr", at = { 582, 288 }, size = { 74, 76 }, icon = "icon_close", color = "red" },
}
