#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/log.h"

namespace gin::common {
class PlayerInfo;
}
namespace gin::game {
class GamePlayer;
}

namespace cr {

/// A player as the others see them. Games add what they know.
struct SeatedPlayer {
    std::shared_ptr<gin::game::GamePlayer> mPlayer;
    int mPos = -1;  ///< as the seats stand on the screen, the own one first; -1: has none
    const gin::common::PlayerInfo& Info() const;
    const std::string& RoleId() const;
    bool IsWatcher() const;
    void Take(const gin::game::GamePlayer& player);
    /// After a round that was told again: as the player stands now.
    void TakeNow(const gin::game::GamePlayer& player) { Take(player); }
    void CountFrom(const SeatedPlayer* self, int seats);
    bool IsAtPlaceOf(const SeatedPlayer& other) const;  ///< by the server's seats
    static std::string OwnRole();
};

/// Who sits at a table, in the order of their coming.
template <class Player>
class Seats {
public:
    /// Who is known is renewed. Nobody else takes the own place.
    template <class List>
    void Sit(const List& players) {
        for (auto& player : players) SitOne(player);
        const Player* self = GetSelf();
        for (Player& player : mPlayers) player.CountFrom(self, mCount);
    }
    void RemovePlayer(std::string_view role) {
        std::erase_if(mPlayers, [&](auto& p) { return p.RoleId() == role; });
    }
    Player* Find(std::string_view role) {
        const auto p = std::ranges::find_if(mPlayers, [&](auto& p) { return p.RoleId() == role; });
        return p == mPlayers.end() ? nullptr : &*p;
    }
    /// Of two at one place the last to come: that the other has left is yet to be told.
    Player* FindAt(int pos) {
        const auto p = std::find_if(mPlayers.rbegin(), mPlayers.rend(), [&](auto& p) { return p.mPos == pos; });
        return pos < 0 || p == mPlayers.rend() ? nullptr : &*p;
    }
    Player* GetSelf() { return Find(SeatedPlayer::OwnRole()); }
    bool IsPlayedFor() const {  ///< the server moves for the own player
        const Player* self = GetSelf();
        return self && self->Info().trusteeship();
    }
    const Player* Find(std::string_view role) const { return const_cast<Seats*>(this)->Find(role); }
    const Player* FindAt(int pos) const { return const_cast<Seats*>(this)->FindAt(pos); }
    const Player* GetSelf() const { return const_cast<Seats*>(this)->GetSelf(); }
    bool IsFull() const {
        for (int pos = 0; pos < mCount; ++pos)
            if (!FindAt(pos)) return false;
        return true;
    }
    std::vector<Player> mPlayers;

protected:
    /// most: with those who only watch.
    Seats(int count, int most) : mCount(count), mMost(most) {}

private:
    void SitOne(const gin::game::GamePlayer& player) {
        Player comes;
        comes.Take(player);
        const Player* self = GetSelf();
        if (comes.RoleId().empty() || (self && self->RoleId() != comes.RoleId() && comes.IsAtPlaceOf(*self))) return;
        if (auto* known = Find(comes.RoleId()))
            known->mPlayer = comes.mPlayer;
        else if (std::ssize(mPlayers) < mMost)
            mPlayers.push_back(std::move(comes));
        else
            LogError("too many players sit at the table");
    }
    const int mCount, mMost;
};

}  // namespace cr
