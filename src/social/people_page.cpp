/*
 * Builds a gallery page on which the chat, the emoji and a friend's gold card can be tried without
 * a server. EchoTable stands in for the table: what the chat views send through it is turned
 * straight into the messages that a real answer would cause. MakePeoplePage puts the table on the
 * page before it connects the buttons that open those views.
 */
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "lobby/emoji_show.h"
#include "social/emoji_panel.h"
#include "social/gamechat_view.h"
#include "table/table_messages.h"

namespace cr {
namespace {

struct PageNodes {
    Node *faces, *chat, *gold, *asha;
};
const ViewNodes<PageNodes> kPage("prefab/gallery/people", {{"middle_tr/faces_tr/faces_btn", &PageNodes::faces},
                                                           {"middle_tr/chat_tr/chat_btn", &PageNodes::chat},
                                                           {"middle_tr/gold_tr/card_tr", &PageNodes::gold},
                                                           {"middle_tr/asha_tr/head_img", &PageNodes::asha}});

/// A table without a server: what is said comes back at once, as if Asha had said it.
class EchoTable : public Component, public ITable {
public:
    void OnCreate() override {
        const Ref<Node> head = kPage.Find(GetNode()).asha;
        // The position is read anew at each call, so faces follow the head if it moves. Whoever is
        // asked for, the place is Asha's.
        auto place = [head](int, const std::string&) -> std::optional<Vec3> {
            if (!head) return {};
            return head->GetPosition();
        };
        mFaces.emplace(place, GetNode(), [](const std::string&) { return 0; });
        mMessages.AddShared(*this, mReplay, "gallery");
    }
    // Besides the emoji message, only a RoomChat may be sent here, as the cast to a reference
    // throws std::bad_cast for another type. The line is stored before the message is told, so
    // that listeners find it in GetChatData.
    void SendNetMsg(eMsgId id, const google::protobuf::Message& m) override {
        if (id == eMsgId::CMD_C2S_GAME_DYNAMIC_CHAT)
            return Tell(eMsg::eGameEmoji, dynamic_cast<const gin::game::DynamicChat&>(m));
        mSaid.push_back(std::make_shared<gin::game::RoomChat>(dynamic_cast<const gin::game::RoomChat&>(m)));
        Tell(eMsg::eFreshGameChat);
    }
    void LeaveTable() override {}
    std::string GetPlayerName(std::string_view) const override { return "Asha"; }
    bool isWatcher() const override { return false; }
    void TakeOtherTable(const gin::game::SwitchTableRsp&) override {}
    const ChatLines& GetChatData() const override { return mSaid; }

private:
    ChatLines mSaid;
    // Stands before mMessages and so is destroyed after it, since AddShared was given a reference
    // to it.
    ReplayState mReplay;
    TableMessages mMessages;
    std::optional<EmojiShowModelSeq> mFaces;
};

}  // namespace

void MakePeoplePage(Node* page) {
    UIManager::RegistView<gamechat_view>();
    UIManager::RegistView<buyemoji_view>();
    Node* n = Engine::Get().GetAssets().Make("prefab/gallery/people", page);
    if (!n) return;
    n->Add<EchoTable>();
    const PageNodes nodes = kPage.Find(n);
    ButtonWarp::Get(nodes.faces, kClick)->SetClickFunc([] {
        // Looked up at the tap, since there may be no instance yet when the page is made.
        if (auto* faces = game_emoji::Instance()) faces->DisplayEmoji();
    });
    ButtonWarp::Get(nodes.chat, kClick)->SetClickFunc([] { UIManager::Instance()->OpenView("gamechat_view"); });
    auto meera = std::make_shared<gin::role::FriendList>();
    meera->mutable_headinfo()->set_name("Meera");
    meera->mutable_headinfo()->set_icon(4);
    sendGoldsItem::Make(nodes.gold, meera);
}

}  // namespace cr
