-- Where the own cards lay, while the others declare: their chips need the felt. The view puts the node itself further up.
return node{ "waitrivaltxt", size = { 620, 60 },
    node{ "text", at = { 0, -430 }, size = { 620, 60 },
        text = { size = 32, bold = true, color = "cream", outline = "#1a0d07", overflow = "shrink" } },
}
