#pragma once
#include <array>
#include <memory>
#include <vector>

#include "core/view_nodes.h"
#include "engine/delegate.h"
#include "engine/image.h"
#include "engine/node.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace cr {

/// The lamps round a wheel.
class Lamps {
public:
    enum eWork { eNormal, eWorking, eFinish };  ///< they fill the ring, run round it, or flash
    void Bind(Node* ring);
    void SetWork(eWork work);  ///< all lamps are off first
    void Update(float seconds);

private:
    void Switch(size_t lamp, bool on);
    void SwitchAll(bool on);
    void Step();

    std::vector<Ref<Node>> mLamps;
    eWork mWork = eNormal;
    float mTime = 0;
    size_t mIndex = 0;
    int mFlashes = 6;  ///< left; there are no more in the same view
    bool mIsOn = false;
};

/// Two rings that turn against each other and stop, at the same time whatever a frame takes, on the sectors that the
/// server has named. On the node of prefab/shared/wheel.lua.
class Wheel : public Component {
public:
    static constexpr int kOuter = 12, kInner = 8;
    static constexpr float kSeconds = 500 / 60.f;

    struct Nodes {
        Ref<Node> outer, inner, pointer, won, lamps;
        std::array<Ref<Text>, kOuter> rewards;
        std::array<Ref<Image>, kOuter> coins;
        std::array<Ref<Text>, kInner> factors;
        std::array<Ref<Node>, kInner> tables, again;
    };

    Wheel() = default;
    Wheel(const Wheel&) = delete;
    void Init(std::shared_ptr<const Curve> curve);
    /// Places 1 to 12 and 1 to 8. False while it turns.
    bool Spin(int outer, int inner, Action then);
    void PointAt(int outer, int inner);  ///< as after that spin
    bool IsTurning() const { return mIsTurning; }
    Lamps& GetLamps() { return mLamps; }
    const Nodes& GetNodes() const { return mNodes; }
    Node* GetHandle() const { return mOuter.node.Get(); }  ///< what a player drags
    void OnUpdate() override;

private:
    struct Ring {
        Ref<Node> node;
        float from = 0, to = 0, now = 0;  ///< degrees, anticlockwise
        void Aim(float turns, float place);
        void Show(float part);
    };
    void Aim(int outer, int inner);
    void Tick(int sector);
    void Stop();

    Ring mOuter, mInner;
    std::shared_ptr<const Curve> mCurve;
    Lamps mLamps;
    Nodes mNodes;
    static const ViewNodes<Nodes> kNodes;
    static const ViewPaths kLuckyWheel;
    Action mThen;
    bool mIsTurning = false;
    float mTime = 0, mBent = 0, mSilent = 0;
    int mSector = 0;
};

}  // namespace cr
