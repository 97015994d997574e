#pragma once
#include "standin/stand_in_test.h"

/// What the tests of all table games share.
namespace cr::standin {

using enum eMsgId;

/// A client of a table that believes what it is told. A game adds what it hears, and what its players do.
struct TableClient : Guest {
    using Guest::Guest;
    virtual ~TableClient() = default;

    void SitDown(int64_t table = 0) {
        ASSERT_EQ(Match(0, table), eDone);
        ASSERT_EQ(Sit().error, eDone);
    }
    /// Reads all that the server has sent so far.
    void Listen() {
        gin::common::KeepAlive beat;
        beat.set_client_utc_time(1);
        game->Send(CMD_C2S_GAME_KEEPALIVE, beat);
        for (Frame f = game->Next(); f.id != CMD_S2C_GAME_KEEPALIVE && !game->error; f = game->Next()) Take(f);
    }
    /// Sends, and hears what comes of it.
    void Do(eMsgId id, const google::protobuf::Message& message) {
        game->Send(id, message);
        Listen();
    }
    template <class M>
    static M Read(const Frame& f) {
        M message;
        EXPECT_TRUE(f.Read(message)) << static_cast<int>(f.id);
        return message;
    }

    std::map<eMsgId, int> heard;
    int refused = 0;

protected:
    virtual void Hear(const Frame& f) = 0;

private:
    void Take(const Frame& f) {
        ++heard[f.id];
        if (f.error) {
            ++refused;
        } else if (f.id == CMD_S2C_GAME_PLAY) {
            const auto play = Read<gin::game::GamePlay>(f);
            for (auto& item : play.list()) Take({static_cast<eMsgId>(item.pack().cmd()), 0, 0, item.pack().msg()});
        } else {
            Hear(f);
        }
    }
};

class TableTest : public StandInTest {
protected:
    void Crowd(int n) {
        all->GetHost().Do([&] { all->GetTables().mCrowd = n; });
    }
    void Luck(const Guest& p) {
        all->GetHost().Do([&] { all->GetTables().SetLuck(p.role, 1); });
    }
    int64_t GetGold(const Guest& p) {
        int64_t gold = 0;
        all->GetHost().Do([&] { gold = all->GetPlayers().Find(p.role)->gold(); });
        return gold;
    }
    /// Lets time pass until it holds.
    template <class F>
    void Until(std::initializer_list<TableClient*> players, F holds, double step = 0.5) {
        for (int i = 0; i < 4000; ++i) {
            for (TableClient* p : players) p->Listen();
            if (holds()) return;
            all->GetHost().Advance(step);
        }
        FAIL() << "it never happened";
    }
    /// All tables as they are. Fails when money has come or gone.
    std::vector<Table::Truth> GetTruth() {
        std::vector<Table::Truth> truths;
        all->GetHost().Do([&] { truths = all->GetTables().GetTruth(); });
        for (const Table::Truth& t : truths) EXPECT_EQ(t.moved + t.pot + t.kept, 0);
        return truths;
    }
};

}  // namespace cr::standin
