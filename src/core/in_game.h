#pragma once
#include <array>

namespace cr {

/// A game's word that its table runs: true when the player enters, false when the game ends. With its owner it ends by
/// itself. The lobby asks Any, and so need not know the games.
///     InGame mIsInGame{InGame::eGin13};  …  mIsInGame = true;
class InGame {
public:
    /// eConnection: of every table that has given NetMgr its connection.
    enum eTable { eGin13, eGin10, eTeenPatti, eRummy500, eConnection, eMalayRy, eTables };

    explicit InGame(eTable table) : mTable(table) {}
    ~InGame() { *this = false; }
    InGame(const InGame&) = delete;

    InGame& operator=(bool on) {
        sRunning[mTable] += on - mOn;
        mOn = on;
        return *this;
    }
    operator bool() const { return mOn; }

    static bool Any(bool showLog = false);

private:
    const eTable mTable;
    bool mOn = false;
    static inline std::array<int, eTables> sRunning{};  ///< a new round's record may live beside the old one
};

}  // namespace cr
