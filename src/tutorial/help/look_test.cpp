#include "engine/widgets.h"
#include "lobby/entry_rig.h"
#include "lobby/help_pages.h"
#include "tutorial/help/help.h"

namespace cr {
namespace {

struct Shape {
    int width, height;
    const char* language;
};

/// Every page in every language. Pictures are kept in the folder that HELP_SHOTS names.
class HelpLook : public EntryRig, public testing::WithParamInterface<Shape> {
protected:
    HelpLook() : EntryRig(Config()) {
        RegistHelp();
        Localization::ChangeLanguage(GetParam().language);
        log.Clear();
    }
    ~HelpLook() override { EXPECT_EQ(log.Errors(), ""); }
    static EngineConfig Config() {
        EngineConfig c;
        c.width = GetParam().width;
        c.height = GetParam().height;
        c.drawing = EngineConfig::eOffscreen;
        return c;
    }
    void Shot(const std::string& name) {
        Wait(0.6);
        const char* folder = std::getenv("HELP_SHOTS");
        if (folder) {
            EXPECT_EQ(player.Do(fmt::format("shot {}/{}_{}.png", folder, name, GetParam().language)), "ok");
        }
    }
};

TEST_P(HelpLook, Pages) {
    const char* names[] = {"rummy13", "rummy500", "patti", "gin", "", "redblack", "texas", "malay"};
    for (int i = 0; i < 8; ++i) {
        if (!*names[i]) continue;
        OpenRules(static_cast<eRulesPage>(i));
        Shot(names[i]);
        auto* scroll =
            Node::FindInScene("UGUI/Root/help_view/help1/contentNode_tr/rules_tr/rulesContent_tr")->Get<ScrollView>();
        EXPECT_GT(scroll->GetContent()->GetSize().y, 500);
        scroll->SetPlace({0, 0});
        Shot(names[i] + std::string("_2"));
        UIManager::Instance()->CloseView("help_view");
    }
    UIManager::Instance()->OpenView("help_view");
    for (const char* page : {"video_tr", "report_tr", "lessons_tr"}) {
        Click(std::string("normalNode_tr/") + page);
        Shot(page);
    }
    UIManager::Instance()->CloseView("help_view");
    UIManager::Instance()->OpenView("feedback_view");
    Wait(0.5);
    Click("star_back4_tr");
    Shot("rating");
}

INSTANTIATE_TEST_SUITE_P(Shapes, HelpLook,
                         testing::Values(Shape{1280, 720, "eng"}, Shape{1600, 720, "hin"}, Shape{1024, 768, "urd"},
                                         Shape{1280, 720, "guj"}, Shape{1600, 720, "mar"}, Shape{1024, 768, "ban"},
                                         Shape{1280, 720, "chn"}),
                         [](auto& shape) { return std::string(shape.param.language); });

}  // namespace
}  // namespace cr
