#pragma once
#include "core/singleton.h"
#include "engine/image.h"

namespace cr {

/// Its edges do not belong to it.
struct RangeRect {
    RangeRect() = default;
    RangeRect(float left, float bottom, float right, float top)
        : mLeftBottom(left, bottom), mRightTop(right, top), mWidth(right - left), mHeight(top - bottom) {}
    bool isInRange(float x, float y) const {
        x -= mLeftBottom.x;
        y -= mLeftBottom.y;
        return x > 0 && y > 0 && x < mWidth && y < mHeight;
    }
    Vec2 mLeftBottom{0}, mRightTop{0};
    float mWidth = 0, mHeight = 0;
};

/// Draws itself as the shadow that it would cast on the table: its own corners, moved along the light down to the
/// table's plane. Outside the table it is a plain image.
class ShadowImage : public Image {
public:
    static void SetShadowInfo(float plan, Vec3 lightDir, const RangeRect& rect);
    static void EnableShadow(bool shadow) { needShadow = shadow; }

    void Build(Mesh& mesh) override;
    void OnLateUpdate() override;

protected:
    static inline float mPlan = 1.672f;
    static inline RangeRect mRect;

private:
    static bool IsOnTable(Vec3 p) { return mRect.isInRange(p.x, p.z); }
    static inline bool needShadow = false;
    static inline Vec3 mLightDir{-.5f, -.9f, .1f};

    Vec3 prePos{0};
    bool isDefaultQuad = false;
};

/// Where the shadows of the table scene fall.
class ShadowMeshUtil : public Singleton<ShadowMeshUtil> {
public:
    /// From the anchors of the scene: two corners of the table, and a light that stands at the plane's height.
    void FindDirAndRect(Vec3 leftBottom, Vec3 rightTop, Vec3 lightPos, const Quat& lightRot);
    Vec3 mLight{0};
    float mY = 0;

private:
    friend Singleton;
    ShadowMeshUtil() = default;
    RangeRect mShadowShowRect_;
};

}  // namespace cr
