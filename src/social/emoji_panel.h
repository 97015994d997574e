#pragma once
#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"

namespace cr {

/// Faces to send to a table: the still ones are free, the moving ones are bought once. One panel above all views, which
/// slides down from the top edge; what is sent goes to the table where the player sits.
class game_emoji : public Component, public IMsg {
public:
    static game_emoji* Instance();  ///< made when there is none
    static void HideEmoji();        ///< makes none
    void DisplayEmoji();            ///< shows it, or hides it when it is shown

    void OnCreate() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;  ///< the player owns more faces

private:
    void Show();
    void Hide();
    void ShowTab(bool isMoving);
    void Fill(bool isMoving);
    void FreshEmojiInfo();
    void Click(int face, bool isMoving);

    struct Nodes {
        Ref<Node> panel, up;
        std::array<Ref<Node>, 2> items;  ///< still, moving
        std::array<Ref<Node>, 2> tabs, tabMarks, lists, rows;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static inline Ref<game_emoji> sPanel;
    bool mIsShown = false;
};

/// Sells a moving face, or all that the player has not. Its argument: the face.
class buyemoji_view : public PageView, public IMsg {
public:
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnShow(const Args& args) override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    int GetPrice() const;
    void Refresh();
    void Buy();
    int mFace = 0;
    bool mIsAll = false;
};

}  // namespace cr
