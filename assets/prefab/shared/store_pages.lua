-- The store's three tabs and their pages, as large as a small screen; the chosen tab lies over the page.
local t = require "theme"
local common = "ui_atlas/common/"

local function tab(name, x, label, key, balance)
    return node{ name, at = { x, 211 }, size = { 290, 113 }, pivot = { 0.5, 0.5 }, changes_side = true, image = "ui_atlas/ranklist/tab_normal", button = { shrinks = false },
        t.text{ label, at = { 0, 15 }, size = { 250, 46 }, type = 29, bold = true, color = "cream", key = key, overflow = "shrink" },
        t.text{ balance, at = { 0, -19 }, size = { 262, 34 }, type = 21, overflow = "shrink" } }
end

local function page(name, viewport, rows, o)
    local across = o.across or false
    return node{ name, at = { 0, -88 }, size = { 1150, 458 }, hidden = true,
        node{ "bar_darkbrown2", fill = true,
            node{ "Scroll View", fill = true, scroll = { content = viewport .. "/" .. rows, viewport = viewport, horizontal = across, vertical = not across },
                node{ viewport, fill = true, mirrored = true, margin = { -8, -8, -8, -8 }, mask = true, image = { color = "#00000000" },
                    node{ rows, anchor = across and "left" or "top", size = { 1150, 458 }, mirrored = true, row = o.row, grid = o.grid, fit = o.fit } } } } }
end

local none = { size = { 1280, 720 } }
return function()
    return {
        node{ "normalNode_tr", size = none.size },
        t.panel{ "ground_img", at = { 0, -88 }, size = { 1210, 528 } },
        page("buyGoldsNode_tr", "buyGoldsViewport_tr", "buyGoldsContent_tr", { grid = { cell = { 568, 144 }, spacing = { 14, 13 }, columns = 2, padding = { 0, 8, 0, 8 } }, fit = "height" }),
        page("buyGemsNode_tr", "gemViewport_tr", "buyGemsContent_tr", { across = true, row = { spacing = 10, align = "left", padding = { 9, 0, 9, 0 } }, fit = "width" }),
        page("buyGemToGoldNode_tr", "gemToGoldViewport_tr", "buyGemToGoldContent_tr", { grid = { cell = { 568, 222 }, spacing = { 14, 13 }, columns = 2, padding = { 0, 8, 0, 8 } }, fit = "height" }),
        node{ "selectNode_tr", size = none.size,
            tab("tabBuyGolds_tr", -310, "goldsLabel_tr", "STORE_GOLD", "coins_txt"),
            tab("tabBuyGems_tr", 0, "gemsLabel_tr", "STORE_GEMS", "gems_txt"),
            tab("tabGemToGold_tr", 310, "gemToGoldLabel_tr", "BUY_L_16", "gemtogold_txt") },
        t.icon_button{ "btnClose_tr", icon = "icon_close", color = "red", at = { 580, 190 }, size = { 74, 76 }, changes_side = true, button = false },
    }
end
