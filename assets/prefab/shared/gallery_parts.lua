-- What the gallery's pages are made of.
local t = require "theme"
local parts = {}

-- A sheet with its name at the top; what stands on it counts from the middle of the sheet.
function parts.page(title, note)
    return function(o)
        local sheet = t.panel{ "page", size = { 1012, 696 },
            t.text{ "name_txt", anchor = "top left", at = { 44, -30 }, size = { 300, 44 }, type = 34, bold = true, align = "left",
                    text = title, font = "title" },
            t.text{ "note_txt", anchor = "top right", at = { -44, -34 }, size = { 620, 40 }, type = 21, color = "muted", align = "right",
                    text = note, overflow = "shrink" },
        }
        local middle = node{ "middle_tr", at = { 0, -26 }, size = { 924, 560 } }
        for _, child in ipairs(o) do middle[#middle + 1] = child end
        sheet[#sheet + 1] = middle
        return sheet
    end
end

-- A field with a caption: { x, y, width, height } from the upper left of the sheet.
function parts.group(name, caption, place)
    return function(o)
        local field = t.inner_panel{ name, anchor = "top left", at = { place[1], -place[2] }, size = { place[3], place[4] },
            t.text{ anchor = "top left", at = { 18, -9 }, size = { place[3] - 36, 28 }, type = 19, bold = true, color = "muted",
                    align = "left", text = caption } }
        for _, child in ipairs(o) do field[#field + 1] = child end
        return field
    end
end

return parts
