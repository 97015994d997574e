/*
 * Stands in for the running game: one object is the game's data, the holder of its results and a
 * listener for messages, so that the views read made-up records and tests can look at what the
 * views did with it. The constructor sets up login, rival and views, which the pages need before
 * they open. MakeRound then gives a settlement that OpenBoard lays out on a bare table, and
 * EndGame opens the result page over such a table. What comes back is kept in told, newRounds and
 * quits.
 */
#pragma once
// A 10-card game that has come to the end of a round, for tests that look at its results or take them apart.
#include "contracts/game_rummy.pb.h"
#include "engine/text.h"
#include "lobby/game_lobby.h"
#include "rummy/gin10/results/game_result.h"
#include "rummy/gin10/results/gin_jiesuan_view.h"
#include "table/scripted_client.h"

namespace cr {

/// In place of the table that holds the board.
struct FakeGinTable : UIBase {
    bool IsAutoDisable() const override { return false; }
};

class FakeGin : public ScriptedClient, public IGameData, public IGinResults, public IMsg {
public:
    // A card is its suit's base plus its rank: kHeart + 4 = 68 is the four of hearts, kSpade + 13
    // = 61 the king of spades. With 16 between the bases, ranks 1 to 13 can't run into the next
    // suit.
    static constexpr int kClub = 16, kDiamond = 32, kSpade = 48, kHeart = 64;

