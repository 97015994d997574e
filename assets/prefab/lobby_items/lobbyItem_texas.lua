-- A hat is lifted to whoever comes in, and a chip jumps into the pot.
return require "shared/lobby_tile"{ "lobbyItem_texas", game = "texas", key = "TUT_RUL_UI_08", seconds = 6.8, moves = {
    hat = { about = { 200, 108 }, turn = { { 0, 0 }, { 0.8, 0 }, { 1.2, -13 }, { 1.9, -13 }, { 2.4, 0 }, { 6.8, 0 } }, y = { { 0, 0 }, { 0.8, 0 }, { 1.2, 9 }, { 1.9, 9 }, { 2.4, 0 }, { 6.8, 0 } } },
    ace = { about = { 112, 300 }, turn = { { 0, 0 }, { 3.2, 0 }, { 3.8, 4 }, { 5, 0 }, { 6.8, 0 } } },
    king = { about = { 186, 300 }, turn = { { 0, 0 }, { 3.2, 0 }, { 3.8, -4 }, { 5, 0 }, { 6.8, 0 } } },
    chip = { y = { { 0, 0 }, { 4.2, 0 }, { 4.6, 34 }, { 5, 0 }, { 5.2, 7 }, { 5.4, 0 }, { 6.8, 0 } }, turn = { { 0, 0 }, { 4.2, 0 }, { 5, 360 }, { 6.8, 360 } } },
} }
