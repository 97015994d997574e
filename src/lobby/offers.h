#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "lobby/lobby_types.h"

namespace gin::role {
class NotifySpecialOffer;
class SpecialInfo;
}  // namespace gin::role

namespace cr {

/// What is for sale just now, and what was bought for a time.
struct Offers {
    static Offers& Get();

    std::shared_ptr<gin::role::NotifySpecialOffer> SpecialOffer;  ///< none until the server speaks
    int64_t mSpecialOfferEnd = 0;                                 ///< by the server's clock
    std::vector<std::shared_ptr<gin::role::SpecialInfo>> exclusiveItemsList;
    std::vector<eSkipDetail> mMaskSkipDetails{eSkipDetail::SpecialSale, eSkipDetail::Prix};  ///< not offered now
    void SetMasked(eSkipDetail offer, bool masked);
    int64_t SpecialOfferLeft() const;  ///< seconds; 0: there is none
    int64_t mCoolEndTime = -1;         ///< of the exchange of gold for gems
    int64_t PrivateRoomTime() const;   ///< seconds of private tables left
};

}  // namespace cr
