#pragma once
#include "boot/pre_login.h"

namespace cr {

/// What only a phone brings: log-ins with Facebook, Google and Apple, payments, videos, push messages. A desktop makes
/// believe, but not in the build for players.
struct PhoneServices {
    static inline bool sAreHere = true;
    /// For who wants one of them. False, and the player is told, where they are not.
    static bool Need();
};

/// Kept on the device once an account of its players has had the gold for a log-in with Facebook.
constexpr const char* kFacebookPaid = "FACEBOOKPAID";

/// Logs out, and in with another kind of account. Where that kind can't be had, the player stays.
void ChangeAccount(eLoginType type);

}  // namespace cr
