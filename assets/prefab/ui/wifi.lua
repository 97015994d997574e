-- How quickly the table's server answers. The names are the qualities; one of the four shows at a time.
return node{ "wifi", size = { 48, 48 },
    each(4, function(i)
        return node{ tostring(i - 1), fill = true, image = { "ui_atlas/common/wifi_" .. i, touch = false } }
    end),
}
