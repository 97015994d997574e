#pragma once
#include <string>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "engine/tween.h"

namespace gin::game {
class S2CGameSettle;
class S2CPlayerSettleInfo;
}  // namespace gin::game

namespace cr {

/// Who has won the round; empty: nobody.
std::string MalayWinner(const gin::game::S2CGameSettle& settle);

/// Who has won, for a moment. Or that the player is out, and may leave or watch.
class malayRyJiesuanResult_view : public PopPage, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void FreshPrice();
    void ShowPrice();
    int64_t mPrice = -1;  ///< of leaving, as it is shown; below 0: none is
    Tween mReads;
};

/// What the round has brought to each player. It goes by itself.
class malayRyJiesuan_view : public UIBase {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    void Fill(Node* row, const gin::game::S2CPlayerSettleInfo& player, int boom);
    void OnClickPlayAgain();
    int mSurTime = 0;
};

}  // namespace cr
