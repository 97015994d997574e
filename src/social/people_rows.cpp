#include "social/people_rows.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "engine/engine.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/role_info.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

void Bind(Node* row, const char* path, PointerCall click) {
    if (Node* n = row->Find(path)) ButtonWarp::Get(n, kClick)->SetClickFunc(std::move(click));
}

}  // namespace

void AskProfile(const std::string& role) {
    constexpr double kPatience = 5;  // an answer that never came must not hold up the next one
    static double sAsked = 0;
    const double now = Engine::Get().GetRealTime();
    if (!RoleDisplayInfo::CanBeAsked() && std::abs(now - sAsked) < kPatience) return;
    RoleDisplayInfo::CanBeAsked() = false;
    sAsked = now;
    gin::role::GetRoleInfo ask;
    ask.set_role(role);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_GET_ROLE_INFO, ask);
}

void PersonRow::Show(Node* row, int index) const {
    ShowPart(row, "interval_img", index % 2);
    if (auto* image = row->Find<Image>("head_img")) {
        AvatorSetUtil::Instance()->SetImage(image, head.icon(), head.avator(), true);
        EventListener::get(image->GetNode())->onClick = [role = role] { AskProfile(role); };
    }
    ShowAside(row, "name_txt", GameLobby::ShowpPlayerName(head.name(), !isWhole));
    ShowAside(row, "coin_txt", Amount(gold));
    ShowText(row, "lv_txt", std::to_string(level));
}

void FriendRow::Show(Node* row, int index, const FriendPtr& info) {
    PersonRow{info->role(), info->headinfo(), info->gold(), LevelFormula::TranslateExp2Lv(info->exp())}.Show(row,
                                                                                                             index);
    const bool isOther = !RoleInfo::Instance()->isSelfId(info->role()), isHere = info->isonline() == 0;
    ShowPart(row, "onlinePoint", isOther && isHere);
    ShowPart(row, "outlinePoint", isOther && !isHere);
    ShowPart(row, "btnInvite", false);
    ShowGifts(row, *info);
    Bind(row, "btnSendGold", [info] {
        gin::role::SendFriendGiftReq gift;
        constexpr int kBlessing = 7;
        gift.set_frole(info->role());
        gift.set_gifttype(kBlessing);
        GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift);
    });
    const PointerCall open = [info, row = Ref(row)] {
        if (info->blessstate() != gin::role::EachBless)
            return TipsMessage::Open(Localization::GetStr("FRIEND_GIVE_FIRST"));
        gin::role::CollectBlessGiftReq collect;
        collect.set_frole(info->role());
        GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_COLLECT_BLESS_GIFT, collect);
        info->set_blessstate(gin::role::CollectBless);
        if (row) ShowGifts(row.Get(), *info);
    };
    for (const char* gift : {"btnSendedGold", "gift"}) Bind(row, gift, open);
}

/// Who has been given something gives back first.
void FriendRow::ShowGifts(Node* row, const gin::role::FriendList& info) {
    const auto state = info.blessstate();
    const bool isOther = !RoleInfo::Instance()->isSelfId(info.role());
    const bool isGiven = state == gin::role::ReceiveBless || state == gin::role::EachBless;
    ShowPart(row, "btnSendGold", isOther && (state == gin::role::DefaultBless || state == gin::role::ReceiveBless));
    ShowPart(row, "btnSendedGold", isOther && state == gin::role::EachBless);
    ShowPart(row, "gift", isOther && isGiven);
}

void FriendRow::ShowInvite(Node* row, const Action& invite) {
    for (const char* gift : {"btnSendGold", "btnSendedGold", "gift"}) ShowPart(row, gift, false);
    ShowPart(row, "btnInvite", static_cast<bool>(invite));
    Bind(row, "btnInvite", [invite] { invite(); });
}

void SetupRows(Node* page, RecyclingList::Fill fill) {
    if (auto* list = page->Find<RecyclingList>("list_tr")) list->Setup(page->Find("row_tr"), std::move(fill));
}

void ShowRows(Node* page, size_t count, bool keepPlace) {
    ShowPart(page, "empty_tr", count == 0);
    if (auto* list = page->Find<RecyclingList>("list_tr")) list->SetCount(static_cast<int>(count), keepPlace);
}

}  // namespace cr
