/*
 * Fills two side panels, the list of players and the record of past rounds. The list waits for
 * eRBPlayerListBack, takes the players from RedBlackFightData and adds them row by row on a timer.
 * The record is asked from the server each time its panel is shown, and drawn when the answer
 * comes. Both look up their nodes afresh when they need them, and both undo their registrations
 * when they go.
 */
#include "games/redblack/side_views.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/game_redblack.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/transform_helper.h"
#include "core/ui_render_util.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "games/redblack/red_black_data.h"
#include "lobby/view_parts.h"
#include "table/table_web.h"

namespace cr {
namespace {

struct ListNodes {
    Node *ground, *panel, *close, *row, *rows;
};
const ViewNodes<ListNodes> kList("rb_list_view", {{"back_tr", &ListNodes::ground},
                                                  {"Root_tr", &ListNodes::panel},
                                                  {"Root_tr/close_tr", &ListNodes::close},
                                                  {"Root_tr/item_tr", &ListNodes::row},
                                                  {"Root_tr/scrollView/Viewport/SVContent_tr", &ListNodes::rows}});
struct PlayerRow {
    std::array<Node*, 2> marks;
    Text *place, *title, *name, *bets, *wins, *gold;
    Image* head;
};
// Paths start at the row, not at the panel, so the same table finds the nodes within each clone.
const ViewNodes<PlayerRow> kPlayerRow("rb_list_view", "Root_tr/item_tr",
                                      {{"{}", &PlayerRow::marks, {"mostWin", "mostCoin"}},
                                       {"rank_txt", &PlayerRow::place},
                                       {"title_txt", &PlayerRow::title},
                                       {"name_txt", &PlayerRow::name},
                                       {"bet_txt", &PlayerRow::bets},
                                       {"win_txt", &PlayerRow::wins},
                                       {"coin_txt", &PlayerRow::gold},
                                       {"head_img", &PlayerRow::head}});

struct TrendNodes {
    Node *ground, *close, *points;
    Text *blueWins, *redWins;
    Node* kinds;
};
const ViewNodes<TrendNodes> kTrend("trend_view", {{"back_tr", &TrendNodes::ground},
                                                  {"Root_tr/close_tr", &TrendNodes::close},
                                                  {"Root_tr/points_tr", &TrendNodes::points},
                                                  {"Root_tr/blueWin_txt", &TrendNodes::blueWins},
                                                  {"Root_tr/redWin_txt", &TrendNodes::redWins},
                                                  {"Root_tr/Mask/cardTypes_tr", &TrendNodes::kinds}});
struct KindNodes {
    Text* name;
};
const ViewNodes<KindNodes> kKind("trend_view", "Root_tr/Mask/cardTypes_tr/kind", {{"Text", &KindNodes::name}});

}  // namespace

// --- The players

void rb_list_view::OnCreate() {
    PageView::OnCreate();
    // Paired with the UnRegist in OnRelease; the two must name the same message.
    MsgMgr::Instance()->Regist(eMsg::eRBPlayerListBack, this);
    const ListNodes n = kList.Find(GetNode());
    SingleAnimation::Get(n.panel)->ShowAni(ScaleTo(n.panel, Vec3(1), .5f).SetEase(eEase::eOutBack).SetDelay(.1f));
    CloseBy({n.ground, n.close});
}

void rb_list_view::OnRelease() {
    PageView::OnRelease();
    constexpr float kUnused = 100;
    // Stops rows that are still to come before the panel goes.
    mTween.Kill();
    TextureGC::GC(kUnused);
    MsgMgr::Instance()->UnRegist(eMsg::eRBPlayerListBack, this);
}

void rb_list_view::Close() {
    PlaySound(eSound::eSideListClose);
    Dismiss();
}

// Starts the list over: old rows go, the running timer is killed and mRow returns to 0. Without
// this a second answer during the build-up would mix its rows with the first one's.
bool rb_list_view::HandleMsg(int, eMsg, const Extra&) {
    constexpr float kBetweenRows = .03f;
    const auto data = mRound = RedBlackFightData::Get();
    kList.Find(GetNode()).rows->DestroyChildren();
    mTween.Kill();
    mRow = 0;
    if (!data || data->mPlayerList.empty()) return true;
    Sequence s;
    s.CallAt(kBetweenRows, {this, &rb_list_view::AddRow});
    // One loop for each player, so 50 players are listed after 50 * .03 = 1.5 s. An empty list has
    // returned above.
    s.SetLoops(static_cast<int>(data->mPlayerList.size())).SetOwner(GetNode());
    mTween = s;
    return true;
}

void rb_list_view::AddRow() {
    constexpr float kAbove = 12;  // a name with a title
    const auto& data = mRound;
    // Counts on before any return, so an entry without a player uses up its turn and the next tick
    // goes to the one after it.
    const size_t i = mRow++;
    // The list may have changed since the timer was set, hence the check on each tick.
    if (!data || i >= data->mPlayerList.size()) return;
    const auto& players = data->mPlayerList;
    auto isThere = [&](size_t n) { return players[n].has_playername(); };
    if (!isThere(i)) return;
    const ListNodes n = kList.Find(GetNode());
    Node* copy = n.row->Clone(n.rows);
    copy->SetActive(true);
    const PlayerRow row = kPlayerRow.Find(copy);
    // The first two entries are places of honour, for the top winner and the richest. They get a
    // mark and a title in place of a number.
    if (i < 2) {
        ShowNode(row.marks[i], true);
        ShowText(row.place, "");
        // Below the name, in whatever script it is written.
        ShowText(row.title, "\u200e" + Localization::GetStr(i ? "RB_RICHEST" : "RB_TOP_WINNER"));
        Node* name = row.name->GetNode();
        name->SetAnchoredPosition(name->GetAnchoredPosition() + Vec2(0, kAbove));
    } else {
        // The two places of honour can be vacant and then have no row. With both filled, entry 2
        // is NO.3; with one vacant it is NO.2, so the numbers have no gap. Entry 2 or later exists
        // here, so looking at 0 and 1 is within the list.
        ShowText(row.place, fmt::format("NO.{}", i + 1 - !isThere(0) - !isThere(1)));
    }
    const auto& player = players[i];
    ShowText(row.bets, Amount(player.recentbetgoldnum()));
    ShowText(row.wins, std::to_string(player.recentwinroundnum()));
    ShowText(row.gold, Amount(player.goldnum()));
    ShowText(row.name, PlayerName(player.playername(), kRBLongestName));
    AvatorSetUtil::Instance()->SetImage(row.head, player.headinfo().icon(), player.headinfo().avator(), false);
}

// --- The past

void trend_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    const TrendNodes n = kTrend.Find(GetNode());
    CloseBy({n.ground, n.close});
    // Registered before the question is sent, so that the answer finds its handler.
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_GAME_BLACKRED_RECORD, {this, &trend_view::OnRecord});
    TableWeb::Send(eMsgId::CMD_C2S_GAME_BLACKRED_RECORD, gin::common::EmptyMessage());
}

