-- A spinner while the log-in server is asked.
return node{ "login_hide_view", fill = true,
    node{ "back", fill = true, image = { color = "shade" },
        node{ "circle_tr", size = { 96, 96 }, scale = 0, image = { "ui_atlas/common/spinner", touch = false } } },
}
