/*
 * Spins the wheel of a loaded prefab frame by frame and reads the rings' angles back. One test
 * checks sector and end time over several frame lengths, the other the motion in between.
 */
#include "rewards/wheel.h"

#include "core/small_widgets.h"
#include "engine/assets.h"
#include "rewards/rewards_rig.h"

namespace cr {
namespace {

class WheelTest : public RewardsRig {
protected:
    Node* place = Engine::Get().GetAssets().Make("prefab/ui/luckSpin_view", UIManager::Instance()->UiParent());
    Wheel* wheel = place->Find("ViewNode_tr/spinNode_tr/dialContentNode/dialNode_tr")->Add<Wheel>();

    WheelTest() { wheel->Init(place->Get<AnimationCurveRepositor>()->mCurves.at(0)); }

    /// The sector that stands below the pointer, and how far its middle is from it.
    std::pair<int, float> GetSector(const char* ring, int count) const {
        // The angle may be negative or span several turns, so the double fmod brings it into 0 to
        // 360. With 12 sectors, -1980 degrees becomes 180, place 6, sector 7. An angle of 359.9
        // rounds to place 12, which the modulo below turns into sector 1.
        const float turned = wheel->GetNode()->Find(ring)->GetLocalEuler().z;
        const float place = std::fmod(std::fmod(turned, 360.f) + 360.f, 360.f) / 360 * static_cast<float>(count);
        const float nearest = std::round(place);
        return {static_cast<int>(nearest) % count + 1, std::abs(place - nearest)};
    }
};

/// Whatever a frame takes, also in the middle of it.
TEST_F(WheelTest, EndsWhereTheServerSays) {
    struct Pace {
        double frame, hitch;
    };
    for (const Pace& pace : {Pace{1 / 5., 0}, Pace{1 / 30., 0}, Pace{1 / 60., 0}, Pace{1 / 30., 2}, Pace{1 / 60., 9}})
        for (int outer = 1; outer <= Wheel::kOuter; ++outer) {
            // 3 and 8 share no factor, so the twelve outer places take the inner ring through all
            // its eight sectors.
            const int inner = 1 + outer * 3 % Wheel::kInner;
            SCOPED_TRACE(fmt::format("frames of {} and {} s: {}, {}", pace.frame, pace.hitch, outer, inner));
            int ends = 0;
            ASSERT_TRUE(wheel->Spin(outer, inner, [&] { ++ends; }));
            EXPECT_FALSE(wheel->Spin(1, 1, {})) << "it turns already";
            Frame(0);
            double time = 0;
            while (!ends && time < 20) {
                // The long frame comes once, just after 3 s, since it carries the time past 3.1.
                const double step = pace.hitch && time > 3 && time < 3.1 ? pace.hitch : pace.frame;
                Frame(step);
                time += step;
            }
            EXPECT_EQ(ends, 1);
            // A hitch of 2 s is over before the regular end at about 8.33 s; one of 9 s outlasts
            // it, so the spin ends with that frame, at about 12 s.
            EXPECT_NEAR(time, std::max<double>(Wheel::kSeconds, 3 + pace.hitch), pace.frame + .12);
            for (auto [ring, count, sector] : {std::tuple("outCircleNode/dialOutCircle_tr", Wheel::kOuter, outer),
                                               std::tuple("inCircleNode/dialInCircle_tr", Wheel::kInner, inner)}) {
                EXPECT_EQ(GetSector(ring, count).first, sector);
                EXPECT_LT(GetSector(ring, count).second, .01f);
            }
        }
}

/// It slows down without a halt, and never looks as if it stopped on another sector.
TEST_F(WheelTest, NeverHaltsBeforeItsEnd) {
    wheel->Spin(7, 4, {});
    Node* ring = wheel->GetNode()->Find("outCircleNode/dialOutCircle_tr");
    float last = ring->GetLocalEuler().z, lastStep = 0, left = 0;
    for (double time = 0; time < Wheel::kSeconds - .6; time += 1 / 30.) {
        Frame(1 / 30.);
        // The angle falls while the ring turns, so a positive step means that it still moves
        // forward.
        const float now = ring->GetLocalEuler().z, step = last - now;
        EXPECT_GT(step, 0) << time;
        if (time > 2) {
            EXPECT_LT(step, lastStep * 1.05f) << time;
        }
        last = now;
        lastStep = step;
        // Six full turns are -2160 degrees, and sector 7 lies six sectors of 30 degrees from the
        // first.
        left = std::abs(now - (-2160 + 6 * 30));
    }
    EXPECT_LT(left, 15) << "what it slowly comes to rest on is already the right one";
}

}  // namespace
}  // namespace cr
