/*
 * Shows a beginner four hints during play: where to pick a card, how to move one, how to throw one
 * and when to declare. Each hint listens to table messages and starts or ends on them, while all
 * draw with the same arrows, text and hand in one GuidHelper, so only one can show at a time. A
 * hint that has been shown is noted in the store when it ends and isn't registered again.
 * Gin13GuidModel creates the hints, hands them the helper and closes them.
 */
#include "rummy/rummy13/beginner_hints.h"

#include "contracts/game_rummy.pb.h"
#include "core/animation_holder.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/store.h"
#include "engine/when_resized.h"
#include "lobby/role_info.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/hand.h"
#include "rummy/table/turn_advice.h"
#include "table/card_widget.h"
#include "table/tutorial.h"

namespace cr {

/// The pieces of a hint, shared by all.
struct GuidHelper {
    // Set by the hint that begins and cleared by Hide(); while it is true, no other hint can
    // begin.
    bool mIsDoingGuid = false;
    Ref<game_view> mView;
    Ref<Node> mOb_, mLeftArrow, mRightArrow, mDescribeRoot;
    Ref<Text> mDescribe;
    Ref<Image> mHand;
    static const ViewNodes<GuidHelper> kHint;

    void Make() {
        // Every hint not yet done calls this, and the first call builds the node for all. A player
        // who has seen all the hints never loads the prefab.
        if (mOb_ || !mView) return;
        mOb_ = Engine::Get().GetAssets().Make("prefab/ui/guid_node", mView->mNodes.firstView_tr.Get());
        if (!mOb_) return;
        // Below the menu and the other panels.
        if (Node* layer = mView->mNodes.TopEv_tr.Get()) mOb_->SetSiblingIndex(layer->GetSiblingIndex());
        mOb_->Add<YieldsToHeldCard>();
        kHint.Find(mOb_.Get(), *this);
        Hide();
    }
    void Hide() {
        for (Node* n : {mLeftArrow.Get(), mRightArrow.Get(), mDescribeRoot.Get(), mHand ? mHand->GetNode() : nullptr}) {
            if (!n) continue;
            // The animation is stopped before the scale is set, since a running one could bring
            // the piece back. Scale 0 is also the sign of being hidden that the resize handler in
            // GuidPickCard looks for.
            SingleAnimation::Get(n)->ClearAni();
            n->SetLocalScale(0);
        }
        mIsDoingGuid = false;
        ShowTurn(mView, true);
    }
    /// The hint takes the place of the table's own words.
    static void ShowTurn(const Ref<game_view>& view, bool show) {
        if (Node* line = view ? view->mNodes.turn_tr.Get() : nullptr) line->SetLocalScale(show ? 1 : 0);
    }
    void Say(const char* key, float after) {
        Node* n = mDescribeRoot.Get();
        mDescribe->SetText(Localization::GetStr(key));
        // The table's line goes when the text starts to grow, not when the hint begins. With a
        // delay of .5 the line vanishes at .5 and the text is full size at .8, so there is no gap
        // without words.
        SingleAnimation::Get(n)->ShowAni(Sequence()
                                             .Interval(after)
                                             .Call([view = mView] { ShowTurn(view, false); })
                                             .Append(ScaleTo(n, Vec3(1), .3f).SetEase(eEase::eOutBack)));
    }
    /// Bobs over a pile, above the number on the stock, and stays with it: the first turn may come before the stock
    /// lies in its place.
    void Point(Node* arrow, const Ref<Node>& pile) const {
        const auto place = [arrow, pile](float height) {
            if (!pile) return;
            // Each step starts again from the pile's present position and then adds the height.
            // That follows a moving pile, and keeps the heights from piling up from step to step.
            arrow->SetPosition(GameViewUtil::GetPosOver(pile->GetPosition(), arrow->GetParent()));
            arrow->SetAnchoredPosition(arrow->GetAnchoredPosition() + Vec2(0, height));
        };
        arrow->SetLocalScale(1);
        constexpr float kLowest = 24, kHighest = 54;
        place(kLowest);
        SingleAnimation::Get(arrow)->ShowAni(ValueTo(kLowest, kHighest, .5f, place).SetLoops(-1, eLoop::eYoyo));
    }
    /// The hand shows a movement, some times over.
    void Show(Vec3 from, Vec3 to, float wait, float seconds, int times) const {
        Image* image = mHand.Get();
        Node* hand = image->GetNode();
        hand->SetLocalScale(1);
        hand->SetPosition(from);
        image->SetAlpha(1);
        // Movement and fade have the same length and number of loops, so they stay in step. The
        // whole takes wait + seconds * times, which the callers' EndAfter() has to outlast.
        SingleAnimation::Get(hand)->ShowAni(Sequence()
                                                .Interval(wait)
                                                .Append(MoveTo(hand, to, seconds).SetLoops(times))
                                                .Join(FadeTo(image, .6f, seconds).SetLoops(times)));
    }
};

const ViewNodes<GuidHelper> GuidHelper::kHint("guid_node", {{"leftArrow", &GuidHelper::mLeftArrow},
                                                            {"rightArrow", &GuidHelper::mRightArrow},
                                                            {"describe_root", &GuidHelper::mDescribeRoot},
                                                            {"describe_root/describe", &GuidHelper::mDescribe},
                                                            {"hand", &GuidHelper::mHand}});

namespace {

// The life of a hint: Init() registers it, a message leads OnMsg() to Begin(), and then EndGuid()
// notes it as done or GiveWay() takes it back for another time. A subclass decides only when to
// begin and what to show.
class GuidNodeBase : public Gin13GuidModel::IGuidNode, public IMsg {
public:
    void Init(const std::shared_ptr<GuidHelper>& helper) final {
        mHelper_ = helper;
        // A hint already done stays unregistered and so never hears a message.
        if (Engine::Get().GetStore().Has(mPlayerPref_)) return;
        helper->Make();
        if (!helper->mOb_) return;
        for (eMsg id : mMs) MsgMgr::Instance()->Regist(id, this);
    }
    void Close() final {
        mEnd.Kill();
        // Runs also for hints that were never registered, and more than once for one that has
        // ended, so unregistering must put up with both.
        for (eMsg id : mMs) MsgMgr::Instance()->UnRegist(id, this);
    }
    bool HandleMsg(int, eMsg id, const Extra& extra) final {
        if (!mHelper_->mOb_ || !mHelper_->mView || !mHelper_->mView->mNodes.CardPos_tr) return false;  // it is closing
        if (std::ranges::count(kEnds, id)) {
            // Only a hint that has begun is noted as done here. Close() follows for the others,
            // which then stay silent until the next Init() but can still come in a later round.
            EndGuid();
            Close();
        } else {
            OnMsg(id, extra);
        }
        return false;
    }

protected:
    GuidNodeBase(const char* pref, std::vector<eMsg> ms) : mPlayerPref_(pref), mMs(std::move(ms)) {
        // The ending messages are added for every hint, so a subclass names only its own.
        mMs.insert(mMs.end(), std::begin(kEnds), std::end(kEnds));
    }
    virtual void OnMsg(eMsg id, const Extra& extra) = 0;
    virtual void BeginGuid() = 0;

