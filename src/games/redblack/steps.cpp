/*
 * Plays a stage's steps in time and defines those of a round's beginning: the clash, the deal, a
 * posted message and the betting clock. Play() adds up the durations into one sequence that calls
 * BeginAni() on each step; End() stops it and has each step put its own things to rest. Steps look
 * the view up anew when they need it, so time runs on without a table. The classes stay local, and
 * stages get them through the Make functions.
 */
#include "games/redblack/steps.h"

#include <algorithm>

#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/system_setting.h"
#include "engine/effect.h"
#include "engine/platform.h"
#include "games/redblack/red_black_data.h"
#include "games/redblack/red_black_view.h"
#include "lobby/game_lobby.h"

namespace cr {

// The sequence refers to steps that the list owns, so the list must keep them until the tween is
// killed. Without a wait, times of 1.85, 1.2, 0 and .6 start these steps at 0, 1.85, 3.05 and
// 3.05, and a fifth at 3.65.
void RBSteps::Play(float wait) {
    Sequence s;
    double at = wait;
    for (auto& step : list) {
        s.CallAt(static_cast<float>(at), [&step = *step] { step.BeginAni(); });
        at += step->GetAniTime();
    }
    mTween = s;
}

// The tween goes first, as it refers to the steps. The list is emptied before the loop, so a
// message posted by EndAni() may lead back here without a step being ended twice.
void RBSteps::End() {
    mTween.Kill();
    for (auto& step : std::exchange(list, {})) step->EndAni();
}

namespace {

/// A step on the table's view; without one, nothing is to be seen.
class ViewStep : public RBStep {
public:
    explicit ViewStep(RedBlackFightData& data) : mData(data) {}
    void BeginAni() final {
        if (mData.mView) Begin(*mData.mView);
    }
    void EndAni() final {
        if (mData.mView) End(*mData.mView);
    }

protected:
    virtual void Begin(red_black_view& view) = 0;
    virtual void End(red_black_view& view) = 0;
    RedBlackFightData& mData;
};

/// The two sides clash.
class Versus : public ViewStep {
public:
    using ViewStep::ViewStep;
    float GetAniTime() const override { return 1.85f; }

private:
    void Begin(red_black_view& view) override {
        constexpr float kSlide = .85f, kSwell = .166f, kPause = .042f, kSettle = .167f;
        constexpr Vec2 kBlueFrom{-750, 40}, kRedFrom{750, -17};
        const Ref<Node> blue = view.mNodes.blackPart, red = view.mNodes.redPart, versus = view.mNodes.vsPart;
        // End() leaves the scale alone, so a clash cut short in mid-swell is set right here.
        for (auto& part : {blue, red}) part->SetLocalScale(1);
        blue->SetAnchoredPosition(kBlueFrom);
        red->SetAnchoredPosition(kRedFrom);
        view.mNodes.gameBeginAniNode_tr->SetActive(true);
        versus->SetActive(false);
        Sequence s;
        // Just x moves: blue keeps its height of 40 and red its -17, whatever y the target names.
        // The swell is over at .85 + .166 + .042 + .167 = 1.225, within the 1.85 seconds of the
        // step.
        s.Insert(0, MoveAnchoredTo(red.Get(), {0, 0}, kSlide, eAxis::eX).SetEase(eEase::eInExpo));
        s.Insert(0, MoveAnchoredTo(blue.Get(), {-90, 0}, kSlide, eAxis::eX).SetEase(eEase::eInExpo));
        for (auto& part : {blue, red}) {
            s.Insert(kSlide, ScaleTo(part.Get(), {1.1f, 1.1f, 1}, kSwell));
            s.Insert(kSlide + kSwell + kPause, ScaleTo(part.Get(), Vec3(1), kSettle));
        }
        s.CallAt(.6f, [versus] {
            PlaySound(eSound::eVersus);
            versus->SetActive(true);
            if (auto* effect = versus->GetInChildren<Effect>()) effect->Play("newanimation");
        });
        // The clash clears itself away when the next step is due, because RBSteps calls EndAni()
        // only when the stage ends.
        s.CallAt(GetAniTime(), [this] { EndAni(); });
        s.SetOwner(view.mNodes.gameBeginAniNode_tr.Get());
        mTween = s;
    }
    void End(red_black_view& view) override {
        mTween.Kill();
        if (auto* effect = view.mNodes.vsPart->GetInChildren<Effect>(true)) effect->Reset();
        view.mNodes.vsPart->SetActive(false);
        view.mNodes.gameBeginAniNode_tr->SetActive(false);
    }
    OwnTween mTween;
};

class Deal : public ViewStep {
public:
    using ViewStep::ViewStep;
    float GetAniTime() const override { return 1.2f; }

private:
    void Begin(red_black_view& view) override {
        struct Card {
            size_t i;
            float seconds, delay;
        };
        // From the outside in, one card at a time: a delay is the sum of the seconds before it,
        // and the last card arrives at 1.1 + .1 = 1.2, the time of the step. The indexes need six
        // cards and six poses in the view.
        constexpr Card kCards[] = {{0, .3f, 0},   {5, .3f, .3f}, {1, .2f, .6f},
                                   {4, .2f, .8f}, {2, .1f, 1},   {3, .1f, 1.1f}};
        view.TransitAniBegin(true);
        for (auto& card : view.mCards) {
            card->SetLocalPosition({0, view.mCardPoses[0]->GetLocalPosition().y, 0});
            card->SetActive(true);
        }
        for (auto [i, seconds, delay] : kCards)
            MoveLocalTo(view.mCards[i].Get(), view.mCardPoses[i]->GetLocalPosition(), seconds, eAxis::eX)
                .SetDelay(delay)
                .OnComplete([] { PlaySound(eSound::eCardDealt); });
    }
    void End(red_black_view& view) override {
        for (size_t i = 0; i < view.mCards.size(); ++i) {
            // No OwnTween holds these moves, so they are stopped through their target. Setting the
            // pose also corrects the height, which the deal takes from the first pose.
            KillTweens(view.mCards[i].Get());
            view.mCards[i]->SetLocalPosition(view.mCardPoses[i]->GetLocalPosition());
        }
    }
};

class Notice : public RBStep {
public:
    Notice(void (*post)(), float seconds) : mPost(post), mSeconds(seconds) {}
    float GetAniTime() const override { return mSeconds; }
    void BeginAni() override {
        // The flag is set before the post, so neither a message that leads back here nor the later
        // EndAni() sends it twice.
        if (!std::exchange(mIsSent, true)) mPost();
    }
    void EndAni() override { BeginAni(); }

private:
    void (*const mPost)();
    const float mSeconds;
    bool mIsSent = false;
};

class Countdown : public RBStep {
public:
    explicit Countdown(RedBlackFightData& data) : mData(data) {}
    float GetAniTime() const override { return static_cast<float>(mData.mBetTime); }
    void BeginAni() override {
        // What the server's clock leaves, in whole seconds between 0 and an hour. A clock that
        // starts too late closes the bets at once.
        const int64_t left =
            std::clamp<int64_t>(mData.mBetEndTime / 1000 - GameLobby::Instance()->ServerTime(), 0, 3600);
        LogWarning("Server Bet Time：{}", left);
        if (left <= 0) return CloseBets(mData);
        const auto seconds = static_cast<float>(left);
        Sequence s;
        s.Insert(0, ValueTo(seconds, 0, seconds, [this](float v) { Show(v); }).SetEase(eEase::eLinear));
        s.CallAt(0, [] { PlaySound(eSound::eMyTurn); });
        constexpr float kWarning = 5;
        const float warning = GetAniTime() - kWarning;
        if (warning > 0 && warning < seconds) s.CallAt(warning, [] { PlaySound(eSound::eTimeRunsOut); });
        // Bets close when the clock runs down by itself; a stage that ends early calls just
        // EndAni().
        s.OnComplete([this] {
            EndAni();
            CloseBets(mData);
        });
        mTween = s;
        if (auto* view = mData.mView.Get()) ScaleTo(view->mNodes.Time_tr.Get(), Vec3(1), .3f).SetEase(eEase::eOutBack);
    }
    void EndAni() override {
        mTween.Kill();
        if (auto* view = mData.mView.Get()) {
            // The clock grows by a tween outside the sequence, which killing mTween does not stop.
            KillTweens(view->mNodes.Time_tr.Get());
            ScaleTo(view->mNodes.Time_tr.Get(), Vec3(0), .3f);
        }
    }

private:
    void Show(float left) {
        constexpr float kLast = 5;
        // Stands before the view check, so the device vibrates without a table too. The flag is
        // tested last: with vibration off it stays unset, and switching it on within the last five
        // seconds still has its effect.
        if (left <= kLast && SystemSetting::Instance()->Vibration() && !std::exchange(mHasVibrated, true))
            Platform::Get().device->Vibrate(200);
        auto* view = mData.mView.Get();
        if (!view) return;
        // Measured against the full betting time, so a clock begun with 6 of 15 seconds starts at
        // .4. The floor of 1 prevents a division by zero.
        view->mNodes.Time_img->SetFill(left / std::max(1.f, GetAniTime()));
        const int whole = static_cast<int>(left);
        // The tween calls far more often than the text changes: 5.9 and 5.1 both show 5.
        if (whole == mShown) return;
        mShown = whole;
        view->mNodes.Time_txt->SetText(Localization::Format("SHOW_BET_REDANDBLUE_2", whole));
    }
    RedBlackFightData& mData;
    OwnTween mTween;
    bool mHasVibrated = false;
    int mShown = -1;
};

}  // namespace

std::unique_ptr<RBStep> MakeVersus(RedBlackFightData& data) {
    return std::make_unique<Versus>(data);
}

std::unique_ptr<RBStep> MakeDeal(RedBlackFightData& data) {
    return std::make_unique<Deal>(data);
}

std::unique_ptr<RBStep> MakeNotice(void (*post)(), float seconds) {
    return std::make_unique<Notice>(post, seconds);
}

std::unique_ptr<RBStep> MakeCountdown(RedBlackFightData& data) {
    return std::make_unique<Countdown>(data);
}

// The flags are set even without a view, so the state is right when nothing is shown. It writes
// fixed values, so the clock and the settlement may both call it in one round.
void CloseBets(RedBlackFightData& data) {
    data.mIsBetting = false;
    data.mIsClosed = true;
    auto* view = data.mView.Get();
    if (!view) return;
    view->mNodes.chips_tr->SetLocalScale(0);
    view->mNodes.waitNextTip_tr->SetLocalScale(1);
    view->mNodes.nonRaycast_tr->SetActive(true);
    for (auto& area : view->mAreas) area->Get<Image>()->SetTakesTouches(false);
}

}  // namespace cr
