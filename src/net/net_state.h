#pragma once
#include <functional>
#include <memory>

#include "core/system_base.h"
#include "engine/node.h"
#include "net/heart.h"

namespace cr {

class DropDown;
class Image;

/// The signal icon of a table view: one image whose sprite tells how quickly the server answers. Lives on that image.
class NetStateModel : public Component, public IMsg {
public:
    static NetStateModel* Init(Node* view);  ///< none when the view has no icon
    void Close() { Destroy(); }

    void OnCreate() override;
    void OnDestroy() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Fresh();
};

/// The same as an icon of its own: four images, one of them seen. Nothing shows before a link's first answer; each hand
/// has a new icon, which goes on with what the last one showed.
class wifiShowModel : public Component, public IMsg {
public:
    static wifiShowModel* Build(Node* parent, Vec2 position);
    void HideAll();
    void End();

    void OnCreate() override;
    void OnDestroy() override { End(); }
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Fresh();
    Ref<Image> mQuality_[4];
    static inline std::weak_ptr<IWebFuction> sLink;  ///< whose quality was shown last
};

/// Gives a table that icon once its view stands.
class WifiSystem : public SystemBase {
public:
    WifiSystem(std::function<Node*()> getParent, float x, float y) : mGetParent(std::move(getParent)), mPos(x, y) {}
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    std::function<Node*()> mGetParent;
    Vec2 mPos;
    Ref<wifiShowModel> mWifi_;
};

/// For developers: chooses the log-in server on the log-in view.
class SelNetManual : public Component {
public:
    static SelNetManual* InitView(Node* logicLayer);

private:
    void InitDropOptions();
    void OnNetChange(int index);
    Ref<DropDown> mDropDown_;
};

}  // namespace cr
