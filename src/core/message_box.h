#pragma once
#include <string_view>

#include "core/pop_page.h"
#include "engine/delegate.h"

namespace cr {

class Text;

/// The common message box; opened by UIManager::OpenMessageBox.
class comPopWindow_view : public PopPage {
public:
    float oneBtnPos_x = 0, twoBtnPos_x = 181;  ///< of the confirm button, alone or beside the other

    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Notice; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void Close() override { Decide(closeAction); }
    void WarnOfSure();  ///< saying yes can't be taken back: its button is red
    virtual void ShowContent(const std::string& content);

private:
    void OnClickSure() { Decide(sureAction); }
    void OnClickCancel() { Decide(cancelAction); }
    void Decide(const Action& action);

    Action sureAction, cancelAction, closeAction;
};

/// The same with a long text that scrolls: why the servers are closed. Two more arguments, of type OfView, run when it
/// is shown and when it goes.
class maintainNotify_view : public comPopWindow_view {
public:
    using OfView = Delegate<void(UIBase*)>;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    void ShowContent(const std::string& content) override;

private:
    OfView mCloseAc_;
};

/// The smallest pop-up, to try things with.
class test_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
};

/// The dialog that the back key's question and the tables' last word are made of.
class messagebox_model : public Component {
public:
    Ref<Node> back_tr, ViewNode_tr, NoBtn_tr, OkBtn_tr, btnClose_tr;
    Ref<Text> content_txt, title_txt, NoBtn_txt, OkBtn_txt;

    static Node* CreateOb(Node* parent);
    void Init();
    void OnCreate() override { Init(); }
};

/// In front of everything, the busy overlay included.
class AndroidBackMessageBox : public messagebox_model {
public:
    static constexpr int kOrder = 25100;

    /// The open one, or a new one, unseen until it has something to ask; none where there is no interface.
    static AndroidBackMessageBox* Instance();
    /// What it asks about is over.
    static void Close() {
        if (mInstance_) mInstance_->Decide({});
    }

    /// A button without a text is not shown.
    void SetData(std::string_view title, std::string_view content, std::string_view ok, std::string_view cancle,
                 Action okFun, Action cancleFun);
    void SetDataWithLocalKey(std::string_view title, std::string_view content, std::string_view ok,
                             std::string_view cancle, Action okFun, Action cancleFun);
    void OnCreate() override;

private:
    void OnClickOk() { Decide(mOkFunc_); }
    void OnClickCancel() { Decide(mCancelFunc_); }
    void Decide(Action action);

    Action mOkFunc_, mCancelFunc_;
    bool mShown = false;
    static inline Ref<AndroidBackMessageBox> mInstance_;
};

// The pools of chat bubbles.
struct LeftCommPop;
struct RightCommPop;

}  // namespace cr
