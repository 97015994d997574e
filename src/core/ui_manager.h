#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/singleton.h"
#include "core/ui_base.h"

namespace cr {

class Camera;
class top_view;

enum class eStackUIEvent { eHide, eCreate };

/// Opens and closes views by name. Normal views lie on a stack, where a full-screen view hides the one below it;
/// pop-ups, notices and the top view lie in front of them, each kind in a range of sorting orders of its own.
/// It outlives log-out, as the top view does.
class UIManager : public Singleton<UIManager> {
public:
    using Factory = std::function<UIBase*(Node*)>;

    /// Makes a view known: RegistView<lobby_view>() opens as "lobby_view".
    template <class T>
    static void RegistView(std::string_view name = {}) {
        RegistView(name.empty() ? TypeName(typeid(T)) : name, [](Node* n) { return n->Add<T>(); });
    }
    static void RegistView(std::string_view name, Factory factory);
    /// Told of a view that nobody registered; true: that is known, and no error.
    static inline std::function<bool(std::string_view name)> sNotRegistered;

    /// None when there is no such view. isLua: its doings are a script (UILua).
    UIBase* OpenView(std::string_view _uiName, const Args& objs = {}, bool isLua = false);
    /// A pop-up or notice needs the view itself: there may be several of its name.
    void CloseView(std::string_view _uiName, UIBase* _ui = nullptr) { HideOrCloseView(_uiName, true, _ui); }
    /// A hidden normal view is kept and shown again by OpenView.
    void HideView(std::string_view _uiName, UIBase* _ui = nullptr) { HideOrCloseView(_uiName, false, _ui); }
    void HideOrCloseView(std::string_view _uiName, bool _isClose, UIBase* _ui = nullptr);
    void CloseAll(bool includeTopView, std::initializer_list<std::string_view> kept = {});  ///< kept: these stay
    /// A normal view, and the open ones lie over it.
    UIBase* OpenBelow(std::string_view _uiName, const Args& objs = {});

    // Around an invitation to a private table.
    void HideAll();
    void RecoverAllWhenCancelInvite();
    void RecoverAllWhenEnterGame();

    top_view* GetTopView();
    UIBase* GetHorseView();
    bool HasWindow() const;  ///< a pop-up or a notice is shown
    bool HasPage() const;    ///< one that fills the screen lies over another: the player has chosen it
    UIBase* OpenMessageBox(std::string_view title_str, std::string_view content_str, Action sure_action,
                           std::string_view btnSure_str = "", Action cancel_action = {},
                           std::string_view btnCancel_str = "", Action close_action = {});

    Node* UiParent();
    Camera* UiCamera();
    /// Of the views' canvases; the table's scene has its own.
    float GetPlaneDistance() const { return mPlaneDistance; }
    void SetPlaneDistance(float d) { mPlaneDistance = d; }

    /// The next sorting order of a layer.
    int GetSortOrder(ViewType _classType);
    void ExcuteStackUIAction(eStackUIEvent _type, const std::string& _name);
    /// Runs when the top view ends: who has something in it lets go.
    Event<>& OnTopViewRelease() { return mOnTopViewRelease; }

    void Init() override;
    void ReleaseIns() override { CloseAll(false); }

private:
    friend Singleton;
    UIManager() = default;

    using Views = std::vector<Ref<UIBase>>;
    Node* CreateUI(const std::string& _uiName);
    void OpenNormalView(const std::string& _uiName, UIBase* _ui);
    void OpenAbove(Views& layer, int& counter, ViewType base, UIBase* _ui);
    void Show(UIBase* _ui, const Args& objs);
    void Hide(UIBase* _ui, bool release);
    void ShowUncovered();

    std::map<std::string, Factory, std::less<>> mFactories;
    std::map<std::string, Ref<UIBase>, std::less<>> mNormalViewCache;  ///< open, or hidden and not closed
    Views mNormalUiStack;                                              ///< the current view is the last
    Views mPopUiList, mNoticeUiList;
    Views hideUiList;
    Ref<UIBase> mTopView, mHorseView;
    int mCurNormalSort = 0, mCurPopSort = 0, mCurNoticeSort = 0, mCurTopSort = 0;
    Ref<Node> mUiParent;
    Ref<Camera> mUiCamera;
    float mPlaneDistance = 4.5f;
    Event<> mOnTopViewRelease;
};

/// Opens queued views one at a time, and none over another window or a page that the player has chosen: for whatever
/// opens by itself.
class StackUIManager : public MonoSingleton<StackUIManager> {
public:
    struct StackUI {
        std::string name_;
        Args param_;
        std::string which_{};
        int state_ = 0;  ///< 1: opened
        Ref<UIBase> view_{};
    };

    /// A name waits once, unless it shows something else: which tells them apart.
    void AddUi(std::string_view _name, const Args& _objs = {}, std::string_view _which = {});
    void RemoveUi(std::string_view _name);  ///< who only hides calls it; what has closed is known
    void Clear() { mUis.clear(); }          ///< they were another player's
    const StackUI* GetUI(std::string_view _name) const;

    /// Runs whenever a view of this name is made or hidden.
    void Regist(eStackUIEvent _type, std::string_view _name, Action _call);
    void UnRegist(eStackUIEvent _type, std::string_view _name, const Action& _call);
    std::vector<Action> GetCalls(eStackUIEvent _type, const std::string& _name) const;

    void OnUpdate() override;

private:
    std::vector<StackUI> mUis;
    std::map<std::pair<eStackUIEvent, std::string>, std::vector<Action>> mCalls;
};

}  // namespace cr
