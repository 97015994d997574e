local t = require "theme"

return t.card{ "card" }
