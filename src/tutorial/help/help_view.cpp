#include "tutorial/help/help_view.h"

#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/tabs.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/platform.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/help_pages.h"
#include "lobby/opens_soon.h"
#include "lobby/view_parts.h"
#include "table/tutorial.h"

namespace cr {
namespace {

using enum eMsgId;

const ViewPaths kPaths("prefab/ui/help_view",
                       {"constNode/btnClose_tr",
                        "help0/normalNode_tr/rules_tr/choose",
                        "help0/normalNode_tr/video_tr/choose",
                        "help0/normalNode_tr/report_tr/choose",
                        "help0/normalNode_tr/lessons_tr/choose",
                        "help1/contentNode_tr/rules_tr/rulesContent_tr",
                        "help1/contentNode_tr/video_tr/vedio0_tr",
                        "help1/contentNode_tr/video_tr/vedio1_tr",
                        "help1/contentNode_tr/video_tr/vedio2_tr",
                        "help1/contentNode_tr/report_tr/feedBackInputField_tr",
                        "help1/contentNode_tr/report_tr/sendFeedbackBtn_tr",
                        "help1/contentNode_tr/report_tr/facebookBtn_tr",
                        "help1/contentNode_tr/lessons_tr/tabs_tr/_13CardTab_tr/choose",
                        "help1/contentNode_tr/lessons_tr/tabs_tr/_10CardTab_tr/choose",
                        "help1/contentNode_tr/lessons_tr/tabs_tr/_Ry500CardTab_tr/choose",
                        "help1/contentNode_tr/lessons_tr/tabs_tr/_MalayRyCardTab_tr/choose",
                        "help1/contentNode_tr/lessons_tr/pages_tr/_13Card_tr",
                        "help1/contentNode_tr/lessons_tr/pages_tr/_10Card_tr",
                        "help1/contentNode_tr/lessons_tr/pages_tr/_Ry500Card_tr/btnGuide_Ry500_tr",
                        "help1/contentNode_tr/lessons_tr/pages_tr/_MalayRyCard_tr"});

constexpr const char *kTabs = "help0/normalNode_tr/", *kContent = "help1/contentNode_tr/";
constexpr const char* kPageNames[] = {"rules_tr", "video_tr", "report_tr", "lessons_tr"};
constexpr const char* kLessons[] = {"13", "10", "Ry500", "MalayRy"};

/// Who publishes the client fills in the addresses.
void OpenLink(const std::string& key) {
    const std::string address = Localization::GetStr(key);
    if (!address.starts_with("https://") && !address.starts_with("http://")) return OpensSoon::Tell();
    Platform::Get().device->OpenAddress(address);
}

}  // namespace

void help_view::OnCreate() {
    PageView::OnCreate();
    Node* n = GetNode();
    CloseBy({"constNode/btnClose_tr"});

    std::vector<Tabs::Tab> pages, rules, lessons;
    for (const std::string name : kPageNames) pages.push_back({kTabs + name, kContent + name});
    Tabs::Set(n, std::move(pages), {});

    constexpr int kRules = 8;
    for (int i = 0; i < kRules; ++i)
        rules.push_back(
            {fmt::format("rulesTabContent_tr/rules{}", i), fmt::format("rulesContent_tr/view/content/content_{}", i)});
    Tabs::Set(n->Find(kContent + std::string("rules_tr")), std::move(rules), {this, &help_view::SetRulesShow});

    Node* lessonPage = n->Find(kContent + std::string("lessons_tr"));
    for (const std::string name : kLessons) {
        lessons.push_back({"tabs_tr/_" + name + "CardTab_tr", "pages_tr/_" + name + "Card_tr"});
        const int type = static_cast<int>(lessons.size()) - 1;
        if (Node* button = lessonPage->Find(lessons.back().page + "/btnGuide_" + name + "_tr"))
            ButtonWarp::Get(button, kClick)->SetClickFunc([type] {
                if (!cr::Tutorial::sStart) return OpensSoon::Tell();
                UIManager::Instance()->CloseView("help_view");
                cr::Tutorial::sStart(type);
            });
    }
    Tabs::Set(lessonPage, std::move(lessons), {this, &help_view::SetTutorialPage})->Choose(_MalayRy);

    for (int i = 0; i < 3; ++i)
        ButtonWarp::Get(n->Find(fmt::format("{}video_tr/vedio{}_tr", kContent, i)), kClick)->SetClickFunc([i] {
            OpenLink(fmt::format("LINK_VIDEO_{}", 4 + i));
        });
    Node* report = n->Find(kContent + std::string("report_tr"));
    ButtonWarp::Get(report->Find("facebookBtn_tr"), kClick)->SetClickFunc([] { OpenLink("LINK_FACEBOOK"); });
    ButtonWarp::Get(report->Find("sendFeedbackBtn_tr"), kClick)->SetClickFunc([this] { Send(); });
    mAnswers = std::make_unique<Answers>();
    mAnswers->Add(CMD_S2C_ROLE_REPORT_BUG, [self = Ref(this)](const S2CMsgData& answer) {
        if (self && !answer.errorCode) self->OnAnswer();
    });
}

void help_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    if (!args.Count() && mCurRulesType >= 0 && GameLobby::InGame()) return;  // a result lay over it
    const bool isAtTable = args.Count() > 1;
    const int page = std::clamp(args.Int(0), 0, kPages - 1);
    for (int i = 0; i < kPages; ++i) ShowPart(GetNode(), kTabs + std::string(kPageNames[i]), !isAtTable || i == page);
    GetNode()->Get<Tabs>()->Choose(page);
    mCurRulesType = -1;
    GetNode()
        ->Find<Tabs>(kContent + std::string("rules_tr"))
        ->Choose(args.Int(1, static_cast<int>(eRulesPage::eMalay)));
}

