/*
 * Stands in for both the server and the game data of a 13-card table. A test writes the public
 * fields and then tells the message on which the view reads them back through the overridden
 * getters. Sit fills the seats, Open builds the view for the players already seated, and Deal,
 * Turn and the card methods change the table from then on. The fields are plain state without
 * checks, so the test itself must keep them in accord, for example the hand and the picked card.
 */
#pragma once
// A 13-card table without a server, for tests that look at it or take it apart.
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "lobby/entry_base.h"
#include "rummy/rummy13/creators.h"
#include "rummy/table/dealing.h"
#include "rummy/table/hand.h"
#include "rummy/table/pile.h"
#include "table/scripted_client.h"

namespace cr {

class ScriptedTable : public ScriptedClient, public IGameData, public ICardOperator {
public:
    explicit ScriptedTable(int width = 1280, int height = 720, const char* language = "eng", bool draws = false)
        : ScriptedClient(width, height, language, draws) {
        UIManager::RegistView<game_view>();
        auto record = std::make_shared<GameDataRecord>();
        record->mGame = this;
        GlobalData::Instance()->SetData(record);
    }
    /// The view reads this table until it has closed.
    ~ScriptedTable() override {
        UIManager::Instance()->CloseAll(true);
        // The record is shared and can outlive the table, so its pointer is cleared here; it may
        // also be gone already, hence the test.
        if (auto record = GlobalData::Instance()->GetData<GameDataRecord>(eGameData)) record->mGame = nullptr;
    }

    // An id of 0 keeps the role id that MakePlayer gave. Any other is written as decimal text: 10
    // becomes "10", the id that mIsMyTurn takes for the own player.
    void Sit(int pos, const char* name, int icon, int gold, int id = 0) {
        auto player = MakePlayer(pos, name, icon, gold);
        if (id) player.mutable_info()->set_roleid(std::to_string(id));
        players.Add(std::make_shared<WarpPlayer>(player));
    }
    // The creator has to be in place before the view opens, and the camera before the entering
    // stage is told to have ended. The caller gets a plain pointer and does not own the view.
    template <class Creator = Gin13GameViewCreator>
    game_view* Open() {
        EnterGameConfigData::Get()->mGameCreator = std::make_shared<Creator>();
        UIManager::Instance()->OpenView("game_view");
        auto* scene = SceneUIInfoMgr::Instance();
        scene->SetRig(scene->mCameraPos(), scene->mSceneInfo().mCamGameForward);
        Tell(eMsg::eEnterGameStageEnd);
        return game_view::mIns.Get();
    }
    /// At once, as for who comes back to a running round.
    void Deal(int dealer, CardValue first, int wild) {
        // The hand dealt is whatever cards holds now, so a test fills it first; an empty one is a
        // watcher's deal.
        auto* deal = Node::Create("deal")->Add<DealingCardAni>();
        deal->Play({dealer, first, wild, cards}, [] {});
        deal->DownDealingAni();
    }
    // Puts a new message object in place of the last one, so a pointer from GetTurnData holds only
    // until the next call. The picked and discarded cards stay as they were.
    void Turn(int pos, CardValue up) {
        turn = std::make_shared<gin::game::Turn>();
        turn->set_turn(1);
        turn->set_id(Id(pos));
        turn->set_upcard(up);
        turn->set_pilecard(-1);
        turn->set_pilenum(remain);
        Tell(eMsg::eFreshTurn);
    }

    WarpPlayers players{6};
    CardList cards;
    bool needsGroups = false;
    std::vector<CardValue> ori;
    std::shared_ptr<gin::game::Turn> turn;
    gin::game::RivalDiscard rivalDiscard;
    gin::game::RivalPick rivalPick;
    CardValue picked = -1, discarded = -1;
    int remain = 72;
    bool rebuild = false;

    WarpPlayerPtr GetPlayerById(std::string_view id) const override {
        for (auto& p : players)
            if (p->GetRoleId() == id) return p;
        return nullptr;
    }
    // False before the first Turn, when there is no message to ask.
    bool mIsMyTurn() const override { return turn && turn->id() == "10"; }
    bool SetCachePickCard(int, CardValue) override { return false; }
    CardValue GetPickCard() const override { return picked; }
    CardValue GetDiscardCard() const override { return discarded; }
    const gin::game::RivalDiscard* GetRivalDiscardCard() const override { return &rivalDiscard; }
    const gin::game::RivalPick* GetRivalPickCard() const override { return &rivalPick; }
    int GetRemainCardNum() const override { return remain; }
    const gin::game::Turn* GetTurnData() const override { return turn.get(); }
    int GetTurnTime() const override { return 18; }
    int GetPlayerCount() const override { return players.Count(); }
    const std::vector<std::shared_ptr<gin::game::RoomChat>>& GetChatData() const override { return chats; }
    const WarpPlayers& mWarpPlayers() const override { return players; }
    bool isRebuild() const override { return rebuild; }
    bool isWatcher() const override { return false; }
    // Derived from the hand alone: with 13 cards nothing has been picked yet, with 14 the own
    // player has.
    bool isTurnPickCard() const override { return mIsMyTurn() && std::ssize(cards) > 13; }

    bool isCanDiscardCard(CardValue) const override { return mIsMyTurn(); }
    // The card leaves the hand before the messages go out, so whoever hears them already counts
    // one less. A card that is not in the hand changes nothing there, but is still told.
    void DiscardCard(CardValue card) override {
        discarded = card;
        std::erase(cards, GinVodiData(card));
        Tell(eMsg::eDiscardAni);
        Tell(eMsg::eDiscardCard);
    }
    // The target counts in the hand as it is after the removal: from 0 to 2 turns A B C into B C
    // A. So it may be at most the old size less one.
    void ChangeCard(int from, int to) override {
        const GinVodiData card = cards[static_cast<size_t>(from)];
        cards.erase(cards.begin() + from);
        cards.insert(cards.begin() + to, card);
        Tell(eMsg::eFreshCards);
    }
    void SetCards(const CardList& c) override {
        cards = c;
        Tell(eMsg::eFreshCards);
    }
    const std::vector<CardValue>& OriCards() override { return ori; }
    const CardList& mCards() const override { return cards; }
    bool mIsNeedGroup() const override { return needsGroups; }
    int mCanDiscardCardsNums() const override { return 14; }

private:
    std::vector<std::shared_ptr<gin::game::RoomChat>> chats;
};

}  // namespace cr
