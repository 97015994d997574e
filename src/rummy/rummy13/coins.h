#pragma once
#include "rummy/rummy13/drop.h"

namespace cr {

class ChipNumber;

/// What players lose in a round lies on the table: the sum of those who dropped or left in its middle, that of each who
/// declared and lost before the head.
class Gin13DeskChipShowModel : public PoolDropDeclareShow {
public:
    Gin13DeskChipShowModel();

private:
    void OnMsg(eMsg id, const Extra& extra) override;
    void OnDeclared(const WarpPlayer& player, GameViewHeadInfo& head) override;
    void RivalLevelOrDropCard(std::string_view roleId);
};

/// The own gold beside the hand.
class Gin13CoinModel : public BusModel {
public:
    Gin13CoinModel();

protected:
    virtual int64_t GetLobbyGold() const;
    virtual int64_t GetGoldAfterEntry() const { return GetLobbyGold(); }  ///< a pool's fee is not the table's
    virtual void TakeBought() const;
    virtual const char* GetIcon(bool small) const;
    int64_t GetGold() const;  ///< as the table knows it

private:
    void OnInit(game_view& view) override;
    void OnMsg(eMsg id, const Extra& extra) override;
};

/// The tournament's chips in its place.
class Gin13CoinModelPRIX : public Gin13CoinModel {
protected:
    int64_t GetLobbyGold() const override;
    int64_t GetGoldAfterEntry() const override { return GetGold(); }
    void TakeBought() const override {}  ///< these are not for sale
    const char* GetIcon(bool small) const override;
};

/// The end of a round: all chips slide together, and fly to the winner coin by coin. Whenever it ends, the table is
/// clear and the own gold is right.
class GameEndEffect : public Component {
public:
    void Play(Action end);
    void OnDestroy() override;

private:
    void Chips2Center();
    void ShowPot();
    void FlyCoins();
    Ref<game_view> mView;
};

}  // namespace cr
