#pragma once
#include "core/xlua_mgr.h"
#include "lobby/shape_rig.h"
#include "table/play_rig.h"
#include "table/table_web.h"

namespace cr {

/// A player (of a TableRig) who sees the table, and touches what is on it. The table's time is that of players.
template <class Rig>
class LookRig : public Rig {
public:
    void TestBody() override {}

protected:
    template <class... A>
    explicit LookRig(const LookShape& s, A&&... rig)
        : Rig(std::forward<A>(rig)..., s.GetConfig(GetShotsFolder())), mShape(s) {
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage(s.language);
        this->all.GetHost().Do([&] { this->all.GetTables().mPace = 1; });
    }

    void Shoot(const char* name) { Shots{mFolder, mRobot, mShape}(name); }
    void Click(const std::string& path) { Do("click " + path); }
    void Click(Vec2 at) { Do(fmt::format("click {} {}", at.x, at.y)); }

    /// As quickly as the network follows.
    void See(double seconds) {
        for (double t = 0; t < seconds; t += 1. / 30) {
            mIsAlone ? this->Frame(1. / 30) : this->Pass(1. / 30);
            this->Settle();
        }
    }
    template <class F>
    [[nodiscard]] bool SeesUntil(F holds) {
        for (int i = 0; i < 6000 && !holds(); ++i) See(1. / 30);
        return holds();
    }

    const char* const mFolder = GetShotsFolder();
    Robot mRobot{*this->engine};
    bool mIsAlone = false;  ///< the server's time stands still

private:
    void Do(const std::string& command) { EXPECT_EQ(mRobot.Do(command), "ok") << command; }

    const LookShape mShape;
};

/// Such a player at a table where nothing goes wrong. Data: the game's record.
template <class Data>
class SeenRig : public LookRig<TableRig> {
public:
    static Data& Table() { return *Data::Get(); }
    void SitDown(PlayMethodType game) {
        AskForSeat(game);
        ASSERT_TRUE(SeesUntil([&] { return IsAtTable() && Table().mView; }));
    }

protected:
    SeenRig(const LookShape& shape, void (*registGame)(), const char* view) : LookRig(shape, registGame, view) {
        registGame();  // with its view
    }
    bool IsAtTable() const override { return TableWeb::IsHere(); }
    bool Agrees() override { return true; }
    Words GetWords() const override { return {}; }
};

}  // namespace cr
