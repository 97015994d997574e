/*
 * Builds the room and the table from code as two world-space canvases for the same camera, the
 * table's with the higher order. Sizes below a stage are in pixels, since the stage itself is
 * scaled by 1 / kPixelsPerUnit. What lies flat, such as the floor and the table top, is turned by
 * 90 degrees about x.
 */
#include "core/main_scene.h"
#include "core/table_model.h"
#include "table/scene.h"

namespace cr {
namespace {

constexpr float kChairs[] = {187, 131, 90, 49, -7};  ///< clockwise from the player, whose own chair nobody sees

Node* MakeStage(const char* name, Camera* camera, int order) {
    Node* stage = Node::Create(name);
    auto* canvas = stage->Add<Canvas>();
    canvas->SetSpace(Canvas::eWorld);
    stage->SetLocalPosition(Vec3(0));  // a new canvas has taken its place on the screen
    stage->SetLocalRotation(Quat(1, 0, 0, 0));
    stage->SetLocalScale(1 / kPixelsPerUnit);
    canvas->SetCamera(camera);
    canvas->SetOrder(order);
    return stage;
}

}  // namespace

void MakeTableScene(Camera* camera) {
    // The table's node marks the scene as built: a second call changes nothing.
    if (Node::FindInScene("Table_Proxy")) return;
    const TableModel model;
    Node* room = MakeStage("sceen", camera, 0);
    MakeWall(room);
    Node* floor = Node::CreateRect("floor", room, Vec2(0));
    floor->SetLocalEuler({90, 0, 0});
    model.MakeFloor(floor);

    Node* table = MakeStage("Table_Proxy", camera, 1);
    Node* chairs = Node::CreateRect("chairs", table, Vec2(0));
    chairs->SetLocalEuler({90, 0, 0});
    // An empty node stands for the player's own chair, ahead of the five that the loop asks for.
    Node::CreateRect("chair", chairs, Vec2(0));
    for (float degrees : kChairs) model.MakeChair(chairs, degrees);
    Node* plane = Node::CreateRect("TableTop", table, model.felt * 2.f);
    plane->SetLocalEuler({90, 0, 0});
    plane->Add<Image>()->SetColor(Color::Clear());  // it can be knocked on
    model.MakeTable(plane);
    // These pictures are children of the top, so they lie flat with it, and touches are left to
    // the plane beneath.
    auto put = [&](const char* name, const char* sprite, Vec2 size, Vec2 at) {
        auto* i = Node::CreateRect(name, plane, size)->Add<Image>();
        i->SetSprite(sprite);
        i->SetTakesTouches(false);
        i->GetNode()->SetLocalPosition(Vec3(at, 0));
        return i;
    };
    auto* light = put("light", "ui_atlas/table/lamp_light", model.felt * 2.f, {0, 0});
    light->SetBlend(eBlend::eAdd);
    light->SetAlpha(.3f);
    put("emblem", "ui_atlas/table/emblem", Vec2(330), {0, 26});

    for (Node* n : {room, table}) n->SetLayer(SystemConstData::SceneLayer, true);
}

}  // namespace cr
