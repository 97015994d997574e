#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "lobby/emoji_show.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "social/emoji_panel.h"
#include "social/gamechat_view.h"
#include "table/table_messages.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/gallery/people", {"middle_tr/faces_tr/faces_btn", "middle_tr/chat_tr/chat_btn",
                                                 "middle_tr/gold_tr/card_tr", "middle_tr/asha_tr/head_img"});

/// A table without a server: what is said comes back at once, as if Asha had said it.
class EchoTable : public Component, public ITable {
public:
    void OnCreate() override {
        const Ref<Node> head = GetNode()->Find("middle_tr/asha_tr/head_img");
        auto place = [head](int, const std::string&) -> std::optional<Vec3> {
            if (!head) return {};
            return head->GetPosition();
        };
        mFaces.emplace(place, GetNode(), [](const std::string&) { return 0; });
        mMessages.AddShared(*this, mReplay, "gallery");
    }
    void SendNetMsg(eMsgId id, const google::protobuf::Message& m) override {
        if (id == eMsgId::CMD_C2S_GAME_DYNAMIC_CHAT)
            return MsgMgr::Instance()->SendMsg(0, eMsg::eGameEmoji, dynamic_cast<const gin::game::DynamicChat&>(m));
        mSaid.push_back(std::make_shared<gin::game::RoomChat>(dynamic_cast<const gin::game::RoomChat&>(m)));
        MsgMgr::Instance()->SendMsg(0, eMsg::eFreshGameChat);
    }
    void LeaveTable() override {}
    std::string GetPlayerName(std::string_view) const override { return "Asha"; }
    bool isWatcher() const override { return false; }
    void TakeOtherTable(const gin::game::SwitchTableRsp&) override {}
    const ChatLines& GetChatData() const override { return mSaid; }

private:
    ChatLines mSaid;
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
    ButtonWarp::Get(n->Find("middle_tr/faces_tr/faces_btn"), kClick)->SetClickFunc([] {
        if (auto* faces = game_emoji::Instance()) faces->DisplayEmoji();
    });
    ButtonWarp::Get(n->Find("middle_tr/chat_tr/chat_btn"), kClick)->SetClickFunc([] {
        UIManager::Instance()->OpenView("gamechat_view");
    });
    auto meera = std::make_shared<gin::role::FriendList>();
    meera->mutable_headinfo()->set_name("Meera");
    meera->mutable_headinfo()->set_icon(4);
    sendGoldsItem::Make(n->Find("middle_tr/gold_tr/card_tr"), meera);
}

}  // namespace cr
