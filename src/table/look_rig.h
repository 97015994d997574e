#pragma once
#include "core/localization.h"
#include "core/xlua_mgr.h"
#include "engine/robot.h"
#include "table/play_rig.h"

namespace cr {

/// The screens on which tables are looked at.
struct LookShape {
    int width, height;
    const char* language;
};
inline auto EveryShape() {
    return testing::Values(LookShape{1280, 720, "eng"}, LookShape{1600, 720, "hin"}, LookShape{1024, 768, "urd"});
}

/// A player (of a TableRig) who sees the table, and touches what is on it. The table's time is that of players.
/// Pictures are kept in the folder that TABLE_SHOTS names; without it, nothing is drawn.
template <class Rig>
class LookRig : public Rig {
public:
    void TestBody() override {}

protected:
    template <class... A>
    explicit LookRig(const LookShape& s, A&&... rig) : Rig(std::forward<A>(rig)..., Sized(s)), mWidth(s.width) {
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage(s.language);
        this->all.GetHost().Do([&] { this->all.GetTables().mPace = 1; });
    }

    void Shoot(const char* name) {
        if (mFolder) Do(fmt::format("shot {}/{}_{}.png", mFolder, mWidth, name));
    }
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

    const char* const mFolder = std::getenv("TABLE_SHOTS");
    Robot mRobot{*this->engine};
    bool mIsAlone = false;  ///< the server's time stands still

private:
    static EngineConfig Sized(const LookShape& s) {
        EngineConfig c;
        c.width = s.width;
        c.height = s.height;
        if (std::getenv("TABLE_SHOTS")) c.drawing = EngineConfig::eOffscreen;
        return c;
    }
    void Do(const std::string& command) { EXPECT_EQ(mRobot.Do(command), "ok") << command; }

    const int mWidth;
};

}  // namespace cr
