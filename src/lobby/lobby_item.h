#pragma once
#include "core/msg_mgr.h"
#include "engine/node.h"
#include "lobby/lobby_types.h"

namespace cr {

/// A game in the lobby's row: its moving picture, and the way to it.
class lobbyItem_1 : public Component, public IMsg {
public:
    PlayMethodType mPlayType = PlayMethodType::Null;
    int mRealOrder = 0;  ///< its place in the row

    lobbyItem_1() = default;
    lobbyItem_1(const lobbyItem_1& o) : Component(o) {}
    /// The object's, added if missing.
    static lobbyItem_1* Get(Node* tile);

    /// click: what a tap does instead of leading to the game.
    void InitData(int order, PlayMethodType type, Node* parent, Action click);
    void OnClickPlayGame();
    void GameClickAc();
    bool PrivateTableAndNoTime() const;
    bool EnterRedBlackFight();
    bool CheckFirstEnter();  ///< a lesson is offered first; the answer leads on

    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void ShowPicture();
    void Play();
    Action mClickAc_;
};

}  // namespace cr
