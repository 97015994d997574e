#pragma once
#include <string>
#include <vector>

#include "core/singleton.h"

namespace cr {

struct GameDetailItem {
    int _gameType = 0;  ///< of the page
    int _btnIndex = 0;  ///< among all its stake buttons
};
struct GameTypeItem {
    int _gameType = 0;   ///< the page that was opened
    int _extraType = 0;  ///< the page that was entered from
};
struct WinRateRankPlayerData {
    int _rank = 0, _headIcon = 0;
    std::string _headAvator;  ///< an address; empty: the built-in head
    std::string _name;
    int _rate = 0;  ///< tenths of a percent
    int _area = 0;
};
struct WinRateRankItem {
    int _gameType = 0;
    std::vector<WinRateRankPlayerData> _rankList;
};

/// One item a game, kept as JSON in a file of the data folder. A damaged file counts as none: the next choice writes
/// it anew.
template <class Item>
class GameRecordFile {
public:
    GameRecordFile(std::string file, std::string name) : mFile(std::move(file)), mName(std::move(name)) {}
    void Read();
    const Item* Find(int gameType) const;
    void Set(const Item& item);  ///< known already: nothing is written

private:
    std::string mFile, mName;
    std::vector<Item> mItems;
};

/// The stakes that the player chose last.
class GameMenuDetailRecord : public Singleton<GameMenuDetailRecord> {
public:
    const GameDetailItem* GetSaveItem(int gameType) const { return mDetails.Find(gameType); }
    const GameTypeItem* GetSaveTypeItem(int gameType) const { return mTypes.Find(gameType); }
    // On the next frame: this one is busy with the way to the table.
    static void WriteFile(const GameDetailItem& item);
    static void WriteFile(const GameTypeItem& item);
    void Init() override;

private:
    friend Singleton;
    GameMenuDetailRecord() = default;
    GameRecordFile<GameDetailItem> mDetails{"gamedetail.txt", "mGameDetailsLst"};
    GameRecordFile<GameTypeItem> mTypes{"gametype.txt", "mGameTypesLst"};
};

/// The last ranking of each game.
class WinRateRankRecord : public Singleton<WinRateRankRecord> {
public:
    const WinRateRankItem* GetWinRateRankList(int gameType) const { return mRanks.Find(gameType); }
    static void WriteFile(const WinRateRankItem& item);
    void Init() override { mRanks.Read(); }

private:
    friend Singleton;
    WinRateRankRecord() = default;
    GameRecordFile<WinRateRankItem> mRanks{"win_rate_detail.txt", "_winRateRanks"};
};

}  // namespace cr