// The handler goes with the panel, so an answer that comes after hiding doesn't reach OnRecord.
void trend_view::OnHide() {
    UIBase::OnHide();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_GAME_BLACKRED_RECORD, {this, &trend_view::OnRecord});
}

void trend_view::Close() {
    PlaySound(eSound::eSideListClose);
    Dismiss();
}

void trend_view::OnRecord(const S2CMsgData& data) {
    constexpr int kMost = 20;  // rounds that the panel has room for: the last ones
    gin::game::BlackRedRecord record;
    // A record that can't be read leaves the panel as it is.
    if (!data.Read(record)) return LogError("the record of past rounds is damaged");
    // Counted before the lists are cut, so the totals cover the whole record while the dots show
    // at most 20 rounds. What isn't a blue win counts as red.
    const auto blue = std::ranges::count(record.blackwin(), true), red = record.blackwin_size() - blue;
    auto last = [](auto& list) {
        // Drops from the front, where the oldest rounds are: of 25 entries the first 5 go. It cuts
        // the message's own list and returns a copy.
        if (list.size() > kMost) list.erase(list.begin(), list.end() - kMost);
        return list;
    };
    const auto wins = last(*record.mutable_blackwin());
    const auto kinds = last(*record.mutable_cardtype());
    const TrendNodes n = kTrend.Find(GetNode());
    TransformHelper::GenList(n.points, wins.size(), [&](int i, Node* dot) {
        if (auto* image = dot->Get<Image>())
            image->SetSprite(wins[i] ? "ui_atlas/lobby/pop_msg_blue" : "ui_atlas/lobby/pop_msg_red");
    });
    ShowText(n.blueWins, Localization::Format("RED_BLUE_TREND_SHOW_3", blue));
    ShowText(n.redWins, Localization::Format("RED_BLUE_TREND_SHOW_4", red));
    // An unknown kind is drawn in towards 0 to 5 before its name is looked up, with 1 added as the
    // keys start there. High cards, kind 0, are greyed out.
    TransformHelper::GenList(n.kinds, kinds.size(), [&](int i, Node* label) {
        ShowText(kKind.Find(label).name,
                 Localization::GetStr(fmt::format("RED_BLUE_CARD_TYPE_{}", std::clamp(kinds[i], 0, 5) + 1)));
        UIRenderUtil::ChangeAll(label, UIRenderUtil::eGray, kinds[i] == 0);
    });
}

}  // namespace cr
