-- Drawn by tools/art/games.py: the moving parts of the games' pictures, from back to front, and where they stand.
return {
    rummy13 = { dark = "#07261c", { "jester", 31, 33, 238, 258 }, { "spades", 4, 184, 147, 132 }, { "hearts", 80, 182, 114, 110 }, { "clubs", 134, 182, 120, 115 }, { "kings", 177, 187, 133, 129 } },
    gin = { dark = "#0a2233", { "sprig", 78, 24, 148, 108 }, { "hearts", 2, 143, 170, 149 }, { "queens", 98, 143, 137, 127 }, { "spades", 153, 144, 153, 148 } },
    malay = { dark = "#04302e", { "card1", 14, 154, 126, 149 }, { "card2", 70, 149, 105, 138 }, { "card3", 117, 149, 105, 138 }, { "card4", 152, 154, 126, 149 }, { "flower1", 65, 60, 92, 91 }, { "flower2", 153, 63, 80, 80 }, { "flower3", 120, 35, 64, 64 } },
    teenpatti = { dark = "#2f0a20", { "garland", 6, 22, 288, 66 }, { "card1", 18, 95, 141, 174 }, { "card2", 92, 96, 112, 157 }, { "card3", 137, 95, 141, 174 }, { "glow", 89, 195, 122, 106 }, { "lamp", 95, 239, 110, 53 }, { "flame", 139, 215, 22, 42 } },
    texas = { dark = "#300a0c", { "ace", 42, 122, 140, 181 }, { "king", 116, 124, 140, 181 }, { "stacks", 30, 200, 240, 104 }, { "chip", 124, 248, 52, 52 }, { "hat", 43, 25, 218, 99 } },
    redblack = { dark = "#12101a", { "red", 14, 71, 130, 264 }, { "black", 111, 90, 175, 270 }, { "bolt", 106, 5, 90, 362 }, { "vs", 120, 232, 60, 60 } },
    tournament = { dark = "#0d1436", { "cup", 46, 59, 208, 216 }, { "star", 111, 81, 78, 75 } },
}
