-- Glows behind a card on the table that can be taken now.
return node{ "warn_effect", size = { 188, 252 }, image = { "ui_atlas/cards/glow", color = "#ffdc5acc", touch = false } }
