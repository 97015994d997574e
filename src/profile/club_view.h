#pragma once
#include <memory>

#include "core/ui_base.h"
#include "profile/answers.h"

namespace gin::role {
class QuizRankS2C;
class QuizRecord;
}  // namespace gin::role

namespace cr {

/// Who wins most on matches this season, and the way to them.
class winningclub_view : public UIBase {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    ViewType GetViewType() const override { return ViewType::Pop; }

private:
    enum eTabEnum { eReward, eRank, eRuler };
    void SwitchTab(eTabEnum tab);
    void AskRank();
    void Tick();
    void ReRankData(const gin::role::QuizRankS2C& answer);
    static void LoadItem(Node* row, const gin::role::QuizRecord& record);
    void OnClickGoToBet();
    void Close();

    std::unique_ptr<Answers> mAnswers;
    std::shared_ptr<const gin::role::QuizRankS2C> rankData;
    bool mIsClosing = false;
};

}  // namespace cr
