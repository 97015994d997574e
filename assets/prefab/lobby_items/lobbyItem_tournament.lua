local t = require "theme"

return require "shared/lobby_tile"("lobbyItem_tournament", "tournament", "LOBBY_CLUB",
    t.text{ "timeShow", scale = 0.01, at = { 0, -0.72 }, size = { 230, 34 }, type = 22, color = "money", overflow = "shrink" })
