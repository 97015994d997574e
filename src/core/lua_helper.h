#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/button_warp.h"
#include "engine/graphic.h"
#include "engine/node.h"

struct lua_State;

namespace cr {

class Camera;
class Image;
class ScrollView;
class UIBase;

/// What script views can reach of the client, and nothing else. Some of it serves views written in C++ too.
struct LuaHelper {
    static constexpr float DesignWidth = 1280, DesignHeight = 720;

    // Views and clicks
    static void CloseView(std::string_view name, bool isAmin, UIBase* view, Node* node);
    static ButtonWarp* GetButtonWarp(Node* ob);
    /// IsEvent: silent, without the button's states.
    static void OnBtnClick(Node* ob, Action callback, bool IsEvent);

    // Texts and pictures
    static void SetLineFeedText(Text* text);  ///< its spaces no longer break lines
    static void SetSprite(Node* n, SpritePtr sprite);
    /// The picture of an address, from the folder when it was saved there. `failed` runs when there is none.
    static void DownIcon(std::string_view url, Image* image, bool isSave, std::string folder, Action failed = {});
    static bool GetLocalIcon(std::string_view url, Image* image, const std::string& folder);

    // Geometry
    static Vec3 GetWidgetWorldPoint(Node* widget);
    static Vec3 GetWorldPointInWidget(Node* widget, Vec3 world);
    static Vec3 ScreenToWorld(Node* widget, Vec2 screen, Camera* camera);
    /// The scroll place that brings the target to the middle.
    static Vec2 MoveScrollRectToCenter(ScrollView* view, Node* target, Node* content, Node* viewport);
    static void GetObjUIPosition(Node* ob, Node* widget, Camera* camera);  ///< puts the widget above the object

    // Network
    /// The bytes of a message as scripts read them: "8-150-0".
    static std::string BytesText(std::string_view body);

    static void Install(lua_State* l);
};

}  // namespace cr
