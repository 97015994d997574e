/*
 * Holds the record that ends a round and the entity behind the table's buttons. Sort clicks become
 * messages to the own hand; a declaration packs both hands into the record, and a routine lays
 * them out until it is done or Dispose stops it.
 */
#pragma once
#include "rummy/gin10/offline_table.h"

namespace cr {

/// The end of a round: cards carry their melds' tags.
struct OfflineResult {
    enum eWinType { eKike, eGen, eNone };
    eWinType mType = eNone;  ///< none: the deck has run out
    std::vector<int> mOtherList, mPlayerList;
    static std::vector<int> CreatList(const VodiList& cards);
};

/// Buttons, whose turn it is, and the settlement.
class GenUI final : public GameEntity {
public:
    using JieSuanData = OfflineResult;

    explicit GenUI(Node* root);
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void Dispose() override { mSettling.Stop(); }

private:
    void GetCardClick();
    void GenClick() { SendServerJieSuan(JieSuanData::eGen); }
    void KikeClick() { SendServerJieSuan(JieSuanData::eKike); }
    void SameSortClick() { Send(SELFPLAYER, eMsg::e777Click); }
    void ConnectSortClick() { Send(SELFPLAYER, eMsg::e123Click); }
    void AutoSortClick() { Send(SELFPLAYER, eMsg::eAutoClick); }
    void PlayCardClick();

    void ShowDeclare(bool gen, bool kike);
    JieSuanData MakeJieSuan(JieSuanData::eWinType type) const;
    void SendServerJieSuan(JieSuanData::eWinType type);
    void DoJieSuan(const JieSuanData& data);
    // Takes its data by value: the routine runs on over many frames, long after the message that
    // brought the data has been handled.
    Routine ShowJieSuan_cor(JieSuanData data);
    Routine LaySide(LayVodi side, Ref<Node> melds, Ref<Node> deadwood, Ref<Node> start);

    Ref<Node> mRoot;
    const OfflineNodes mNodes;
    RoutineRef mSettling;
};

}  // namespace cr
