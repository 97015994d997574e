-- A card of the hold'em table, with the light that shows whether it counts.
return node{ "texas_card", size = { 113, 163 }, pivot = { 0.5, 0.5 },
    node{ "highLight", fill = true, margin = { -20, -20, -20, -20 }, hidden = true, image = { "ui_atlas/cards/glow", touch = false } },
    node{ "shadow", fill = true, margin = { -7, -5, -7, -10 }, image = { "ui_atlas/cards/shadow", touch = false } },
    node{ "Card", fill = true, image = { "ui_atlas/cards/Spades1", back = "ui_atlas/cards/back", touch = false } },
}
