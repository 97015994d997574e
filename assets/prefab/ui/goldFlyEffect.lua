-- Coins on their way to who has won them.
return node{ "goldFlyEffect", fill = true,
    curves = { { keys = { { 0, 0 }, { 0.5, 0.8 }, { 1, 0.35 } }, smooth = true } },
    each(5, function(i)
        return node{ "item_" .. i - 1, size = { 56, 56 }, hidden = true, image = { "ui_atlas/common/goldsAni_01", touch = false },
            frames = { "goldsAni_0{0}", folder = "ui_atlas/common/", range = { 1, 7 }, seconds = 0.7 } }
    end),
}
