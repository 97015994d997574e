-- Glows behind a card on the table that can be taken now.
return node{ "warn_effect", size = { 196, 262 }, image = { "ui_atlas/cards/glow", color = "#ffffffcc", touch = false } }
