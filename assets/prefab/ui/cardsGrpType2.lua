return require "shared/hand_kind"(2, "RED_BLUE_CARD_TYPE_3")
