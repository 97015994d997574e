#pragma once
#include <string>

namespace cr {

/// The games, as servers, stored files and scripts count them.
enum class PlayMethodType {
    Play_TeenPatti = 0,
    Play_Private = 1,
    Play_13 = 2,
    Play_Gin = 3,
    Play_Rummy500 = 4,
    Play_Pool = 5,
    Play_Rummy500Tow = 6,
    Play_RedBlackFight = 7,
    Play_Texas = 8,
    Play_MalayRy_3 = 9,
    Play_MalayRy_4 = 10,
    Null = 11,
    Play_13PRIX = 100,
    Play_TeenPattiGem = 101,
    WinningGoalTournament = 9999,
};

/// Whose private table the player sits at.
enum class ePrivateGameState { NoPrivate, PrivateMaster, PrivateGuest };
/// The games that can be played in private, with their numbers among all.
enum class ePrivateGameType { Play_13 = 2, Play_Gin = 3, Play_Rummy500 = 4 };

enum class eChatColor { eWhite, eBlue, eGreen, ePurple };
enum class ActivityType { LuckSpin = 1 };
enum class eSkipDetail { SpecialSale, Prix, Patti3 };
enum class eRedPointEnum { eSeasonRewards, eMailCollect };

/// A line of chat as the views show it.
struct globalChatDataItem {
    std::string id;  ///< the sender
    std::string name, content;
    int seasonSmallLev = 0;
};

}  // namespace cr
