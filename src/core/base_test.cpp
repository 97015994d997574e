/*
 * Tests the shared services: singletons, the message bus and what its messages carry, pools, small
 * containers, action tables, animation holders, timers and worker threads. Much of it does the
 * awkward thing on purpose: something is released, replaced or added from inside the very call
 * that is using it. Many tests let callbacks append letters to a log string, so that one
 * comparison checks who was called, how often and in which order. Frame and Wait move the time on,
 * so their places between the checks matter.
 */
#include "core/action_calls.h"

#include <gtest/gtest.h>
#include "core/android_back.h"
#include "core/animation_holder.h"
#include "core/collections.h"
#include "core/core_test.h"
#include "core/global_data.h"
#include "core/msg_mgr.h"
#include "core/pools.h"
#include "core/system_base.h"
#include "core/thread_mgr.h"
#include "core/ui_render_util.h"
#include "engine/count_new.h"
#include "engine/image.h"

namespace cr {
namespace {

using Base = CoreTest;

// The constructor and destructor keep sLiving equal to the number of objects alive, which shows up
// a second Purse.
struct Purse : Singleton<Purse> {
    int coins = 0, inits = 0;
    static inline int sLiving = 0;
    void Init() override { ++inits; }
    ~Purse() override { --sLiving; }

private:
    friend Singleton;
    Purse() { ++sLiving; }
};
// Its empty ReleaseIns is what lets the object, and its coins, outlast ReleaseAll.
struct Vault : Singleton<Vault> {
    int coins = 0;
    void ReleaseIns() override {}

private:
    friend Singleton;
    Vault() = default;
};
struct Clerk : MonoSingleton<Clerk> {
    int coins = 0;
};

TEST_F(Base, LogOutReleasesEveryServiceButThoseThatStay) {
    Purse::Instance()->coins = 3;
    Vault::Instance()->coins = 4;
    Clerk::Instance()->coins = 5;
    EXPECT_EQ(Purse::Instance()->inits, 1);
    EXPECT_TRUE(Node::FindInScene("vodi.Clerk"));
    SingleBase::ReleaseAll();
    MonoSingletonBase::ReleaseAll();
    // Looked up before the next Instance(), which makes the service anew.
    EXPECT_FALSE(Node::FindInScene("vodi.Clerk"));
    EXPECT_EQ(Purse::Instance()->coins, 0);
    EXPECT_EQ(Vault::Instance()->coins, 4);
    EXPECT_EQ(Clerk::Instance()->coins, 0);
    Clerk::Instance()->GetNode()->Destroy();
    EXPECT_TRUE(Clerk::isRelaseIns());
    EXPECT_NE(Clerk::Instance(), nullptr);
}

/// Asks for the other service while all are going.
struct Heir : Singleton<Heir> {
    void ReleaseIns() override {
        Purse::Instance()->coins = 7;
        Singleton::ReleaseIns();
    }

private:
    friend Singleton;
    Heir() = default;
};

// Heir writes 7 into Purse in the middle of ReleaseAll. Afterwards one Purse is alive and holds
// that 7, not the 3 from before, and one StaticRelease brings the count to 0: no Purse was made
// that nobody can reach.
TEST_F(Base, AServiceAskedForDuringTheLogOutLeavesNoSecondOne) {
    Purse::Instance()->coins = 3;
    Heir::Instance();
    SingleBase::ReleaseAll();
    Frame();
    EXPECT_EQ(Purse::sLiving, 1);
    EXPECT_EQ(Purse::Instance()->coins, 7);
    Purse::StaticRelease();
    Frame();
    EXPECT_EQ(Purse::sLiving, 0);
}

struct RoundRecord : IGlobalData {
    int turn = 0;
    int getGlobalDataKey() const override { return eRoundInfo; }
};
struct OtherRecord : IGlobalData {
    int getGlobalDataKey() const override { return eDeclareInfo; }
};

TEST_F(Base, APostCostsNoAllocation) {
    struct Counter : IMsg {
        int heard = 0;
        // ++heard starts at 1, so the comparison is false and the message goes on to the next
        // handler.
        bool HandleMsg(int, eMsg, const Extra&) override { return ++heard == 0; }
    };
    std::vector<Counter> handlers(20);
    auto* bus = MsgMgr::Instance();
    for (auto& h : handlers) bus->Regist(eMsg::eFreshUI, &h);
    // The first post is not counted, so the bus may allocate there what it keeps for later ones;
    // the second has to do without a single new.
    bus->SendMsg(0, eMsg::eFreshUI, 1);
    EXPECT_EQ(CountNew([&] { bus->SendMsg(0, eMsg::eFreshUI, 2); }), 0);
    EXPECT_EQ(handlers.back().heard, 2);
    for (auto& h : handlers) bus->UnRegist(eMsg::eFreshUI, &h);
}

// RoundRecord is made under eRoundInfo, the key it names itself. Asked for as OtherRecord, or
// under eChipNumber, it gives null, and the refused request leaves nothing under that key. SetData
// takes the key from the record, so the new one replaces the old and turn goes from 2 to 0.
TEST_F(Base, RecordsAreMadeOnceUnderTheirOwnKey) {
    auto* data = GlobalData::Instance();
    auto made = data->GetSingleData<RoundRecord>(eRoundInfo);
    made->turn = 2;
    EXPECT_EQ(data->GetSingleData<RoundRecord>(eRoundInfo), made);
    EXPECT_EQ(data->GetData<OtherRecord>(eRoundInfo), nullptr);
    EXPECT_EQ(data->GetSingleData<RoundRecord>(eChipNumber), nullptr);
    EXPECT_EQ(data->GetData(eChipNumber), nullptr);
    EXPECT_EQ(data->SetData(nullptr), -1);
    data->SetData(std::make_shared<RoundRecord>());
    EXPECT_EQ(data->GetSingleData<RoundRecord>(eRoundInfo)->turn, 0);
}

struct Listener : IMsg {
    std::string& log;
    std::string name;
    std::function<void(eMsg)> then;
    bool handles = false;
    Listener(std::string& l, std::string n) : log(l), name(std::move(n)) {}
    ~Listener() override {
        // Takes the listener off every message id from 0 to 1199, whichever it was registered for,
        // before its members are gone.
        for (int i = 0; i < 1200; ++i) MsgMgr::Instance()->UnRegist(static_cast<eMsg>(i), this);
    }
    bool HandleMsg(int, eMsg id, const Extra& extra) override {
        log += name;
        if (extra.Holds<int>()) log += std::to_string(extra.Number());
        if (auto t = then) t(id);  // it may replace itself
        return handles;
    }
};

TEST_F(Base, BusCallsInOrderOverACopy) {
    std::string log;
    auto* bus = MsgMgr::Instance();
    Listener a(log, "a"), b(log, "b"), c(log, "c");
    for (auto* l : {&a, &b, &a, &c}) bus->Regist(eMsg::eNew, l);
    bus->SendMsg(0, eMsg::eNew, 7);
    EXPECT_EQ(log, "a7b7c7");

    log.clear();
    // The outer post logs a, whose callback takes b off. The inner post reaches only a and c,
    // which makes aac. Then b is registered again, behind c, and the outer post goes on over its
    // own copy with b and c: aacbc. Clearing then first keeps the inner a from posting again.
    a.then = [&](eMsg) {
        bus->UnRegist(eMsg::eNew, &b);
        a.then = nullptr;
        bus->SendMsg(0, eMsg::eNew);
        bus->Regist(eMsg::eNew, &b);
    };
    bus->SendMsg(0, eMsg::eNew);
    EXPECT_EQ(log, "aacbc");

    log.clear();
    // The order is now a, c, b. As c reports the message as handled, b is not reached.
    c.handles = true;
    bus->SendMsg(0, eMsg::eNew);
    EXPECT_EQ(log, "ac");

    a.then = [&](eMsg id) { bus->SendMsg(0, id); };
    bus->SendMsg(0, eMsg::eNew);  // for ever, were it let
}

struct Guest : Component, IMsg {
    bool HandleMsg(int, eMsg, const Extra&) override { return ++heard == 0; }
    static inline int heard = 0;
};
class Waiter : public Singleton<Waiter>, public IMsg {
public:
    bool HandleMsg(int, eMsg, const Extra&) override { return ++heard == 0; }
    void Tick() { ++heard; }
    static inline int heard = 0;

private:
    friend Singleton;
    Waiter() = default;
};

// host comes first in the list and ends the three others from inside its handler: a plain object,
// a component and a singleton. The post then goes on, the back key is pressed and the timer bound
// to Waiter falls due, and none of the three may hear of it.
TEST_F(Base, WhoEndsLeavesEveryListByItself) {
    auto* bus = MsgMgr::Instance();
    std::string log;
    Guest::heard = Waiter::heard = 0;
    auto listener = std::make_unique<Listener>(log, "x");
    Node* n = Node::Create("guest");
    struct Host : IMsg {
        std::function<void()> close;
        // The comma runs close and returns false, so the post goes on to those that have just
        // ended.
        bool HandleMsg(int, eMsg, const Extra&) override { return close(), false; }
    } host;
    host.close = [&] {
        listener.reset();
        n->Destroy();
        Waiter::StaticRelease();
        Frame();  // and their memory is gone too
    };
    After(0.01f, {Waiter::Instance(), &Waiter::Tick});
    for (IMsg* m : std::initializer_list<IMsg*>{&host, listener.get(), n->Add<Guest>(), Waiter::Instance()}) {
        bus->Regist(eMsg::eNew, m);
        if (m != &host) AndroidBackInvoke::Regist(m);
    }
    bus->SendMsg(0, eMsg::eNew);
    AndroidBackInvoke::DoBack();
    Frame(1);
    EXPECT_EQ(log, "");
    EXPECT_EQ(Guest::heard + Waiter::heard, 0);
    bus->UnRegist(eMsg::eNew, &host);
}

TEST(Extra, KeepsItsKind) {
    std::string text = "who";
    RoundRecord r;
    EXPECT_EQ(Extra(eMsg::eNew).Number(), 1000);
    EXPECT_EQ(Extra(true).Number(), 1);
    EXPECT_EQ(Extra(text).Text(), "who");
    EXPECT_EQ(Extra(r).As<RoundRecord>(), &r);
    EXPECT_EQ(Extra(&r).As<RoundRecord>(), &r);
    EXPECT_EQ(Extra(&r).As<OtherRecord>(), nullptr);
    EXPECT_TRUE(Extra().Holds<void>());
}

struct Pot : SystemBase {
    int heard = 0;
    std::shared_ptr<Pot>* self = nullptr;
    std::span<const eMsg> Hears() const override {
        static constexpr eMsg kHeard[] = {eMsg::eNew};
        return kHeard;
    }
    // The count converts to true from 1 on, so the first Pot to hear a message ends it for the
    // others.
    bool HandleMsgSub(int, eMsg, const Extra&) override { return ++heard; }
    void EndGame() override {
        SystemBase::EndGame();
        if (self) self->reset();
        // Written after self was reset: the object has to outlive its last outside owner until
        // EndGame returns.
        heard = 100;
    }
};

// Fits<A, B> tells at compile time whether A may be sent where the message expects B. Sending
// nothing fits an optional, but not an int; bool and int do not mix; a pointer fits its own class,
// but not the base. A script can still send the wrong kind, which reads as 0 or as an empty text,
// while a missing card reads as -1 through value_or.
TEST(Extra, ComesAsTheRowOfItsMessageSays) {
    static_assert(Fits<int, int>() && Fits<eMsg, int>() && Fits<const char*, std::string_view>() && Fits<bool, bool>());
    static_assert(Fits<void, void>() && Fits<void, std::optional<int>>() && Fits<int, std::optional<int>>());
    static_assert(!Fits<int, void>() && !Fits<void, int>() && !Fits<bool, int>() && !Fits<int, bool>());
    static_assert(!Fits<std::string, int>() && !Fits<int, std::string_view>() && !Fits<int, std::string>());
    static_assert(Fits<Pot*, Pot>() && Fits<Pot, Pot>() && !Fits<Pot*, SystemBase>() && !Fits<SystemBase, Pot>());

    struct Ear : IMsg {
        bool HandleMsg(int, eMsg id, const Extra& extra) override {
            if (id == eMsg::eFreshCards) heard += fmt::format("card {} ", Read<eMsg::eFreshCards>(extra).value_or(-1));
            if (id == eMsg::eRivalDeclared) heard += fmt::format("who {} ", Read<eMsg::eRivalDeclared>(extra));
            return false;
        }
        std::string heard;
    } ear;
    for (eMsg id : {eMsg::eFreshCards, eMsg::eRivalDeclared}) MsgMgr::Instance()->Regist(id, &ear);
    Tell(eMsg::eFreshCards, 17);
    Tell(eMsg::eFreshCards);
    Tell(eMsg::eRivalDeclared, std::string("ann"));
    TellFromScript(0, eMsg::eFreshCards, "no card");
    TellFromScript(0, eMsg::eRivalDeclared, 12);
    EXPECT_EQ(ear.heard, "card 17 card -1 who ann card 0 who  ");
}

TEST_F(Base, SystemsRegisterWholeAndEndInsideTheirOwnHandler) {
    auto a = MakeSystem<Pot>(), b = MakeSystem<Pot>();
    auto* bus = MsgMgr::Instance();
    bus->SendMsg(0, eMsg::eNew);
    EXPECT_EQ(a->heard + b->heard, 1);
    // a lets go of itself during eGameOver, and b still has to get the message. b stands at 100
    // then and stays there, since after EndGame it no longer hears eNew.
    a->self = &a;
    bus->SendMsg(0, eMsg::eGameOver);
    EXPECT_EQ(a, nullptr);
    EXPECT_EQ(b->heard, 100);
    bus->SendMsg(0, eMsg::eNew);
    EXPECT_EQ(b->heard, 100);
    Frame();
}

// Traced: fb, then ~b as c takes id 9, Fc, Da. The replaced part is destroyed without a D, and so
// are a and c at the end of the block. The count is 2 although the highest id is 9.
TEST(ScreenModules, AreKeptByTheirIdAndNeverDisposedUnasked) {
    struct Part : IUIFre {
        Part(std::string& log, char name) : log(log), name(name) {}
        ~Part() override { log += {'~', name}; }
        void Fresh() override { log += {'f', name}; }
        void ForceFresh() override { log += {'F', name}; }
        void Dispose() override { log += {'D', name}; }
        std::string& log;
        char name;
    };
    std::string log;
    {
        FuncUiBase parts;
        parts.SetUi(0, std::make_shared<Part>(log, 'a'));
        parts.SetUi(9, std::make_shared<Part>(log, 'b'));
        EXPECT_EQ(parts.GetUiModule(5), nullptr);
        parts.GetUiModule(9)->Fresh();
        parts.SetUi(9, std::make_shared<Part>(log, 'c'));
        parts.GetUiModule(9)->ForceFresh();
        parts.GetUiModule(0)->Dispose();
        EXPECT_EQ(parts.GetUiModuleEleCount(), 2);
        EXPECT_EQ(std::exchange(log, {}), "fb~bFcDa");
    }
    EXPECT_TRUE(log == "~a~c" || log == "~c~a") << log;
}

TEST_F(Base, PoolsNeverHaveTwoHolders) {
    ObjectPool<std::vector<int>> pool(nullptr, [](std::vector<int>& list) { list.clear(); });
    auto* list = pool.Get();
    list->push_back(1);
    pool.Release(list);
    auto* other = pool.Get();
    EXPECT_EQ(other, list);
    EXPECT_TRUE(other->empty());
    auto* third = pool.Get();
    pool.Release(third);
    pool.Release(other);
    pool.Release(other);
    // other was given back twice but may lie in the pool only once: the two calls would otherwise
    // get the same list.
    EXPECT_NE(pool.Get(), pool.Get());

    std::vector<int> numbers{1, 2};
    const int* memory = numbers.data();
    ListPool<int>::Release(std::move(numbers));
    numbers = ListPool<int>::Get();
    EXPECT_TRUE(numbers.empty());
    EXPECT_EQ(numbers.data(), memory);

    struct Meld : ICustomCache {
        void CacheInit() override { cards = 0; }
        // The object hands itself back. CacheInit has to run again before it is next handed out,
        // which turns the 3 into 0.
        void CacheDispose() override { NewTypePool<Meld>::OnRelease(this); }
        int cards = -1;
    };
    Meld *first = NewTypePool<Meld>::Get(), *second = NewTypePool<Meld>::Get();
    EXPECT_NE(first, second);
    EXPECT_EQ(first->cards, 0);
    first->cards = 3;
    LogLines log;
    first->CacheDispose();
    NewTypePool<Meld>::OnRelease(nullptr);
    EXPECT_EQ(NewTypePool<Meld>::Get(), first);
    EXPECT_EQ(first->cards, 0) << "made ready each time";
    EXPECT_EQ(log.All(), "");
}

TEST(Collections, KeepTheirOrder) {
    IndexedSet<char> set(4);
    for (char c : {'A', 'B', 'C', 'D', 'D'}) set.Add(c);
    // The last element fills the gap: A B C D becomes A D C, and the index of D has to change from
    // 3 to 1. The second D was not added.
    EXPECT_TRUE(set.Remove('B'));
    EXPECT_EQ(std::string(set.begin(), set.end()), "ADC");
    EXPECT_EQ(set.IndexOf('D'), 1);
    set.Sort([](char a, char b) { return a > b; });
    EXPECT_EQ(set.IndexOf('D'), 0);

    BenarySearchList<int> sorted(4, [](const int& a, const int& b) { return a - b; });
    for (int i : {4, 1, 5, 2, 3, 9, 0}) sorted.Add(i);
    std::string text;
    for (int i = 0; i < sorted.Count(); ++i) text += std::to_string(sorted[i]);
    EXPECT_EQ(text, "0123459");

    WarpList<std::string> names(2);
    auto begins = [](char c) { return [c](const std::string& name) { return name[0] == c; }; };
    // No name begins with x, so all four are added. With begins('b') the first match is replaced
    // instead: bo becomes ben and bea stays.
    for (const char* name : {"ann", "bo", "bea", "cy"}) names.AddOrFresh(name, begins('x'));
    names.AddOrFresh("ben", begins('b'));
    EXPECT_EQ(names.GetItems(), (std::vector<std::string>{"ann", "ben", "bea", "cy"}));
    EXPECT_EQ(names.GetItem(begins('b')), &names[1]);
    names.RemoveItem(begins('b'));  // neighbours: the second moves into the place of the first
    EXPECT_EQ(names.GetItemIndex(begins('c')), 1);
    EXPECT_EQ(names.GetItemIndex(begins('b')), -1);
    EXPECT_EQ(names.GetItem(begins('b')), nullptr);
    names.Clear();
    EXPECT_EQ(names.Count(), 0);
}

TEST(Collections, TwoKeysNameOneValue) {
    MultiKeyDictionary<int, std::string, int> points;
    points[1]["ace"] = 10;
    points[2]["two"] = 2;
    EXPECT_TRUE(points.ContainsKey(1, "ace"));
    EXPECT_FALSE(points.ContainsKey(1, "two"));
    EXPECT_FALSE(points.ContainsKey(3, "ace"));
    EXPECT_TRUE(points[3].empty());
    EXPECT_EQ(points[1], (std::map<std::string, int>{{"ace", 10}}));
}

// In the second part one action stands under the keys 4 and 8 and shares d: whichever runs first
// sets isDown, and the other does nothing until the test sets it back.
TEST(ActionCalls, RunOnceUnderWhicheverNameComesFirst) {
    SingleActionCalls calls;
    std::string log;
    calls.AddAction(3, 17, [&] { log += "a"; });
    calls.AddAction(3, 17, [&] { log += "b"; });
    calls.DoAllAction(3);
    EXPECT_EQ(log, "b");
    auto d = std::make_shared<SingleActionCallUtil::TranseData>();
    SingleActionCallUtil::AddSingleDownAction(calls, {4, 8}, 1, d, [&] { log += "c"; });
    calls.DoAllAction(4);
    calls.DoAllAction(8);
    EXPECT_EQ(log, "bc");
    d->isDown = false;
    calls.DoAllActionWithClear(8);
    calls.DoAllAction(8);
    EXPECT_EQ(log, "bcc");
    d->isDown = false;
    SingleActionCallUtil::AddSingleDownAction(calls, {4, 8}, 1, d, [&] {
        log += "d";
        // Runs the same action from within itself by its other key. isDown has to be set before
        // the action starts, or d would be logged again; the length limit ends the recursion in
        // that case.
        if (log.size() < 9) calls.DoAllAction(8);
    });
    calls.DoAllAction(4);
    EXPECT_EQ(log, "bccd");
}

TEST(ActionCalls, PositionsMayBeTexts) {
    SingleActionCallsKeyStr calls;
    std::string log;
    // The second a replaces the first in its place, and A is a position of its own, as case
    // counts.
    for (const char* pos : {"a", "A", "b", "c", "a"}) calls.AddAction(1, pos, [&log, pos] { log += pos; });
    calls.DoAllAction(1);
    EXPECT_EQ(std::exchange(log, {}), "aAbc");
    calls.ClearAction(1, "A");
    calls.DoAllActionWithClear(1);
    calls.DoAllAction(1);
    EXPECT_EQ(std::exchange(log, {}), "acb") << "the last takes the free place";

    auto d = std::make_shared<SingleActionCallsKeyStrUtil::TranseData>();
    SingleActionCallsKeyStrUtil::AddSingleDownAction(calls, 2, "once", d, [&] { log += "!"; });
    SingleActionCallsKeyStrUtil::DoAction(calls, 2, "Once");
    EXPECT_EQ(log, "");
    for (int i = 0; i < 2; ++i) SingleActionCallsKeyStrUtil::DoAction(calls, 2, "once");
    EXPECT_EQ(log, "!");
    calls.ClearAction(2);
    EXPECT_FALSE(calls.GetAction(2, "once"));
}

// The first action destroys the table that is running it, and no second one may run after that, so
// neither letter comes twice.
TEST(ActionCalls, EndWithTheTableThatOneOfThemCloses) {
    auto calls = std::make_unique<SingleActionCalls>();
    auto slots = std::make_unique<ActionCalls>(1);
    std::string log;
    for (int pos : {1, 2}) {
        calls->AddAction(1, pos, [&] { log += "a", calls.reset(); });
        slots->AddAc([&] { log += "b", slots.reset(); }, 0);
    }
    calls->DoAllActionWithClear(1);
    slots->DoAcClear(0);
    EXPECT_EQ(log, "ab");
}

TEST(ActionCalls, WhatIsAddedMeanwhileIsNeitherLostNorRunForEver) {
    SingleActionCalls calls;
    ActionCalls slots(1);
    std::string log;
    std::function<void()> again = [&] {
        log += "a";
        calls.AddAction(1, 1, again);
        calls.AddAction(1, 3, [&] { log += "c"; });
        calls.ClearAction(1, 2);
    };
    calls.AddAction(1, 1, again);
    calls.AddAction(1, 2, [&] { log += "b"; });
    // The pass logs a, skips b, which again has just cleared, and runs the newly added c. The
    // renewed action at position 1 waits for the next call, or the pass would not end.
    calls.DoAllActionWithClear(1);
    EXPECT_EQ(log, "ac");
    EXPECT_FALSE(calls.GetAction(1, 3));
    SingleActionCallUtil::DoAction(calls, 1, 1);
    SingleActionCallUtil::DoAction(calls, 7, 1);
    EXPECT_EQ(log, "aca");

    log.clear();
    // The inner action is added while its slot is being run and cleared. It has to survive that
    // clearing and, over the two calls, run once.
    slots.AddAc([&] { slots.AddAc([&] { log += "b"; }, 0); }, 0);
    slots.DoAcClear(0);
    slots.DoAcClear(0);
    EXPECT_EQ(log, "b");

    calls = {};
    for (int pos : {1, 2, 3}) calls.AddAction(5, pos, [&log, pos] { log += std::to_string(pos); });
    // The last takes the place of the first, so 1, 2, 3 becomes 3, 2 and the log grows by 32.
    calls.ClearAction(5, 1);
    calls.DoAllAction(5);
    EXPECT_EQ(log, "b32");
    calls.ClearAction(5, 3);
    calls.DoAllAction(5);
    calls.ClearAction(5);
    calls.DoAllAction(5);
    EXPECT_EQ(log, "b322");
}

// --- Animation holders

TEST_F(Base, AnObjectHasOneHolderAndOneAnimation) {
    Node* n = Node::Create("card");
    auto at = [&] { return n->GetLocalPosition().x; };
    auto moveTo = [&](float x) { return MoveLocalTo(n, {x, 0, 0}, 1); };
    auto* single = SingleAnimation::Get(n);
    EXPECT_EQ(SingleAnimation::Get(n), single);
    single->ShowAni(moveTo(10));
    Frame();
    single->ShowAni(moveTo(20), true);
    EXPECT_EQ(at(), 10) << "the former one jumped to its end";
    Frame();
    single->ClearAni();
    const float stopped = at();
    EXPECT_TRUE(stopped > 10 && stopped < 20);
    Wait(1.2);
    EXPECT_EQ(at(), stopped);

    int steps = 0;
    // steps comes as a parameter, since the captures of a coroutine lambda live in the lambda
    // object and not in the coroutine's own frame.
    auto count = [](int& steps) -> Routine {
        for (;;) {
            ++steps;
            co_await NextFrame();
        }
    };
    n->SetActive(false);
    single->ShowAni(moveTo(25));
    single->ShowAni(count(steps));
    EXPECT_EQ(steps, 1) << "it was switched on for that";
    Frame();
    EXPECT_EQ(at(), stopped) << "a routine replaces a movement";
    steps = 1;
    single->ShowAni(moveTo(30));
    Frame();
    EXPECT_EQ(steps, 1);

    // Taking the other kind of holder removes the first, with what it was showing. The movement to
    // 30 stops where it is, and further down the one to 50 is dropped at 40 in the same way.
    auto* many = MultiAnimation::Get(n);
    EXPECT_FALSE(n->Get<SingleAnimation>());
    const float left = at();
    Wait(1.2);
    EXPECT_EQ(at(), left) << "it went with its holder";
    many->ShowAni(moveTo(40));
    many->ShowAni(ScaleTo(n, Vec3(3), 1));
    Frame();
    many->ClearAni(true);
    EXPECT_EQ(at(), 40);
    EXPECT_EQ(n->GetLocalScale().x, 3);
    many->ShowAni(moveTo(50));
    SingleAnimation::Get(n);
    EXPECT_FALSE(n->Get<MultiAnimation>());
    Frame();
    EXPECT_EQ(at(), 40);
}

// Showing b with a jump to the end completes the delay, whose callback shows a in the middle of
// that call; b, from the outer call, wins. In the second half the callback destroys the node, and
// c is not shown at all.
TEST_F(Base, TheEndOfAnAnimationMayShowAnotherOrEndTheObject) {
    Node* n = Node::Create("card");
    auto* single = SingleAnimation::Get(n);
    std::string log;
    auto write = [&](char c) { return ValueTo(0, 1, 1, [&log, c](float) { log += c; }); };
    single->ShowAni(After(1, [&] { single->ShowAni(write('a')); }));
    single->ShowAni(write('b'), true);
    Frame();
    EXPECT_EQ(log, "b");
    single->ShowAni(After(1, [n] { n->Destroy(); }));
    single->ShowAni(write('c'), true);
    Frame();
    EXPECT_EQ(log, "b");
}

// An object keeps one action: setting b runs a at once, and the destruction runs b.
TEST_F(Base, ADestroyCallRunsEachActionOnce) {
    Node* n = Node::Create("card");
    std::string log;
    DestroyCall::Get(n)->DestoryAc([&] { log += "a"; });
    DestroyCall::Get(n)->DestoryAc([&] { log += "b"; });
    EXPECT_EQ(log, "a");
    n->Destroy();
    EXPECT_EQ(log, "ab");
}

TEST_F(Base, PooledObjectsComeBackOnceAndClean) {
    struct Cards {};
    using Pool = GameObjectPool<Cards>;
    Node* root = Node::Create("pool");
    Pool::SetPool(
        [root] {
            Node* card = Node::CreateRect("card", root);
            card->SetLocalScale(.5f);
            Node::CreateRect("face", card)->Add<Image>();
            card->Add<OpacityGroup>();
            return card;
        },
        [](Node*) {});
    Node* card = Pool::Get();
    Node* face = card->Find("face");
    auto* image = face->Get<Image>();
    // What is changed from here on has to be back when the card is taken again: at the values its
    // maker gave, such as scale .5, not at general defaults.
    card->SetLocalScale(2);
    card->SetLocalEuler({0, 180, 0});
    card->Get<OpacityGroup>()->SetAlpha(0);
    image->SetAlpha(0);
    UIRenderUtil::ChangeAll(card, UIRenderUtil::eGray | UIRenderUtil::eMulColor, true);
    MoveAnchoredTo(face, {50, 0}, 1);
    int lates = 0;  // of what belongs to the object only through its holder
    SingleAnimation::Get(card)->ShowAni(After(1, [&] { ++lates; }));
    MultiAnimation::Get(face)->ShowAni(After(1, [&] { ++lates; }));
    Frame();
    // Given back three times, twice before a frame and once after it, the card still counts once.
    // The second Get must therefore give another one.
    Pool::Release(card);
    Pool::Release(card);
    Frame();
    Pool::Release(card);
    Wait(.5);
    EXPECT_EQ(Pool::CountIdle(), 1);
    EXPECT_EQ(Pool::Get(), card);
    EXPECT_NE(Pool::Get(), card);
    EXPECT_EQ(card->GetLocalScale(), Vec3(.5f));
    EXPECT_EQ(card->GetLocalEuler(), Vec3(0));
    EXPECT_EQ(card->Get<OpacityGroup>()->GetAlpha(), 1);
    EXPECT_EQ(face->GetAnchoredPosition(), Vec2(0));
    EXPECT_EQ(image->GetColor(), Color::White());
    EXPECT_EQ(image->GetTint(), Color::White());
    EXPECT_EQ(UIRenderUtil::GetCurrentInfo(image), 0);
    Wait(1);
    EXPECT_EQ(lates, 0);
    Pool::Release(card);
    Frame();
    EXPECT_EQ(Pool::Get(), card) << "as often as it is wanted";
}

TEST_F(Base, TimersFireOnceWhenDue) {
    std::string log;
    // A delay of 0 still means the next frame: nothing is logged within AddTimer, and b, added
    // while a fires, comes one frame later.
    TimerNew::AddTimer(0, [&] {
        log += "a";
        TimerNew::AddTimer(0, [&] { log += "b"; });
    });
    uint64_t late = TimerNew::AddTimer(10, [&] { log += "c"; });
    EXPECT_EQ(log, "");
    Frame();
    EXPECT_EQ(log, "a");
    Frame();
    EXPECT_EQ(log, "ab");
    TimerNew::RemoveTimer(late);
    EXPECT_EQ(late, TimerNew::kNone);
    now += 20;
    Frame();
    EXPECT_EQ(log, "ab");
}

TEST_F(Base, WorkersSeeTheirStopFlag) {
    auto* threads = ThreadMgr::Instance();
    // The worker asks with the record it is given, since th may not be assigned yet when it
    // starts.
    auto th = threads->CreateThread([threads](const ThreadData& me) {
        while (!threads->IsNeedBreak(me)) std::this_thread::yield();
    });
    EXPECT_FALSE(threads->IsNeedBreak(*th));
    threads->AbortThread(th);
    EXPECT_TRUE(threads->IsNeedBreak(*th));
    threads->StopAll();
    EXPECT_FALSE(th->mThread.joinable());

    // One that ended by itself is let go when the next ones start.
    th = threads->CreateThread([](const ThreadData&) {});
    // When the worker ends is not known, so new threads are started until one of these starts has
    // joined it, 1000 at most.
    for (int i = 0; i < 1000 && th->mThread.joinable(); ++i) threads->CreateThread([](const ThreadData&) {});
    EXPECT_FALSE(th->mThread.joinable());
    EXPECT_TRUE(threads->IsNeedBreak(*th));
}

}  // namespace
}  // namespace cr
