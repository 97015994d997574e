return require "shared/lobby_tile"("lobbyItem_patti3", "teenpatti", "MES_GAME_19")
