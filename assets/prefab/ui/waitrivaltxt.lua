-- Over the table, while the others declare.
return node{ "waitrivaltxt", size = { 620, 60 },
    node{ "text", fill = true,
        text = { size = 32, bold = true, color = "cream", outline = "#1a0d07", overflow = "shrink" } },
}
