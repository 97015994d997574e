return require "shared/lobby_tile"{ "lobbyItem_malay3", game = "malay", key = "MES_GAME_26", seats = 3 }
