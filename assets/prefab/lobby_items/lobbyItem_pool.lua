return require "shared/lobby_tile"{ "lobbyItem_pool", game = "pool", key = "MES_GAME_10" }
