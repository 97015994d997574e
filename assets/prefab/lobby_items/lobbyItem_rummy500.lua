return require "shared/lobby_tile"{ "lobbyItem_rummy500", game = "rummy500", key = "MES_GAME_11", seats = 2 }
