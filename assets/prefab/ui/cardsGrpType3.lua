return require "shared/hand_kind"(3)
