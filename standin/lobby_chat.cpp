#include <deque>

#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

class LobbyChat : public LobbyService {
public:
    explicit LobbyChat(LobbyServer& lobby) : LobbyService(lobby) {
        for (auto& [who, text] : {std::pair{3, "Good evening, everyone!"},
                                  {0, "Two seats free at our table."},
                                  {5, "Never throw a joker. Lesson learned."},
                                  {2, "Who is up for a round of rummy?"}})
            Add(GetRegular(who), text, 0);
        On<gin::role::C2SChat>(CMD_C2S_ROLE_CHAT, [this](auto& role, auto& line) {
            const std::string& text = line.messagecontext();
            const auto player = mLobby.GetPlayers().Find(role);
            if (!player || text.empty() || !IsFit(text, kLongestLine) ||
                !mPatience[role].Allows(mLobby.GetHost().Now()))
                return;
            mLobby.SendAll(CMD_S2C_ROLE_CHAT, Add(*player, text, line.messagetype()));
        });
        Gossip();
    }

    void Welcome(const std::string& role) override {
        gin::role::S2CChatList chat;
        for (auto& line : mLines) *chat.add_chats() = line;
        mLobby.Send(role, CMD_S2C_ROLE_CHAT_LIST, chat);
    }
    void Farewell(const std::string& role) override { mPatience.erase(role); }

private:
    const Players::Info& GetRegular(size_t i) const {
        const auto& regulars = mLobby.GetCompany().GetRegulars();
        return regulars[i % regulars.size()];
    }
    gin::role::S2CChat Add(const Players::Info& who, const std::string& text, int color) {
        constexpr size_t kMostLines = 50;
        gin::role::S2CChat line;
        line.set_role_id(who.roleid());
        line.set_name(who.headinfo().name());
        line.set_messagecontext(text);
        line.set_messagetype(color);
        mLines.push_back(line);
        if (mLines.size() > kMostLines) mLines.pop_front();
        return line;
    }
    /// Now and then, somebody's luck is worth a line on the marquee.
    void Gossip() {
        mLobby.GetHost().After(120, [this] {
            auto& winner = GetRegular(mGossip++);
            gin::role::BroadPramInfo news;
            news.add_para("LOBBY_MARQUEE_1");
            news.add_para(winner.headinfo().name());
            news.add_para(fmt::format("{},000", winner.winmax() / 1000));
            news.set_showtimes(1);
            mLobby.SendAll(CMD_S2C_ROLE_BROAD_REWARD_MESSAGE, news);
            Gossip();
        });
    }

    std::deque<gin::role::S2CChat> mLines;
    std::map<std::string, Patience> mPatience;
    size_t mGossip = 0;
};

const AddLobbyService<LobbyChat> kLobbyChat;

}  // namespace
}  // namespace cr::standin
