#pragma once
#include <memory>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "net/answers.h"

namespace cr {

class ScrollView;
class TextField;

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
    void FindRules();
    void SetRulesShow(int page);
    void SetTutorialPage(int page);
    void Send();
    void OnAnswer();

    struct Nodes {
        Ref<Node> close, tabRow;
        std::array<Ref<Node>, kPages> tabs, tabMarks, pages;
        Ref<Node> rulesTabs, rulesPages;
        Ref<ScrollView> rulesScroll;
        std::array<Ref<Node>, 4> lessons, lessonMarks, lessonPages, begin;
        std::array<Ref<Node>, 3> videos;
        Ref<TextField> letter;
        Ref<Node> send, facebook;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static inline int _curTutorialEnum = _MalayRy;  ///< the lesson chosen last
    int mCurRulesType = -1;
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
