#include <cstdlib>
#include <new>

#include "rummy/cards/cards_in_text.h"
#include "rummy/cards/hand_groups.h"

namespace {
size_t gAllocations = 0;
}

void* operator new(size_t size) {
    ++gAllocations;
    if (void* p = std::malloc(size ? size : 1)) return p;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++gAllocations;
    return std::malloc(size ? size : 1);
}
void operator delete(void* p) noexcept {
    std::free(p);
}
void operator delete(void* p, size_t) noexcept {
    std::free(p);
}

namespace cr {
namespace {

TEST(SteadyState, GroupingAHandAllocatesNothing) {
    WildRank seven(7);
    const CardList hands[] = {Hand("4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s 2h"),
                              Hand("4h * 6h 7h 8h 9s 9d 2c 5c Kd 3s 3d *"),
                              Hand("Ah Kh Jd 9c 8s 6d 4c 2s Qc 10d 5s 3h Kd 3c")};
    GinJokerInfinite rules;
    GinVodiGroups groups(true, 0);
    const auto groupAll = [&] {
        for (const CardList& hand : hands) {
            rules.GetCardsGroups(hand);
            groups.SetGroupData(hand, rules.GetGroupInfo(), false);
            groups.CalcResult();
        }
    };
    size_t before = gAllocations;
    groupAll();
    EXPECT_GT(gAllocations, before);  // the count works
    for (int i = 0; i < 20; ++i) groupAll();
    before = gAllocations;
    for (int i = 0; i < 20; ++i) groupAll();
    EXPECT_EQ(gAllocations, before);
}

}  // namespace
}  // namespace cr
