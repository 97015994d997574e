/*
 * Ties the table's buttons to the player's choices and keeps the advice line in step with the game
 * data. Messages come in through HandleMsgSub: the view's creation binds the clicks, and outside a
 * rebuild each message ends in Fresh, which reads the state anew from mData. Hint and sort change
 * mData and tell eFreshUI, so their result comes back by the same path. A touched meld frame leads
 * to MalayRyNetSystem::StickCards, at once or through a page of choices when the cards fit in
 * several ways.
 */
#include "games/malay/controls.h"

#include "contracts/common.pb.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "games/malay/malay_view.h"
#include "games/malay/net_system.h"
#include "lobby/try_out.h"
#include "lobby/view_parts.h"
#include "table/card_single_get.h"
#include "table/presence.h"
#include "table/table_web.h"
#include "table/turn_line.h"
#include "table/tutorial.h"
#include "table/way_out.h"

namespace cr {
namespace {

void Click(const Ref<Node>& button, Action click) {
    if (button) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
}

}  // namespace

std::span<const eMsg> MalayRyBtnListenerSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eFreshPlayer,  eMsg::eFreshUI,
                                    eMsg::eFreshTurn,      eMsg::eRebuildDelay, eMsg::eMalayRyHandCardsAndBtnsDisable,
                                    eMsg::eDealingBegin,   eMsg::eDealingEnd,   eMsg::eMalayRyCloseDownPage};
    return kBus;
}

// What a message changes is noted even during a rebuild, and just the redrawing is left out. So
// mIsDealt is right when the next message reaches Fresh.
bool MalayRyBtnListenerSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (!mData.mView) return false;
    if (id == eMsg::eGameViewCreate) Bind();
    if (id == eMsg::eFreshTurn) CloseChoice();
    if (id == eMsg::eMalayRyCloseDownPage) ShowNode(mData.mView->mNodes.boomTipNode_tr, false);
    if (id == eMsg::eDealingBegin || id == eMsg::eDealingEnd) mIsDealt = id == eMsg::eDealingEnd;
    if (mData.IsRebuild()) return false;
    Fresh();
    return false;
}

/// While the player comes back after a lost link, the view outlives its systems.
void MalayRyBtnListenerSystem::Bind() {
    auto& n = mData.mView->mNodes;
    Click(n.btnHint_tr, {this, &MalayRyBtnListenerSystem::OnClickHint});
    Click(n.btnSort_tr, {this, &MalayRyBtnListenerSystem::OnClickSort});
    Click(n.btnBack_tr, {this, &MalayRyBtnListenerSystem::OnClickLeave});
    // The frame's index is the key into GetTargets, so OnClickMeld can look up what fits there at
    // the moment of the touch.
    for (int i = 0; i < kMostMalayMelds; ++i)
        if (Node* frame = n.frames[static_cast<size_t>(i)].Get())
            EventListener::get(frame)->onClick = [self = Ref(this), i] {
                if (self) self->OnClickMeld(i);
            };
    const Action closeChoice = [self = Ref(this)] {
        PlaySound(kCloseSound);
        if (self) self->CloseChoice();
    };
    BackKey::Set(n.selPage_tr.Get(), closeChoice, {n.selShade, n.selClose});
    Click(n.popNode_tr, [view = mData.mView] { ShowNode(view->mNodes.boomTipNode_tr, true); });
    BackKey::Hides(n.boomTipNode_tr.Get(), {n.boomTipNode_tr});
    Click(n.trusteCancel_tr, &Presence::Tell);
}

// --- What can be done now

