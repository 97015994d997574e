return require "shared/lobby_tile"("lobbyItem_private", "private", "ROLE_5")
