/*
 * Pins down how Ref, Delegate and Event behave when objects end or listeners change during a call.
 */
#include "engine/delegate.h"

#include <gtest/gtest.h>

#include <map>

namespace cr {
namespace {

struct Thing : Tracked {
    int calls = 0;
    void Hit() { ++calls; }
    void End() { EndLife(); }
};

TEST(Ref, ReadsAsNoneAfterTheEndAndStaysAKey) {
    auto a = std::make_unique<Thing>();
    Ref<Thing> r(a.get()), same(a.get());
    std::map<Ref<Thing>, int> map{{r, 1}};
    a->End();
    EXPECT_EQ(r.Get(), nullptr);
    EXPECT_TRUE(r == same);
    a.reset();
    auto b = std::make_unique<Thing>();
    EXPECT_FALSE(Ref<Thing>(b.get()) == r);
    // The entry is still found after its object is freed, so a Ref can stay in a map.
    EXPECT_EQ(map.count(same), 1u);
}

TEST(Delegate, ComparesByObjectAndMethodAndIgnoresTheDead) {
    auto a = std::make_unique<Thing>();
    Action d(a.get(), &Thing::Hit);
    EXPECT_TRUE(d == Action(a.get(), &Thing::Hit));
    EXPECT_FALSE(d == Action(a.get(), &Thing::End));
    Action f = [] {};
    EXPECT_TRUE(f == Action(f));
    EXPECT_FALSE(f == Action([] {}));
    d();
    EXPECT_EQ(a->calls, 1);
    a.reset();
    d();
}

TEST(Event, ListenersChangeEachOtherWhileItIsRaised) {
    Event<> e;
    std::string log;
    Action second = [&] { log += "b"; };
    e.Add([&] {
        log += "a";
        e.Remove(second);
        e.Add([&] { log += "c"; });
    });
    e.Add(second);
    e();
    // The first listener removed the second before its turn, and one added during a raise waits
    // for the next.
    EXPECT_EQ(log, "a");
    e();
    // This raise calls "a" and the "c" added before; the new "c" waits again.
    EXPECT_EQ(log, "aac");
}

}  // namespace
}  // namespace cr
