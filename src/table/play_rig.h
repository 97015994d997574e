#pragma once
// A player at the tables of the stand-in server, without the table's view: what the flow knows must be what the server
// knows.
#include <gmock/gmock.h>

#include <random>

#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "net/net_mgr.h"
#include "table/scene.h"

namespace cr {

using enum eMsgId;

/// view: the table's, which stays closed.
class TableRig : public ServerRig {
protected:
    TableRig(void (*registGame)(), const char* view, EngineConfig c = {}) : ServerRig(std::move(c)) {
        SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
        registGame();
        UIManager::RegistView(view, nullptr);
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !Role().empty(); }));
        all.GetHost().Do([&] {
            all.GetTables().mPace = 100;
            EXPECT_TRUE(all.GetPlayers().Pay(Role(), 40'000, 0, 10'000'000));
        });
    }

    /// Asks for a seat at the game's smallest table.
    static void AskForSeat(PlayMethodType game) {
        GameChoice::Get().mCurChooseGameType = game;
        GameChoice::Get().mCurPointIndex = 0;
        const bool isTournament = game == PlayMethodType::Play_13PRIX;
        ASSERT_TRUE(isTournament ? GinEntryUtil::enter13PRIX() : GinEntryUtil::EnterGame(0, false));
    }

    static std::vector<int> Sorted(std::vector<int> cards) {
        std::ranges::sort(cards);
        return cards;
    }

    void Pass(double seconds = 0.05) { ServerRig::Pass(seconds); }
    /// What was asked is answered, and what was said has arrived, before more time is gone.
    void Settle() {
        LetOthersFinish();
        Frame();
    }
    template <class F>
    [[nodiscard]] bool Passes(F holds) {
        return Until([&] {
            if (holds()) return true;
            Pass();
            Settle();
            return false;
        });
    }

    // --- What goes wrong between the player and the server, at random moments

    virtual bool IsAtTable() const = 0;
    virtual void Quit() {}
    virtual void EnterAgain() {}  ///< SetGold has run
    virtual void Move() {}        ///< does something that the player may do now

    bool Chance(int percent) { return static_cast<int>(mRandom() % 100) < percent; }

    /// Neither too poor nor too rich for the smallest table.
    void SetGold() {
        constexpr int kGold = 50'000;
        all.GetHost().Do([&] {
            const int64_t gold = all.GetPlayers().Find(Role())->gold();
            EXPECT_TRUE(all.GetPlayers().Pay(Role(), kGold - gold));
        });
    }
    /// Who was turned away waits until the lobby has said whether he sits elsewhere.
    void ComeBack() {
        EXPECT_TRUE(Until([] { return !GameLobby::Instance()->IsConnecting(); }, 0.01));
        if (IsAtTable()) return;
        SetGold();
        EnterAgain();
    }
    /// The client ends without a word, and is started again.
    void Restart() {
        if (!IsAtTable()) return;
        Quit();
        EXPECT_TRUE(Until([&] { return GetTableLinks().empty(); }, 0.01));  // the server knows it
        ComeBack();
    }
    /// Left in peace, the client comes to know what the server knows.
    [[nodiscard]] virtual bool Agrees() = 0;
    /// Answers that are late still come.
    template <class F>
    [[nodiscard]] bool AgreesOnce(F holds) {
        return Until([&] {
            all.GetHost().Advance(0.002);
            if (holds()) return true;
            Frame(0.01);
            Settle();
            return false;
        });
    }
    /// Some of these words come twice.
    void Repeat(eMsgId first, eMsgId last) {
        const auto web = NetMgr::Instance()->GetGameWeb();
        if (!web || web->mGetMsgHook) return;
        web->mGetMsgHook = [=, this](const S2CMsgData& data) {
            if (data.ms >= first && data.ms <= last && Chance(5)) NetMgr::Instance()->AddServerMsg(data);
        };
    }
    /// What the client may ask of the server, to be refused, and the answers that may come late.
    struct Words {
        std::vector<eMsgId> asks, answers;
    };
    virtual Words GetWords() const = 0;

    void Spoil() {
        const Words words = GetWords();
        const size_t kind = mRandom() % (words.asks.size() + words.answers.size() + 4);
        if (kind < words.asks.size()) {
            all.GetHost().Do([&] { all.GetTables().Deny(words.asks[kind], 1); });
        } else if (const size_t late = kind - words.asks.size(); late < words.answers.size()) {
            all.GetServer().Spoil(words.answers[late], {standin::Fault::eDelay, 1, 0.1});
        } else if (late == words.answers.size()) {
            Restart();
        } else if (late < words.answers.size() + 3) {
            CutLink();
        }
    }
    /// Rounds of the game, with all that can go wrong. check: whenever client and server agree.
    void PlayInTrouble(int rounds, const std::function<void(const Truth&)>& check) {
        ComeBack();
        while (mStarted < rounds) {
            if (!IsAtTable()) ComeBack();  // a link that breaks too often is given up
            if (Chance(2)) Spoil();
            Move();
            if (HasFatalFailure()) return;
            Pass();
            if (!Chance(20)) continue;
            ASSERT_TRUE(Agrees()) << "in round " << mStarted;
            const Truth truth = GetTruth();
            EXPECT_EQ(truth.moved, -(truth.pot + truth.kept));
            check(truth);
            if (HasFatalFailure()) return;
        }
    }

    int mStarted = 0;  ///< rounds
    std::mt19937 mRandom{13};
};

}  // namespace cr
