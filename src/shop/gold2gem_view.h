/*
 * A popup with three offers of gems for gold, which listens for the server's answers and for
 * changes of the player's gold from OnShow until OnHide.
 */
#pragma once
#include <map>
#include <memory>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "net/answers.h"

namespace gin::role {
class GoldChangeGemRes;
}

namespace cr {

/// Gems for gold, once in a while.
class gold2gem_view : public PopPage, public IMsg {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void ShowAffordable();
    void OnClickChange(int key);
    void OnChanged(const gin::role::GoldChangeGemRes& answer);

    struct Nodes {
        Ref<Node> mask, close;
        // Element i belongs to row i + 1 of the exchange table.
        std::array<Ref<Node>, 3> buttons, prices;
        std::array<Ref<Text>, 3> costs, gems;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    // Keys 1 to 3, filled anew by each OnShow.
    std::map<int, int> _costDic;  ///< gold, by the row of the table
    // Null while the view is hidden.
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