void help_view::OnRelease() {
    PageView::OnRelease();
    mAnswers.reset();
}

void help_view::SetRulesShow(int page) {
    if (std::exchange(mCurRulesType, page) == page) return;
    auto* scroll = GetNode()->Find<ScrollView>(kContent + std::string("rules_tr/rulesContent_tr"));
    scroll->StopMoving();
    scroll->SetPlace({0, 1});
}

void help_view::SetTutorialPage(int page) {
    if (std::exchange(_curTutorialEnum, page) == page) return;
    Node* shown = GetNode()->Find(fmt::format("{}lessons_tr/pages_tr/_{}Card_tr", kContent, kLessons[page]));
    shown->SetLocalScale(0);
    SingleAnimation::Get(shown)->ShowAni(ScaleTo(shown, Vec3(1), .3f));
}

// --- The letter

void help_view::Send() {
    constexpr float kPatience = 5;  // then the answer is lost, and one may try again
    const std::string path = kContent + std::string("report_tr/");
    const std::string text = GetNode()->Find<TextField>(path + "feedBackInputField_tr")->GetText();
    if (text.find_first_not_of(" \n") == text.npos) return;
    gin::role::ReportBug report;
    report.set_text(text);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_REPORT_BUG, report);
    auto* button = ButtonWarp::Get(GetNode()->Find(path + "sendFeedbackBtn_tr"), kClick);
    button->SetBtnState(ButtonWarp::eDisable);
    SingleAnimation::Get(button->GetNode())->ShowAni(After(kPatience, [button = Ref(button)] {
        if (button) button->SetBtnState(ButtonWarp::eNormal);
    }));
}

void help_view::OnAnswer() {
    const std::string path = kContent + std::string("report_tr/");
    TipsMessage::Open(Localization::GetStr("TIPS_FEEDBACK_1"), 5);
    GetNode()->Find<TextField>(path + "feedBackInputField_tr")->SetText("");
    Node* button = GetNode()->Find(path + "sendFeedbackBtn_tr");
    SingleAnimation::Get(button)->ClearAni();
    ButtonWarp::Get(button, kClick)->SetBtnState(ButtonWarp::eNormal);
}

}  // namespace cr
