/*
 * Fills one row of the ranking by games won. InitData finds the row's parts through kRank, styles
 * them by the row's position, and then writes the player's number, head, name, rate and flag.
 */
#include "lobby/winner_rank_item.h"

#include "boot/avator.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {

namespace {

// Pointers into the row's node tree, filled by kRank from the paths below. They are fetched anew
// for each InitData and not kept.
struct RankNodes {
    Image* place;
    Text* number;
    Image *crown, *bar, *head;
    Text *name, *rate;
    Image* flag;
};
const ViewNodes<RankNodes> kRank("PlayInfo_view", "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr",
                                 {{"rank", &RankNodes::place},
                                  {"rank/rank_txt", &RankNodes::number},
                                  {"rankImg", &RankNodes::crown},
                                  {"topRankBg", &RankNodes::bar},
                                  {"headMask/headImage", &RankNodes::head},
                                  {"username", &RankNodes::name},
                                  {"winRate", &RankNodes::rate},
                                  {"areaImg", &RankNodes::flag}});

}  // namespace

void winnerRankItem::InitData(int index, const WinRateRankPlayerData& player) {
    constexpr Color kWhite{1, 1, 1, 1}, kBlack{0, 0, 0, 1};
    // The position in the list, counted from 0, decides the style, while the number shown is the
    // player's own _rank.
    const bool isTop = index < 3;
    const RankNodes n = kRank.Find(GetNode());
    n.place->SetColor(isTop ? kWhite : Color{0, 0, 0, .5f});
    n.crown->SetColor(Color{1, 1, 1, 0});
    // Below the top three the bar is only made transparent, so its sprite needs setting for the
    // top rows alone. Colours are set in both cases, and a row filled again keeps none from
    // before.
    n.bar->SetColor(Color{1, 1, 1, isTop ? 1.f : 0.f});
    if (isTop) n.bar->SetSprite("ui_atlas/lobby/ph_bg1");
    n.number->SetText(std::to_string(player._rank));
    n.number->SetColor(isTop ? kWhite : kBlack);
    n.number->SetOutline(isTop ? kBlack : kWhite, 2);
    AvatorSetUtil::Instance()->SetImage(n.head, player._headIcon, player._headAvator, false);
    ShowAside(n.name, GameLobby::ShowpPlayerName(player._name, true));
    // The rate counts tenths of a percent: 567 shows as 56.7%.
    ShowText(n.rate,
             fmt::format("{} {}{:.1f}%", Localization::GetStr("LOBBY_GAME_TYPE_1"), KeepSign(), player._rate / 10.));
    n.flag->SetSprite("ui_atlas/roleinfo/" + XLuaMgr::Instance()->area.GetStr(player._area, "text"));
}

}  // namespace cr
