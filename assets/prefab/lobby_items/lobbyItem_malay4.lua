return require "shared/lobby_tile"("lobbyItem_malay4", "malay", "MES_GAME_27")
