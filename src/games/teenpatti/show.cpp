/*
 * The stages of a comparison between two hands, drawn from what waits in the table's mUiData: a
 * tip flies from the asker's head to the asked one's, marks light up on the compared hands, and a
 * dark layer leaves the players in mInLight bright. ShowRequest and ShowCompared take their data
 * out of mUiData, so each entry is used once. FreshSpotlight only reads mInLight, so whoever
 * changes that list has to call it afterwards. The flight and the marks run on two separate
 * tweens, and both are killed with the object.
 */
#include "games/teenpatti/show.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "games/teenpatti/sounds.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/teenpatti_view.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

struct TipNodes {
    Node *show, *sideShow;
};
const ViewNodes<TipNodes> kTip("ThanCardTipsItem", {{"show", &TipNodes::show}, {"sideShow", &TipNodes::sideShow}});

/// For what is drawn over the dark.
void Dim(Node* n, bool on) {
    // The alpha is set outright, not multiplied, so dimming twice still gives 0.3. A missing node
    // is passed over.
    if (n) n->GetOrAdd<OpacityGroup>()->SetAlpha(on ? .3f : 1);
}

}  // namespace

PattiShow::~PattiShow() {
    mRequest.Kill();
    mMarks.Kill();
}

void PattiShow::ShowRequest() {
    auto& table = PattiTable();
    // The request is taken before the checks, so one that can't be shown now is dropped and
    // doesn't turn up later.
    const auto request = std::exchange(table.mUiData.mThanCardBrandData, {});
    if (!request || !table.mView) return;
    // In a rebuild there is no flight, but the message that would end it is still sent, at once.
    if (table.IsRebuild()) return Tell(eMsg::eFreshHeadThanThink);
    const auto *from = table.Find(request->first), *to = table.Find(request->second);
    Node* layer = table.mView->mNodes.firstView_tr.Get();
    if (!from || !to || !layer) return;
    // With three or more still in the round it is a side show, with two a plain show.
    const bool isSideShow = table.GetSurvivePlayers().size() > 2;
    // The tip is made once and reused by later requests; it is made again only when the reference
    // is empty.
    if (!mTip) mTip = Engine::Get().GetAssets().Make("prefab/ui/ThanCardTipsItem", layer);
    Node* tip = mTip.Get();
    if (!tip) return;
    const TipNodes n = kTip.Find(tip);
    ShowNode(n.show, !isSideShow);
    ShowNode(n.sideShow, isSideShow);
    auto* opacity = tip->GetOrAdd<OpacityGroup>();
    // The last flight left the tip at alpha 0 and inactive, so both have to be undone before it
    // can be seen again.
    opacity->SetAlpha(1);
    tip->SetLocalPosition(table.mView->GetHeadPlaceIn(from->mPos, layer));
    tip->SetActive(true);

    constexpr float kFlight = .8f, kBlink = .14f;
    // 0 stands for silence: a plain show has no voice here.
    const int voice = !isSideShow ? 0 : IsWoman(*to) ? eSound::eWomanSaysSideShow : eSound::eManSaysSideShow;
    Sequence s;
    s.Append(MoveLocalTo(tip, table.mView->GetHeadPlaceIn(to->mPos, layer), kFlight).SetEase(eEase::eInCubic));
    // Five fades of 0.14 s follow the flight of 0.8 s, so the tip is hidden and the heads are told
    // after about 1.5 s. The row ends on 0, so the tip has already vanished when it is switched
    // off.
    for (float alpha : {0.f, 1.f, 0.f, 1.f, 0.f}) s.Append(FadeTo(opacity, alpha, kBlink));
    s.Call([tip, voice] {
        tip->SetActive(false);
        Tell(eMsg::eFreshHeadThanThink);
        if (voice) PlaySound(voice);
    });
    mRequest.Kill();
    mRequest = s.SetOwner(tip);
}

void PattiShow::ShowCompared() {
    auto& table = PattiTable();
    // The former timer has to go before new marks are lit, or it could put them out before their
    // own four seconds are over.
    mMarks.Kill(true);
    const auto compared = std::exchange(table.mUiData.ThanCardObjDate, {});
    if (!table.mView || table.IsRebuild()) return;
    std::vector<Ref<Node>> marks;
    for (auto& role : compared) {
        const auto* player = table.Find(role);
        Node* mark = player ? table.mView->GetCards(player->mPos).compared.Get() : nullptr;
        // An id without a player, or a seat without a mark, is left out, and the other hand still
        // gets its mark.
        if (!mark) continue;
        mark->SetActive(true);
        marks.emplace_back(mark);
    }
    mMarks = After(4, [marks] {
        for (auto& mark : marks) ShowNode(mark, false);
    });
    mMarks.SetOwner(table.mView->GetNode());
    const auto* winner = table.Find(table.mWinnerId);
    // The winner's hand is called out only while at least three are still in. PlayTypeVoice then
    // decides whether the own player gets to hear it.
    if (winner && table.GetSurvivePlayers().size() > 2) PlayTypeVoice(table, *winner);
}

/// Everything but the two players lies in the dark, and their hands come closer.
void PattiShow::FreshSpotlight() {
    auto& table = PattiTable();
    const auto& lit = table.mUiData.mInLight;
    Node* dark = table.mView ? table.mView->mNodes.thanCard_tr.Get() : nullptr;
    const bool isOn = !lit.empty();
    // With no one lit and the dark already off there is nothing to undo, so repeated calls don't
    // start the scaling again.
    if (!dark || (!isOn && !dark->IsSelfActive())) return;
    dark->SetActive(isOn);
    // The dark goes over its siblings first, and the lit hands are then raised above it in the
    // loop. In the other order it would cover them too.
    dark->SetAsLast();
    for (auto& panel : {table.mView->mNodes.infoShowAreaNode_tr, table.mView->mNodes.operatorNode_tr})
        Dim(panel.Get(), isOn);
    for (int pos = 0; pos < TeenPattiData::kSeats; ++pos) {
        const auto& hand = table.mView->GetCards(pos);
        Node* group = hand.root.Get();
        const auto* player = table.FindAt(pos);
        // With an empty list isOn is false, so no seat is lit and none is dimmed: the same loop
        // also takes everything back to normal.
        const bool isLit = isOn && player && std::ranges::count(lit, player->RoleId());
        // This comes before the check of the card group, so a head is dimmed or restored even
        // where the seat has no cards node.
        Dim(table.mView->GetHeadPlace(pos), isOn && !isLit);
        if (!group) continue;
        if (isLit) group->SetAsLast();
        if (Node* cards = hand.parent.Get())  // clear of the name above them
            cards->SetLocalPosition({cards->GetLocalPosition().x, isLit && pos ? -8 : 0, 0});
        // If seats 0 and 2 are lit, the own hand grows to 1.08 and stays at height 0, while seat 2
        // grows to 1.25 and moves to -8. The other three go to 1, with their heads at 0.3.
        SingleAnimation::Get(group)->ShowAni(ScaleTo(group,
                                                     Vec3(!isLit ? 1
                                                          : pos  ? 1.25f
                                                                 : 1.08f),
                                                     .3f)
                                                 .SetEase(eEase::eOutBack));
    }
}

}  // namespace cr
