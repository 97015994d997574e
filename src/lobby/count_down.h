#pragma once
#include <cstdint>
#include <string>

#include "engine/delegate.h"
#include "engine/node.h"

namespace cr {

// Times come from a server, and may be anything: these two are the ways to count with them.
int64_t SecondsUntil(int64_t moment);  ///< by the server's clock; 0 when it is past
int64_t MomentIn(int64_t seconds);

/// A text that counts down to a moment of the server's clock: 01:02:05. It stops at 0, calls once, and ends with its
/// node. A later Set takes the place of the former.
///
///     CountDown::Set(GetNode()->Find("time_txt"), offer.endtime(), {this, &OfferView::Close});
class CountDown : public Component {
public:
    /// words: around the time, "Ends in {0}".
    static CountDown* Set(Node* text, int64_t end, Action then = {}, std::string words = "{0}");
    /// For news that tell what is left instead of the end.
    static CountDown* SetLeft(Node* text, int64_t seconds, Action then = {}, std::string words = "{0}");
    int64_t GetLeft() const;  ///< seconds, at least 0

    void OnUpdate() override;

private:
    int64_t mEnd = 0, mShown = -1;
    Action mThen;
    std::string mWords;
};

}  // namespace cr
