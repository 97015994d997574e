return require "theme".card{ "rummy500_card", size = { 105, 152 } }
