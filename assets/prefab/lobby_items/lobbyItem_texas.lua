return require "shared/lobby_tile"("lobbyItem_texas", "texas", "TUT_RUL_UI_08")
