/*
 * Runs the table up to the result as stages with a begin and an end: waiting for guests, dealing,
 * and laying the board. MakeTexasStages joins them with the settlement over one TexasData, from
 * which they take players, cards and view. Each stage keeps its current show in mTween; the
 * waiting is killed at the end, while the deal and the board are completed so that their cards
 * reach their places. The helpers at the bottom start shows and sounds and treat a rebuild apart.
 */
#include "games/texas/stages.h"

#include "core/audio_mgr.h"
#include "core/xlua_mgr.h"
#include "games/texas/poker_view.h"
#include "games/texas/table_data.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eTexasStage;

constexpr Vec3 kBack{0, 180, 0};

/// Others are waited for, until a hand is announced and begins.
struct EnterStage : TableStage<eEnterGame, TexasData> {
    explicit EnterStage(TexasData& table) : TableStage(table) {
        // An announcement is no stage of its own but changes what this one shows. The handler
        // holds this, so the stage has to live as long as it may be called.
        table.On(eNotifyBegin, [this] { Announce(); });
    }
    void begin() override {
        // The table comes first, since the sign and the dots are nodes of its view and ShowWaiting
        // gives up without one.
        ShowTable("poker_view");
        ShowWaiting();
    }
    void end() override {
        // The loop of dots is endless and has no end to be brought to, so it is killed. That goes
        // before the hiding, or a delayed step could show the sign again.
        mTween.Kill();
        if (!mTable.mView) return;
        ShowNode(mTable.mView->mNodes.waitingPlayer_tr, false);
        ShowNode(mTable.mView->mNodes.beginsSoon_tr, false);
    }

private:
    void ShowWaiting() {
        if (!mTable.mView) return;
        const Ref<Node> sign = mTable.mView->mNodes.waitingPlayer_tr;
        const Ref<Text> dots = mTable.mView->mNodes.waitingPlayer_txt;
        if (!sign || !dots) return;
        // mTween is first the delay and then, replaced from inside it, the loop; end reaches
        // either.
        mTween = After(.2f, [this, sign, dots] {
                     sign->SetActive(true);
                     sign->SetLocalScale({1, 0, 1});
                     ScaleTo(sign.Get(), Vec3(1), .3f).SetEase(eEase::eOutBack);
                     mTween = Sequence()
                                  .Interval(.5f)
                                  .Call([dots, count = 0]() mutable {
                                      // One, two, three dots, then none: at half a second each a
                                      // round takes two seconds.
                                      dots->SetText(std::string(static_cast<size_t>(count = (count + 1) % 4), '.'));
                                  })
                                  .SetLoops(-1)
                                  .SetOwner(sign.Get());
                 }).SetOwner(sign.Get());
    }
    /// It may fall through, when somebody leaves: then others are waited for again.
    void Announce() {
        constexpr float kLate = 3;
        // Serves as a reset here: it takes away the waiting sign and the timer of an earlier
        // announcement, so the latest countdown counts.
        end();
        if (!mTable.mView) return;
        ShowNode(mTable.mView->mNodes.beginsSoon_tr, true);
        // With a countdown of 10 the guests see the waiting sign again after 13 seconds, unless
        // the stage has ended by then.
        mTween = After(static_cast<float>(mTable.mCountdown) + kLate, [this] {
            end();
            ShowWaiting();
        });
    }
};

