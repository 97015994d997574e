/*
 * Declares the page that shows the player's invitation code and passes on a link made from it.
 */
#pragma once
#include <memory>

#include "boot/platform_bridges.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "net/answers.h"

namespace gin::role {
class InvitationCodeReward;
}

namespace cr {

/// The player's invitation, and the ways to send it.
class share_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    // Static, so that it can still be called when no page is open.
    static std::string GetShareUrl();

private:
    void ReceiveInviteCode(const gin::role::InvitationCodeReward& answer);
    void OnClickFacebookInvite();
    // Without an app the link is only copied.
    void Offer(const char* title, const char* words, std::optional<AppFlag> app);
    struct Nodes {
        Ref<Node> mask, close, facebook, whatsapp, copy;
        Ref<Text> code, ownReward, friendsReward;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    // Made anew on each show and dropped on hide.
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
