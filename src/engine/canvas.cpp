/*
 * Cameras turn world places into screen pixels and back, and canvases use this to lay their
 * rectangle across a camera's view. An enabled camera stands in the renderer's list, from which
 * Camera::Of picks by layer and depth. Canvas::Fit places a root rectangle, and OnLateUpdate runs
 * it again once GetFitted differs from what was stored. The free functions at the end find a
 * node's canvas and camera to bring screen points onto its plane.
 */
#include "engine/canvas.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>

#include "engine/engine.h"
#include "engine/renderer.h"

namespace cr {
namespace {

/// Half the height of what is seen at a distance.
float HalfHeight(const Camera& c, float distance) {
    return c.orthographic ? c.halfHeight : std::tan(glm::radians(c.fieldOfView) / 2) * distance;
}

}  // namespace

// --- Camera

void Camera::OnEnable() {
    Renderer& r = Engine::Get().GetRenderer();
    r.mCameras.push_back(this);
    r.TreeChanged(GetNode());
}

void Camera::OnDisable() {
    Renderer& r = Engine::Get().GetRenderer();
    std::erase(r.mCameras, this);
    r.TreeChanged(GetNode());
}

Vec3 Camera::ToScreen(Vec3 world) const {
    // The conjugate undoes the camera's rotation, so p.z is the distance along its line of sight,
    // negative behind it.
    Vec3 p = glm::conjugate(GetNode()->GetRotation()) * (world - GetNode()->GetPosition());
    Vec2 size = Engine::Get().GetScreenSize();
    // What is beside or behind the camera lies far out, not at infinity.
    float pixels = size.y / 2 / HalfHeight(*this, std::max(p.z, nearPlane));
    return Vec3(size / 2.f + Vec2(p) * pixels, p.z);
}

Vec3 Camera::ToWorld(Vec3 screen) const {
    Vec2 size = Engine::Get().GetScreenSize();
    // World units in a pixel: an orthographic halfHeight of 1.2 on a screen 720 high gives 2.4 /
    // 720, or 1/300.
    Vec2 p = (Vec2(screen) - size / 2.f) * (HalfHeight(*this, screen.z) * 2 / size.y);
    return GetNode()->GetPosition() + GetNode()->GetRotation() * Vec3(p, screen.z);
}

void Camera::GetRay(Vec2 screen, Vec3& origin, Vec3& direction) const {
    origin = ToWorld({screen, nearPlane});
    direction = glm::normalize(ToWorld({screen, farPlane}) - origin);
}

Mat4 Camera::GetViewProjection() const {
    Vec2 size = Engine::Get().GetScreenSize();
    const float aspect = size.x / size.y;
    const float wide = halfHeight * aspect;
    Mat4 projection = orthographic ? glm::orthoLH_NO(-wide, wide, -halfHeight, halfHeight, nearPlane, farPlane)
                                   : glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearPlane, farPlane);
    // Scale does not count: a camera may hang anywhere in the tree.
    Mat4 view = glm::mat4_cast(glm::conjugate(GetNode()->GetRotation()));
    // Until here the view only rotates, so this column becomes the negated camera position in the
    // camera's own axes.
    view[3] = view * Vec4(-GetNode()->GetPosition(), 1);
    return projection * view;
}

Camera* Camera::Of(const Node* node) {
    Camera* best = nullptr;
    // Only a greater depth replaces the best, so among equals the camera that stands first in the
    // list wins.
    for (Camera* c : Engine::Get().GetRenderer().mCameras)
        if ((c->layers >> node->GetLayer() & 1) && (!best || c->depth > best->depth)) best = c;
    return best;
}

// --- Canvas

void Canvas::SetSpace(eSpace s) {
    mSpace = s;
    Fit();
}

Camera* Canvas::GetCamera() const {
    Camera* c = mCamera.Get();
    // A camera that was set but is inactive is passed over for the interface camera.
    return c && c->IsActive() ? c : Camera::Of(GetNode());
}

void Canvas::SetCamera(Camera* c) {
    mCamera = c;
    Engine::Get().GetRenderer().TreeChanged(GetNode());
    Fit();
}

void Canvas::SetPlaneDistance(float d) {
    mPlaneDistance = d;
    Fit();
}

void Canvas::SetOrder(int order) {
    mOrder = order;
    mOwnOrder = true;
    Engine::Get().GetRenderer().TreeChanged(GetNode());
}

