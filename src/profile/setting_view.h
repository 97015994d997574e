/*
 * Declares the settings page, whose Show methods draw from shared state and whose click handlers
 * change it. The page itself remembers just the open tab, the chosen document and its nodes.
 */
#pragma once
#include <string>
#include <string_view>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"

namespace cr {

class PushFriends;
class S2CMsgData;
class ScrollView;
class TextField;

/// The account, the switches, the language, a friend's invitation code, and the small print.
class setting_view : public PageView {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;

private:
    // The values index tabs, chosenTabs and pages, so their order must match the name lists in
    // kNodes. kTabs has to stay last, as it is the count.
    enum tabEnum { setting, inviteCode, notification, userAgreement, kTabs };
    enum AgreementIndex { Nothing, PrivacyPolicy, TermsOfService };

    void BindSwitches();
    void SetDetailView(tabEnum tab);
    void ShowAccount();
    void ShowSwitches();
    void OnClickSwitch(size_t row);
    void AskForAnti(bool on);
    void ShowLanguage();
    void OnClickChangeLanguage(const std::string& name);
    void ResponseSaveNotification(const S2CMsgData& data);
    void OnCodeConfirm();
    void SetAgreementShow(AgreementIndex text);

    struct Nodes {
        Ref<Node> close;
        Ref<Text> version, server;
        std::array<Ref<Node>, kTabs> tabs, chosenTabs, pages;
        Ref<Text> accountWords;
        Ref<Node> facebook, google, logout;
        std::array<Ref<Node>, 6> switches;  ///< by kSwitches
        // For each row one of the two icons is shown, on[i] or off[i].
        std::array<Ref<Node>, 6> on, off;
        std::array<Ref<Node>, 2> edges;  ///< rough, smooth
        std::array<Ref<Node>, 2> edgeMarks;
        Ref<Node> languages;
        Ref<TextField> code;
        Ref<Node> confirmCode;
        std::array<Ref<Node>, 2> smallPrint, smallPrintMarks;
        Ref<Node> noText;
        Ref<ScrollView> textScroll;
        std::array<Ref<Node>, 2> texts;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    // Kept when the page is hidden, so the same object opens again at its last tab.
    tabEnum _curViewEnum = setting;
    AgreementIndex mCurAgreementIndex = Nothing;
    Ref<PushFriends> mFriends;
};

}  // namespace cr
