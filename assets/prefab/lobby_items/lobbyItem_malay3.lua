return require "shared/lobby_tile"("lobbyItem_malay3", "malay", "MES_GAME_26")
