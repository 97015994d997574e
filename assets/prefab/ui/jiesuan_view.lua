return require "shared/round_list"{ "jiesuan_view", strip = { 600, 87 }, zoom = 0.96 }
