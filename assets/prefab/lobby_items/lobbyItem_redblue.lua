return require "shared/lobby_tile"("lobbyItem_redblue", "redblack", "TUT_RUL_UI_07")
