#pragma once
#include <vector>

#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/tween.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace gin::game {
class PlayerSettle;
}

namespace cr {

class PlayerItem;
struct S2CMsgData;

/// The result of a round: a row for each player, made one a frame. A view that is covered meanwhile goes on when it is
/// seen again.
class RoundList : public UIBase {
public:
    void SetPara(const JieSuanData& data);
    const JieSuanData& GetPara() const { return mControlData_; }

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnUpdate() override;

protected:
    virtual void ShowNext() = 0;  ///< what the player can do or wait for, beside the rows
    virtual PlayerItem* MakeItem(Node* row) = 0;
    virtual void BindButtons() = 0;  ///< once all rows are there
    virtual void Leave();            ///< the table
    virtual void AskToLeave() { Leave(); }
    static void Click(const Ref<Node>& button, Action then);

    struct Nodes {
        Ref<Node> wonGround, lostGround, wonTitle, lostTitle, title, list, row, share, leave, leaveButton, gold;
        Ref<Text> leaveWord, nextRound, seconds, before;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static const ViewPaths kInPrix;  ///< the tournament's template has them too

private:
    struct itemInfo {
        const gin::game::PlayerSettle* mData;  ///< of mControlData_
        Ref<PlayerItem> mPlayerItem;
    };
    void AddRow(itemInfo& item);
    void Fit();

    JieSuanData mControlData_;
    std::vector<itemInfo> mPlayers_;
    size_t mStep = 0;
    bool mIsBuilding = false;
    float mRowStep = 0, mFirstRow = 0;  ///< from one row's middle to the next, and from the top to the first
};

/// Of points and pool tables, and the look back at the previous round, which ends when the player is awaited.
class jiesuan_view : public RoundList, public IMsg {
public:
    static inline Ref<jiesuan_view> mIns;

    /// Nothing opens once the others have left a pool: its own result comes then.
    static void OpenView(const JieSuanData& data);
    static void CloseView();

    void OnCreate() override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

protected:
    void ShowNext() override;
    PlayerItem* MakeItem(Node* row) override;
    void BindButtons() override;
    void AskToLeave() override;

private:
    void EnterNewGame();
};

/// Of the tournament: the own rank, and whether another table follows.
class jiesuan_prix_view : public RoundList {
public:
    static inline Ref<jiesuan_prix_view> mIns;

    static void OpenView(const JieSuanData& data);
    static void CloseView();

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;

protected:
    void ShowNext() override;
    PlayerItem* MakeItem(Node* row) override;
    void BindButtons() override;
    void Leave() override;

private:
    bool CanGoOn(int seconds) const;  ///< while at least so many remain
    void GoOn();
    void OnRank(const S2CMsgData& data);
    Tween mBeginTween;
};

}  // namespace cr
