return require "shared/hand_kind"(3, "RED_BLUE_CARD_TYPE_4")
