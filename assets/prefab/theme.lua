-- The room's looks. Each function takes what `node` takes, plus the settings named beside it, and gives a node that
-- already looks right; whatever the caller sets itself wins.
-- A text is given as `label` (or `title`), or as `key` (`title_key`) to be shown in the player's language.
local theme = {}
local art = "ui_atlas/common/"

theme.colors = {
    ink = "#43260f",       -- on cream and on gold
    cream = "#fff6e2",     -- on wood, felt and the other buttons
    money = "#ffe49a",     -- numbers of money on dark ground
    muted = "#8a6a48",     -- second line on cream
    gold = "#f0b93a",      -- only what can be pressed now, money, the winner
    good = "#2f8f57", bad = "#c4202e",
    black_suit = "#1d2433", red_suit = "#c4202e",
    shade = "#140a05b0",   -- behind a dialog
    resting = "#fff6e2bf", -- on what can't be pressed now
}

local function take(o, name, otherwise)
    local value = o[name]
    o[name] = nil
    if value == nil then return otherwise end
    return value
end

local function look(o, looks)
    for name, value in pairs(looks) do
        if o[name] == nil then o[name] = value end
    end
    return o
end

local function add(o, child)
    o[#o + 1] = child
    return o
end

-- A text with a style: `text` and `key` as in a node; `size` is the box, `type` the height of the type.
function theme.text(o)
    local words = take(o, "text", "")
    if type(words) ~= "table" then words = { words } end
    look(words, { size = take(o, "type", 24), color = take(o, "color", "ink"), align = take(o, "align"),
                  bold = take(o, "bold"), font = take(o, "font"), overflow = take(o, "overflow") })
    o.text = words
    return node(o)
end

local function caption(o, name, size, color, more)
    local words, key = take(o, "label"), take(o, "key")
    name = take(o, "label_name", name)
    if not words and not key then return end
    local c = look(more or {}, { name, fill = true, key = key })
    c.text = { words or "", size = take(o, "type", size), color = color, bold = true, overflow = "shrink",
               align = take(c, "align") }
    add(o, node(c))
end

-- --- Grounds ---------------------------------------------------------------------------------------------------

function theme.panel(o) return node(look(o, { image = art .. "panel" })) end             -- cream in a wooden frame
function theme.inner_panel(o) return node(look(o, { image = art .. "panel_inner" })) end -- a field on it
function theme.dark_panel(o) return node(look(o, { image = art .. "panel_dark" })) end   -- on felt

-- title or title_key
function theme.title_bar(o)
    o.label, o.key = take(o, "title", o.label), take(o, "title_key", o.key)
    look(o, { size = { 400, 72 }, image = art .. "title_bar" })
    caption(o, "title_txt", 30, "cream", { margin = { 40, 6, 40, 14 } })
    return node(o)
end

-- The same for panels whose code looks for the title right below them: the bar, and beside it the text "title_txt".
function theme.title(o)
    local size, at = take(o, "size", { 400, 72 }), take(o, "at", { 0, 30 })
    return {
        node{ "title_img", anchor = "top", at = at, size = size, image = art .. "title_bar" },
        theme.text(look(o, { "title_txt", anchor = "top", at = { at[1], at[2] - 6 }, size = { size[1] - 80, size[2] - 20 },
                             type = 30, color = "cream", bold = true, overflow = "shrink" })),
    }
end

-- A panel with its title on the upper edge; close = false leaves out the cross. Its children are "title_tr" and
-- "close_btn".
function theme.dialog(o)
    local title, key, close = take(o, "title"), take(o, "title_key"), take(o, "close", true)
    look(o, { size = { 640, 420 }, image = art .. "panel" })
    if title or key then
        add(o, theme.title_bar{ "title_tr", anchor = "top", at = { 0, 30 }, size = { math.min(o.size[1] - 160, 440), 72 },
                                title = title, title_key = key })
    end
    if close then
        add(o, theme.icon_button{ "close_btn", icon = "icon_close", color = "red", anchor = "top right", at = { 8, 8 } })
    end
    return node(o)
end

-- Darkens what lies behind a dialog, and keeps touches from it.
function theme.shade(o) return node(look(o, { fill = true, softly = 0.25, image = { color = "shade" } })) end

-- --- Buttons: label or key ---------------------------------------------------------------------------------------

local function button(color, words)
    return function(o)
        look(o, { size = { 220, 72 }, pivot = { 0.5, 0.5 }, image = art .. "button_" .. color, button = true })
        caption(o, "label_txt", 28, words, { margin = { 18, 6, 18, 14 } })
        return node(o)
    end
end
theme.gold_button = button("gold", "ink")     -- the one thing to do now
theme.green_button = button("green", "cream") -- agree, go on
theme.wood_button = button("wood", "cream")   -- anything else
theme.red_button = button("red", "cream")     -- what cannot be taken back
theme.blue_button = button("blue", "cream")   -- other people
theme.grey_button = button("grey", "resting") -- not now: code gives every disabled button this look
theme.primary_button, theme.secondary_button, theme.danger_button = theme.gold_button, theme.wood_button, theme.red_button

-- Round: icon is a name from the common pictures, color that of a button. The cross in a corner is larger, and changes
-- sides with the language; with mirrored = true the icon turns round.
function theme.icon_button(o)
    local icon, color, mirrored = take(o, "icon", "icon_menu"), take(o, "color", "wood"), take(o, "mirrored")
    if icon == "icon_close" and o.anchor == "top right" and o.changes_side == nil then
        o.changes_side, o.size = true, o.size or { 74, 76 }
    end
    look(o, { size = { 64, 66 }, pivot = { 0.5, 0.5 }, image = art .. "round_" .. color, button = true })
    add(o, node{ "icon_img", at = { 0, 3 }, size = { o.size[1] * 0.55, o.size[1] * 0.55 }, mirrored = mirrored,
                 image = { art .. icon, color = color == "gold" and "ink" or "#ffffff", touch = false } })
    return node(o)
end

-- --- Controls ----------------------------------------------------------------------------------------------------

-- on
function theme.switch(o)
    local function knob(name, side, x)
        return node{ name, anchor = side, at = { x, 0 }, size = { 36, 36 }, image = { art .. "switch_knob", touch = false } }
    end
    look(o, { size = { 76, 40 }, click_sound = true, image = art .. "switch_off", toggle = { mark = "on_img", on = take(o, "on", false) } })
    add(o, knob("off_img", "left", 2))
    add(o, node{ "on_img", fill = true, image = { art .. "switch_on", touch = false }, knob("knob_img", "right", -2) })
    return node(o)
end

-- A switch whose knob slides; code binds it to a setting (core/button_warp.h).
function theme.slide_switch(o)
    look(o, { size = { 92, 48 }, pivot = { 0.5, 0.5 }, image = art .. "switch_off" })
    add(o, node{ "on_img", fill = true, image = { art .. "switch_on", touch = false } })
    add(o, node{ "dropdown_purple", size = { 44, 46 }, image = { art .. "switch_knob", touch = false } })
    return node(o)
end

-- on, group (path of the node with toggle_group), label or key
local function box(ground, mark)
    return function(o)
        look(o, { size = { 240, 44 }, click_sound = true,
                  toggle = { mark = "box_img/mark_img", on = take(o, "on", false), group = take(o, "group") } })
        add(o, node{ "box_img", anchor = "left", size = { 40, 40 }, image = art .. ground,
                     node{ "mark_img", fill = true, image = { art .. mark, touch = false } } })
        caption(o, "label_txt", 24, "ink", { margin = { 52, 0, 0, 0 }, align = "left" })
        return node(o)
    end
end
theme.check_box = box("check_box", "check_mark")
theme.radio = box("radio", "radio_mark")

-- anchor, at, size, key: a box whose mark code shows and hides. It is pressed on its words too. Both stand in the middle
-- of their room, or at its left end where it keeps to that side.
function theme.dialog_check(o)
    local function part(name, picture, color)
        return { name, mirrored = true, anchor = o.anchor, at = o.at, size = o.size,
            row = { spacing = 14, control = "width", align = (o.anchor or ""):find("left") and "left" or "center" },
            node{ "box_img", size = { 44, 44 }, element = { preferred = { 44, 44 }, min = { 44, 44 } }, image = { art .. picture, touch = false } },
            theme.text{ "words_txt", size = { 0, 44 }, type = 24, color = color, align = "left", key = o.key, overflow = "shrink" } }
    end
    local box, mark = part("toggle_img", "check_box"), part("toggleicon_img", "check_mark", "#00000000")  -- as long, to stand alike
    box.click_sound, box.image, mark.hidden = true, { color = "#00000000" }, true
    return { node(box), node(mark) }
end

-- value, range, whole
function theme.slider(o)
    look(o, { size = { 320, 46 }, slider = { fill = "track_img/fill_img", handle = "handle_img",
              value = take(o, "value", 0), range = take(o, "range", { 0, 1 }), whole = take(o, "whole", false) } })
    add(o, node{ "track_img", fill = "width", size = { 0, 16 }, image = art .. "slider_track",
                 node{ "fill_img", fill = true, image = { art .. "slider_fill", touch = false } } })
    add(o, node{ "handle_img", anchor = "left", pivot = { 0.5, 0.5 }, size = { 44, 46 }, image = art .. "slider_handle" })
    return node(o)
end

-- value 0 to 1. It is a slider that cannot be touched.
function theme.progress(o)
    look(o, { size = { 320, 20 }, mirrored = true, image = { art .. "progress_track", touch = false },
              slider = { fill = "fill_img", value = take(o, "value", 0) } })
    return node(add(o, node{ "fill_img", fill = true, image = { art .. "progress_fill", touch = false } }))
end

-- options (texts), value: its list opens below, or with up = true above.
function theme.drop_down(o)
    local up, count = take(o, "up", false), #(o.options or {})
    look(o, { size = { 260, 52 }, click_sound = true, image = art .. "input", drop_down = { label = "value_txt", list = "list_tr", row = "list_tr/row",
              options = take(o, "options", {}), value = take(o, "value", 0) } })
    local w = o.size[1]
    add(o, node{ "value_txt", fill = true, margin = { 18, 4, 46, 4 },
                 text = { "", size = 23, color = "ink", align = "left", overflow = "shorten" } })
    add(o, node{ "arrow_img", anchor = "right", at = { -16, 0 }, size = { 22, 22 },
                 image = { art .. "icon_arrow_down", color = "muted", touch = false } })
    local away = o.size[2] + 4
    add(o, node{ "list_tr", anchor = up and "bottom" or "top", at = { 0, up and away or -away },
                 size = { w, 100 }, image = art .. "tooltip", column = { padding = { 8, 8, 8, 12 }, control = "width", expand = "width" }, fit = "height",
                 node{ "row", size = { w - 16, 46 }, image = { color = "#00000000" }, button = { shrinks = false }, click_sound = true,
                       node{ "row_txt", fill = true, margin = { 14, 0, 14, 0 },
                             text = { "", size = 22, color = "ink", align = "left", overflow = "shorten" } } } })
    return node(o)
end

-- hint (or hint_key), most, content
function theme.field(o)
    look(o, { size = { 360, 56 }, image = art .. "input",
              field = { text = "value_txt", hint = "hint_txt", most = take(o, "most", 0), content = take(o, "content", "any") } })
    add(o, node{ "hint_txt", fill = true, margin = { 16, 4, 16, 4 }, key = take(o, "hint_key"),
                 text = { take(o, "hint", ""), size = 24, color = "muted", align = "left", overflow = "shorten" } })
    add(o, node{ "value_txt", fill = true, margin = { 16, 4, 16, 4 },
                 text = { size = 24, color = "ink", align = "left", overflow = "overflow" } })
    return node(o)
end

-- The thumb where lines end that says there is more: bar = "bar_tr" in the scroll beside it. Nothing to scroll, no thumb.
function theme.scroll_bar(o)
    look(o or {}, { "bar_tr", anchor = "right", changes_side = true, fill = "height", size = { 8, 0 }, scroll_bar = "thumb_img" })
    return node(add(o, node{ "thumb_img", fill = true, image = art .. "scroll_thumb" }))
end

-- A list that scrolls up and down. Its children go into "view/content".
function theme.scroll_list(o)
    local content = node{ "content", anchor = "top", fill = "width", column = { spacing = take(o, "spacing", 8), expand = "width" },
                          fit = "height" }
    for i = #o, 2, -1 do table.insert(content, 2, table.remove(o)) end
    look(o, { scroll = { content = "view/content", viewport = "view", bar = "bar_tr" } })
    add(o, node{ "view", fill = true, mask = true, image = { color = "#00000000" }, content })
    return node(add(o, theme.scroll_bar{ at = { 10, 0 } }))
end

function theme.row(o) return node(look(o, { size = { 560, 72 }, image = art .. "row" })) end

-- label or key, on, group. A view that sets the label itself sets "on_img/label_txt" too.
function theme.tab(o)
    look(o, { size = { 170, 52 }, click_sound = true, image = art .. "tab",
              toggle = { mark = "on_img", on = take(o, "on", false), group = take(o, "group") } })
    local on = { "on_img", fill = true, image = { art .. "tab_on", touch = false }, label = o.label, key = o.key }
    caption(on, "label_txt", 24, "ink", { margin = { 10, 4, 10, 4 } })
    caption(o, "label_txt", 24, "cream", { margin = { 10, 4, 10, 4 } })
    add(o, node(on))
    return node(o)
end

-- Tabs stand on it, and the open one interrupts it: write it before them, at their lower edge.
function theme.tab_line(o) return node(look(o, { "line_img", image = { color = "gold", touch = false } })) end

-- --- People ------------------------------------------------------------------------------------------------------

-- A round head with a name and money under it: "mask_tr/head_img", "frame_img", "name_txt", "money_txt".
-- name, head: a picture's path
function theme.player_head(o)
    look(o, { size = { 130, 164 } })
    add(o, node{ "mask_tr", anchor = "top", at = { 0, -9 }, size = { 82, 82 }, mask = "circle",
                 node{ "head_img", fill = true, image = take(o, "head", "ui_atlas/headImage/photoimg_0") } })
    add(o, node{ "frame_img", anchor = "top", size = { 100, 100 }, image = { "ui_atlas/table/head_frame", touch = false } })
    add(o, theme.text{ "name_txt", anchor = "bottom", at = { 0, 34 }, size = { 130, 28 }, text = take(o, "name", ""),
                       type = 20, color = "cream", overflow = "shorten" })
    add(o, theme.text{ "money_txt", anchor = "bottom", at = { 0, 8 }, size = { 130, 26 }, type = 20, color = "money",
                       font = "digits" })
    return node(o)
end

-- --- The card table ----------------------------------------------------------------------------------------------

-- A playing card as the card widget wants it: the face "Card", and over it, hidden until asked for, the mark "joker" of
-- a wild card, the strip "topColor" and the "circle" of its group. In a fan they all stay in sight.
-- face: a picture's path
function theme.card(o)
    look(o, { size = { 113, 163 }, pivot = { 0.5, 0.5 } })
    local unseen = "#ffffff00"
    add(o, node{ "shadow", fill = true, margin = { -7, -5, -7, -10 }, image = { "ui_atlas/cards/shadow", touch = false } })
    add(o, node{ "Card", fill = true, image = { take(o, "face", "ui_atlas/cards/back"), back = "ui_atlas/cards/back" } })
    add(o, node{ "topColor", anchor = "top", fill = "width", size = { 0, 11 }, image = { "ui_atlas/cards/strip", color = unseen, touch = false, front = true } })
    add(o, node{ "circle", anchor = "bottom left", at = { 7, 8 }, size = { 24, 24 }, image = { "ui_atlas/cards/spot", color = unseen, touch = false, front = true } })
    add(o, node{ "joker", anchor = "bottom left", at = { 4, 50 }, size = { 31, 31 }, pivot = { 0.5, 0.5 }, scale = take(o, "wild") and 1 or 0,
                 image = { "ui_atlas/cards/wild", touch = false, front = true } })
    return node(o)
end

-- What cards of one group lie on: label, as "pure"; code colours the bar.
function theme.meld_bar(o)
    look(o, { size = { 300, 50 }, image = { "ui_atlas/cards/bar", color = take(o, "color", "#00ff00b3"), touch = false } })
    return node(add(o, theme.text{ "TextContent", fill = true, margin = { 10, 2, 10, 6 }, type = 25, bold = true, color = "cream",
                                   text = { take(o, "label", ""), outline = "#0a2a1c" }, overflow = "shrink" }))
end

-- A ribbon with the word of its picture in the player's language: drop, lost, winner, declaring, declared, …
function theme.sign(o)
    look(o, { size = { 156, 46 }, image = { "ui_atlas/cards/sign_" .. take(o, "sign", "drop"), touch = false } })
    return node(add(o, node{ "word_txt", fill = true, margin = { 18, 4, 18, 9 }, sign_word = true,
                             text = { size = 23, bold = true, color = "cream", outline = "#3a2010", overflow = "shrink" } }))
end

-- A level: its number on the gold star. The red badge is for what is unread. words: the number's name; level
function theme.level(o)
    local words, size, level = take(o, "words", "lv_txt"), o.size[1], take(o, "level", "")
    look(o, { image = { art .. "star", touch = false } })
    return node(add(o, theme.text{ words, text = level, fill = true, margin = { size * 0.22, size * 0.08, size * 0.22, 0 }, type = math.floor(size * 0.35),
                                   bold = true, font = "digits", overflow = "shrink" }))
end

-- Why winners get less than the losers pay: a quiet line beside what was won, where the pot was shared.
function theme.house_share(o)
    return theme.text(look(o, { size = { 240, 24 }, type = 16, color = "muted", key = "HOUSE_SHARE", overflow = "shrink" }))
end

-- A player at a card table, around the middle of the head; the ring "timeImg" runs out with the turn. Below it the name;
-- what the children of `o` add is drawn over the head and under the name; what the list `over` adds, over both.
-- name, name_type: its height; head: a picture's path; time: how full the ring is
function theme.seat_head(o)
    look(o, { size = { 130, 130 }, pivot = { 0.5, 0.5 } })
    local own, over = {}, take(o, "over", {})
    for i = #o, 2, -1 do table.insert(own, 1, table.remove(o)) end
    add(o, node{ "shadow", size = { 130, 130 }, circle = true, image = "ui_atlas/table/head_frame" })
    add(o, node{ "headImg", size = { 98, 98 }, circle = true, image = take(o, "head", "ui_atlas/headImage/photoimg_0") })
    add(o, node{ "timeImg", size = { 124, 124 },
                 image = { "ui_atlas/table/timer_ring", type = "filled", fill = "radial", amount = take(o, "time", 0), color = "#37cd14", touch = false } })
    for _, child in ipairs(own) do add(o, child) end
    local letters = take(o, "name_type", 20)
    add(o, theme.text{ "name", anchor = "bottom", at = { 0, -2 - letters }, size = { 6.1 * letters, 1.4 * letters }, type = letters, bold = true, color = "cream",
                       text = { take(o, "name", ""), outline = "#1a0d07" }, overflow = "shorten" })
    for _, child in ipairs(over) do add(o, child) end
    add(o, node{ "bar", anchor = "top left", size = { 40, 40 }, image = { "ui_atlas/common/dealer", touch = false } })
    add(o, node{ "robot", anchor = "top right", size = { 40, 40 }, hidden = true, image = { "ui_atlas/common/icon_robot", touch = false } })
    add(o, theme.icon_button{ "dec", icon = "icon_close", color = "red", anchor = "top right", at = { 16, 8 }, hidden = true, changes_side = false })
    add(o, node{ "emoji", size = { 110, 110 } })
    add(o, node{ "pop", at = { 0, 60 }, size = { 10, 10 } })
    return node(o)
end

return theme
