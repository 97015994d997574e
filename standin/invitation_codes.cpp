/*
 * Answers two requests of the lobby: one for the player's own code, one to redeem the code of
 * somebody else. Redeeming notes who invited the player and how many each inviter has brought, and
 * sends the rewards as letters. The note about the inviter is also what stops a second redemption.
 */
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"
#include "standin/mailbox.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// A player's code is the role. Whoever enters a friend's is welcomed by mail, once; the friend is thanked.
class InvitationCodes : public LobbyService {
public:
    explicit InvitationCodes(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::common::EmptyMessage, gin::role::InvitationCodeReward>(
            CMD_C2S_ROLE_GET_INVITATION_CODE, CMD_S2C_ROLE_RET_INVATATION_CODE,
            [](auto& role, auto&, auto& own) { own.set_code(role); });
        On<gin::role::InvitationCodeReward, gin::role::InvitationCodeRewardRet>(
            CMD_C2S_ROLE_INVITATION_CODE_REWARD, CMD_S2C_ROLE_INVITATION_CODE_RETURN,
            [this](auto& role, auto& request, auto& answer) { answer.set_success(Redeem(role, request.code())); });
    }

private:
    // The number goes to the client as it is, so the order is part of the protocol: 1 is accepted,
    // 0, 2 and 3 are refusals.
    enum eResult { eFailed, eAccepted, eNoSuchCode, eUsed };

    eResult Redeem(const std::string& role, const std::string& inviter) {
        constexpr int kGold = 5000, kPoints = 50, kMostFriends = 50;  // as clients announce it
        Players& players = mLobby.GetPlayers();
        const auto guest = players.Find(role), host = players.Find(inviter);
        // One's own code is refused like an unknown one.
        if (inviter == role || !guest || !host) return eNoSuchCode;
        if (!mInviter.Get(role).empty()) return eUsed;
        const std::string guestName = Mailbox::Spell(guest->headinfo().name()),
                          hostName = Mailbox::Spell(host->headinfo().name());
        const bool isDone = players.Together([&] {
            // From here on the check for eUsed finds a note, so it is written together with the
            // reward.
            mInviter.Set(role, inviter);
            mMail.Reward(
                role, {.kind = Letter::eInvitation, .gold = kGold, .more = fmt::format("0##{}##{}", hostName, kGold)});
            const int friends = mFriends.Get(inviter) + 1;
            mFriends.Set(inviter, friends);
            // The guest is rewarded however many came before; the inviter gets a letter for the
            // 50th friend but none for the 51st, though the count goes on.
            if (friends > kMostFriends) return true;
            mMail.Reward(inviter, {.kind = Letter::eInvitation,
                                   .gold = kGold,
                                   .points = kPoints,
                                   .more = fmt::format("1##{}##{}##{}", guestName, kGold, kPoints)});
            return true;
        });
        return isDone ? eAccepted : eFailed;
    }

    // The texts are the keys of the stored notes. Under another text the old notes wouldn't be
    // found, and a code could be redeemed again.
    Kept<std::string> mInviter{mLobby, "invited by"};
    Kept<int> mFriends{mLobby, "has invited"};
    Mailbox mMail{mLobby};
};

const AddLobbyService<InvitationCodes> kInvitationCodes;

}  // namespace
}  // namespace cr::standin
