return require "shared/lobby_tile"("lobbyItem_rummy500", "rummy500", "MES_GAME_11")
