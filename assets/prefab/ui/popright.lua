-- What a player on the right says. The bubble grows from its tip.
return node{ "popright", size = { 240, 74 }, pivot = { 1, 0.5 }, image = { "ui_atlas/common/bubble_right", touch = false },
    node{ "content_txt", fill = true, margin = { 16, 8, 26, 12 },
          text = { size = 20, color = "ink" } },
}
