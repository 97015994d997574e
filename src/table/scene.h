#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "core/singleton.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/tween.h"

namespace cr {

/// The places on the table, in the order of "scene3dPos.txt".
enum class e3DPos {
    pilePos,
    jokePos,
    throwCardPos,
    declareCardPos,
    centerPos,
    pos1,
    pos2,
    pos3,
    pos4,
    pos5,
    cardPos0,
    drop,
    pos1_cardPos1,
    pos2_cardPos2,
    pos3_cardPos3,
    pos4_cardPos4,
    pos5_cardPos5,
    chip0,
    pos1_chip1,
    pos2_chip2,
    pos3_chip3,
    pos4_chip4,
    pos5_chip5,
    shadowLeftBottom,
    shadowRightTop,
    shadowLightAndPos,
    max
};

struct Scene3dPosWarpItem {
    Vec3 pos{0};
    Quat rot{1, 0, 0, 0};
};

/// How the camera stands at a table and in the lobby.
struct SceneInfo {
    Vec3 mCamGameForward{0}, mCamGamePos{0}, mXZPoint{0}, mCamLobbyPos{0}, mCamLobbyForward{0};
    float mCameraTheta = 30;
    float mRefPointCamSpaceX = 0, mRefPointScrSpaceX = 1, mRefPoint2XZDistance = 0;
    float mUIDis2XZ = 0;
};

struct CalcCameraPos {
    static Vec3 GetCameraPos(const SceneInfo& info, float aspect);
};

/// The table's room: the rig with its cameras, the table with its chairs, the places on it.
class SceneUIInfoMgr : public Singleton<SceneUIInfoMgr> {
public:
    static constexpr float kWay = 1;  ///< the camera's, to a table

    Node* mRoot() const { return mRoot_.Get(); }
    Camera* mUiCamera() const { return mUiCamera_.Get(); }
    Vec3 mCameraPos() const { return mCameraPos_; }  ///< of the rig at the table, fitted to the screen
    const SceneInfo& mSceneInfo() const { return mSceneInfo_; }
    float mUIDis() const { return mUIDis_; }                ///< from the camera to the table's canvas
    float mDefaultScale() const { return mDefaultScale_; }  ///< of a canvas there
    const std::vector<Scene3dPosWarpItem>& mScenePos() const { return mScenePos_; }
    Node* mChipOb() const { return mChipOb_.Get(); }

    void EnableChair(const std::vector<int>& chairs);  ///< these, and no others
    Node* GetOtherChips(const std::string& path, const std::string& name);
    static float GetCanvasScale(float fieldOfView, float distance);

    /// The camera comes to the table from where it is. Before it sets off, seats take their places as seen from there.
    void ComeToTable(const std::vector<int>& chairs, const std::function<void()>& takePlaces);
    /// The same for games whose cards need the whole table: seen from above, its felt fills a screen of any shape, and
    /// its rim the corners.
    void LeanOverTable();
    bool IsComing() const { return mWay.IsAlive(); }  ///< the camera, to a table
    static void BackToLobby();

    /// The rig looks from here along a direction.
    void SetRig(Vec3 position, Vec3 forward);
    static Quat LookAlong(Vec3 forward);  ///< with the world's up

    void Init() override;
    void ReleaseIns() override {}

private:
    friend Singleton;
    SceneUIInfoMgr() = default;
    void MoveRig(Vec3 position, Vec3 forward, const std::function<void()>& takePlaces);
    void FitToScreen();  ///< a rig that stands at the table goes along
    Tween mWay;
    Ref<Node> mRoot_, mChipOb_, mEmblem;
    Ref<Camera> mUiCamera_;
    Vec3 mCameraPos_{0};
    SceneInfo mSceneInfo_;
    std::array<Ref<Node>, 6> mChaires_;
    float mUIDis_ = 0, mDefaultScale_ = 1;
    std::vector<Scene3dPosWarpItem> mScenePos_;
    std::map<std::string, Ref<Node>> mOtherChips_;
};

namespace GameViewUtil {

void SetWorldPos(const Scene3dPosWarpItem& anchor, Node* node);
/// What covers a point of the scene, as the interface camera sees it, at the depth of a node.
Vec3 GetPosOver(Vec3 world, const Node* plane);
/// Puts a node there, at the depth of its parent.
void SetScrPos(Vec3 world, Node* node);
/// The local scale that gives a node on the table's canvas the same size on every screen.
float GetWorldScale(float canvasScale, float s);

}  // namespace GameViewUtil

}  // namespace cr
