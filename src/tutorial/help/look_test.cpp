/*
 * Opens the help window in seven pairings of screen shape and language and takes shots of it. Each
 * named rules page is taken at both ends of its scroll, then come the other help pages and the
 * rating view. Windows are closed between the parts, so that each begins from a new opening.
 */
#include "engine/widgets.h"
#include "lobby/entry_rig.h"
#include "lobby/help_pages.h"
#include "lobby/shape_rig.h"
#include "tutorial/help/help.h"

namespace cr {
namespace {

/// Every page in every language.
class HelpLook : public PageLook<EntryRig> {
protected:
    HelpLook() { RegistHelp(); }
};

TEST_P(HelpLook, Pages) {
    // The position of a name is its eRulesPage number, so a page is skipped by blanking its entry
    // and not by removing it: "malay" has to stay at 7.
    const char* names[] = {"rummy13", "rummy500", "patti", "gin", "", "redblack", "texas", "malay"};
    for (int i = 0; i < 8; ++i) {
        if (!*names[i]) continue;
        OpenRules(static_cast<eRulesPage>(i));
        Shot(names[i]);
        auto* scroll =
            Node::FindInScene("UGUI/Root/help_view/help1/contentNode_tr/rules_tr/rulesContent_tr")->Get<ScrollView>();
        // Being an EXPECT, a page that is too short is reported while the remaining shots are
        // still taken.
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
                         testing::ValuesIn(GetLooks({{1280, 720, "eng"},
                                                     {1600, 720, "hin"},
                                                     {1024, 768, "urd"},
                                                     {1280, 720, "guj"},
                                                     {1600, 720, "mar"},
                                                     {1024, 768, "ban"},
                                                     {1280, 720, "chn"}})));

}  // namespace
}  // namespace cr
