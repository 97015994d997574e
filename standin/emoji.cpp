/*
 * Sells moving faces for gems and keeps under each player which ones they own. A request for one
 * face and a request for all go through the same purchase: it adds up what is still missing, takes
 * the gems, then stores the new list and sends it. The same list is sent when a player comes in.
 */
#include <algorithm>

#include "contracts/role_shop.pb.h"
#include "standin/lobby_service.h"
#include "standin/manners.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// Moving faces that players own. They pay gems for them, once.
class Emoji : public LobbyService {
public:
    explicit Emoji(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::BuyOneEmoji, gin::common::RetBoolMsg>(
            CMD_C2S_ROLE_BUY_ONE_EMOJI, CMD_S2C_ROLE_RET_SHOPING_EMOJI_TYPE,
            [this](auto& role, auto& ask, auto& answer) { answer.set_success(Buy(role, {ask.num()})); });
        On<gin::common::EmptyMessage, gin::common::RetBoolMsg>(
            CMD_C2S_ROLE_BUY_ALL_EMOJI, CMD_S2C_ROLE_RET_SHOPING_EMOJI_TYPE, [this](auto& role, auto&, auto& answer) {
                std::vector<int> all;
                // Faces are numbered from 1 without a gap, as the first number without a price
                // ends the list.
                for (int face = 1; GetMovingFacePrice(face); ++face) all.push_back(face);
                answer.set_success(Buy(role, all));
            });
    }
    void Welcome(const std::string& role) override {
        gin::role::RetRoleEmojiInfo owned;
        for (int face : mOwned.Get(role)) owned.add_data(face);
        mLobby.Send(role, CMD_S2C_ROLE_RET_ROLE_EMOJI_INFO, owned);
    }

private:
    bool Buy(const std::string& role, const std::vector<int>& faces) {
        std::vector<int> owned = mOwned.Get(role);
        int price = 0;
        for (int face : faces) {
            if (!GetMovingFacePrice(face)) return false;
            // The list grows within this loop, so a face that is named twice is paid for once.
            if (std::ranges::count(owned, face)) continue;
            price += GetMovingFacePrice(face);
            owned.push_back(face);
        }
        // A price of 0 means that nothing new was asked for, and is answered as a failure. Payment
        // comes before storing, so who can't pay gets nothing.
        if (!price || !mLobby.GetPlayers().Pay(role, 0, -price)) return false;
        mOwned.Set(role, owned);
        Welcome(role);
        return true;
    }
    Kept<std::vector<int>> mOwned{mLobby, "moving faces"};
};

const AddLobbyService<Emoji> kEmoji;

}  // namespace
}  // namespace cr::standin
