#include "engine/canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "engine/graphic.h"

namespace cr {
namespace {

std::vector<Camera*> gCameras;

/// Half the height of what is seen at a distance.
float HalfHeight(const Camera& c, float distance) {
    return c.orthographic ? c.halfHeight : std::tan(glm::radians(c.fieldOfView) / 2) * distance;
}

}  // namespace

void Camera::OnEnable() {
    gCameras.push_back(this);
}
void Camera::OnDisable() {
    std::erase(gCameras, this);
}

Vec3 Camera::ToScreen(Vec3 world) const {
    Vec3 p = glm::conjugate(GetNode()->GetRotation()) * (world - GetNode()->GetPosition());
    Vec2 size = Engine::Get().GetScreenSize();
    float pixels = size.y / 2 / HalfHeight(*this, p.z);
    return Vec3(size / 2.f + Vec2(p) * pixels, p.z);
}

Vec3 Camera::ToWorld(Vec3 screen) const {
    Vec2 size = Engine::Get().GetScreenSize();
    Vec2 p = (Vec2(screen) - size / 2.f) * (HalfHeight(*this, screen.z) * 2 / size.y);
    return GetNode()->GetPosition() + GetNode()->GetRotation() * Vec3(p, screen.z);
}

void Camera::GetRay(Vec2 screen, Vec3& origin, Vec3& direction) const {
    origin = ToWorld({screen, nearPlane});
    direction = glm::normalize(ToWorld({screen, farPlane}) - origin);
}

Camera* Camera::Of(const Node* node) {
    Camera* best = nullptr;
    for (Camera* c : gCameras)
        if ((c->layers >> node->GetLayer() & 1) && (!best || c->depth > best->depth)) best = c;
    return best;
}

void Canvas::SetSpace(eSpace s) {
    mSpace = s;
    Fit();
}
Camera* Canvas::GetCamera() const {
    return mCamera ? mCamera.Get() : Camera::Of(GetNode());
}
void Canvas::SetCamera(Camera* c) {
    mCamera = c;
    Fit();
}
void Canvas::SetPlaneDistance(float d) {
    mPlaneDistance = d;
    Fit();
}
void Canvas::SetOrder(int order) {
    mOrder = order;
    mOwnOrder = true;
}
void Canvas::ClearOrder() {
    mOwnOrder = false;
}
void Canvas::OnCreate() {
    Fit();
}
void Canvas::OnEnable() {
    Fit();
}
void Canvas::OnDisable() {}
void Canvas::OnCloned(const CloneMap& map) {
    mCamera = map(mCamera);
}

void Canvas::Fit() {
    Camera* camera = GetCamera();
    Node* n = GetNode();
    if (mSpace != eScreen || !camera || (n->GetParent() && n->GetParent()->GetInParents<Canvas>())) return;
    Vec2 screen = Engine::Get().GetScreenSize();
    float pixels = std::min(screen.x / kDesignSize.x, screen.y / kDesignSize.y);
    n->MakeRect();
    n->SetSize(screen / pixels);
    n->SetRotation(camera->GetNode()->GetRotation());
    n->SetPosition(camera->ToWorld({screen / 2.f, mPlaneDistance}));
    n->SetLocalScale(HalfHeight(*camera, mPlaneDistance) * 2 / screen.y * pixels);
}

Canvas* CanvasOf(const Node* node) {
    return node->GetInParents<Canvas>();
}

bool ScreenToLocal(const Node* node, Vec2 screen, Vec2& local) {
    Canvas* canvas = CanvasOf(node);
    Camera* camera = canvas ? canvas->GetCamera() : nullptr;
    if (!camera) return false;
    Vec3 origin, direction;
    camera->GetRay(screen, origin, direction);
    const Mat4& m = node->GetMatrix();
    Vec3 normal = glm::cross(Vec3(m[0]), Vec3(m[1]));
    float towards = glm::dot(normal, direction);
    if (std::abs(towards) <= 1e-6f * glm::length(normal)) return false;
    float distance = glm::dot(normal, Vec3(m[3]) - origin) / towards;
    if (distance < 0) return false;
    local = node->ToLocal(origin + direction * distance);
    return true;
}

Vec2 WorldToScreen(const Node* node, Vec3 world) {
    Canvas* canvas = CanvasOf(node);
    Camera* camera = canvas ? canvas->GetCamera() : nullptr;
    return camera ? Vec2(camera->ToScreen(world)) : Vec2(0);
}

// --- Graphics

Graphic::Graphic(const Graphic& o)
    : Component(o),
      mColor(o.mColor),
      mTint(o.mTint),
      mTakesTouches(o.mTakesTouches),
      mGrey(o.mGrey),
      mUndimmed(o.mUndimmed),
      mBlend(o.mBlend) {}
void Graphic::SetColor(Color c) {
    mColor = c;
    SetDirty();
}
void Graphic::SetBlend(eBlend b) {
    mBlend = b;
}
void Graphic::SetGrey(bool on) {
    mGrey = on;
}
void Graphic::SetTint(Color c) {
    mTint = c;
}
void Graphic::SetUndimmed(bool on) {
    mUndimmed = on;
}
bool Graphic::Hits(Vec2 local) const {
    return GetNode()->GetRect().Contains(local);
}
void Graphic::SetDirty() {
    mDirty = true;
}
void Graphic::OnEnable() {}
void Graphic::OnDisable() {}
void OpacityGroup::SetAlpha(float a) {
    mAlpha = a;
}
void OpacityGroup::OnEnable() {}
void OpacityGroup::OnDisable() {}
void Mask::SetShape(eShape s) {
    mShape = s;
}
void Mask::OnEnable() {}
void Mask::OnDisable() {}

}  // namespace cr
