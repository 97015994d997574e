local t = require "theme"
local p = require "shared/gallery_parts"

return p.page("Scripts", "Views may be written in Lua."){
    p.group("view_tr", "A view and its script", { 0, 0, 924, 272 }){
        t.text{ at = { 0, 40 }, size = { 840, 80 }, type = 22, color = "muted", overflow = "wrap",
                text = "Its template is prefab/ui/lua_example_view, its script lua_txt/lua_script/ui/lua_example_view. "
                    .. "Scripts reach the client through the services of LuaHelper only." },
        t.green_button{ "script_btn", at = { 0, -60 }, size = { 260, 74 }, label = "Open it" } },
}