void Canvas::OnCreate() {
    Fit();
}

void Canvas::OnEnable() {
    Engine::Get().GetRenderer().TreeChanged(GetNode());
    Fit();
}

void Canvas::OnLateUpdate() {
    if (mSpace == eScreen && !(GetFitted() == mFitted)) Fit();
}

void Canvas::OnDisable() {
    Engine::Get().GetRenderer().TreeChanged(GetNode());
}

void Canvas::OnCloned(const CloneMap& map) {
    mCamera = map(mCamera);
}

Canvas::Fitted Canvas::GetFitted() const {
    const Camera* c = GetCamera();
    if (!c) return {};
    return {c, c->GetNode()->GetPlaceVersion(), GetNode()->GetPlaceVersion(), Engine::Get().GetScreenSize(),
            HalfHeight(*c, mPlaneDistance)};
}

void Canvas::Fit() {
    const Camera* camera = GetCamera();
    Node* n = GetNode();
    Node* parent = n->GetParent();
    if (mSpace != eScreen || !camera) return;
    // Stored even if a nested canvas returns next, or OnLateUpdate would call Fit again each time.
    mFitted = GetFitted();
    if (parent && CanvasOf(parent)) return;
    const Vec2 screen = Engine::Get().GetScreenSize();
    // The tighter side decides: 2400 x 1080 gives min(1.875, 1.5) = 1.5, and so a rectangle of
    // 1600 x 720 design pixels.
    const float pixels = std::min(screen.x / kDesignSize.x, screen.y / kDesignSize.y);
    n->MakeRect();
    n->SetSize(screen / pixels);
    n->SetRotation(camera->GetNode()->GetRotation());
    n->SetPosition(camera->ToWorld({screen / 2.f, mPlaneDistance}));
    Vec3 scale(HalfHeight(*camera, mPlaneDistance) * 2 / screen.y * pixels);
    // A parent's scale is divided out, so that the world scale comes out as wanted; an axis scaled
    // to 0 is left as it is.
    Vec3 above = parent ? parent->GetWorldScale() : Vec3(1);
    for (int i = 0; i < 3; ++i)
        if (above[i] != 0) scale[i] /= above[i];
    n->SetLocalScale(scale);
    // Taken again, since placing the node can change its own place version, which would look like
    // a new move.
    mFitted = GetFitted();
}

Canvas* CanvasOf(const Node* node) {
    return node->GetInParents<Canvas>();
}

bool ScreenToLocal(const Node* node, Vec2 screen, Vec2& local) {
    Canvas* canvas = CanvasOf(node);
    Camera* camera = canvas ? canvas->GetCamera() : nullptr;
    glm::mat3 plane;
    if (!camera || !GetScreenPlane(camera->GetViewProjection() * node->GetMatrix(), plane)) return false;
    Vec3 p = plane * Vec3(screen / Engine::Get().GetScreenSize() * 2.f - 1.f, 1);
    if (p.z <= 0) return false;  // behind the camera
    local = Vec2(p) / p.z;
    return true;
}

bool GetScreenPlane(const Mat4& toClip, glm::mat3& plane) {
    // Only the node's own plane counts, so a depth scaled to 0 does no harm.
    auto flat = [](Vec4 v) { return glm::dvec3(v.x, v.y, v.w); };
    // Leaves out the z column and the depth row: a point of the plane has z 0, and x, y and w are
    // enough to find it on the screen.
    const glm::dmat3 m(flat(toClip[0]), flat(toClip[1]), flat(toClip[3]));
    const double most = glm::length(m[0]) * glm::length(m[1]) * glm::length(m[2]);
    // Measured against the column lengths, so the node's scale does not matter. The negated test
    // also turns away NaN.
    if (!(std::abs(glm::determinant(m)) > 1e-6 * most)) return false;
    plane = glm::inverse(m);
    return true;
}

Vec2 WorldToScreen(const Node* node, Vec3 world) {
    Canvas* canvas = CanvasOf(node);
    Camera* camera = canvas ? canvas->GetCamera() : nullptr;
    return camera ? Vec2(camera->ToScreen(world)) : Vec2(0);
}

bool IsOver(const Node* node, Vec2 screen) {
    Vec2 at;
    return ScreenToLocal(node, screen, at) && node->GetRect().Contains(at);
}

}  // namespace cr
