return require "shared/hand_kind"(0, "RED_BLUE_CARD_TYPE_1")
