#pragma once
#include <array>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/text.h"
#include "social/group_btns.h"

namespace cr {

/// What can be said at a table with one tap: phrases, faces, and moving faces that cost gold.
class gamechat_view_v1 : public PageView, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;  ///< prices may have changed

private:
    enum eTab { ePhrases, eEmoji, eAnimoji, eTabs };
    struct Tab {
        bool isFilled = false;
        double lastTap = -100;  ///< each tab has its own
    };

    void ShowTab(eTab tab);
    void Fill(eTab tab);
    Node* AddItem(eTab tab, int id);
    void RefreshAnimoji();
    void OnTap(eTab tab, int id);
    void SendAnimoji(int id);
    void SendEmoji(int id, bool isAnimated);
    void Fold(Action gone) override;
    bool IsKept() const override { return true; }

    struct Nodes {
        Ref<Node> ground, panel;
        std::array<Ref<Image>, eTabs> buttons;
        std::array<Ref<Text>, eTabs> labels;
        std::array<Ref<Node>, eTabs> items, scrolls, contents;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    GroupBtns mTabButtons, mPhrases;
    std::array<Tab, eTabs> mTabs;
};

/// Asks before gold is spent on a face. Arguments: the question, and what to do then.
class buyemoji_view_v1 : public PageView {
public:
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnShow(const Args& args) override;
    static bool IsShowEmojiCost();  ///< the player still wants to be asked

private:
    void OnToggle();
    void OnConfirm();
    Action mConfirm;
    bool mDontAsk = false;
};

}  // namespace cr
