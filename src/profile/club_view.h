#pragma once
#include <memory>

#include "core/pop_page.h"
#include "net/answers.h"

namespace gin::role {
class QuizRankS2C;
class QuizRecord;
}  // namespace gin::role

namespace cr {

/// Who wins most on matches this season, and the way to them.
class winningclub_view : public PopPage {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;

private:
    enum eTabEnum { eReward, eRank, eRuler };
    void AskRank();
    void Tick();
    void ReRankData(const gin::role::QuizRankS2C& answer);
    static void LoadItem(Node* row, const gin::role::QuizRecord& record);
    void OnClickGoToBet();

    std::unique_ptr<Answers> mAnswers;
    std::shared_ptr<const gin::role::QuizRankS2C> rankData;
};

}  // namespace cr
