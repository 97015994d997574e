#pragma once
#include <memory>

#include "core/pop_page.h"
#include "net/answers.h"

namespace cr {

/// The help centre: rules, videos, a letter to us, and the lessons. Opened with a page and, from a table, with its
/// rules (lobby/help_pages.h): then there is nothing else to choose.
class help_view : public PageView {
public:
    enum pageType { Rules, Video, SendFeedback, Tutorial, kPages };
    enum eTutorialPageType { _13Card, _GinCard, _Rummy500Card, _MalayRy };

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;

private:
    void SetRulesShow(int page);
    void SetTutorialPage(int page);
    void Send();
    void OnAnswer();

    int mCurRulesType = -1, _curTutorialEnum = -1;
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
