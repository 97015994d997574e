return require "shared/lobby_tile"("lobbyItem_gin", "gin", "GAME_DET_TYPE_04")