/// One card after the other goes round, twice; the own ones turn up. A turn that begins earlier ends it.
struct DealingStage : TableStage<eDealingCard, TexasData> {
    explicit DealingStage(TexasData& table) : TableStage(table) {
        table.On(eTurnBegin, [this] { end(); });
    }
    void end() override {
        // Set before completing, because that runs the steps still due all at once, and each card
        // left would add its sound to the same moment.
        mIsCut = true;
        mTween.Complete();
    }
    void begin() override {
        constexpr float kBegin = .9f, kGap = .16f, kFlight = .4f, kTurn = .35f;
        if (!mTable.mView) return;
        poker_view& view = *mTable.mView;
        ShowNode(view.mNodes.tip_tr, true);  // only while a hand runs need guests be told so
        Sequence s;
        float at = kBegin;
        // Each seat gets its first card before anybody gets a second. The index 2 * seat + round
        // gives seat 3 the cards 6 and 7.
        for (int round = 0; round < 2; ++round)
            for (int seat = 0; seat < TexasData::kSeats; ++seat) {
                const auto* player = mTable.FindAt(seat);
                Node* card = view.GetDealCard(2 * seat + round);
                if (!player || !player->IsIn() || !card) continue;
                const bool isOpen = !player->mTurnCards.empty();
                if (isOpen) view.SetFace(card, player->mTurnCards[static_cast<size_t>(round)]);
                const Vec3 from = card->GetParent()->ToLocal(view.GetNode()->GetPosition());
                // The card is made visible and put in the middle only when its time comes. It is
                // held by a Ref and tested, as it may have gone by then.
                s.CallAt(at, [this, card = Ref(card), from] {
                    if (!card) return;
                    card->SetActive(true);
                    card->SetLocalPosition({from.x, from.y, 0});
                    card->SetLocalEuler(kBack + Vec3(0, 0, 200));
                    // Tested when the step runs, not when the sequence is built, so a deal cut
                    // short goes quiet from that point.
                    if (!mIsCut) PlayTexasSound(eSound::eCardDealt);
                });
                s.Insert(at, MoveLocalTo(card, Vec3(0), kFlight).SetEase(eEase::eOutCubic));
                s.Insert(at, RotateTo(card, kBack, kFlight));
                if (isOpen) {
                    // An open card lands on its back and turns up only then, .4 seconds after it
                    // left; at .75 it lies open.
                    s.Insert(at + kFlight, RotateTo(card, Vec3(0), kTurn).SetEase(eEase::eOutBack));
                    s.CallAt(at + kFlight, [this] {
                        if (!mIsCut) PlayTexasSound(eSound::eCardFlipped);
                    });
                }
                // Reached only for cards that are dealt, so empty seats leave no gap. Two players
                // get theirs at .9, 1.06, 1.22 and 1.38.
                at += kGap;
            }
        mTween = PlayTexas(s);
    }

private:
    bool mIsCut = false;
};

/// Street after street, also without a turn between them.
struct BoardStage : TableStage<eShowDeskCard, TexasData> {
    using TableStage::TableStage;
    // When all are in, streets follow each other with no other stage between them, so this one
    // must be able to begin again while it is the current one.
    bool CanRepeat() const override { return true; }
    // A street cut short is completed: its cards lie open at full size rather than half turned.
    void end() override { mTween.Complete(); }
    void begin() override {
        constexpr float kScale = .72f;
        const float wait = GetTexasTime("texasShowDeskCardDelayTime"),
                    grow = GetTexasTime("texasShowDeskCardScaleTime"),
                    turn = GetTexasTime("texasShowDeskCardRotateTime");
        Sequence s;
        // Only cards not laid yet are taken: the flop covers 0 to 2, the turn 3, the river 4. If
        // several streets have come in by now, they open together.
        for (; mTable.mView && mShown < mTable.mCards.size(); ++mShown) {
            Node* card = mTable.mView->GetDeskCard(static_cast<int>(mShown));
            if (!card) continue;
            mTable.mView->SetFace(card, mTable.mCards[mShown]);
            card->SetActive(true);
            // The card starts at no size and with its back up, then grows, then turns over; the
            // face has been set already and stays hidden until the turn.
            card->SetLocalScale(0);
            card->SetLocalEuler(kBack);
            s.Insert(wait, ScaleTo(card, Vec3(kScale), grow));
            s.Insert(wait + grow, RotateTo(card, Vec3(0), turn));
        }
        // One sound for the whole street, at the moment its cards begin to turn.
        s.CallAt(wait + grow, [] { PlayTexasSound(eSound::eCardLaid); });
        mTween = PlayTexas(s);
    }

private:
    // Kept in the stage and not in begin, so that each repeat goes on behind the cards already
    // laid.
    size_t mShown = 0;
};

}  // namespace

std::shared_ptr<SystemBase> MakeTexasStages(TexasData& table) {
    // The types stand in the order of eTexasStage, and all of them work on the same table.
    return MakeStages<EnterStage, DealingStage, BoardStage, TexasSettlement>(table);
}

Tween PlayTexas(const Tween& show) {
    // A completed show has still run its steps, so a rebuilt table has its cards and sums in place
    // without the time it takes to play them.
    if (TexasData::IsRebuild()) show.Complete();
    return show;
}

void PlayTexasSound(int id) {
    if (!TexasData::IsRebuild()) PlaySound(id);
}

float GetTexasTime(const char* key) {
    return XLuaMgr::Instance()->mViewEffect.GetFloat(key);
}

}  // namespace cr
