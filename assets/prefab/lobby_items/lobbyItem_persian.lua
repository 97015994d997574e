return require "shared/lobby_tile"("lobbyItem_persian", "rummy500", "MES_GAME_07")
