return require "shared/lobby_tile"("lobbyItem_pool", "pool", "MES_GAME_10")
