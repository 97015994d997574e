/*
 * Declares the pop-up's lifecycle overrides, its two private handlers and the node references they
 * share, looked up through one static table.
 */
#pragma once
#include <memory>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "net/answers.h"

namespace gin::role {
class AddGroupReward;
}

namespace cr {

/// Gold for visiting the game's group, once.
class fbreward_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;

private:
    void OnClickSend();
    void RewardsResponse(const gin::role::AddGroupReward& answer);
    struct Nodes {
        Ref<Node> mask, close, light, send;
        Ref<Text> words;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    // Created in OnCreate and reset in OnRelease, so it is null outside that span.
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
