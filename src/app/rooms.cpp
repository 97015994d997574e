/*
 * Registers the lobby, the games and the other features by calling them in a fixed order.
 */
#include "rooms.h"

#include "games/malay/entries.h"
#include "games/redblack/entries.h"
#include "games/rummy500/entries.h"
#include "games/teenpatti/entries.h"
#include "games/texas/entries.h"
#include "lobby/game_lobby.h"
#include "profile/profile.h"
#include "rewards/rewards.h"
#include "rummy/gin10/entries.h"
#include "rummy/rummy13/entries.h"
#include "shop/shop.h"
#include "social/social.h"
#include "tutorial/help/help.h"
#include "tutorial/tutorial_manager.h"

namespace cr {

// The screen tests call this for every client they make, many times in one process, so each
// registration must bear being repeated.
void RegistRooms() {
    RegistLobby();
    RegistRummy13();
    RegistGin10();
    RegistRedBlack();
    RegistTeenPatti();
    RegistTexas();
    RegistRummy500();
    RegistMalay();
    RegistProfile();
    RegistSocial();
    RegistShop();
    RegistRewards();
    RegistTutorial();
    RegistHelp();
}

}  // namespace cr
