#pragma once
#include <array>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/text.h"
#include "lobby/people.h"
#include "net/net_mgr.h"

namespace cr {

class ScrollView;
class TextField;

/// The chat that slides in from the left: what all players share, and at a private table the table's own beside it.
class globalChat_view : public PageView, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    bool IsAutoDisable() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnUpdate() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    enum eTab { eLobby, eTable, eTabs };

    People::ChatLines& GetWaiting(eTab tab) const;
    void ShowTab(eTab tab);
    void AddWaiting();  ///< unless the player reads what was said before
    void Add(eTab tab, const People::ChatLines& lines);
    static void Show(Node* row, const globalChatDataItem& line, bool isLobby);
    bool IsAtEnd(eTab tab) const;
    void GoToEnd();

    void Send();
    void SendToLobby(const std::string& words);
    void OnSaid(const std::string& words, bool comesBack);
    void KeepWords();
    static bool IsAskedAsAdministrator(const std::string& words);
    void OnGranted(const S2CMsgData& data);
    void ChooseColor(eChatColor color, bool tells);
    void Fold(Action gone) override;
    bool IsKept() const override { return true; }

    struct Nodes {
        Ref<Node> mask, panel, close;
        std::array<Ref<Node>, eTabs> tabs, tabMarks;
        std::array<Ref<ScrollView>, eTabs> lists;
        std::array<Ref<Node>, eTabs> lines;
        Ref<Node> line;
        Ref<TextField> field;
        Ref<Text> hint;
        Ref<Node> send, colors;
        std::array<Ref<Node>, 4> colorButtons;
        std::array<Ref<Text>, 4> colorPrices;
        Ref<Image> color;
        Ref<Text> price;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    eTab mTab = eLobby;
    bool mIsFilled = false, mHasNews = false;
    bool mIsRead = true;    ///< not when it is only pushed aside
    std::string mReturned;  ///< a line that seemed lost
    float mPause = 0;       ///< seconds until the next line to the lobby
};

/// What players agree to before their first word. Its argument: what to do then.
class chat_warm_view : public PageView {
public:
    bool IsFullScreenView() const override { return false; }
    void OnShow(const Args& args) override;
    static void ShowChatWarm(const Action& agreed);

private:
    void OnAgree();
    Action mAgreed;
};

}  // namespace cr
