-- A card of the stock: its back.
return node{ "pilecard", size = { 113, 163 }, node{ "back", fill = true, image = { "ui_atlas/cards/back", touch = false } } }
