#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/msg_mgr.h"
#include "core/view_nodes.h"
#include "engine/node.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "lobby/lobby_types.h"

namespace gin::role {
class RoomChipControlRes;
}

namespace cr {

class S2CMsgData;
struct WinRateRankItem;

/// The page of one game's stakes in "PlayInfo_view", which it lives in.
class GameDetailBase : public Component, public IMsg {
public:
    /// The page of this game, from here on.
    virtual void InitData(PlayMethodType type) = 0;

    void OnCreate() override;
    void OnDestroy() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

protected:
    static constexpr int kGoldButtons = 6, kGemButtons = 4;  ///< numbered together, gold first

    struct Stake {
        int64_t floor = 0, ceiling = 0, bet = 0;
    };
    Stake GetGameExtent(int index) const;
    int GetNowOpenCount() const;
    bool IsOffered(int row) const;  ///< the server may close single stakes
    int64_t GetOwn() const;         ///< gold or gems, as the page asks for
    bool IsOpenFor(const Stake& stake) const;
    int FindFitting() const;  ///< the row that suits the player's money; -1: none is open
    int GetRow() const { return _curChooseIndex - (IsForGems() ? kGoldButtons : 0); }  ///< of the chosen button
    bool IsForGems() const { return _nowGameType == PlayMethodType::Play_TeenPattiGem; }

    void SetGame(PlayMethodType type);  ///< its stakes, once they are there
    virtual int GetFirstChoice() const = 0;
    virtual bool EnterGame() = 0;  ///< true: the choice is to be remembered
    void OnClickClose();
    void SetTitle(PlayMethodType type);
    Node* GetButton(int index) const;

    struct Nodes {
        Ref<Text> title, own, more;
        Ref<Node> ownGold, ownGems;
        Ref<Text> wait;
        Ref<Node> goldPage, gemPage;
        std::array<Ref<Node>, kGoldButtons> goldStakes;
        std::array<Ref<Node>, kGemButtons> gemStakes;
        Ref<Node> oneKind, rummyKinds, pattiKinds, malayKinds;
        std::array<Ref<Node>, 6> kinds, kindMarks;
        Ref<Node> privateKind, rankScroll, ranks, rank, noRanks, publicGames, privatePage;
        std::array<Ref<Node>, 3> privateGames, privateMarks;
        Ref<Node> timeLeft, time;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    PlayMethodType _nowGameType = PlayMethodType::Null;       ///< whose stakes are shown
    PlayMethodType _curInnerGameType = PlayMethodType::Null;  ///< what the page was opened for
    std::shared_ptr<const gin::role::RoomChipControlRes> _gameColInfo;
    int _curChooseIndex = -1;

private:
    void ChipsDataInit();
    void InitDetailBtnInfo();
    void SetChooseBtnState(int index);
    void OnClickMenuItem(int index);
    void Enter();

    std::vector<Vec2> mPlaces;  ///< of the buttons; those of closed stakes are left to the next
    Tween mEntering;            ///< the chosen stake is seen before the table comes
};

class GameDetail_PublicTable : public GameDetailBase {
public:
    void OnCreate() override;
    void OnDestroy() override;
    void InitData(PlayMethodType type) override;

private:
    void SetDetailPage(PlayMethodType type);
    int GetFirstChoice() const override;
    bool EnterGame() override;
    void CloseOnceAnswered();
    void AskRanking();
    void SetRankData(const WinRateRankItem& item);
    void OnRanking(const S2CMsgData& data);
};

class GameDetail_PrivateTable : public GameDetailBase {
public:
    void OnCreate() override;
    void InitData(PlayMethodType type) override;

private:
    void SetPrivateTabState(int tab);
    int GetFirstChoice() const override;
    bool EnterGame() override;
    void SetSurplusTime();
};

}  // namespace cr
