/*
 * A popup that offers gold, plain or for a video, and drops further presses while a request is
 * open.
 */
#pragma once
#include <memory>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "net/answers.h"

namespace gin::role {
class Retbankrupt;
}

namespace cr {

/// Gold for who has hardly any left, some times a day. Rewards::OpenBroke decides when.
class broke_help_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;

private:
    void InitData();
    void FreshAdmobItem();
    void OnClickNormal(bool watched);
    void OnClickAd();
    void BrokeHelpBack(const gin::role::Retbankrupt& answer);
    void BeReady();

    struct Nodes {
        Ref<Node> close, light, take, watch;
        Ref<Text> words;
        std::array<Ref<Text>, 2> amounts;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    // False from a press until BeReady; presses in between do nothing.
    bool _canAsk = true;
    Tween mPatience;
    // Made anew at each OnShow and dropped at OnRelease, so answers reach the page only in
    // between.
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
