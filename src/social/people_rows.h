#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/widgets.h"

namespace gin::common {
class PlayerHeadInfo;
}
namespace gin::role {
class FriendList;
}

namespace cr {

/// What rows about players have in common: "head_img", "name_txt", "coin_txt", "lv_txt", and a stripe on every other
/// one. A tap on the head shows the player's profile.
struct PersonRow {
    std::string role;
    const gin::common::PlayerHeadInfo& head;
    int64_t gold;
    int level;
    bool isWhole = false;  ///< the name, as far as it fits; else its first letters
    void Show(Node* row, int index) const;
};

using FriendPtr = std::shared_ptr<gin::role::FriendList>;
/// A friend, with what can be done.
struct FriendRow {
    static void Show(Node* row, int index, const FriendPtr& info);
    static void ShowGifts(Node* row, const gin::role::FriendList& info);
    /// In place of gifts; none: can't be invited now.
    static void ShowInvite(Node* row, const Action& invite);
};

/// One request at a time; the lobby opens the profile when it is there.
void AskProfile(const std::string& role);

/// A list that shows any number of rows made from "row_tr" beside it, or "empty_tr" when there are none.
void SetupRows(Node* page, RecyclingList::Fill fill, RecyclingList::Key key = {});
void ShowRows(Node* page, size_t count, bool keepPlace = true);

}  // namespace cr
