#pragma once
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "core/view_nodes.h"
#include "engine/node.h"
#include "engine/tween.h"
#include "net/answers.h"

namespace gin::game {
class WinningGoalsBetLogItem;
}

namespace cr {

class RecyclingList;

/// The player's bets, the last one first. More of them come as one scrolls.
class MatchLog : public Component {
public:
    void OnCreate() override;
    void Begin();  ///< anew, with the first page
    void Leave();  ///< another page is shown
    void ShowTimes();

private:
    void SetFilter(int sport);
    void Ask(int page);
    void OnPage(const S2CMsgData& data);
    void FillRow(Node* row, int index);
    void Show();

    struct Nodes {
        std::array<Ref<Node>, 3> sports, sportMarks;
        Ref<RecyclingList> list;
        Ref<Node> row;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    Answers mAnswers;
    std::array<bool, 3> mSports{true, true, true};
    std::vector<std::shared_ptr<const gin::game::WinningGoalsBetLogItem>> mBets;
    int mPage = 0;
    bool mIsWhole = false;  ///< the last page was empty
    int mAsked = 0;         ///< the page that is awaited; 0: none
    bool mIsStale = false;  ///< what comes is no longer wanted
    bool mIsShown = false;
    Tween mPatience;
};

}  // namespace cr