    explicit FakeGin(int width = 1280, int height = 720, const char* language = "eng", bool draws = false)
        : ScriptedClient(width, height, language, draws) {
        auto login = std::make_shared<gin::role::LoginRsp>();
        login->mutable_playeinfo()->set_roleid("10");
        login->mutable_playeinfo()->mutable_headinfo()->set_name("Asha");
        login->mutable_playeinfo()->mutable_headinfo()->set_icon(3);
        login->mutable_playeinfo()->set_gold(125'000);
        RoleInfo::Instance()->SetLoginRsp(login);
        GameLobby::Instance()->mLoginRsp = login;
        UIManager::RegistView<GinJiesuanResult_view>();
        UIManager::RegistView<FakeGinTable>("ginJiesuanView");
        auto record = std::make_shared<GameDataRecord>();
        record->mGame = this;
        GlobalData::Instance()->SetData(record);
        gin::game::GamePlayer rival;
        rival.set_pos(1);
        FillRival(*rival.mutable_info());
        players.Add(std::make_shared<WarpPlayer>(rival));
        for (eMsg id : {eMsg::eGin10GameBegin, eMsg::eShowGinJiesuanResultView}) MsgMgr::Instance()->Regist(id, this);
    }
    // The views go first, while the object is still whole: the result page writes to the holder of
    // the results when it is released. Then the record gives up its pointer, which could otherwise
    // outlive the object.
    ~FakeGin() override {
        UIManager::Instance()->CloseAll(true);
        if (auto record = GlobalData::Instance()->GetData<GameDataRecord>(eGameData)) record->mGame = nullptr;
    }

    static void FillRival(gin::common::PlayerInfo& info) {
        info.set_roleid("11");
        info.set_gold(51'900);
        info.mutable_headinfo()->set_name("Vikram Raghunathan");
        info.mutable_headinfo()->set_icon(6);
    }
    /// The other one knocked, or the player did, and two cards were laid off.
    static gin::game::GinRummyRoundSettle MakeRound(bool isOwnKnock = true) {
        gin::game::GinRummyRoundSettle s;
        auto fill = [](gin::game::CardGroup* group, std::initializer_list<int> cards) {
            for (int card : cards) group->add_cards(card);
        };
        auto* knock = isOwnKnock ? s.mutable_own_card_group() : s.mutable_op_card_group();
        fill(knock->Add(), {kHeart + 4, kHeart + 5, kHeart + 6});
        fill(knock->Add(), {kClub + 9, kDiamond + 9, kSpade + 9});
        fill(knock->Add(), {kSpade + 11, kSpade + 12, kSpade + 13});
        fill(isOwnKnock ? s.mutable_own_dead() : s.mutable_op_dead(), {kClub + 2});
        auto* rest = isOwnKnock ? s.mutable_op_card_group() : s.mutable_own_card_group();
        fill(rest->Add(), {kDiamond + 1, kDiamond + 2, kDiamond + 3, kDiamond + 4});
        // Ten cards together with the run above. These six count 3 + 9 + 7 + 10 + 2 + 5 = 36; the
        // two laid off below take away 12, which leaves the 24 points set further down. The
        // knocker's two of clubs makes the 2.
        fill(isOwnKnock ? s.mutable_op_dead() : s.mutable_own_dead(),
             {kHeart + 3, kHeart + 9, kClub + 7, kDiamond + 12, kSpade + 2, kClub + 5});
        // The three of hearts goes to meld 0, in front of the four; the nine of hearts joins the
        // nines, meld 1. The index counts the knocker's melds in the order in which they were
        // added, so the order of the fills above matters.
        for (auto [card, group, dir] : {std::array{kHeart + 3, 0, 0}, std::array{kHeart + 9, 1, 1}}) {
            auto& fix = *s.add_fixed_group();
            fix.set_data(card);
            fix.set_group_index(group);
            fix.set_dir(dir);
        }
        s.set_is_own_jiesuan(isOwnKnock);
        s.set_is_own_win(isOwnKnock);
        s.set_is_game_over(false);
        s.set_is_gin(false);
        s.set_own_round_point(isOwnKnock ? 2 : 24);
        s.set_op_round_point(isOwnKnock ? 24 : 2);
        s.set_own_total_point(isOwnKnock ? 40 : 18);
        s.set_op_total_point(isOwnKnock ? 11 : 33);
        return s;
    }
    /// Told before the last round's board is there.
    void EndGame(bool isWon, bool isQuit = false) {
        gin::game::GinRummyGameOver over;
        over.set_game(4000);
        over.set_jackpot(25'000);
        over.set_total_win(29'000);
        over.set_is_own_win(isWon);
        over.set_own_total_point(isWon ? 104 : 0);
        over.set_op_total_point(isWon ? 0 : 104);
        FillRival(*over.mutable_op());
        mCurGinJiesuanResultData = std::make_shared<GinJiesuanResultData>(over);
        // An empty round is enough to make the result page wait for the board. When the rival has
        // quit there is none to come, and the page appears at once.
        if (!isQuit) mCurGinRoundJiesuanData = std::make_shared<ginJiesuanData>();
        using enum eGinJiesuanResultType;
        // Must be set before the page opens, which takes the value in OnShow and puts End in its
        // place. A quit outweighs isWon.
        GinJiesuanResult_view::mJiesuanType = isQuit ? OpExistWin : isWon ? NormalWin : NormalLose;
        GetTable();
        UIManager::Instance()->OpenView("GinJiesuanResult_view");
    }
    Node* GetTable() {
        if (!table) {
            GinVodiCache::Instance()->AddSingleCard2Cache();
            table = UIManager::Instance()->OpenView("ginJiesuanView")->GetNode();
        }
        return table.Get();
    }
    ginJiesuanView* OpenBoard(const gin::game::GinRummyRoundSettle& round) {
        mCurGinRoundJiesuanData = std::make_shared<ginJiesuanData>(round);
        Node* table = GetTable();
        int place = 0;
        // place runs on from the melds into the loose cards, so all lie in one fan: card 0 at x =
        // -350, turned by .2, card 9 at x = 325, turned by -.07. The turn is worked out before
        // place++ moves on.
        auto hold = [&](const CardList& hand) {  // as the stage before left them
            for (auto& card : hand) {
                Node* n = GinVodiMono::GetSingleCard(card, table)->GetNode();
                n->SetLocalRotation(glm::angleAxis(.2f - .03f * static_cast<float>(place), Vec3(0, 0, 1)));
                n->SetLocalPosition({-350 + 75 * place++, -290, 0});
            }
        };
        for (auto& meld : mCurGinRoundJiesuanData->ownMeldGroupsDataList) hold(meld);
        hold(mCurGinRoundJiesuanData->ownDeadwoodGroupDataList);
        auto* board = table->Add<ginJiesuanView>();
        board->InitData(*mCurGinRoundJiesuanData);
        return board;
    }

    bool HandleMsg(int, eMsg id, const Extra&) override {
        told.push_back(id);
        return false;
    }
    void EnterNewGame() override { ++newRounds; }
    // From the result page, false comes from leaving it and true from asking there for a new game.
    void QuitGame(bool isQuit) override {
        quits.push_back(isQuit);
        UIManager::Instance()->CloseAll(false);
    }

    GinStakes GetStakes() const override { return {100, 4000}; }

    // From here on a table at rest answers: nobody's turn, -1 for no card, nullptr where nothing
    // has happened.
    WarpPlayerPtr GetPlayerById(std::string_view) const override { return nullptr; }
    bool mIsMyTurn() const override { return false; }
    bool SetCachePickCard(int, CardValue) override { return false; }
    CardValue GetPickCard() const override { return -1; }
    CardValue GetDiscardCard() const override { return -1; }
    const gin::game::RivalDiscard* GetRivalDiscardCard() const override { return nullptr; }
    const gin::game::RivalPick* GetRivalPickCard() const override { return nullptr; }
    int GetRemainCardNum() const override { return 0; }
    const gin::game::Turn* GetTurnData() const override { return nullptr; }
    int GetTurnTime() const override { return 0; }
    int GetPlayerCount() const override { return 2; }
    const std::vector<std::shared_ptr<gin::game::RoomChat>>& GetChatData() const override { return chat; }
    const WarpPlayers& mWarpPlayers() const override { return players; }
    bool isRebuild() const override { return false; }
    bool isWatcher() const override { return false; }
    bool isTurnPickCard() const override { return false; }

    LogLines log;
    CardList cards;
    WarpPlayers players{2};
    std::vector<std::shared_ptr<gin::game::RoomChat>> chat;
    std::vector<eMsg> told;
    Ref<Node> table;
    int newRounds = 0;
    std::vector<bool> quits;
};

}  // namespace cr
