-- The end of a 10-card round, on the table seen from above: the opponent's cards, what was laid off, the own cards.
local t, parts = require "theme", require "shared/result_parts"

local function row(y)
    return node{ "tray", at = { 8, y }, size = { 920, 124 }, image = { "ui_atlas/cards/veil", color = "#ffffffb0", touch = false } }
end
local function area(name, x, y, width) return node{ name, at = { x, y }, size = { width, 98 } } end

local function bubble(name)
    return node{ name, size = { 92, 92 }, hidden = true, image = { "ui_atlas/common/round_gold", touch = false },
        t.text{ "label", fill = true, margin = { 8, 4, 8, 10 }, type = 40, bold = true, font = "digits", overflow = "shrink" } }
end

-- side: 1 for a score above the head, -1 below
local function head(name, y, side)
    return node{ name, at = { 561, y }, size = { 110, 110 },
        node{ "mask", size = { 84, 84 }, mask = "circle", node{ "headImage", fill = true, image = { "ui_atlas/headImage/photoimg_0", touch = false } } },
        node{ "frame_img", size = { 102, 102 }, image = { "ui_atlas/table/head_frame", touch = false } },
        t.sign{ "sign_lost", sign = "lost", at = { 0, -34 }, scale = 0.66, hidden = true },
        node{ "gin_sbar", at = { 0, 66 * side }, size = { 112, 46 }, image = { "ui_atlas/common/row_dark", touch = false },
            t.text{ "value", fill = true, margin = { 8, 0, 8, 4 }, type = 30, bold = true, font = "digits", color = "money", text = "0", overflow = "shrink" } },
        node{ "winnerHat", at = { -44, 34 }, size = { 58, 44 }, turn = 40, hidden = true, image = { "ui_atlas/common/crown", aspect = true, touch = false } } }
end

local function word(name, key)
    return node{ name, at = { -32, -33 }, size = { 460, 110 }, hidden = true, mirrored = true,  -- between the hands
        t.text{ "word_txt", fill = true, margin = { 0, 0, 140, 0 }, align = "right", type = 64, bold = true, color = "gold", key = key, text = { "", outline = "#43260f", outline_width = 4 }, overflow = "shrink" },
        t.text{ "bonus_txt", anchor = "right", size = { 124, 70 }, align = "left", type = 46, bold = true, font = "digits", color = "cream", text = { "+25", outline = "#43260f", outline_width = 3 } } }
end

return node{ "ginJiesuanView", fill = true, opacity = 1,
    curves = {
        { keys = { { 0, 0 }, { 0.5, 0.55 }, { 1, 0 } }, smooth = true },
        { keys = { { 0, 0 }, { 0.5, 1 }, { 1, 0 } }, smooth = true },
        { keys = { { 0, 0 }, { 0.5, 1 }, { 1, 0 } }, smooth = true },
    },
    node{ "felt_img", fill = true, margin = { -300, -120, -300, -120 }, image = "ui_atlas/table/felt" },
    node{ "emblem_img", at = { 8, -33 }, size = { 300, 300 }, image = { "ui_atlas/table/emblem", color = "#ffffff60", aspect = true, touch = false } },
    node{ "contentNode", fill = true,
        row(105), row(-172),
        area("opGroupArea", -130, 105, 560), area("opNotGroupArea", 302, 105, 300),
        area("myGroupArea", -130, -172, 560), area("myNotGroupArea", 302, -172, 300),
        area("tieCardArea", 8, -33, 640) },
    node{ "playerInfoNode", fill = true, head("opHeadNode", 108, -1), head("ownHeadNode", -181, 1) },
    node{ "chipPointNode", fill = true, bubble("opJieSuanPoint"), bubble("myJieSuanPoint") },
    node{ "ginEffectNode", fill = true, word("ginWinNode", "JS_GIN"), word("ginLostNode", "JS_UNDERCUT") },
    parts.headline{ "title_img" },
    node{ "verdict", at = { 0, 218 }, size = { 960, 84 },
        t.text{ "reason_txt", anchor = "top", size = { 960, 44 }, type = 29, bold = true, color = "cream", text = { "", outline = "#0d2c1f" }, overflow = "shrink" },
        t.text{ "worth_txt", anchor = "bottom", size = { 960, 38 }, type = 24, color = "money", text = { "", outline = "#0d2c1f" }, overflow = "shrink" } },
    node{ "nextRoundNode", fill = true, hidden = true, mirrored = true, parts.seconds{ "title1", "label" } },
    require "shared/jackpot"("MES_GAME_13", "MES_GAME_13"),
    t.icon_button{ "btnShare", changes_side = true, icon = "icon_share", color = "blue", anchor = "top left", at = { 24, -16 } },
    parts.go_on{ "btnClose", changes_side = true },
}
