#pragma once

namespace cr {

/// Every sound by what it tells: PlaySound(eSound::eMyTurn). The numbers are rows of assets/lua_table/sound_effects,
/// which says how each sounds.
struct eSound {
    // Music
    static constexpr int eLobbyMusic = 1, eTableMusic = 62, eMatchMusic = 66, eLessonMusic = 207;

    // Pages
    static constexpr int eClick = 2, eClose = 40, eSideListClose = 3, eStoreOpen = 5, eRankingOpen = 6;
    static constexpr int eToast = 21, eLessonEnd = 202;

    // A card
    static constexpr int eCardShown = 10, eCardDealt = 11, eCardTaken = 12, eCardLaid = 13, eCardTouched = 14;
    static constexpr int eCardLifted = 46, eCardFlipped = 41, eCardThrown = 42, eCardTicks = 40, eLastCardFlies = 17;

    // The turn
    static constexpr int eMyTurn = 15, eTimeRunsOut = 16, eTableKnocked = 44, eGin = 228, eKnock = 229;

    // The own hand has become better
    static constexpr int eFewerPoints = 43, eFarFewerPoints = 48, eSequence = 47, eTwoSequences = 50, eCanDeclare = 231;

    // The end of a round
    static constexpr int eWon = 18, eLost = 45, eUndercut = 230, eJackpotWon = 51, eJackpotLost = 52;

    // Money
    static constexpr int eChip = 55, eChips = 56, eManyChips = 57, eLastStake = 232, eMultiplierUp = 60;
    static constexpr int eGoldCounted = 19, eGoldCollected = 53, eRewardFlies = 8;

    // The player
    static constexpr int eLevelUp = 7, eRankUp = 63, eRankDown = 64;

    // Red versus black, and the wheel
    static constexpr int eVersus = 65, eBetsOpen = 210, eBetsClosed = 211, eRedWon = 212, eBlackWon = 213;
    static constexpr int eWheelTick = 240, eWheelStop = 241;

    // Hands of three, as they are shown
    static constexpr int eColor = 59, eSequenceOf3 = 60, ePureSequence = 58, eSet = 61;

    // Hands, spoken. The other hands of three follow in their order.
    static constexpr int eManSaysHighCard = 110, eManSaysSideShow = 116;
    static constexpr int eWomanSaysHighCard = 214, eWomanSaysPair = 215, eWomanSaysSideShow = 227;

    // Hold'em's hands
    static constexpr int eTwoPairs = 226, eThreeOfAKind = 233, eStraight = 225, eFlush = 224, eFullHouse = 223;
    static constexpr int eFourOfAKind = 222, eStraightFlush = 221, eRoyalFlush = 220;
};

}  // namespace cr
