#pragma once
#include <string>
#include <vector>

#include "core/msg_mgr.h"
#include "core/trans_press.h"
#include "engine/text.h"

namespace cr {

struct RoleDisplayInfo;

/// The buttons that the tables share: a menu that folds out, timed rewards, help, store, emoji, chat. One panel is open
/// at a time, and a touch anywhere else closes it.
class GameCommonBtn : public Tracked {
public:
    /// topGetter answers where the layer that closes the panels stands; none: the bar's own.
    GameCommonBtn(Node* root, Delegate<Node*()> topGetter, Action help);
    ~GameCommonBtn() override = default;
    WarpTransePress* GetTranseClick() const { return mWarp_.Get(); }
    void HidePanels();
    /// Which one is open, for a bar that takes this one's place; -1: none.
    int GetOpenPanel() const;
    void OpenPanel(int panel);

    /// Lets a click through only when more than these seconds have passed since the last one. The others show the
    /// warning, if there is one.
    static Action WarpClickFrequency(Action ac, float seconds, std::string warning);
    /// The same for handlers that share their last time.
    static Action WarpClickFrequency(Action ac, std::function<double()> getTime, std::function<void(double)> setTime,
                                     float seconds, std::string warning);
    /// For the button that changes the table: its text counts the 10 seconds down.
    static Action SwitchBtnClick(Text* text, Action ac, std::function<double()> getTime,
                                 std::function<void(double)> setTime);
    static void InviteFriends();
    static void ShowRoleInfo(const RoleDisplayInfo& player);

private:
    void BindPanel(const char* button, const char* panel, Delegate<void(bool)> then);
    void BindClick(const char* button, Action ac);
    void BindSwitch(const char* path, bool (*get)(), void (*set)(bool), int type, int touchSound);
    void ShowReward(bool show);
    void RefreshReward();

    std::vector<Ref<Node>> mEntries;  ///< the buttons that have a panel
    Ref<Node> mRoot;
    Ref<WarpTransePress> mWarp_;
    Action mHelpAc_;
};

}  // namespace cr
