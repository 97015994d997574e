#pragma once
#include <string_view>

#include "rummy/table/table_buttons.h"

namespace google::protobuf {
class Message;
}

namespace cr {

enum class eMsgId : int;

/// The buttons of the 13- and the 10-card tables, and who is played for by the server.
class RummyBtnsListener : public GinBtnsListenerBase {
public:
    /// Some make sense only while a round runs.
    virtual void EnableOnlyRunningBtns(bool enable);

protected:
    RummyBtnsListener();
    void OnInit(game_view& view) override;
    void OnClose() override;
    void OnMsg(eMsg id, const Extra& extra) override;
    void RegistBtnEvent() override;

    virtual void ExitGame() = 0;
    virtual void ClickEmptySeat();
    virtual void GinLockClick() = 0;  ///< shows the hand
    virtual void SortBtnClick() = 0;
    virtual void GroupBtnClick() = 0;
    virtual void SwitchTableBtnClick() = 0;

    /// The second tap of a double one does nothing: the server would refuse it, and the player see an error.
    void BindDeclare(const Ref<Node>& button, Action declare);

    /// The game may have ended while a dialog asked.
    static void Ask(eMsgId id, const google::protobuf::Message& contract);
    static void SwitchTable();
    static void Tip(const char* key);

private:
    void HeadIconClick(PointerEvent&, Node* head);
    void RemovePlayerClick(PointerEvent&, Node* button);
    void StartBtnClick();
    void RefTrusteeshipState(std::string_view roleId, bool on);
    void RefAllHeadTrusteeshipState();

    double mHeadClick = 0, mDeclareClick = -1;
};

}  // namespace cr
