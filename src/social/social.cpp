/*
 * Registers the ten views of chat, faces, friends, invitations and mail with UIManager, and hands
 * three static functions to RoomHooks, through which other rooms can show the chat rules, put a
 * friend request on the screen or hide the faces.
 */
#include "social/social.h"

#include "contracts/role_social.pb.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "social/emoji_panel.h"
#include "social/friends_view.h"
#include "social/gamechat_view.h"
#include "social/global_chat_view.h"
#include "social/mail_view.h"
#include "social/privat_friends_view.h"
#include "social/table_chat.h"

namespace cr {

void RegistSocial() {
    UIManager::RegistView<gamechat_view_v1>();
    UIManager::RegistView<buyemoji_view_v1>();
    UIManager::RegistView<buyemoji_view>();
    UIManager::RegistView<gamechat_view>();
    UIManager::RegistView<globalChat_view>();
    UIManager::RegistView<chat_warm_view>();
    UIManager::RegistView<friends_view>();
    UIManager::RegistView<privat_friends_view>();
    UIManager::RegistView<mail_view>();
    UIManager::RegistView<mailDetail_view>();
    // The assignment replaces the whole people group: a member not named here falls back to its
    // default, and what was set in it earlier is lost.
    RoomHooks::Get().people = {
        .showChatRules = &chat_warm_view::ShowChatWarm,
        .askFriend = &friendAddTips::Open,
        .hideFaces = &game_emoji::HideEmoji,
    };
}

}  // namespace cr
