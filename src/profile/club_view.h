/*
 * A popup with three tabs that holds the last ranking answer for its list and keeps the bet button
 * in step with the season.
 */
#pragma once
#include <memory>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "net/answers.h"

namespace gin::role {
class QuizRankS2C;
class QuizRecord;
}  // namespace gin::role

namespace cr {

class RecyclingList;

/// Who wins most on matches this season, and the way to them.
class winningclub_view : public PopPage {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;

private:
    // The values index tabs, tabMarks and pages, so their order must match the name lists in
    // kNodes.
    enum eTabEnum { eReward, eRank, eRuler };
    void AskRank();
    void Tick();
    void ReRankData(const gin::role::QuizRankS2C& answer);
    static void LoadItem(Node* row, const gin::role::QuizRecord& record);
    void OnClickGoToBet();

    struct Nodes {
        Ref<Node> mask, close;
        std::array<Ref<Node>, 3> tabs, tabMarks, pages;
        Ref<Node> bet;
        Ref<Text> timeLeft;
        Ref<RecyclingList> list;
        Ref<Node> row, noRank, own;
        Ref<Image> ownHead;
        Ref<Text> ownName;
        Ref<Node> explain, words;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    // Lives from OnCreate to OnRelease.
    std::unique_ptr<Answers> mAnswers;
    // Null until the first answer; the list rows read from it.
    std::shared_ptr<const gin::role::QuizRankS2C> rankData;
};

}  // namespace cr
