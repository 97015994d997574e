-- A game's moving picture in the lobby, with its name at the foot. It measures hundreds of pixels, as the lobby wants it.
--   lobby_tile{ "lobbyItem_gin", game = "gin", key = "GAME_DET_TYPE_04", seconds = 6,
--               moves = { sprig = { about = { 148, 130 }, turn = { {0, 0}, {3, 4}, {6, 0} } } }, more nodes … }
-- Places are those of the drawing, 300 x 380 from its upper left corner. A game without moves shows its still picture.
-- Words are drawn larger than they are shown: on a high screen the tiles grow.
-- seats = 3: for how many, where a game has a table for two and one for four.
local t = require "theme"
local drawn = require "shared/game_parts"
local folder = "ui_atlas/lobby_items/"

return function(o)
    local parts = o.moves and drawn[o.game]
    local art = { "art", scale = 0.0092, size = { 300, 380 }, image = { (parts and folder or "ui_atlas/games/") .. o.game, touch = false } }
    local effect
    if parts then
        effect = { idle = { length = o.seconds } }
        local window = { "window", anchor = "top left", at = { 15, -13 }, size = { 270, 346 }, mask = true }
        for _, part in ipairs(parts) do
            local name, x, y, w, h = table.unpack(part)
            local moves = o.moves[name] or {}
            local about = moves.about or { x + w / 2, y + h / 2 }
            window[#window + 1] = node{ name, anchor = "top left", at = { x - 15, 13 - y }, size = { w, h },
                pivot = { (about[1] - x) / w, 1 - (about[2] - y) / h }, image = { folder .. o.game .. "_" .. name, touch = false } }
            for what, keys in pairs(moves) do
                if what ~= "about" then
                    table.insert(effect.idle, { node = "art/window/" .. name, what = what, keys = keys, smooth = true })
                end
            end
        end
        art[#art + 1] = node(window)
        art[#art + 1] = node{ "foot_img", anchor = "top", at = { 0, -268 }, size = { 270, 92 }, image = { folder .. "foot", color = parts.dark, touch = false } }
        art[#art + 1] = node{ "frame_img", fill = true, image = { folder .. "frame", touch = false } }
    end
    art[#art + 1] = t.text{ "name_txt", anchor = "bottom", at = { 0, 27 }, size = { 400, 74 }, scale = 0.625, key = o.key, type = 46, bold = true, color = "cream", overflow = "shrink" }
    if o.seats then
        art[#art + 1] = node{ "seats", anchor = "top right", at = { -26, 0 }, size = { 72, 40 }, image = { "ui_atlas/common/row_dark", touch = false },
            node{ "player_img", anchor = "left", at = { 10, 1 }, size = { 26, 26 }, image = { "ui_atlas/common/icon_user", color = "money", touch = false } },
            t.text{ "seats_txt", text = tostring(o.seats), anchor = "right", at = { -10, 0 }, size = { 38, 61 }, scale = 0.625, type = 43, bold = true, font = "digits", color = "cream" } }
    end
    local tile = { o[1], size = { 2.76, 3.5 }, effect = effect, node(art) }
    for i = 2, #o do tile[#tile + 1] = o[i] end
    return node(tile)
end
