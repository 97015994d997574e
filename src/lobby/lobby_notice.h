#pragma once
#include <memory>
#include <string>

#include "core/pop_page.h"

namespace gin::role {
class AnnouncementItem;
}

namespace cr {

/// What the server announces, until the player does not want to see it again. Its argument: the AnnouncementItem.
class lobby_notice_view : public PopPage {
public:
    ViewType GetViewType() const override { return ViewType::Notice; }
    void OnShow(const Args& args) override;

private:
    void OnSetToggle();
    void OnConfirm();
    void UpdateSaveTag() const;

    std::shared_ptr<const gin::role::AnnouncementItem> announcement;
    bool isNoShow = false;
};

/// Greets the player and tells of Rummy 500.
class newGameTips_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    void OnShow(const Args& args) override;
    void Greet(const std::string& name);

private:
    void GotoRummy500();
};

}  // namespace cr
