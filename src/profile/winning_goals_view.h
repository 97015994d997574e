#pragma once
#include <array>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "net/answers.h"

namespace gin::game {
class WinningGoalsBetData;
class WinningGoalsData;
class WinningGoalsItem;
}  // namespace gin::game

namespace cr {

class MatchLog;
class RecyclingList;

/// Matches to bet on, and what became of the player's bets.
class winning_goals_view : public PageView {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnRelease() override;
    void OnUpdate() override;
    bool IsFullScreenView() const override { return false; }

    /// The picture of a side; where there is none, a shield with its letter.
    static void ShowTeam(Node* node, const std::string& name, const std::string& emblem, const std::string& lead = "");
    /// What match rows and rows of the log have in common.
    static void ShowMatch(Node* row, const gin::game::WinningGoalsItem& match);
    static void ShowStart(Node* row, std::string_view words);  ///< when it begins, or its score
    void ShowEmpty(bool on);
    void AskBets();

private:
    enum ePage { eFeature, eESports, eSoccer, eBasketball, eMyBets, eHelp, kPages };
    using Match = gin::game::WinningGoalsItem;

    void SetTab(int page, bool all = false);
    void SetLabel(int page, int count);
    void Ask(const char* label);
    void Show();
    void ShowTimes();
    void CountNews();
    void FillRow(Node* row, int index);
    void Choose(const Match& match, int side);
    void Place(const Match& match, int side);
    void Fly(int64_t race);
    void OnMatches(const gin::game::WinningGoalsData& answer);
    void OnBets(const gin::game::WinningGoalsBetData& answer);
    void OnPlaced(const S2CMsgData& data);
    void Close() override;

    struct Nodes {
        Ref<Node> main, sky, close;
        std::array<Ref<Node>, kPages> tabs, chosen;
        std::array<Ref<Text>, kPages> labels, chosenLabels;
        Ref<Node> help, sports, empty;
        Ref<RecyclingList> list;
        Ref<Node> row;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::unique_ptr<Answers> mAnswers;
    Ref<MatchLog> mLog;
    int mNowIdx = eFeature;
    int64_t mTick = 0;  ///< the second that is shown
    int mNoUpdate = 0;  ///< seconds since the page was asked for
    bool mHasCounted = false, mKnowsBets = false;
    std::vector<std::shared_ptr<const Match>> mMatches, mShown;
    std::set<int64_t> mBetOn;
    std::map<int64_t, Tween> mPlacing;             ///< bets on their way
    std::set<std::pair<int64_t, int>> mExplained;  ///< closed sides whose words are open
};

}  // namespace cr
