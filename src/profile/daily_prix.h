#pragma once
#include <memory>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "net/answers.h"

namespace gin::role {
class PrixGetRewardS2C;
class PrixRankRecord;
class PrixRankS2C;
class PrixSignUpInfoS2C;
class PrixSignUpS2C;
}  // namespace gin::role

namespace cr {

class RecyclingList;

/// The daily tournament: sign up, play, collect. The lobby knows how far it is; this shows it, and has one button for
/// what can be done now.
class dailyPrix_view1 : public PopPage, public IMsg {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    void OnUpdate() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    enum ePage { eAwards, eRules, eRanking };
    void AskInfo();
    void AskRank();
    void SetPhase();
    void ShowTime();
    void ShowRules();
    void ShowRow(Node* row, int index);
    void ShowOwn(const gin::role::PrixRankRecord& own);
    void ShowButton(const char* key, int number = 0);  ///< what can be done; 0: without a number
    void Advise(const char* key);                      ///< instead of it
    void OnClickButton();
    void SignUp();
    void OnInfo(const gin::role::PrixSignUpInfoS2C& answer);
    void OnRank(const gin::role::PrixRankS2C& answer);
    void OnSignedUp(const S2CMsgData& data);
    static void TellStart();
    void OnCollected(const S2CMsgData& data);

    struct Nodes {
        Ref<Node> mask, close;
        std::array<Ref<Node>, 3> tabs;  ///< by ePage
        std::array<Ref<Node>, 3> tabMarks, pages;
        Ref<Text> jackpot, players;
        std::array<Ref<Text>, 6> places, awards;
        Ref<Text> fee, mostPlayers, chips;
        Ref<RecyclingList> list;
        Ref<Node> row, noRanking;
        Ref<Image> ownHead;
        Ref<Text> ownPlace, ownName, ownLevel, ownResults, ownChips;
        Ref<Node> button;
        Ref<Text> buttonWords, amount;
        Ref<Node> gems, gold;
        Ref<Text> advice, until, timeLeft;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static inline Ref<dailyPrix_view1> sOpen;
    std::unique_ptr<Answers> mAnswers;
    std::shared_ptr<const gin::role::PrixSignUpInfoS2C> mSignUpInfo;
    std::shared_ptr<const gin::role::PrixRankS2C> mRankInfo;
    bool mIsOut = false;  ///< too few chips are left
    Tween mWaiting;       ///< for the answer to the button
    int64_t mShownTime = -1;
    const char* mButtonKey = nullptr;  ///< what the button says
};

}  // namespace cr
