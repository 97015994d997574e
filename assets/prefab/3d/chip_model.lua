-- A pile of chips that stands on the table; the lowest comes first, and each flies off by itself.
return require "shared/chips"("red")
