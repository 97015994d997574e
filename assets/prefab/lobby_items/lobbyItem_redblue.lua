-- Two kings who do not give way: each rises along the line between them.
local function along(up) -- the line leans: 80 to the side on 350 upwards
    local function keys(by) return { { 0, 0 }, { 1.5, by }, { 3, 0 }, { 4.5, -by }, { 6, 0 } } end
    return { x = keys(up * 0.23), y = keys(up) }
end

return require "shared/lobby_tile"{ "lobbyItem_redblue", game = "redblack", key = "TUT_RUL_UI_07", seconds = 6, moves = {
    red = along(7), black = along(-7),
    vs = { scale = { { 0, 1 }, { 1.2, 1 }, { 1.5, 1.22 }, { 1.9, 1 }, { 4.2, 1 }, { 4.5, 1.22 }, { 4.9, 1 }, { 6, 1 } } },
} }
