/*
 * Picks the sound for a kind of hand, either an effect or a spoken name in the player's voice.
 */
#include "games/teenpatti/sounds.h"

#include "contracts/common.pb.h"
#include "core/audio_mgr.h"
#include "lobby/role_info.h"

namespace cr {

bool IsWoman(const TeenPattiPlayerData& player) {
    // Reads bits 6 and 7 of the area: 63 gives 0 and so false, 128 gives 2 and so true.
    return (player.Info().area() >> 6 & 3) != 0;
}

void PlayTypeSound(eCardsGroupType type) {
    // Indexed by eCardsGroupType, so the order must match; 0 is silent.
    static constexpr int kSounds[] = {0, 0, eSound::eColor, eSound::eSequenceOf3, eSound::ePureSequence, eSound::eSet,
                                      0};
    if (const int sound = kSounds[static_cast<int>(type)]) PlaySound(sound);
}

/// For those whom it concerns, or who saw the cards.
void PlayTypeVoice(const TeenPattiData& table, const TeenPattiPlayerData& player) {
    const std::string self = RoleInfo::Instance()->mSelfId();
    if (player.mGrpEnum == eCardsGroupType::Null) return;
    if (self != table.mWinnerId && self != table.mLoseId && !table.mIsEndShowCard) return;
    // The voices must follow the enum without gaps: Pair is the first one plus 1.
    PlaySound((IsWoman(player) ? eSound::eWomanSaysHighCard : eSound::eManSaysHighCard) +
              static_cast<int>(player.mGrpEnum));
}

}  // namespace cr
