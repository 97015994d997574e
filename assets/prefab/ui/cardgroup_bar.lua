local t = require "theme"

return t.meld_bar{ "cardgroup_bar" }
