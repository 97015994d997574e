#pragma once
// For the tests that look at views: the screens that they are seen on, and pictures of them.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <sstream>
#include <stdexcept>

#include "core/localization.h"
#include "engine/engine.h"
#include "engine/robot.h"
#include "engine/testing.h"

namespace cr {

struct LookShape {
    int width, height;
    const char* language;

    EngineConfig GetConfig(bool draws = true, std::string dataFolder = "") const {
        EngineConfig c;
        c.width = width;
        c.height = height;
        if (draws) c.drawing = EngineConfig::eOffscreen;
        if (!dataFolder.empty()) c.dataFolder = std::move(dataFolder);
        return c;
    }
    friend void PrintTo(const LookShape& s, std::ostream* out) { *out << s.width << " " << s.language; }
};

/// Those that LOOKS asks for, as in LOOKS="1920x1080:urd 1280x720:ban"; else the usual ones.
inline std::vector<LookShape> GetLooks(std::vector<LookShape> usual) {
    const char* asked = std::getenv("LOOKS");
    if (!asked) return usual;
    std::vector<LookShape> looks;
    std::istringstream words(asked);
    for (std::string look; words >> look;) {
        LookShape s{};
        for (const char* language : {"eng", "hin", "urd", "ban", "guj", "mar", "chn"})
            if (look.ends_with(language)) s.language = language;
        if (std::sscanf(look.c_str(), "%dx%d:", &s.width, &s.height) != 2 || !s.language)
            throw std::invalid_argument("LOOKS: " + look);
        looks.push_back(s);
    }
    return looks;
}
inline const std::vector<LookShape> kLookShapes =
    GetLooks({{1280, 720, "eng"}, {1600, 720, "hin"}, {1024, 768, "urd"}});
/// The wide one has the pixels of a phone.
inline const std::vector<LookShape> kPhoneShapes =
    GetLooks({{1280, 720, "eng"}, {2400, 1080, "hin"}, {1024, 768, "urd"}});

inline auto EveryShape() {
    return testing::ValuesIn(kLookShapes);
}

/// Keeps what the robot sees in the folder for pictures; without one, nothing.
struct Shots {
    const char* folder;
    Robot& robot;
    LookShape shape;

    void operator()(std::string_view name) const {
        if (!folder) return;
        EXPECT_EQ(robot.Do(fmt::format("shot {}/{}_{}_{}.png", folder, shape.width, shape.language, name)), "ok");
    }
};

/// The pages of a room as players see them, and without an error. Rig: an EntryRig.
template <class Rig>
class PageLook : public Rig, public testing::WithParamInterface<LookShape> {
protected:
    explicit PageLook(std::string dataFolder = "")
        : Rig(GetParam().GetConfig(true, std::move(dataFolder))), mShots{GetShotsFolder(), this->player, GetParam()} {}
    void SetUp() override {
        Rig::SetUp();
        Localization::ChangeLanguage(GetParam().language);
        this->log.Clear();
    }
    ~PageLook() override { EXPECT_EQ(this->log.Errors(), ""); }

    /// Once the page stands.
    void Shot(std::string_view name, double seconds = .6) {
        this->Wait(seconds);
        mShots(name);
    }

private:
    Shots mShots;
};

}  // namespace cr