void MalayRyBtnListenerSystem::Fresh() {
    auto& n = mData.mView->mNodes;
    // The turn is not asked for, so a player can sort while others play.
    const bool isPlaying = mData.mIsGameBegin && !mData.HasFolded();
    ShowNode(n.vsBtns_tr, mData.mIsGameBegin && mIsDealt && !mData.IsWatcher());
    const auto enable = [](const Ref<Node>& button, bool on) {
        if (button) ButtonWarp::Get(button.Get(), kClick)->SetBtnState(on ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    };
    enable(n.btnHint_tr, isPlaying && mData.GetHints().IsPossible());
    enable(n.btnSort_tr, isPlaying);
    // The label names the other order, not the present one: cards sorted by suit show
    // MALAY_BY_RANK.
    if (n.btnSort_tr)
        ShowText(n.sortLabel, Localization::GetStr(mData.mIsSortedBySuit ? "MALAY_BY_RANK" : "MALAY_BY_SUIT"));
    if (auto* line = TurnLine::Get(n.tips_tr.Get())) line->Say(GetAdvice());
}

// The first case that fits wins, so the order counts: a watcher or a folded player must be told so
// before the turn is looked at. The text is empty without a game or a turn, and on the player's
// own turn while CanPlay is false.
std::string MalayRyBtnListenerSystem::GetAdvice() const {
    const auto text = [](std::string_view key) { return Localization::GetStr(key); };
    if (!mData.mIsGameBegin || mData.mTurnRoleId.empty()) return "";
    if (mData.IsWatcher()) return text("WATCH_WAIT");  // else nothing says why one has no cards
    if (mData.HasFolded()) return text(mData.isMyFirstTurn ? "MALAY_NO_SEQUENCE" : "MALAY_NO_MOVE");
    if (const auto* self = mData.GetSelf(); self && self->mIsAuto) return text("TURN_AUTO");
    if (!mData.IsMyTurn()) {
        const auto* player = mData.Find(mData.mTurnRoleId);
        return player ? Localization::Format("MALAY_WAIT", player->Info().headinfo().name()) : "";
    }
    if (!mData.CanPlay()) return "";
    if (!mData.GetTargets().empty()) return text("MALAY_LAY");
    // Chosen before the turn, they would hide that it has come.
    if (mData.mSelected.size() > 1 && !mData.isMyFirstTurn) return text("YOUR_TURN") + ": " + text("MALAY_NO_FIT");
    return text(mData.isMyFirstTurn ? "MALAY_FIRST" : "MALAY_PLAY");
}

// --- Touches

void MalayRyBtnListenerSystem::OnClickHint() {
    if (mData.HasFolded() || mData.IsAsking() || !mData.GetHints().IsPossible() || !Tutorial::MayClick()) return;
    mData.ShowNextHint();
    Tell(eMsg::eFreshUI);
    Tutorial::TriggerTutorial();
}

void MalayRyBtnListenerSystem::OnClickSort() {
    if (!mData.mIsGameBegin || mData.HasFolded()) return;
    PlaySound(eSound::eCardLaid);
    mData.Sort();
    Tell(eMsg::eFreshUI);
}

/// Where the jokers could stand for several cards, the player chooses.
void MalayRyBtnListenerSystem::OnClickMeld(int index) {
    // Worked out anew at the touch, as the selection may differ from when the frame was lit.
    // Without a fit the touch does nothing.
    const auto targets = mData.GetTargets();
    const auto melds = targets.find(index);
    if (melds == targets.end() || melds->second.empty()) return;
    Tutorial::TriggerTutorial();
    if (melds->second.size() > 1) return OpenChoice(melds->second);
    MalayRyNetSystem::StickCards(mData, melds->second[0]);
}

void MalayRyBtnListenerSystem::OpenChoice(const std::vector<MalayRyTableItem>& melds) {
    constexpr float kEdge = 5, kScale = .7f, kRowGap = 14;
    constexpr int kColumns = 3;
    auto& n = mData.mView->mNodes;
    if (!n.selPage_tr || !n.selCont_tr) return;
    // Removes the cards of an earlier opening. It also hides the page, so it has to come before
    // SetActive.
    CloseChoice();
    n.selPage_tr->SetActive(true);
    const int count = static_cast<int>(std::min(melds.size(), n.choices.size()));
    // Up to four choices take at most two columns, more take three. Five give (5 + 3 - 1) / 3 = 2
    // lines.
    const int columns = count <= 4 ? std::min(count, 2) : kColumns, lines = (count + columns - 1) / columns;
    constexpr float kAround = 140, kRow = 130;
    Node* panel = n.selCont_tr->GetParent();
    panel->SetSize({panel->GetSize().x, kAround + static_cast<float>(lines) * (kRow + kRowGap)});
    const Vec2 room = n.selCont_tr->GetSize();
    const float width =
        std::min((room.x - kRowGap * static_cast<float>(columns - 1)) / static_cast<float>(columns), 420.f);
    for (int i = 0; i < count; ++i) {
        Node* row = n.choices[static_cast<size_t>(i)].Get();
        Node* area = n.choiceCards[static_cast<size_t>(i)].Get();
        if (!row || !area) return;
        const int line = i / columns, inLine = std::min(columns, count - line * columns);
        row->SetActive(true);
        row->SetSize({width, row->GetSize().y});
        // A short last line is centred: with five rows in three columns it holds two, at -0.5 and
        // +0.5 of width plus gap.
        row->SetLocalPosition(
            {(static_cast<float>(i % columns) - static_cast<float>(inLine - 1) / 2) * (width + kRowGap),
             (static_cast<float>(lines - 1) / 2 - static_cast<float>(line)) * (row->GetSize().y + kRowGap), 0});
        const auto& cards = melds[static_cast<size_t>(i)].GetDatas();
        const float card = MalayCardWidth * kScale, wide = area->GetSize().x - 2 * kEdge;
        // Cards lie 4 apart where they fit; otherwise they move closer so that the last ends at
        // the inner edge. The max keeps a single card from dividing by zero.
        const float step = std::min(card + 4, (wide - card) / std::max(1.f, static_cast<float>(cards.size()) - 1));
        float x = -step * static_cast<float>(cards.size() - 1) / 2;
        for (CardValue value : cards) {
            Node* made = Engine::Get().GetAssets().Make("prefab/ui/malayRy_card", area);
            if (!made) return;
            mChoiceCards.emplace_back(made);
            made->SetLocalPosition({x, 0, 0});
            made->SetLocalScale(kScale);
            x += step;
            CardObjects::InitCard(made, "Card", strategyUtil::RemoveExtensionData(value));
            const MalayCardParts parts = MalayCardParts::Find(made);
            parts.face->SetTakesTouches(false);
            // Suit 0 marks a joker here. Other cards are done, while a joker also shows the rank
            // it stands for, kept in the extension data that InitCard was not given.
            if (GinVodiUtil::GetSuit(value)) continue;
            parts.face->SetSprite("ui_atlas/malay/joker1");
            parts.standsFor->GetNode()->SetActive(true);
            parts.standsFor->SetSprite(
                fmt::format("ui_atlas/malay/joker_{}", GinVodiUtil::GetRank(strategyUtil::GetExtensionData(value))));
        }
        // The meld is copied into the click, because the vector belongs to a map local to
        // OnClickMeld and is gone by the time of the touch.
        ButtonWarp::Get(row, kClick)->SetClickFunc([self = Ref(this), meld = melds[static_cast<size_t>(i)]] {
            if (!self) return;
            self->CloseChoice();
            MalayRyNetSystem::StickCards(self->mData, meld);
        });
    }
}

void MalayRyBtnListenerSystem::CloseChoice() {
    auto& n = mData.mView->mNodes;
    for (auto& card : std::exchange(mChoiceCards, {}))
        if (card) card->Destroy();
    ShowNode(n.selPage_tr, false);
    for (auto& row : n.choices) ShowNode(row, false);
}

void MalayRyBtnListenerSystem::OnClickLeave() {
    if (mData.mView) mData.mView->CloseMenu();
    if (TryOut::IsOn(PlayMethodType::Play_MalayRy_4)) return TableWeb::Leave(false);
    // MayLeave is asked again here, as it may have changed while the question was open.
    auto leave = [] {
        if (MalayRyNetSystem::MayLeave()) return MalayRyNetSystem::AskToLeave();
        TableMessages::OpenBox("SHARED_22", "TIPS_MALAY_RUMMY_1", "SHARED_18");
    };
    if (!MalayRyNetSystem::MayLeave()) return leave();
    // Captures nothing and fetches the data at each call, so it does not depend on this system.
    // The price is 0 without data, without a player of one's own, or in a state other than eOut.
    auto getPrice = [] {
        const auto data = MalayRyData::Get();
        const auto* now = data ? data->GetSelf() : nullptr;
        const bool isOut = now && now->mState == MalayRyPlayerData::eOut;
        return LeavingPrice{isOut ? data->GetLeavingPrice() : 0};
    };
    WayOut::Ask(WayOut::eLeave, getPrice, leave);
}

}  // namespace cr
