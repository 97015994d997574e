/*
 * Lays an image on the table as its own shadow. Plane, light and table bounds are static, so one
 * call of FindDirAndRect sets them for all images and switches shadows on.
 */
#include "core/shadow_image.h"

#include <glm/gtx/norm.hpp>

#include "core/local_proxy.h"

namespace cr {

void ShadowImage::SetShadowInfo(float plan, Vec3 lightDir, const RangeRect& rect) {
    mPlan = plan;
    mLightDir = lightDir;
    mRect = rect;
}

void ShadowImage::Build(Mesh& mesh) {
    Image::Build(mesh);
    const Node* n = GetNode();
    // A light along the plane casts no shadow on it.
    isDefaultQuad = !needShadow || !IsOnTable(n->GetPosition()) || mLightDir.y == 0;
    if (isDefaultQuad) return;
    for (Vertex& v : mesh.vertices) {
        const Vec3 p = n->ToWorld(v.position);
        // With the plane at 1.672 and the light (-0.5, -0.9, 0.1), a corner at height 2.572 gets
        // the factor 1: x moves by -0.5, z by 0.1.
        v.position = n->ToLocal(p + mLightDir * ((mPlan - p.y) / mLightDir.y));
    }
}

void ShadowImage::OnLateUpdate() {
    const Vec3 now = GetNode()->GetPosition();
    // Asking isDefaultQuad too allows one more build after the table is left, which makes the
    // image plain again.
    if ((!isDefaultQuad || IsOnTable(now)) && glm::distance2(now, prePos) > 1e-5f) {
        prePos = now;
        SetDirty();
    }
    LocalProxy::Post(this, "OnLateUpdate", "ShadowImage");
}

void ShadowMeshUtil::FindDirAndRect(Vec3 leftBottom, Vec3 rightTop, Vec3 lightPos, const Quat& lightRot) {
    mShadowShowRect_ = {leftBottom.x, leftBottom.z, rightTop.x, rightTop.z};
    mY = lightPos.y;
    mLight = lightRot * Vec3(0, 0, 1);
    ShadowImage::SetShadowInfo(mY, mLight, mShadowShowRect_);
    ShadowImage::EnableShadow(true);
}

}  // namespace cr
