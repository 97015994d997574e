local t = require "theme"

return t.seat_head{ "gin10_head" }
