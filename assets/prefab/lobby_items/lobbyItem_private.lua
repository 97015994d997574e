return require "shared/lobby_tile"{ "lobbyItem_private", game = "private", key = "ROLE_5" }
