#pragma once
#include <memory>

#include "core/game_common_btn.h"
#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "lobby/help_pages.h"

namespace cr {

/// The view of a table, with what players find at all of them: the common buttons with their menu, the badge of unread
/// chat, and the back key, which does what the button does that leaves.
class TableView : public UIBase, public IMsg {
public:
    ~TableView() override;
    void CloseMenu();
    /// What the button does that leaves. The back key does it too, with nothing left to close, and a result.
    static void AskToLeave();
    GameCommonBtn* GetBar() const { return mBar.get(); }

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnDestroy() override;
    void OnRelease() override;
    bool IsAutoDisable() const override { return false; }
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

protected:
    /// The buttons lie in this node. top: the layer that closes panels, when it isn't the bar's own.
    void MakeBar(Node* bar, eRulesPage rules, Node* top = nullptr);
    /// For cards that need the whole table: it is seen from above, and laid anew for a screen of another shape.
    void LeanOverTable();

private:
    void ShowUnread();
    struct Nodes {
        Ref<Node> badge, switches, leave;
        Ref<Text> unread;
    } mBarNodes;
    static const ViewNodes<Nodes> kBarNodes, kOtherLeave;
    std::unique_ptr<GameCommonBtn> mBar;
    static inline Ref<TableView> sNow;
};

/// A table's view for a new round: what the player has opened stays open, the menu too. At the first round all other
/// views close.
void ShowTable(std::string_view view);

// At rummy, a result and the next round are seen: what lies over the table closes. A press or a key that was meant for
// it does nothing to the table.

/// Before the result.
void CloseOverTable(const UIBase* table, std::initializer_list<const char*> pages);
/// For the next round, unless it is a lesson's; a payment that has begun goes on. table: none, if it is made anew.
void CloseAllOverTable(const UIBase* table);

}  // namespace cr
