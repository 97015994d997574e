return require "shared/round_list"{ "jiesuan_view", strip = { 760, 136 }, zoom = 1.3 }
