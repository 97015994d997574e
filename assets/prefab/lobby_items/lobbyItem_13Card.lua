return require "shared/lobby_tile"("lobbyItem_13Card", "rummy13", "MES_GAME_06")
