-- The tournament's chips.
return require "shared/chips"("purple")
