/*
 * Sets up the 3D table scene and moves its camera rig between the lobby, the table and a view from
 * above. Init builds the nodes, reads the camera data and the places from two JSON files, and puts
 * the rig at the lobby. ComeToTable and LeanOverTable both go through MoveRig, which glides there,
 * while BackToLobby jumps. FitToScreen works out the place at the table anew for each screen
 * shape. The helpers at the end carry points of the world over to the plane of the UI.
 */
#include "table/scene.h"

#include <nlohmann/json.hpp>

#include "boot/asset_manager.h"
#include "core/main_scene.h"
#include "core/shadow_image.h"
#include "core/table_model.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/tween.h"
#include "engine/when_resized.h"
#include "lobby/view_parts.h"

namespace cr {

void MakeTableScene(Camera* camera);  // scene_model.cpp

namespace {

constexpr const char* kPlaces = "Assets/client_res/config/scene3dPos.txt";
constexpr const char* kScene = "Assets/client_res/config/scene_data.json";

float GetAspect() {
    const Vec2 screen = Engine::Get().GetScreenSize();
    return screen.x / screen.y;
}

// A missing file gives null and a broken one a discarded value. Neither is an object, so the
// readers below fall back to their defaults instead of failing.
nlohmann::json ReadJson(const char* path) {
    const Asset text = AssetManager::Instance()->LoadAsset(eAssetType::Text, path);
    if (!text.mBytes) return {};
    auto json = nlohmann::json::parse(*text.mBytes, nullptr, false);
    if (json.is_discarded()) LogError("{}: not JSON", path);
    return json;
}

float Number(const nlohmann::json& o, const char* name, float otherwise = 0) {
    auto i = o.find(name);
    return i != o.end() && i->is_number() ? i->get<float>() : otherwise;
}

Vec3 Vector(const nlohmann::json& o, const char* name) {
    auto i = o.find(name);
    if (i == o.end() || !i->is_object()) return Vec3(0);
    return {Number(*i, "x"), Number(*i, "y"), Number(*i, "z")};
}

SceneInfo ReadSceneInfo(const nlohmann::json& o) {
    SceneInfo s;
    if (!o.is_object()) return s;
    s.mCamGameForward = Vector(o, "mCamGameForward");
    s.mCamGamePos = Vector(o, "mCamGamePos");
    s.mXZPoint = Vector(o, "mXZPoint");
    s.mCamLobbyPos = Vector(o, "mCamLobbyPos");
    s.mCamLobbyForward = Vector(o, "mCamLobbyForward");
    // This and mRefPointScrSpaceX end up in a divisor in GetCameraPos, so a missing key must not
    // read as 0 like the others.
    s.mCameraTheta = Number(o, "mCameraTheta", 30);
    s.mRefPointCamSpaceX = Number(o, "mRefPointCamSpaceX");
    s.mRefPointScrSpaceX = Number(o, "mRefPointScrSpaceX", 1);
    s.mRefPoint2XZDistance = Number(o, "mRefPoint2XZDistance");
    s.mUIDis2XZ = Number(o, "mUIDis2XZ");
    return s;
}

std::vector<Scene3dPosWarpItem> ReadPlaces(const nlohmann::json& o) {
    std::vector<Scene3dPosWarpItem> places;
    if (!o.is_object() || !o.contains("mPoses")) return places;
    for (auto& item : o["mPoses"]) {
        Scene3dPosWarpItem place{Vector(item, "pos")};
        // With w missing it is 1, so an empty rot means no turn. The constructor takes w first.
        if (auto rot = item.find("rot"); rot != item.end() && rot->is_object())
            place.rot =
                glm::normalize(Quat(Number(*rot, "w", 1), Number(*rot, "x"), Number(*rot, "y"), Number(*rot, "z")));
        places.push_back(place);
    }
    return places;
}

}  // namespace

// Steps back from mXZPoint until the reference point fits the width. With 30 degrees and a ratio
// of 1 for the reference point, the added distance is about 2.1 at 16:9 and 2.8 at 4:3, so
// narrower screens push the camera back. The result is never nearer to mXZPoint than mCamGamePos.
Vec3 CalcCameraPos::GetCameraPos(const SceneInfo& info, float aspect) {
    const float a = std::tan(glm::radians(info.mCameraTheta * .5f));
    const float d = info.mRefPoint2XZDistance + info.mRefPointCamSpaceX / info.mRefPointScrSpaceX / (a * aspect);
    const Vec3 candidate = info.mXZPoint - info.mCamGameForward * d;
    return glm::distance(candidate, info.mXZPoint) > glm::distance(info.mCamGamePos, info.mXZPoint) ? candidate
                                                                                                    : info.mCamGamePos;
}

void SceneUIInfoMgr::Init() {
    Node* root = MakeMainScene();
    mRoot_ = root;
    if (Node* plane = root->Find("Root/backImag/firstPlan")) plane->SetActive(false);
    mUiCamera_ = root->Find<Camera>("UICamera");
    MakeTableScene(root->Find<Camera>("Main Camera"));

    mSceneInfo_ = ReadSceneInfo(ReadJson(kScene));
    SetRig(mSceneInfo_.mCamLobbyPos, mSceneInfo_.mCamLobbyForward);  // from there the way leads to the first table
    FitToScreen();
    root->Add<WhenResized>([] {
        // A resize that comes when the manager is gone does nothing.
        if (Exists()) Instance()->FitToScreen();
    });
    if (Node* chairs = Node::FindInScene("Table_Proxy/chairs"))
        for (int i = 0; i < 6; ++i) mChaires_[static_cast<size_t>(i)] = chairs->GetChild(i);

    mEmblem = Node::FindInScene("Table_Proxy/TableTop/emblem");

    mScenePos_ = ReadPlaces(ReadJson(kPlaces));
    if (mScenePos_.empty()) LogError("配置当中没有：{}", kPlaces);
    // Whoever asks for a place gets one, whatever the file holds.
    mScenePos_.resize(static_cast<size_t>(e3DPos::max));
    mChipOb_ = GetOtherChips("Assets/client_res/prefab/3d/chip_model.prefab", "chip_model");
    const auto& light = mScenePos_[static_cast<size_t>(e3DPos::shadowLightAndPos)];
    ShadowMeshUtil::Instance()->FindDirAndRect(mScenePos_[static_cast<size_t>(e3DPos::shadowLeftBottom)].pos,
                                               mScenePos_[static_cast<size_t>(e3DPos::shadowRightTop)].pos, light.pos,
                                               light.rot);
}

void SceneUIInfoMgr::FitToScreen() {
    // The old place is kept for the comparison below: a rig standing there follows to the new one,
    // while a rig in the lobby, on its way or over the felt is left alone.
    const Vec3 before = std::exchange(mCameraPos_, CalcCameraPos::GetCameraPos(mSceneInfo_, GetAspect()));
    mUIDis_ = glm::distance(mCameraPos_, mSceneInfo_.mXZPoint) - mSceneInfo_.mUIDis2XZ;
    mDefaultScale_ = GetCanvasScale(30, mUIDis_);
    if (mRoot_ && glm::distance(mRoot_->GetPosition(), before) < .01f) mRoot_->SetPosition(mCameraPos_);
}

// Shows just the chairs listed: {0, 3} leaves two, an empty list none. Numbers outside 0 to 5 are
// ignored.
void SceneUIInfoMgr::EnableChair(const std::vector<int>& chairs) {
    for (auto& chair : mChaires_)
        if (chair) chair->SetActive(false);
    for (int i : chairs)
        if (i >= 0 && i < 6 && mChaires_[static_cast<size_t>(i)]) mChaires_[static_cast<size_t>(i)]->SetActive(true);
}

Node* SceneUIInfoMgr::GetOtherChips(const std::string& path, const std::string& name) {
    // Found by name alone, so a second path under a known name yields the first chip. If loading
    // fails the entry stays empty and the next call tries again.
    Ref<Node>& chip = mOtherChips_[name];
    if (!chip) {
        const Asset model = AssetManager::Instance()->LoadAsset(eAssetType::Template, path);
        if (!model.mTemplate) return nullptr;
        chip = model.mTemplate->Clone();
        chip->SetActive(false);
        chip->KeepAcrossScenes();
    }
    return chip.Get();
}

// World units per canvas unit at that distance, for a canvas of 1280 by 720. Wider screens than
// 16:9 fit its height and others its width; at 16:9 both ways give half / 360.
float SceneUIInfoMgr::GetCanvasScale(float fieldOfView, float distance) {
    const float half = std::tan(glm::radians(fieldOfView * .5f)) * distance, aspect = GetAspect();
    return aspect - 1.7777778f > .0000001f ? half / 360 : aspect * half / 640;
}

void SceneUIInfoMgr::ComeToTable(const std::vector<int>& chairs, const std::function<void()>& takePlaces) {
    EnableChair(chairs);
    ShowNode(mEmblem, true);
    MoveRig(mCameraPos(), mSceneInfo().mCamGameForward, takePlaces);
}

// Looks at the origin from 70 degrees above the horizon, from as far away as the felt needs to
// fill the screen.
void SceneUIInfoMgr::LeanOverTable() {
    const float down = glm::radians(70.f);
    const Vec3 forward(0, -std::sin(down), std::cos(down));
    // The corners of the screen lie as far outside of the felt in every shape. 1: on its edge.
    constexpr float kCorners = 1.6f, kPower = TableModel::kRoundness;
    const Vec2 felt = TableModel().felt / kPixelsPerUnit * Vec2(1, std::sin(down));
    // The sum is 1 on the edge of the rounded felt. This is its value for a screen corner at half
    // height 1, and it grows with that height to the power of kPower, so the root below finds
    // where it reaches kCorners.
    const float seen = std::pow(GetAspect() / felt.x, kPower) + std::pow(1 / felt.y, kPower);
    const float half = std::pow(kCorners / seen, 1 / kPower);  // of the screen's height, there
    EnableChair({});
    ShowNode(mEmblem, false);  // cards and words lie there
    MoveRig(forward * (-half / std::tan(glm::radians(mSceneInfo().mCameraTheta / 2))), forward, [] {});
}

// Without a rig takePlaces isn't called at all; otherwise it runs once, before this returns.
void SceneUIInfoMgr::MoveRig(Vec3 there, Vec3 forward, const std::function<void()>& takePlaces) {
    Node* rig = mRoot();
    if (!rig) return;
    KillTweens(rig);  // it may be on its way to the place for another screen
    const Vec3 at = rig->GetPosition();
    const Quat turn = rig->GetRotation();
    // Puts the rig at its goal for a moment, so that takePlaces reckons with the final view. Only
    // then does it go back to where it was and set out.
    SetRig(there, forward);
    takePlaces();
    if (glm::distance(at, there) < .01f) return;
    const Quat end = rig->GetRotation();
    rig->SetPosition(at);
    rig->SetRotation(turn);
    mWay = MoveTo(rig, there, kWay);
    // Owned by the rig, so that KillTweens on it also ends the turn.
    ValueTo(0, 1, kWay, [=, node = Ref(rig)](float t) { node->SetRotation(glm::slerp(turn, end, t)); }).SetOwner(rig);
}

void SceneUIInfoMgr::BackToLobby() {
    if (!Exists()) return;
    auto* scene = Instance();
    // A move still running would pull the rig away from the lobby again.
    if (scene->mRoot()) KillTweens(scene->mRoot());
    scene->SetRig(scene->mSceneInfo().mCamLobbyPos, scene->mSceneInfo().mCamLobbyForward);
}

void SceneUIInfoMgr::SetRig(Vec3 position, Vec3 forward) {
    if (!mRoot_) return;
    mRoot_->SetPosition(position);
    mRoot_->SetRotation(LookAlong(forward));
}

Quat SceneUIInfoMgr::LookAlong(Vec3 forward) {
    // A direction of no length can't be normalized, so it means no turn.
    if (glm::length(forward) < .0001f) return Quat(1, 0, 0, 0);
    return glm::quatLookAtLH(glm::normalize(forward), Vec3(0, 1, 0));
}

namespace GameViewUtil {

void SetWorldPos(const Scene3dPosWarpItem& anchor, Node* node) {
    node->SetPosition(anchor.pos);
    node->SetRotation(anchor.rot);
}

// Keeps the point's place on the screen but takes the depth of the plane, so the result covers the
// same spot for the UI camera. Without that camera the point comes back unchanged.
Vec3 GetPosOver(Vec3 world, const Node* plane) {
    const Camera* camera = SceneUIInfoMgr::Instance()->mUiCamera();
    if (!camera) return world;
    const Vec3 screen = camera->ToScreen(world);
    return camera->ToWorld({screen.x, screen.y, camera->ToScreen(plane->GetPosition()).z});
}

void SetScrPos(Vec3 world, Node* node) {
    if (node->GetParent()) node->SetPosition(GetPosOver(world, node->GetParent()));
}

// Inverse to the canvas scale: at .003227764 the result is s, at twice that half of s.
float GetWorldScale(float canvasScale, float s) {
    return .003227764f / canvasScale * s;
}

}  // namespace GameViewUtil

}  // namespace cr
