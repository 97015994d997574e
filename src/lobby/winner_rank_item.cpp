#include "lobby/winner_rank_item.h"

#include "boot/avator.h"
#include "core/localization.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {

static const ViewPaths kPaths("prefab/ui/PlayInfo_view",
                              {"ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr/rankImg",
                               "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr/topRankBg",
                               "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr/rank",
                               "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr/headMask/headImage",
                               "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr/username",
                               "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr/winRate",
                               "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr/areaImg"});

void winnerRankItem::InitData(int index, const WinRateRankPlayerData& player) {
    constexpr Color kWhite{1, 1, 1, 1}, kBlack{0, 0, 0, 1};
    const bool isTop = index < 3;
    auto paint = [this](const char* path, Color color) {
        if (auto* image = GetNode()->Find<Image>(path)) image->SetColor(color);
    };
    paint("rank", isTop ? kWhite : Color{0, 0, 0, .5f});
    paint("rankImg", Color{1, 1, 1, 0});
    paint("topRankBg", Color{1, 1, 1, isTop ? 1.f : 0.f});
    if (auto* bar = GetNode()->Find<Image>("topRankBg"); bar && isTop) bar->SetSprite("ui_atlas/lobby/ph_bg1");

    Node* rank = GetNode()->Find("rank");
    if (auto* number = rank && rank->GetChildCount() ? rank->GetChild(0)->Get<Text>() : nullptr) {
        number->SetText(std::to_string(player._rank));
        number->SetColor(isTop ? kWhite : kBlack);
        number->SetOutline(isTop ? kBlack : kWhite, 2);
    }
    AvatorSetUtil::Instance()->SetImage(GetNode()->Find<Image>("headMask/headImage"), player._headIcon,
                                        player._headAvator, false);
    ShowAside(GetNode(), "username", GameLobby::ShowpPlayerName(player._name, true));
    ShowText(GetNode(), "winRate",
             fmt::format("{} {:.1f}%", Localization::GetStr("LOBBY_GAME_TYPE_1"), player._rate / 10.));
    if (auto* flag = GetNode()->Find<Image>("areaImg"))
        flag->SetSprite("ui_atlas/roleinfo/" + XLuaMgr::Instance()->area.GetStr(player._area, "text"));
}

}  // namespace cr
