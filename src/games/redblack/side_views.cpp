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
#include "engine/image.h"
#include "engine/template.h"
#include "games/redblack/red_black_data.h"
#include "games/redblack/red_black_net.h"
#include "lobby/view_parts.h"
#include "table/table_web.h"

namespace cr {
namespace {

constexpr size_t kLongestName = 24;

const ViewPaths kList("prefab/ui/rb_list_view", {"back_tr", "Root_tr", "Root_tr/close_tr", "Root_tr/item_tr",
                                                 "Root_tr/scrollView/Viewport/SVContent_tr"});
const ViewPaths kTrend("prefab/ui/trend_view",
                       {"back_tr", "Root_tr/close_tr", "Root_tr/points_tr", "Root_tr/blueWin_txt", "Root_tr/redWin_txt",
                        "Root_tr/Mask/cardTypes_tr"});

}  // namespace

// --- The players

void rb_list_view::OnCreate() {
    PageView::OnCreate();
    MsgMgr::Instance()->Regist(eMsg::eRBPlayerListBack, this);
    Node* panel = GetNode()->Find("Root_tr");
    SingleAnimation::Get(panel)->ShowAni(ScaleTo(panel, Vec3(1), .5f).SetEase(eEase::eOutBack).SetDelay(.1f));
    CloseBy({"back_tr", "Root_tr/close_tr"});
}

void rb_list_view::OnRelease() {
    PageView::OnRelease();
    constexpr float kUnused = 100;
    mTween.Kill();
    TextureGC::GC(kUnused);
    MsgMgr::Instance()->UnRegist(eMsg::eRBPlayerListBack, this);
}

void rb_list_view::Close() {
    PlaySound(eSound::eSideListClose);
    Dismiss();
}

bool rb_list_view::HandleMsg(int, eMsg, const Extra&) {
    constexpr float kBetweenRows = .03f;
    const auto data = mRound = RedBlackFightData::Get();
    GetNode()->Find("Root_tr/scrollView/Viewport/SVContent_tr")->DestroyChildren();
    mTween.Kill();
    mRow = 0;
    if (!data || data->mPlayerList.empty()) return true;
    Sequence s;
    s.CallAt(kBetweenRows, {this, &rb_list_view::AddRow});
    s.SetLoops(static_cast<int>(data->mPlayerList.size())).SetOwner(GetNode());
    mTween = s;
    return true;
}

void rb_list_view::AddRow() {
    constexpr float kAbove = 12;  // a name with a title
    const auto& data = mRound;
    const size_t i = mRow++;
    if (!data || i >= data->mPlayerList.size()) return;
    const auto& players = data->mPlayerList;
    auto isThere = [&](size_t n) { return players[n].has_playername(); };
    if (!isThere(i)) return;
    Node* row = GetNode()->Find("Root_tr/item_tr")->Clone(GetNode()->Find("Root_tr/scrollView/Viewport/SVContent_tr"));
    row->SetActive(true);
    if (i < 2) {
        ShowPart(row, i ? "mostCoin" : "mostWin", true);
        ShowText(row, "rank_txt", "");
        // Below the name, in whatever script it is written.
        ShowText(row, "title_txt", "\u200e" + Localization::GetStr(i ? "RB_RICHEST" : "RB_TOP_WINNER"));
        row->Find("name_txt")->SetAnchoredPosition(row->Find("name_txt")->GetAnchoredPosition() + Vec2(0, kAbove));
    } else {
        ShowText(row, "rank_txt", fmt::format("NO.{}", i + 1 - !isThere(0) - !isThere(1)));
    }
    const auto& player = players[i];
    ShowText(row, "bet_txt", Amount(player.recentbetgoldnum()));
    ShowText(row, "win_txt", std::to_string(player.recentwinroundnum()));
    ShowText(row, "coin_txt", Amount(player.goldnum()));
    ShowText(row, "name_txt", PlayerName(player.playername(), kLongestName));
    if (auto* head = row->Find<Image>("head_img"))
        AvatorSetUtil::Instance()->SetImage(head, player.headinfo().icon(), player.headinfo().avator(), false);
}

// --- The past

void trend_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    CloseBy({"back_tr", "Root_tr/close_tr"});
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_GAME_BLACKRED_RECORD, {this, &trend_view::OnRecord});
    TableWeb::Send(eMsgId::CMD_C2S_GAME_BLACKRED_RECORD, gin::common::EmptyMessage());
}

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
    if (!data.Read(record)) return LogError("the record of past rounds is damaged");
    auto last = [](auto& list) {
        if (list.size() > kMost) list.erase(list.begin(), list.end() - kMost);
        return list;
    };
    const auto wins = last(*record.mutable_blackwin());
    const auto kinds = last(*record.mutable_cardtype());
    const auto blue = std::ranges::count(wins, true);
    Node* panel = GetNode()->Find("Root_tr");
    TransformHelper::GenList(panel->Find("points_tr"), wins.size(), [&](int i, Node* dot) {
        if (auto* image = dot->Get<Image>())
            image->SetSprite(wins[i] ? "ui_atlas/lobby/pop_msg_blue" : "ui_atlas/lobby/pop_msg_red");
    });
    ShowText(panel, "blueWin_txt", Localization::Format("RED_BLUE_TREND_SHOW_3", blue));
    ShowText(panel, "redWin_txt", Localization::Format("RED_BLUE_TREND_SHOW_4", wins.size() - blue));
    TransformHelper::GenList(panel->Find("Mask/cardTypes_tr"), kinds.size(), [&](int i, Node* label) {
        ShowText(label, "Text",
                 Localization::GetStr(fmt::format("RED_BLUE_CARD_TYPE_{}", std::clamp(kinds[i], 0, 5) + 1)));
        UIRenderUtil::ChangeAll(label, UIRenderUtil::eGray, kinds[i] == 0);
    });
}

}  // namespace cr
