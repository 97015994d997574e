-- A card of Rummy 500. "new" marks one that was laid since the player's last turn; in the open pile, one worth taking.
return node{ "rummy500_card", from = "prefab/ui/card", size = { 105, 152 },
    node{ "new", fill = true, margin = { -4, -4, -4, -4 }, hidden = true, image = { "ui_atlas/rummy500/frame", touch = false, front = true } } }
