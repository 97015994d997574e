-- The same store above a table: it comes from above, and its shade covers the way.
local t = require "theme"
local pages = require "shared/store_pages"

return node{ "innerStore_view", fill = true,
    t.shade{ "mask_tr", margin = { 0, -400, 0, -400 } },
    pages(),
}
