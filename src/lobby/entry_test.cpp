/*
 * Checks the order in which GinEntryUtil prepares, starts and connects a game, and what happens
 * for a game nobody registered. The entries and the connection below append a word to one shared
 * string at each call, and the tests compare that string with the expected sequence.
 */
#include <gtest/gtest.h>

#include "core/localization.h"
#include "core/shared_widgets.h"
#include "core/tips_message.h"
#include "core/ui_test.h"
#include "lobby/entry_util.h"

namespace cr {
namespace {

std::string sSteps;

template <int N>
struct Entry : GameEntryBase {
    std::shared_ptr<IGameStageMgr> GetState() override {
        sSteps += "state ";
        // The pointer owns an int but points to address N, which is only compared as a number and
        // must not be dereferenced. Enter can thus show whose stage was in the config when it ran:
        // "enter2" for Entry<2>.
        return std::shared_ptr<IGameStageMgr>(std::make_shared<int>(N), reinterpret_cast<IGameStageMgr*>(N));
    }
    std::shared_ptr<IGameViewCreator> GetCreator() override {
        sSteps += "creator ";
        return nullptr;
    }
    int Enter() override {
        sSteps += fmt::format("enter{} ", reinterpret_cast<intptr_t>(EnterGameConfigData::Get()->mGameStage.get()));
        return 0;
    }
};
struct Connection : IWebEntryConnect {
    void EntryConnect() override { sSteps += "connect "; }
    ~Connection() override { sSteps += "gone "; }
};

class EntryTest : public UiTest {
protected:
    EntryTest() {
        RegisterCoreWidgets();
        sSteps = "";
    }
};

TEST_F(EntryTest, AGameIsReadyBeforeItStartsAndBeforeItConnects) {
    GinEntryUtil::Regist<Entry<1>>(PlayMethodType::Play_13, {});
    GinEntryUtil::Regist<Entry<2>, Connection>(PlayMethodType::Play_Texas, {});
    EXPECT_TRUE(GinEntryUtil::Enter(PlayMethodType::Play_13));
    EXPECT_EQ(sSteps, "state creator enter1 ");
    sSteps = "";
    EXPECT_TRUE(GinEntryUtil::Enter(PlayMethodType::Play_Texas));
    EXPECT_TRUE(GinEntryUtil::Enter(PlayMethodType::Play_Texas));
    EXPECT_EQ(sSteps, "state creator enter2 connect state creator enter2 connect ")
        << "the old connection may be running";
    engine->Frame(0.03f);
    // Ending in a single "gone " means that the frame released one of the two connections while
    // the other is still held.
    EXPECT_TRUE(sSteps.ends_with("connect gone "));
}

TEST_F(EntryTest, WhatIsMissingOpensSoon) {
    Localization::ChangeLanguage("eng");
    const std::string soon = Localization::GetStr("OPENS_SOON");
    constexpr auto kNobodysGame = static_cast<PlayMethodType>(77);  // other tests leave the real ones registered
    EXPECT_FALSE(GinEntryUtil::Enter(kNobodysGame));
    EXPECT_TRUE(TipsMessage::IsHas(soon));
}

}  // namespace
}  // namespace cr
