#pragma once
#include "engine/math.h"
#include "engine/node.h"

namespace cr {

inline constexpr Vec2 kDesignSize{1280, 720};
/// Design pixels in one world unit of the interface.
inline constexpr float kPixelsPerUnit = 300;

/// Sees the layers of its mask; cameras draw in the order of their depth.
class Camera : public Component {
public:
    bool orthographic = false;
    float fieldOfView = 60;   ///< vertical, degrees
    float halfHeight = 1.2f;  ///< of an orthographic view: 720 design pixels
    float nearPlane = 0.1f, farPlane = 100;
    int depth = 0;
    uint32_t layers = ~0u;  ///< a bit a layer
    bool clears = false;    ///< clears the target to this colour first
    Color background = Color::Black();

    Vec3 ToScreen(Vec3 world) const;  ///< pixels, z is the distance
    Vec3 ToWorld(Vec3 screen) const;  ///< pixels and distance
    void GetRay(Vec2 screen, Vec3& origin, Vec3& direction) const;
    Mat4 GetViewProjection() const;

    /// The camera of the interface: the active one with the greatest depth that sees this layer.
    static Camera* Of(const Node* node);

    void OnEnable() override;
    void OnDisable() override;
};

/// The root of an interface tree, or a nested one with a sorting order of its own.
/// On the screen: its rectangle fills the camera's view at the plane distance, scaled so that the design size fits.
/// In the world: it stays where its node stands, and takes touches there all the same.
class Canvas : public Component {
public:
    enum eSpace { eScreen, eWorld };
    Canvas() { mDrawPart = eCanvas; }

    void SetSpace(eSpace s);
    Camera* GetCamera() const;  ///< as set, or the interface camera
    void SetCamera(Camera* c);
    float GetPlaneDistance() const { return mPlaneDistance; }
    void SetPlaneDistance(float d);
    /// Higher is in front, across all canvases of a camera. A nested canvas without its own order draws in place.
    bool HasOwnOrder() const { return mOwnOrder; }
    int GetOrder() const { return mOrder; }
    void SetOrder(int order);
    bool TakesTouches() const { return mTakesTouches; }
    void SetTakesTouches(bool on) { mTakesTouches = on; }

    /// The rectangle follows screen and camera.
    void Fit();
    void OnCreate() override;
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnCloned(const CloneMap& map) override;

private:
    /// What it was last fitted to.
    struct Fitted {
        const Camera* camera = nullptr;
        uint32_t cameraPlace = 0, place = 0;
        Vec2 screen{0};
        float halfHeight = 0;
        bool operator==(const Fitted&) const = default;
    };
    Fitted GetFitted() const;

    eSpace mSpace = eScreen;
    Ref<Camera> mCamera;
    float mPlaneDistance = 10;
    Fitted mFitted;
    int mOrder = 0;
    bool mOwnOrder = false, mTakesTouches = true;
};

/// The canvas that a node is drawn by, or none.
Canvas* CanvasOf(const Node* node);
/// Screen pixels to the local plane of a node (along its camera's ray) and back. False where they do not meet.
bool ScreenToLocal(const Node* node, Vec2 screen, Vec2& local);
Vec2 WorldToScreen(const Node* node, Vec3 world);
/// Whether a point of the screen, such as the pointer, lies on a node's rectangle.
bool IsOver(const Node* node, Vec2 screen);
/// From the screen (-1 to 1, and 1) to a node's own plane (x, y and w, above 0 in front of the camera), given the way
/// from the node to clip space. False when the plane is seen edge on, or the node is scaled to nothing.
bool GetScreenPlane(const Mat4& toClip, glm::mat3& plane);

}  // namespace cr
