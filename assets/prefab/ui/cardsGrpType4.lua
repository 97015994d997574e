return require "shared/hand_kind"(4, "RED_BLUE_CARD_TYPE_5")
