-- A card of Malay rummy. "tip" marks what could be laid; "pre" is what a joker on the table stands for.
return node{ "malayRy_card", from = "prefab/ui/card", size = { 105, 152 },
    node{ "pre", anchor = "top left", at = { 1, -7 }, size = { 35, 27 }, hidden = true, image = { "ui_atlas/malay/joker_1", touch = false, front = true } },
    node{ "tip", anchor = "top", at = { -32, 17 }, size = { 18, 18 }, hidden = true, image = { "ui_atlas/malay/pot_p1", touch = false, front = true } } }
