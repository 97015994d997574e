/*
 * Greets players with letters and lets them collect what lies in these. The first login posts four
 * letters, and later ones send the whole box again. Both requests go through Collect, which adds
 * up what the mailbox has already paid; the sums only inform the client.
 */
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"
#include "standin/mailbox.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// What lies in letters is paid when they are collected.
class Mail : public LobbyService {
public:
    explicit Mail(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::GetColloeRewad, gin::role::RetColloeRewad>(
            CMD_C2S_ROLE_GET_DOLLOE_REWAD, CMD_S2C_ROLE_RET_DOLLOE_REWAD, [this](auto& role, auto& ask, auto& answer) {
                // To Collect an id of 0 means every letter, so only positive ids may get that far.
                answer.set_success(ask.mailid() > 0 && Collect(role, ask.mailid()).isAny);
            });
        On<gin::common::EmptyMessage, gin::role::RetClickCoreward>(
            CMD_C2S_ROLE_GET_CLICK_COREWARD, CMD_S2C_ROLE_RET_CLICK_COREWARD, [this](auto& role, auto&, auto& answer) {
                const Sum sum = Collect(role, 0);
                answer.set_success(sum.isAny);
                answer.set_chipreward(sum.gold);
                answer.set_gemreward(sum.gems);
                answer.set_seasonscore(sum.points);
            });
    }

    void Welcome(const std::string& role) override {
        // Post sends each new letter to the client itself, so this branch returns before TellAll,
        // which would send the four again.
        if (mMet.Get(role).empty()) {
            mMet.Set(role, "yes");
            mMail.Post(role, {.gold = 500, .more = "Welcome##A little something for your first table."});
            mMail.Post(role, {.points = 20, .more = "A new season##Every win takes you up. Here is your first step."});
            mMail.Post(role, {.kind = Letter::eGems, .gems = 10, .more = GetFriend(2)});
            mMail.Post(role, {.kind = Letter::eGold, .gold = 300, .more = GetFriend(1)});
            return;
        }
        mMail.TellAll(role);
    }

private:
    struct Sum {
        bool isAny = false;
        int gold = 0, gems = 0, points = 0;
    };
    // The index isn't checked here: Welcome asks for number 2, so there must be at least three
    // regulars.
    std::string GetFriend(size_t i) const { return mLobby.GetCompany().GetRegulars()[i].roleid(); }
    Sum Collect(const std::string& role, int64_t id) {
        Sum sum;
        for (auto& letter : mMail.Open(role, id)) {
            sum.isAny = true;
            sum.gold += letter.gold;
            sum.gems += letter.gems;
            sum.points += letter.points;
        }
        return sum;
    }
    Kept<std::string> mMet{mLobby, "welcome mail"};
    Mailbox mMail{mLobby};
};

const AddLobbyService<Mail> kMail;

}  // namespace
}  // namespace cr::standin
