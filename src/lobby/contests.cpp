/*
 * Takes three kinds of news from the lobby's server: the daily tournament and the quiz season
 * replace the state kept in Contests, while a changed season rank goes on to the profile hook.
 * AddContestHandlers ties each to its message.
 */
#include "lobby/contests.h"

#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/offers.h"

namespace cr {
namespace {

void RefDailyPrix(GameLobby&, gin::role::PrixState& push) {
    auto& state = Contests::Get().PSinfo;
    // Worked out before the push is moved and the old state replaced. Going from 1 to 2 begins,
    // and so does a first push of 2; a repeated 2 does not, so the tip is not shown again.
    const bool begins = push.state() == Contests::kPlaying && !(state && state->state() == Contests::kPlaying);
    state = std::make_shared<gin::role::PrixState>(std::move(push));
    Offers::Get().SetMasked(eSkipDetail::Prix, false);
    // Its page opens in the lobby only.
    if (begins && state->issigned() && GameLobby::InGame())
        TipsMessage::Open(Localization::GetStr("LOBBY_PRIX") + ": " + Localization::GetStr("LOBBY_9"));
    Tell(eMsg::eRefDailyPrixInfo);
}

void UpdateQuizInfo(GameLobby&, gin::role::QuizSeasonState& push) {
    Contests::Get().quizInfo = std::make_shared<gin::role::QuizSeasonState>(std::move(push));
}

void UpdateSeasonInfo(GameLobby&, gin::game::SeasonInfoUpdateData& push) {
    const auto &last = push.lastitem(), &now = push.nowitem();
    if (last.index() == now.index() && last.inttergralscore() == now.inttergralscore()) return;
    RoomHooks::Get().profile.updateRank(push);
}

}  // namespace

void AddContestHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROLE_PRIX_STATE, RefDailyPrix);
    h.On(eMsgId::CMD_S2C_QUIZ_RANK_STATE, UpdateQuizInfo);
    h.On(eMsgId::CMD_S2C_GAME_SEASON_INFO, UpdateSeasonInfo);
}

}  // namespace cr
