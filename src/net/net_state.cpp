/*
 * Shows the player how quickly the server answers, and lets developers pick the log-in server.
 * Both kinds of icon listen for eNetQuality on the message bus and then read the quality from
 * GameViewData, as they ignore the message's own content. WifiSystem builds the four-image icon
 * when the game view is created and ends its listening when it stops listening itself. Both icons
 * blink through the same helper.
 */
#include "net/net_state.h"

#include <algorithm>

#include "core/animation_holder.h"
#include "core/game_enter.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/image.h"
#include "engine/widgets.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

struct TableIcon {
    Image* icon;
};
const ViewNodes<TableIcon> kTableIcon("game_view", {{"firstView_tr/netQuality/netQuality_img", &TableIcon::icon}});
struct ServerChoice {
    DropDown* list;
};
const ViewNodes<ServerChoice> kServerChoice("SelNetManual", {{"drop", &ServerChoice::list}});

struct WifiIcons {
    std::array<Image*, 4> icons;
};
// The braces stand for the index: the children "0" to "3", in the order of eNetQuality.
const ViewNodes<WifiIcons> kWifi("wifi", {{"{}", &WifiIcons::icons}});

/// A lost link blinks. Whatever follows ends that, also half-way.
void Look(Image* image, eNetQuality q) {
    auto* ani = SingleAnimation::Get(image->GetNode());
    ani->ClearAni();
    image->SetColor(Color());
    // One blink takes 0.4 seconds, and -1 repeats it without end, until the next call clears it.
    if (q == eNetQuality::eLost)
        ani->ShowAni(Sequence().Append(FadeTo(image, 0, 0.2f)).Append(FadeTo(image, 1, 0.2f)).SetLoops(-1));
}

eNetQuality Quality() {
    return GameViewData::mNetQuality_.getQuality();
}

}  // namespace

// --- NetStateModel

NetStateModel* NetStateModel::Init(Node* view) {
    Image* image = kTableIcon.Find(view).icon;
    return image ? image->GetNode()->Add<NetStateModel>() : nullptr;
}

void NetStateModel::OnCreate() {
    MsgMgr::Instance()->Regist(eMsg::eNetQuality, this);
    Fresh();
}

void NetStateModel::OnDestroy() {
    MsgMgr::Instance()->UnRegist(eMsg::eNetQuality, this);
}

bool NetStateModel::HandleMsg(int, eMsg, const Extra&) {
    Fresh();
    return false;
}

void NetStateModel::Fresh() {
    static constexpr const char* netImsgs[] = {"copy00_wifi1", "copy00_wifi2", "copy00_wifi3", "copy00_wifi4"};
    auto* image = Get<Image>();
    if (!image) return;
    // The quality is the index, so the names above must keep the order of eNetQuality and cover
    // each of its values.
    image->SetSprite(std::string("ui_atlas/cards/") + netImsgs[static_cast<int>(Quality())]);
    Look(image, Quality());
}

// --- wifiShowModel

wifiShowModel* wifiShowModel::Build(Node* parent, Vec2 position) {
    Node* icon = Engine::Get().GetAssets().Make("prefab/ui/wifi", parent);
    if (!icon) return nullptr;
    icon->SetAnchoredPosition(position);
    icon->SetLocalScale({0.7f, 0.7f, 1});
    return icon->Add<wifiShowModel>();
}

void wifiShowModel::OnCreate() {
    const WifiIcons n = kWifi.Find(GetNode());
    std::ranges::copy(n.icons, mQuality_);
    HideAll();
    MsgMgr::Instance()->Regist(eMsg::eNetQuality, this);
    // A new icon starts with the known quality only if that was shown for the connection still in
    // use. An expired link locks to null, and without the first check it would equal a missing
    // connection.
    if (const auto link = sLink.lock(); link && link == NetMgr::Instance()->GetGameWeb()) Fresh();
}

// Stops listening but leaves the node and its last picture. It runs again from OnDestroy, so it
// has to bear a second call.
void wifiShowModel::End() {
    MsgMgr::Instance()->UnRegist(eMsg::eNetQuality, this);
}

void wifiShowModel::HideAll() {
    for (auto& image : mQuality_)
        if (image) image->GetNode()->SetLocalScale(0);
}

bool wifiShowModel::HandleMsg(int, eMsg, const Extra&) {
    sLink = NetMgr::Instance()->GetGameWeb();
    Fresh();
    return false;
}

void wifiShowModel::Fresh() {
    HideAll();
    if (Image* image = mQuality_[static_cast<int>(Quality())].Get()) {
        image->GetNode()->SetLocalScale(1);
        Look(image, Quality());
    }
}

// --- WifiSystem

std::span<const eMsg> WifiSystem::Hears() const {
    static constexpr eMsg kHeard[] = {eMsg::eGameViewCreate};
    return kHeard;
}

void WifiSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    if (mWifi_) mWifi_->End();
    mWifi_ = nullptr;
}

bool WifiSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (id == eMsg::eGameViewCreate && !mWifi_)
        if (Node* parent = mGetParent()) mWifi_ = wifiShowModel::Build(parent, mPos);
    return false;
}

// --- SelNetManual

SelNetManual* SelNetManual::InitView(Node* logicLayer) {
    Node* n = Engine::Get().GetAssets().Make("prefab/ui/SelNetManual", logicLayer);
    if (!n) return nullptr;
    auto* self = n->Add<SelNetManual>();
    self->mDropDown_ = kServerChoice.Find(n).list;
    self->InitDropOptions();
    return self;
}

void SelNetManual::InitDropOptions() {
    if (!mDropDown_) return;
    // The position is the connection type: it is handed to SetNetConnectType as it is, so the
    // order must be that of GameEnter's enumeration. eInternet, for one, is 5.
    mDropDown_->SetOptions({"eLocal10", "eRemote10", "eLocal9", "eLocal202", "eLocalSelf", "eInternet", "eInternetTest",
                            "eLocal129", "eReviewSever", "eCloudTest"});
    if (auto* game = GameEnter::Instance()) mDropDown_->SetValue(game->mNetConnectType, false);
    // Added after the first value is set, so opening the view does not itself switch the server.
    mDropDown_->onChange.Add({this, &SelNetManual::OnNetChange});
}

void SelNetManual::OnNetChange(int index) {
    if (auto* game = GameEnter::Instance()) game->SetNetConnectType(index);
}

}  // namespace cr
