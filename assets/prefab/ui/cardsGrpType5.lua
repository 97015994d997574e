return require "shared/hand_kind"(5, "RED_BLUE_CARD_TYPE_6")
