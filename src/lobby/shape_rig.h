#pragma once
// For the tests that look at views: the screens that they are seen on, and pictures of them.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "core/localization.h"
#include "engine/engine.h"
#include "engine/robot.h"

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

inline const std::vector<LookShape> kLookShapes{{1280, 720, "eng"}, {1600, 720, "hin"}, {1024, 768, "urd"}};
/// The wide one has the pixels of a phone.
inline const std::vector<LookShape> kPhoneShapes{{1280, 720, "eng"}, {2400, 1080, "hin"}, {1024, 768, "urd"}};

inline auto EveryShape() {
    return testing::ValuesIn(kLookShapes);
}
/// For who wants to look at them: each of the screens in each of the languages.
inline std::vector<LookShape> InEachLanguage(const std::vector<LookShape>& shapes) {
    std::vector<LookShape> all;
    for (auto& screen : shapes)
        for (auto& words : shapes) all.push_back({screen.width, screen.height, words.language});
    return all;
}

/// Keeps what the robot sees in a folder; without one, nothing.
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
    /// variable: of the environment; it names the folder for the pictures.
    explicit PageLook(const char* variable, std::string dataFolder = "")
        : Rig(GetParam().GetConfig(true, std::move(dataFolder))),
          mShots{std::getenv(variable), this->player, GetParam()} {}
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
