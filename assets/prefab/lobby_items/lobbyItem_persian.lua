return require "shared/lobby_tile"{ "lobbyItem_persian", game = "rummy500", key = "MES_GAME_07", seats = 4 }
