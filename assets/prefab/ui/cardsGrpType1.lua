return require "shared/hand_kind"(1, "RED_BLUE_CARD_TYPE_2")
