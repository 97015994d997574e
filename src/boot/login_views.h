#pragma once
#include "core/animation_holder.h"
#include "core/msg_mgr.h"
#include "core/pop_page.h"

namespace cr {

/// Makes the views of this room known.
void RegistLoginViews();

/// Where the player chooses an account.
class login_view : public UIBase {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
};

/// Invites a guest to bind an account before the daily tournament.
class joinLogin_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Notice; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
};

/// Why the servers are closed, in the words of the content server.
class notify_view : public PageView {
public:
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    std::string GetServerWarming();
    void SetContent(const std::string& content);
    Routine DoDownLoad();
};

/// A spinner until the log-in server has answered, or not.
class login_hide_view : public UIBase, public IMsg {
public:
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnCreate() override;
    void OnRelease() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
};

}  // namespace cr