    void Begin() {
        if (mHelper_->mIsDoingGuid || Gin13Rummy::Instance()->isRebuild()) return;
        // The flags are set before BeginGuid(), because a hint may find there that it has nothing
        // to show and call GiveWay(), which does nothing unless mIsShowing is set.
        mHasBegun = mIsShowing = mHelper_->mIsDoingGuid = true;
        BeginGuid();
    }
    void Hide() {
        // Only the hint now showing may clear the shared pieces; without this check one hint's end
        // would wipe out another's display.
        if (std::exchange(mIsShowing, false)) mHelper_->Hide();
    }
    /// What has been shown is done, however it ended.
    void EndGuid() {
        if (!mHasBegun) return;
        Hide();
        Close();
        Engine::Get().GetStore().SetInt(mPlayerPref_, 1);
    }
    /// To another hint; it comes again another time.
    void GiveWay() {
        if (!mIsShowing) return;
        // Stops the timer first: left running, it would end a later showing of this hint too
        // early.
        mEnd.Kill();
        mHasBegun = false;
        Hide();
    }
    void EndAfter(float seconds) {
        mEnd = After(seconds, [this] { EndGuid(); }).SetOwner(mHelper_->mOb_.Get());
    }

    std::shared_ptr<GuidHelper> mHelper_;

private:
    static constexpr eMsg kEnds[] = {eMsg::eThrowCardEffect, eMsg::eDeclaringTime,
                                     eMsg::eGameDeclarCallBack};  ///< of the playing

