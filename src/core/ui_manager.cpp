/*
 * Turns view names into live views and keeps them in layers, with a counter of sorting orders for
 * each layer. Opening leads from a registered factory and a prefab's node to a place in the layer
 * and then to OnShow, so a name has to be registered first. Closing takes the view off its list
 * before OnHide and OnRelease run and the node is destroyed. Normal views share one stack, which
 * is gone through again when one leaves it, for views that have come to light. A queue opens
 * waiting views through the same manager and knows by a dead reference that one has closed.
 */
#include "core/ui_manager.h"

#include "core/message_box.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/top_view.h"
#include "core/ui_lua.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/tween.h"
#include "engine/widgets.h"

namespace cr {
namespace {

constexpr int mIntervalOrder = 20;
constexpr const char* mHorseViewName = "horseLamp_view";

int Base(ViewType t) {
    return static_cast<int>(t);
}

/// A view's own code, scripts included, must not take the others with it.
template <class F>
bool Run(const char* step, const std::string& name, F f) {
    try {
        f();
        return true;
    } catch (const std::exception& e) {
        WriteLog(eLogLevel::eException, fmt::format("{} of {}: {}", step, name, e.what()));
    } catch (...) {
        WriteLog(eLogLevel::eException, fmt::format("{} of {} failed", step, name));
    }
    return false;
}

bool Take(std::vector<Ref<UIBase>>& from, UIBase* ui) {
    return std::erase(from, Ref<UIBase>(ui)) > 0;
}

// A Ref reads as null once its view is gone, so a list has to be swept before its entries are used
// without a check.
void DropDead(std::vector<Ref<UIBase>>& views) {
    std::erase_if(views, [](auto& v) { return !v; });
}

}  // namespace

void UIManager::Init() {
    RegistView<top_view>();
    RegistView<comPopWindow_view>();
    RegistView<maintainNotify_view>();
    RegistView<test_view>();
    RegistView<UILua>();
}

void UIManager::RegistView(std::string_view name, Factory factory) {
    Instance()->mFactories.insert_or_assign(std::string(name), std::move(factory));
}

// What a cleared scene held still reads as alive until the frame ends.

Node* UIManager::UiParent() {
    if (!mUiParent || !mUiParent->IsInScene()) mUiParent = Node::FindInScene("UGUI/Root");
    return mUiParent.Get();
}

Camera* UIManager::UiCamera() {
    if (!mUiCamera || !mUiCamera->GetNode()->IsInScene())
        if (Node* n = Node::FindInScene("UGUI/UICamera")) mUiCamera = n->Get<Camera>();
    return mUiCamera.Get();
}

// --- Open

Node* UIManager::CreateUI(const std::string& _uiName) {
    Node* n = Engine::Get().GetAssets().Make("prefab/ui/" + _uiName, UiParent());
    if (n) n->SetName(_uiName);
    return n;
}

UIBase* UIManager::OpenView(std::string_view _uiName, const Args& objs, bool isLua) {
    const std::string name(_uiName);
    if (auto i = mNormalViewCache.find(name); i != mNormalViewCache.end() && i->second) {
        UIBase* ui = i->second.Get();
        // A view that is already last on the stack is left as it is: no second OnShow, and the new
        // arguments are not passed on. One that is hidden or lies lower moves to the end and is
        // shown anew.
        if (mNormalUiStack.empty() || mNormalUiStack.back().Get() != ui) {
            OpenNormalView(name, ui);
            Show(ui, objs);
        }
        return ui;
    }
    if (mTopView && mTopView->GetNode()->GetName() == name) {
        mCurTopSort = Base(ViewType::Top);
        Show(mTopView.Get(), objs);
        return mTopView.Get();
    }

    auto factory = mFactories.find(isLua ? "UILua" : name);
    if (factory == mFactories.end()) {
        if (!sNotRegistered || !sNotRegistered(name)) LogError("no view is called {}", name);
        return nullptr;
    }
    Node* node = CreateUI(name);
    if (!node) return nullptr;
    UIBase* ui = nullptr;
    Run("OnCreate", name, [&] { ui = factory->second(node); });
    if (!ui) ui = node->Get<UIBase>();  // half made, but there
    if (!ui) {
        node->Destroy();
        return nullptr;
    }
    // A script view knows its layer only once it has been shown.
    if (isLua && ui->IsAlive()) Show(ui, objs);
    if (!ui->IsAlive()) return nullptr;

    switch (ui->GetViewType()) {
        case ViewType::Pop:
            if (name == mHorseViewName) mHorseView = ui;
            OpenAbove(mPopUiList, mCurPopSort, ViewType::Pop, ui);
            break;
        case ViewType::Notice:
            OpenAbove(mNoticeUiList, mCurNoticeSort, ViewType::Notice, ui);
            break;
        case ViewType::Top:
            if (mTopView) {
                node->Destroy();
                ui = mTopView.Get();
            }
            mTopView = ui;
            mCurTopSort = Base(ViewType::Top);
            break;
        default:
            OpenNormalView(name, ui);
    }
    // A script view had its OnShow above, before its layer was settled. Now its order is taken
    // again, from the counter that was just prepared, without a second OnShow.
    if (isLua)
        ui->SetSortOrder();
    else
        Show(ui, objs);
    return ui->IsAlive() ? ui : nullptr;
}

// The view takes its place before it is shown, since it may open or close views then, itself included.

void UIManager::OpenNormalView(const std::string& _uiName, UIBase* _ui) {
    DropDead(mNormalUiStack);
    Take(mNormalUiStack, _ui);
    UIBase* below = mNormalUiStack.empty() ? nullptr : mNormalUiStack.back().Get();
    mNormalUiStack.push_back(_ui);
    mNormalViewCache[_uiName] = _ui;
    // Hides the direct neighbour alone and gives its step back. With full1 at 30, full2 gets 30 -
    // 20 + 20 = 30. With full1 at 30 and small1 at 50, full2 hides small1 and gets 50, while full1
    // stays active underneath.
    if (below && !below->isHide && _ui->IsFullScreenView() && below->IsAutoDisable()) {
        Hide(below, false);
        mCurNormalSort -= mIntervalOrder;
    }
    mCurNormalSort = std::max(mCurNormalSort, Base(ViewType::Normal));
}

void UIManager::OpenAbove(Views& layer, int& counter, ViewType base, UIBase* _ui) {
    DropDead(layer);
    // Counted afresh from the views still open, so once all pop-ups are closed the next one gets
    // 10001 again. The new view joins the list afterwards and does not count itself.
    counter = Base(base);
    for (auto& v : layer) counter = std::max(counter, v->GetSortingOrder());
    layer.push_back(_ui);
}

void UIManager::Show(UIBase* _ui, const Args& objs) {
    // Set before OnShow, so that a view which hides or closes itself there has the last word.
    _ui->isHide = false;
    Run("OnShow", _ui->GetNode()->GetName(), [&] { _ui->OnShow(objs); });
    if (_ui->IsAlive()) Engine::Get().GetLayout().Settle(_ui->GetNode());
}

// --- Close

void UIManager::Hide(UIBase* _ui, bool release) {
    const std::string name = _ui->GetNode()->GetName();
    if (!Run("OnHide", name, [&] { _ui->OnHide(); })) _ui->HideOnly();
    _ui->isHide = true;
    if (!release || !_ui->IsAlive()) return;
    Run("OnRelease", name, [&] { _ui->OnRelease(); });
    _ui->GetNode()->Destroy();
}

/// Down to the first full-screen view, all normal views are seen.
void UIManager::ShowUncovered() {
    // Shows at most one view a round and then starts over, since its OnShow may have changed the
    // stack. seen ends as the index of the highest full-screen view, or as 0 when there is none.
    for (;;) {
        DropDead(mNormalUiStack);
        size_t seen = mNormalUiStack.size();
        while (seen > 0 && !mNormalUiStack[--seen]->IsFullScreenView()) {
        }
        mCurNormalSort = Base(ViewType::Normal);
        UIBase* hidden = nullptr;
        // Stops at the lowest hidden view that should be seen, so the counter holds the highest
        // order in use beneath it. With full1 hidden and small1 over it at 50, the counter stays
        // at 10: full1 gets 30, and small1 is then set to 50 again.
        for (size_t i = 0; i < mNormalUiStack.size() && !hidden; ++i) {
            UIBase* ui = mNormalUiStack[i].Get();
            if (!ui->isHide)
                mCurNormalSort = std::max(mCurNormalSort, ui->GetSortingOrder());
            else if (i >= seen)
                hidden = ui;
        }
        if (!hidden) return;
        Show(hidden, {});
        // What lies over it stays over it.
        auto at = std::find(mNormalUiStack.begin(), mNormalUiStack.end(), Ref<UIBase>(hidden));
        if (at == mNormalUiStack.end()) continue;
        for (Views above(at + 1, mNormalUiStack.end()); auto& v : above)
            if (v && !v->isHide) v->SetSortOrder();
    }
}

void UIManager::HideOrCloseView(std::string_view _uiName, bool _isClose, UIBase* _ui) {
    if (auto i = mNormalViewCache.find(_uiName); i != mNormalViewCache.end()) {
        UIBase* ui = i->second.Get();
        // Out of the cache before OnHide runs: if the view opens its own name from there, a new
        // one is made instead of the dying one being returned.
        if (_isClose || !ui) mNormalViewCache.erase(i);
        if (!ui) return ShowUncovered();
        const bool open = Take(mNormalUiStack, ui);
        // A view hidden earlier is off the stack but still cached. Hiding it again does nothing,
        // while closing it still has to release it.
        if (open || _isClose) Hide(ui, _isClose);
        if (open) ShowUncovered();
    } else if (_ui) {
        Ref<UIBase> ui(_ui);
        // Pop-ups and notices are not cached, so hiding one releases it just as closing does.
        // Without _ui nothing happens to them, as the name may fit several.
        if (Take(mPopUiList, _ui) || Take(mNoticeUiList, _ui)) Hide(_ui, true);
    } else if (mTopView && _uiName == "top_view") {
        Hide(std::exchange(mTopView, {}).Get(), true);
    }
}

// Collects first and closes afterwards, so that OnHide and OnRelease find the lists already
// without the views that go. Hidden normal views are reached through the cache, as they have left
// the stack.
void UIManager::CloseAll(bool includeTopView, std::initializer_list<std::string_view> kept) {
    Views all;
    if (includeTopView) {
        all.push_back(std::exchange(mTopView, {}));
        mCurTopSort = -1;
    }
    const auto take = [&](const Ref<UIBase>& ui) {
        const bool goes = !ui || !std::ranges::count(kept, ui->GetNode()->GetName());
        if (goes) all.push_back(ui);
        return goes;
    };
    std::erase_if(mPopUiList, take);
    std::erase_if(mNoticeUiList, take);
    std::erase_if(mNormalViewCache, [&](auto& entry) { return take(entry.second); });
    std::erase_if(mNormalUiStack, [&](auto& ui) { return std::ranges::count(all, ui) > 0; });
    ShowUncovered();
    for (auto& ui : all)
        if (ui) Hide(ui.Get(), true);
    RecoverAllWhenCancelInvite();
}

UIBase* UIManager::OpenBelow(std::string_view _uiName, const Args& objs) {
    // With the stack set aside, the new view starts from the base and hides nothing; the others
    // are then put back over it with fresh orders. With full1 at 30, the new view gets 30 and
    // full1 moves to 50.
    const Views above = std::exchange(mNormalUiStack, {});
    mCurNormalSort = Base(ViewType::Normal);
    UIBase* ui = OpenView(_uiName, objs);
    for (auto& v : above) {
        if (!v || v.Get() == ui) continue;
        mNormalUiStack.push_back(v);
        if (!v->isHide) v->SetSortOrder();
    }
    return ui && ui->IsAlive() ? ui : nullptr;
}

void UIManager::HideAll() {
    hideUiList.clear();
    auto hide = [this](const Ref<UIBase>& ui) {
        if (!ui || ui->isHide) return;
        // isHide stays false, and by that RecoverAllWhenCancelInvite tells these from views that
        // were hidden through Hide.
        ui->HideOnly();
        hideUiList.push_back(ui);
    };
    hide(mTopView);
    for (auto& ui : mPopUiList) hide(ui);
    for (auto& ui : mNoticeUiList) hide(ui);
    for (auto& [name, ui] : mNormalViewCache) hide(ui);
}

void UIManager::RecoverAllWhenCancelInvite() {
    for (auto& ui : std::exchange(hideUiList, {}))
        if (ui && !ui->isHide) ui->ShowOnly();
}

void UIManager::RecoverAllWhenEnterGame() {
    CloseAll(false);
}

// --- Views that others reach

top_view* UIManager::GetTopView() {
    return dynamic_cast<top_view*>(mTopView ? mTopView.Get() : OpenView("top_view"));
}

bool UIManager::HasWindow() const {
    auto isShown = [this](auto& view) { return view && view != mHorseView && view->GetNode()->IsActive(); };
    return std::ranges::any_of(mPopUiList, isShown) || std::ranges::any_of(mNoticeUiList, isShown);
}

bool UIManager::HasPage() const {
    // One full-screen view is taken as the ground: full1 alone is no page, full1 and full2
    // together are.
    return std::ranges::count_if(mNormalUiStack, [](auto& view) { return view && view->IsFullScreenView(); }) > 1;
}

UIBase* UIManager::GetHorseView() {
    return mHorseView ? mHorseView.Get() : OpenView(mHorseViewName);
}

UIBase* UIManager::OpenMessageBox(std::string_view title_str, std::string_view content_str, Action sure_action,
                                  std::string_view btnSure_str, Action cancel_action, std::string_view btnCancel_str,
                                  Action close_action) {
    return OpenView("comPopWindow_view",
                    {title_str, content_str, sure_action, btnSure_str, cancel_action, btnCancel_str, close_action});
}

int UIManager::GetSortOrder(ViewType _classType) {
    switch (_classType) {
        case ViewType::Pop:
            return ++mCurPopSort;
        case ViewType::Notice:
            return ++mCurNoticeSort;
        case ViewType::Top:
            return ++mCurTopSort;
        default:
            return mCurNormalSort += mIntervalOrder;
    }
}

void UIManager::ExcuteStackUIAction(eStackUIEvent _type, const std::string& _name) {
    if (StackUIManager::isRelaseIns()) return;
    // GetCalls hands out a copy, so an action may register or remove others while the loop runs.
    for (auto& call : StackUIManager::Instance()->GetCalls(_type, _name)) call();
}

// --- The top view

Node* top_view::GetNewChildRoot(std::string_view name) {
    Node* n = Node::CreateRect(name, GetNode());
    n->Stretch();
    return n;
}

void top_view::OnRelease() {
    TipsMessage::ClearTips();
    UIManager::Instance()->OnTopViewRelease()();
    UIBase::OnRelease();
}

// --- The queue

void StackUIManager::AddUi(std::string_view _name, const Args& _objs, std::string_view _which) {
    const auto isSame = [&](const StackUI& u) {
        // Opened, and its view is gone. Such an entry can stay at the front until the next
        // OnUpdate and must not keep the same thing from being queued again.
        const bool hasClosed = u.state_ && !u.view_;
        return u.name_ == _name && u.which_ == _which && !hasClosed;
    };
    if (std::ranges::none_of(mUis, isSame))
        mUis.push_back({.name_ = std::string(_name), .param_ = _objs, .which_ = std::string(_which)});
}

void StackUIManager::RemoveUi(std::string_view _name) {
    auto i = std::find_if(mUis.begin(), mUis.end(), [&](auto& u) { return u.name_ == _name; });
    if (i != mUis.end()) mUis.erase(i);
}

const StackUIManager::StackUI* StackUIManager::GetUI(std::string_view _name) const {
    // The pointer leads into the vector, so it holds only until the queue changes.
    for (auto& u : mUis)
        if (u.name_ == _name) return &u;
    return nullptr;
}

void StackUIManager::Regist(eStackUIEvent _type, std::string_view _name, Action _call) {
    mCalls[{_type, std::string(_name)}].push_back(std::move(_call));
}

void StackUIManager::UnRegist(eStackUIEvent _type, std::string_view _name, const Action& _call) {
    auto i = mCalls.find({_type, std::string(_name)});
    if (i == mCalls.end()) return;
    auto call = std::find(i->second.begin(), i->second.end(), _call);
    if (call != i->second.end()) i->second.erase(call);
}

std::vector<Action> StackUIManager::GetCalls(eStackUIEvent _type, const std::string& _name) const {
    auto i = mCalls.find({_type, _name});
    return i == mCalls.end() ? std::vector<Action>() : i->second;
}

/// It comes unasked: the tap that was meant for what lay there would choose something in it.
static void LetItBeSeen(Node* view) {
    constexpr float kMoment = .45f;  // with its unfolding
    Node* cover = Node::CreateRect("opening", view);
    cover->Stretch();
    cover->Add<Image>()->SetColor(Color::Clear());
    cover->Add<Button>();
    After(kMoment, [cover] { cover->Destroy(); }).SetOwner(cover);
}

/// Two windows at once would be one too many: the next also waits for those that nobody queued.
void StackUIManager::OnUpdate() {
    // A closed entry leaves here, and the next may open in the same frame. If its view is merely
    // hidden, the entry stays and holds up the queue until RemoveUi.
    if (!mUis.empty() && mUis.front().state_ && !mUis.front().view_) mUis.erase(mUis.begin());
    const auto* ui = UIManager::Instance();
    if (mUis.empty() || mUis.front().state_ || ui->HasWindow() || ui->HasPage() || RoomHooks::Get().lobby.isAtTable())
        return;
    // Marked, and then copied, before OpenView: the view's OnShow may add or remove entries, and a
    // reference into mUis would not survive that.
    mUis.front().state_ = 1;
    const StackUI next = mUis.front();
    UIBase* view = UIManager::Instance()->OpenView(next.name_, next.param_);
    // One that cannot open would keep all others waiting.
    if (!view) return RemoveUi(next.name_);
    LetItBeSeen(view->GetNode());
    if (!mUis.empty() && mUis.front().name_ == next.name_) mUis.front().view_ = view;
}

}  // namespace cr
