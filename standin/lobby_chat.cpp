/*
 * Runs the lobby's chat: it passes on what players write, lets the regulars answer and talk by
 * themselves, and puts news of winners on the marquee. Lines of players and regulars alike go
 * through Add, which keeps the latest for those who log in later. Talk and Gossip are started once
 * by the constructor, and each sets its own next timer when it has run.
 */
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
            // The order matters: Patience is asked last, so a line that fails another test never
            // reaches it, and a line refused here is not charged for its color below.
            if (!player || text.empty() || !IsFit(text, kLongestLine) ||
                !mPatience[role].Allows(mLobby.GetHost().Now()))
                return;
            constexpr int kColorPrice = 10'000;  // as the clients announce it
            if (line.messagetype() && !mLobby.GetPlayers().Pay(role, -kColorPrice)) return;
            mLobby.SendAll(CMD_S2C_ROLE_CHAT, Add(*player, text, line.messagetype()));
            // The count is shared by all players: the first, third and fifth line get an answer,
            // whoever wrote them.
            if (mHeard++ % 2 == 0) Reply(player->headinfo().name());
        });
        Gossip();
        Talk();
    }

    void Welcome(const std::string& role) override {
        gin::role::S2CChatList chat;
        for (auto& line : mLines) *chat.add_chats() = line;
        mLobby.Send(role, CMD_S2C_ROLE_CHAT_LIST, chat);
    }
    // Patience lasts as long as the visit; without this the map would keep an entry for each role
    // that ever wrote.
    void Farewell(const std::string& role) override { mPatience.erase(role); }

private:
    const Players::Info& GetRegular(size_t i) const {
        const auto& regulars = mLobby.GetCompany().GetRegulars();
        // Any index will do, as it wraps around, but there must be at least one regular. When the
        // chosen one is away, the next in the list speaks instead.
        const auto& who = regulars[i % regulars.size()];
        return mLobby.GetCompany().IsHere(who.roleid()) ? who : regulars[(i + 1) % regulars.size()];
    }
    gin::role::S2CChat Add(const Players::Info& who, const std::string& text, int color) {
        constexpr size_t kMostLines = 50;
        gin::role::S2CChat line;
        line.set_role_id(who.roleid());
        line.set_name(who.headinfo().name());
        line.set_messagecontext(text);
        line.set_messagetype(color);
        line.set_seasonsmalllev(who.annexs().seanson().seasonlev());
        mLines.push_back(line);
        // The 51st line pushes out the oldest, which also bounds the list that Welcome sends.
        if (mLines.size() > kMostLines) mLines.pop_front();
        return line;
    }
    /// Every other line finds an answer.
    void Reply(const std::string& name) {
        static constexpr const char* kWords[] = {"Hello {}, good to see you!", "Well said, {}.",
                                                 "Come to our table, {}.", "{}, you are lucky today, I can feel it."};
        // The name is captured by value, since the reply comes four seconds after the handler has
        // returned.
        mLobby.GetHost().After(4, [this, name] {
            const size_t n = mReplies++;
            mLobby.SendAll(CMD_S2C_ROLE_CHAT,
                           Add(GetRegular(n * 5), fmt::format(fmt::runtime(kWords[n % std::size(kWords)]), name), 0));
        });
    }
    /// The regulars are never silent for long.
    void Talk() {
        static constexpr const char* kTalk[] = {"Good luck, everyone!",         "That was close. One card short!",
                                                "Anyone for a private table?",  "Tea break, back in five.",
                                                "Three jokers in one hand!",    "Who taught you to play like that?",
                                                "Last round for today. Maybe.", "Thanks for the game!"};
        mLobby.GetHost().After(35, [this] {
            const size_t n = mTalk++;
            // Steps of three keep neighboring lines from the same speaker as a rule. For n = 4 the
            // index is 13, the text is the one about three jokers, and the color is 1, as for
            // every fifth line.
            mLobby.SendAll(CMD_S2C_ROLE_CHAT, Add(GetRegular(n * 3 + 1), kTalk[n % std::size(kTalk)], n % 5 == 4));
            Talk();
        });
    }
    /// Now and then, somebody's luck is worth a line on the marquee.
    void Gossip() {
        mLobby.GetHost().After(120, [this] {
            auto& winner = GetRegular(mGossip++);
            gin::role::BroadPramInfo news;
            news.add_para("LOBBY_MARQUEE_1");
            news.add_para(winner.headinfo().name());
            // Rounds down to thousands: 45,678 becomes "45,000".
            news.add_para(fmt::format("{},000", winner.winmax() / 1000));
            news.set_showtimes(1);
            mLobby.SendAll(CMD_S2C_ROLE_BROAD_REWARD_MESSAGE, news);
            Gossip();
        });
    }

    std::deque<gin::role::S2CChat> mLines;
    std::map<std::string, Patience> mPatience;
    size_t mGossip = 0, mTalk = 0, mHeard = 0, mReplies = 0;
};

const AddLobbyService<LobbyChat> kLobbyChat;

}  // namespace
}  // namespace cr::standin
