-- Toasts and the tables' panels find their places in it.
return node{ "top_view", fill = true }