    const char* const mPlayerPref_;
    std::vector<eMsg> mMs;
    // They differ after a plain Hide(): the hint is off the screen but has begun, so EndGuid()
    // will still note it as done.
    bool mHasBegun = false, mIsShowing = false;
    Tween mEnd;
};

class GuidPickCard : public GuidNodeBase {
public:
    GuidPickCard() : GuidNodeBase("GUIDEPICKCARD", {eMsg::eDrop, eMsg::eFreshTurn, eMsg::ePickCard}) {}

private:
    void OnMsg(eMsg id, const Extra&) override {
        // Dropping or picking a card means the choice has been made, so the hint is over; if it
        // had not begun, EndGuid() does nothing.
        if (id != eMsg::eFreshTurn) return EndGuid();
        const auto* turn = Gin13Rummy::Instance()->GetTurnData();
        // A joker on the pile can't be taken: there is nothing to choose in this turn.
        if (turn && RoleInfo::Instance()->isSelfId(turn->id()) && !IGameData::MakeCard(turn->upcard()).IsJoker())
            Begin();
    }
    void BeginGuid() override {
        const auto& n = mHelper_->mView->mNodes;
        mHelper_->Point(mHelper_->mLeftArrow.Get(), n.pileCard_tr);
        mHelper_->Point(mHelper_->mRightArrow.Get(), n.ThrowCardParent_tr);
        mHelper_->Say("GUIDE_GAME_1", .5f);
        // The weak pointer keeps the handler from holding the helper alive. A hidden arrow must be
        // left alone, as Point() would set its scale back to 1.
        mHelper_->mLeftArrow->Add<WhenResized>([helper = std::weak_ptr(mHelper_)] {
            const auto h = helper.lock();
            if (!h || !h->mView || h->mLeftArrow->GetLocalScale().x == 0) return;
            h->Point(h->mLeftArrow.Get(), h->mView->mNodes.pileCard_tr.Get());
            h->Point(h->mRightArrow.Get(), h->mView->mNodes.ThrowCardParent_tr.Get());
        });
    }
};

/// How to go on with a hand that can't be declared yet.
class GuidPlayOn : public GuidNodeBase {
protected:
    GuidPlayOn(const char* pref, eMsg begins)
        : GuidNodeBase(pref, {eMsg::eDrop, eMsg::eFreshTurn, eMsg::eShowGinKnock, begins}), mBegins(begins) {}

private:
    // Once the hand can be declared, advice to play on is wrong, so the hint gives way without
    // being noted as done. The starting message is ignored while the declare button is active, and
    // a drop or a fresh turn ends the hint.
    void OnMsg(eMsg id, const Extra& extra) final {
        if (id == eMsg::eShowGinKnock) {
            if (Read<eMsg::eShowGinKnock>(extra)) GiveWay();
        } else if (id != mBegins) {
            EndGuid();
        } else if (const Node* declare = mHelper_->mView->mNodes.GinLock_tr.Get(); !declare || !declare->IsActive()) {
            Begin();
        }
    }
    const eMsg mBegins;
};

class GuidMoveCard : public GuidPlayOn {
public:
    GuidMoveCard() : GuidPlayOn("GUIDEMOVECARD", eMsg::ePickCard) {}

private:
    Vec3 GetCardPos(int slot) const {
        // The layout is that of a full hand after picking, 13 cards and the new one, so slot 13 is
        // the last.
        constexpr int kCards = 14;
        const Node* hand = mHelper_->mView->mNodes.CardPos_tr.Get();
        const Vec3 place = CardOperatorManager::GetOrgPosAndRot(slot, kCards).place;
        return GameViewUtil::GetPosOver(hand->ToWorld(place), mHelper_->mHand->GetNode());
    }
    void BeginGuid() override {
        mHelper_->Show(GetCardPos(13), GetCardPos(10), .5f, 1.2f, 2);
        mHelper_->Say("GUIDE_GAME_2", .5f);
        // The movement takes .5 + 2 * 1.2 = 2.9 seconds, so it finishes just before the hint ends.
        EndAfter(3);
    }
};

class GuidThrowCard : public GuidPlayOn {
public:
    GuidThrowCard() : GuidPlayOn("GUIDTHROWCARD", eMsg::eTurnTimeWarn) {}

private:
    void BeginGuid() override {
        const GinVodiData card(Gin13Rummy::Instance()->mGroups().GetWillThrowCard());
        // Without the card in the hand there is no place to point at. Leaving before anything is
        // shown lets the hint come another time.
        if (!GinVodiMono::IsContainCard(card)) return GiveWay();
        // Three movements of .8 after a wait of .3 end at 2.7, within these 3.1 seconds.
        EndAfter(3.1f);
        Node* hand = mHelper_->mHand->GetNode();
        const Vec3 from = GameViewUtil::GetPosOver(GinVodiMono::GetSingleCard(card)->GetNode()->GetPosition(), hand);
        const Node* plane = hand->GetParent();
        // The 200 are added in the local space of the hand's parent, so the movement goes up on
        // that plane however it is turned in the world.
        mHelper_->Show(from, plane->ToWorld(plane->ToLocal(from) + Vec3(0, 200, 0)), .3f, .8f, 3);
        mHelper_->Say("GUIDE_GAME_3", 0);
    }
};

/// Comes again each time the hand can be declared, until it has been.
class GuidGin : public GuidNodeBase {
public:
    GuidGin() : GuidNodeBase("GUIDGIN", {eMsg::eShowGinKnock}) {}

private:
    // Hide() rather than GiveWay(): the hint has been seen and will be noted as done at the end of
    // play, even if it is off the screen by then.
    void OnMsg(eMsg, const Extra& extra) override { Read<eMsg::eShowGinKnock>(extra) ? Begin() : Hide(); }
    void BeginGuid() override { mHelper_->Say("GUIDE_GAME_4", 0); }
};

}  // namespace

void Gin13GuidModel::Init(game_view& view) {
    if (Tutorial::IsInTutorial()) return;
    // GuidGin comes last and so registers after the two hints that give way on the same
    // eShowGinKnock. Its Begin() is refused as long as another hint is showing.
    mNodes_ = {std::make_unique<GuidPickCard>(), std::make_unique<GuidMoveCard>(), std::make_unique<GuidThrowCard>(),
               std::make_unique<GuidGin>()};
    auto helper = std::make_shared<GuidHelper>();
    helper->mView = &view;
    for (auto& node : mNodes_) node->Init(helper);
}

void Gin13GuidModel::Close() {
    // In the tutorial Init() returns before making any hints, so there may be none to close.
    for (auto& node : mNodes_)
        if (node) node->Close();
}

}  // namespace cr
