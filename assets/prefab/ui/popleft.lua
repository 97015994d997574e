-- What a player on the left says. The bubble grows from its tip.
return node{ "popleft", size = { 240, 74 }, pivot = { 0, 0.5 }, image = { "ui_atlas/common/bubble_left", touch = false },
    node{ "content_txt", fill = true, margin = { 26, 8, 16, 12 },
          text = { size = 20, color = "ink" } },
}
