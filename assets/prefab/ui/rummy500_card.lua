-- A card of Rummy 500. "new" marks one that was laid since the player's last turn.
return node{ "rummy500_card", from = "prefab/ui/card", size = { 105, 152 },
    node{ "new", fill = true, margin = { -3, -3, -3, -3 }, hidden = true, image = { "ui_atlas/malay/border_p1", touch = false, front = true } } }
