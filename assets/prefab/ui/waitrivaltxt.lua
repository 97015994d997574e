-- Between the felt, where the others' chips lie, and the button of who was away. The view puts the node itself further up.
return node{ "waitrivaltxt", size = { 620, 60 },
    node{ "text", at = { 0, -358 }, size = { 620, 60 },
        text = { size = 32, bold = true, color = "cream", outline = "#1a0d07", overflow = "shrink" } },
}
