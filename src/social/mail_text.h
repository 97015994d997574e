#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace gin::role {
class CollcetMsg;
}

namespace cr {

/// What a mail says, and what lies in it.
struct MailText {
    std::string title, content;
    std::string banner;  ///< a picture of the mail's atlas
    std::string sender;  ///< a friend, whose head is shown in its place
    std::string date;
    int64_t gold = 0, gems = 0, points = 0;
    bool HasReward() const { return gold || gems || points; }

    /// whole: without cutting long letters.
    static MailText Read(const gin::role::CollcetMsg& mail, bool whole);
};

}  // namespace cr
