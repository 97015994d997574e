#pragma once
#include <string>
#include <string_view>

#include "core/pop_page.h"

namespace cr {

class PushFriends;
class S2CMsgData;

/// The account, the switches, the language, a friend's invitation code, and the small print.
class setting_view : public PageView {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;

private:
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

    tabEnum _curViewEnum = setting;
    AgreementIndex mCurAgreementIndex = Nothing;
    Ref<PushFriends> mFriends;
};

}  // namespace cr
